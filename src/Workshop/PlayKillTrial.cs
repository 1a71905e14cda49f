using System.Diagnostics;
using Cowbell.Game.BattleView;
using Cowbell.Game.Economy;
using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Orbs;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Services.Orbs;
using Cowbell.Workshop.Trials;

namespace Cowbell.Workshop;

/// <summary>
/// Kills games while their player fights and pays, and starts them again: some between the order of an orb and the moment in which he has its prizes in his hands,
/// the others after the last blow of a battle that he has won.
/// </summary>
public sealed class PlayKillTrial(string folder)
{
    private const string Orb = "orb-leaf", Ordered = "ordered", Seen = "seen", Won = "won";

    /// <summary>One without a story.</summary>
    private const int Level = 9;

    private readonly string _server = Path.Combine(folder, "server"), _content = Path.Combine(folder, "content");

    /// <param name="Ordered">Orders of an orb, by a finger.</param>
    /// <param name="Paid">Openings that were paid.</param>
    /// <param name="Shown">Openings whose prizes the player saw.</param>
    /// <param name="Won">Battles that he has won.</param>
    /// <param name="Rewarded">Battles that the server has paid for.</param>
    /// <param name="Unbalanced">Amounts that aren't the sum of their ledger.</param>
    public sealed record Result(int Ordered, int Paid, int Shown, int Won, int Rewarded, int Unbalanced)
    {
        public bool IsRight => Unbalanced == 0 && Paid > 0 && Paid == Shown && Paid <= Ordered && Won > 0 && Won == Rewarded;
    }

    public async Task<Result> Run(int times)
    {
        var rules = new TrialRules(folder, ContentFolder.Written);
        rules.Give(TrialRules.Plenty, BankItemId.PowerCore, BankItemId.CampaignEnergy);
        rules.Give(Level, BankItemId.Level);
        // No new level and no prize for it comes between.
        rules.Give(99, BankItemId.ViewedProfileLevel);
        rules.Change("level_collection.json", static json => json["_campaigns"]![0]!["_levels"]![Level]!["DailyAttempts"] = TrialRules.Plenty);
        var moments = new Random(1);
        var said = new List<string>();
        for (var i = 0; i < times; i++) said.AddRange(await Watch(i % 2 == 0 ? Ordered : Won, TimeSpan.FromMilliseconds(moments.NextDouble() * 1500)));
        said.AddRange(await Watch(null, default));

        using var books = new Books(_server);
        return new Result(said.Count(static line => line == Ordered), books.Count(RemoteCalls.OpenOrbs, BankItemId.PowerCore), Distinct(Seen),
            Distinct(Won), books.Count(RemoteCalls.SetLevelFinished, BankItemId.XP), books.Unbalanced);

        int Distinct(string what) => said.Where(line => line.StartsWith(what, StringComparison.Ordinal)).Distinct().Count();
    }

    /// <summary>What such a game does until it is killed: it opens an orb, fights a battle and so on, by taps, and says what it does.</summary>
    /// <param name="isLast">It only takes what is left.</param>
    public void Play(bool isLast)
    {
        using var game = new Headless();
        using (game.Stage.Enter())
        {
            game.Stage.Log = static _ => { };
            SingletonInstaller.Install(Command.OpenContent(), Path.Combine(folder, "game"));
            LocalServer.Start(_server, "--content", _content);
            NavigationController.Instance.StartingViewName = UIViewName.LoginPage;
            NavigationController.Instance.NavigateToStart().Go();
        }
        while (true)
        {
            Rest(game);
            if (game.Seen("_btnContinue") is not null) Take(game);
            else if (isLast) return;
            else if (game.Ask(static () => NavigationController.Instance.CurrentView is OrbChamberPage))
            {
                Order(game);
                Rest(game);
                if (game.Seen("_btnContinue") is not null) Take(game);
                Fight(game);
            }
            else game.Play(static () => NavigationController.Instance.NavigateToViewAsync(UIViewName.OrbChamberPage, Orb));
        }
    }

    private static void Order(Headless game)
    {
        game.Tap("_btnOpen");
        game.Until(static () => NoticePopUp.Instance.IsActive);
        game.Advance(0.5);
        Say(Ordered);
        game.Tap(game.Ask(static () => NoticePopUp.Instance.Buttons.First(static button => button.Text == DynamicTexts.GetText("Yes")).Object.ScreenPlace));
        game.Advance(0.5);
    }

    private static void Take(Headless game)
    {
        Say($"{Seen} {game.Ask(static () => OrbController.Instance.PendingResult!.OperationId)}");
        game.Tap("_btnContinue");
        game.Until(static () => NavigationController.FindOpen<OrbChamberPage>() is not { HasResult: true });
        game.Advance(0.5);
    }

    private static void Fight(Headless game)
    {
        game.Play(static () => NavigationController.Instance.NavigateToViewAsync(UIViewName.SelectTeamPage, CampaignMatch.Choose(LevelCollection.Instance.GetCampaign(0)!, Level)));
        game.Until(static () => NavigationController.Instance.CurrentView is SelectTeamPage { IsReady: true, IsFullyVisible: true });
        game.Ask(static () =>
        {
            // The records are the game's own copy, so he wins without long fights.
            foreach (var own in UserCharacterCollection.Instance.Characters!) own.Boost = new() { Health = 9900, Damage = 9900 };
            SelectTeamPage.Instance!.FillCharacterSlotsAutomatically();
            return true;
        });
        game.Tap("_btnFight");
        game.Until(static () => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });
        game.Ask(static () => { GameplayView.Instance.SetAutoPlay(true); return true; });
        game.Until(static () => GameplayView.Instance.IsDecided);
        Say($"{Won} {game.Ask(static () => GameplayView.Instance.GameplayData.BattleId)}");
        game.Until(static () => WinPage.Instance is { AreRewardsShown: true });
        game.Tap("_btnNext");
        game.Until(static () => GameplayView.TryGetInstance is null);
    }

    /// <summary>Until nobody wants anything of him: gifts of the day and news of a broken battle come by themselves.</summary>
    private static void Rest(Headless game)
    {
        while (true)
        {
            game.Until(static () => IsQuiet() || IsGreeted());
            if (game.Ask(IsQuiet)) return;
            game.Advance(0.5);
            if (game.Ask(static () => NoticePopUp.Instance.IsActive)) game.Tap(game.Ask(static () => NoticePopUp.Instance.Buttons[0].Object.ScreenPlace));
            else game.Press(Key.Escape);
            game.Advance(0.5);
        }
    }

    private static bool IsGreeted() => NoticePopUp.Instance.IsActive || NavigationController.Instance is { NavigationAvailable: true, CurrentView: { IsFullyVisible: true, ViewType: ViewType.Popup } };

    /// <summary>Nothing is on its way, and a finger would hit what it sees.</summary>
    private static bool IsQuiet() => NavigationController.Instance is { NavigationAvailable: true, CurrentView: { IsFullyVisible: true, ViewName: UIViewName.HomePage or UIViewName.OrbChamberPage or UIViewName.ChapterPage } }
        && Orders.Instance.IsSettled && !OrbController.Instance.IsBusy && !OverlayScreen.Instance.IsBlockingActive && !NoticePopUp.Instance.IsActive;

    private static void Say(string line)
    {
        Console.WriteLine(line);
        Console.Out.Flush();
    }

    /// <param name="end">After this word it is killed; null for the last game.</param>
    private async Task<List<string>> Watch(string? end, TimeSpan pause)
    {
        using var game = Process.Start(new ProcessStartInfo(ThisProgram.File, ["play", "kill", end is null ? "--last" : "--play", folder]) { RedirectStandardOutput = true })!;
        var said = new List<string>();
        var killed = false;
        while (await game.StandardOutput.ReadLineAsync() is { } line)
        {
            said.Add(line);
            if (killed || end is null || !line.StartsWith(end, StringComparison.Ordinal)) continue;
            await Task.Delay(pause, TimeProvider.System);
            game.Kill();
            killed = true;
        }
        await game.WaitForExitAsync();
        return end is null || killed ? said : throw new InvalidOperationException($"A game ended by itself, after: {string.Join(", ", said)}");
    }
}
