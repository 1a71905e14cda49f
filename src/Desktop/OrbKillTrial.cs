/*
 * Checks by real processes that an orb's order survives a kill. The public Run starts this program
 * again and again; each child runs Play(bool), taps through the orb page and reports by lines on
 * its standard output, which the private Play reads until it kills the child. A last child is left
 * alive to take what is still open and to tell the purse. From all lines together Run counts what
 * was ordered, paid and shown.
 */
using System.Diagnostics;
using System.Globalization;
using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Orbs;
using Cowbell.Game.Services.Orbs;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Texts;
using Cowbell.Server.Trials;

namespace Cowbell.Desktop;

/// <summary>Kills games between the order of an orb and the moment in which the player has its prizes in his hands, and starts them again.</summary>
public sealed class OrbKillTrial(string folder)
{
    /// <summary>
    /// Orb is the item that is opened; the other three are the words by which child and parent
    /// understand each other, so both sides must use the same ones.
    /// </summary>
    private const string Orb = "orb-leaf", Ordered = "ordered", Seen = "seen", Purse = "purse";
    private const int Price = 80, Riches = 1_000_000;

    /// <summary>Orders by a finger, openings that were paid, and openings whose prizes a player saw.</summary>
    public sealed record Result(int Ordered, int Paid, int Shown);

    public async Task<Result> Run(int times)
    {
        new TrialRules(folder, ContentFolder.Written).Give(Riches, BankItemId.PowerCore);
        // A fixed seed gives the same pauses in each run, though the processes themselves don't
        // keep exact time.
        var moments = new Random(1);
        var said = new List<string>();
        for (var i = 0; i < times; i++) said.AddRange(await Play(TimeSpan.FromMilliseconds(moments.NextDouble() * 1500)));
        said.AddRange(await Play(null));
        var purse = int.Parse(said.Last(static line => line.StartsWith(Purse, StringComparison.Ordinal)).Split(' ')[1], CultureInfo.InvariantCulture);
        // Paid follows from the purse: 999,760 left of 1,000,000 are 240 spent, or 3 openings at
        // 80. Shown counts distinct operations, because a game killed after it told of a result
        // may leave it to the next one, which tells of it again.
        return new Result(said.Count(static line => line == Ordered), (Riches - purse) / Price, said.Where(static line => line.StartsWith(Seen, StringComparison.Ordinal)).Distinct().Count());
    }

    /// <summary>What such a game does until it is killed: it opens one orb after the other, by taps, and says what it does.</summary>
    /// <param name="isLast">It only takes what is left.</param>
    public void Play(bool isLast)
    {
        using var game = new Headless();
        using (game.Stage.Enter())
        {
            game.Stage.Log = static _ => { };
            SingletonInstaller.Install(Command.OpenContent(), Path.Combine(folder, "game"));
            LocalServer.Start(Path.Combine(folder, "server"), "--content", Path.Combine(folder, "content"));
            NavigationController.Instance.StartingViewName = UIViewName.LoginPage;
            NavigationController.Instance.NavigateToStart().Go();
        }
        while (true)
        {
            game.Until(IsQuiet);
            // A waiting result comes before a new order, also one that a killed game left behind.
            // Without isLast the loop has no end, and only the kill stops it.
            if (game.Seen("_btnContinue") is not null) Take(game);
            else if (isLast) break;
            else if (game.Ask(static () => NavigationController.Instance.CurrentView is OrbChamberPage)) Order(game);
            else game.Play(static () => NavigationController.Instance.NavigateToViewAsync(UIViewName.OrbChamberPage, Orb));
        }
        Say($"{Purse} {game.Ask(static () => UserWallet.Instance[BankItemId.PowerCore])}");
    }

    private static void Order(Headless game)
    {
        game.Tap("_btnOpen");
        game.Until(static () => NoticePopUp.Instance.IsActive);
        game.Advance(0.5);
        // Said before the tap, so the parent's pause begins here and the kill may come even before
        // the order has gone out.
        Say(Ordered);
        game.Tap(game.Ask(static () => NoticePopUp.Instance.Buttons.First(static button => button.Text == DynamicTexts.GetText("Yes")).Object.ScreenPlace));
        game.Advance(0.5);
    }

    private static void Take(Headless game)
    {
        Say($"{Seen} {game.Ask(static () => OrbController.Instance.PendingResult!.OperationId)}");
        game.Tap("_btnContinue");
        // Until the result is gone, the next round could take the same one again.
        game.Until(static () => NavigationController.FindOpen<OrbChamberPage>() is not { HasResult: true });
        game.Advance(0.5);
    }

    /// <summary>Nothing is on its way, and a finger would hit what it sees.</summary>
    private static bool IsQuiet() => NavigationController.Instance is { NavigationAvailable: true, CurrentView: { IsFullyVisible: true, ViewName: UIViewName.HomePage or UIViewName.OrbChamberPage } }
        && Orders.Instance.IsSettled && !OrbController.Instance.IsBusy && !OverlayScreen.Instance.IsBlockingActive && !NoticePopUp.Instance.IsActive;

    private static void Say(string line)
    {
        Console.WriteLine(line);
        // A line still in a buffer would be lost with the killed process, and the parent's pause
        // would begin too late.
        Console.Out.Flush();
    }

    private async Task<List<string>> Play(TimeSpan? killedAfter)
    {
        var program = Path.Combine(AppContext.BaseDirectory, OperatingSystem.IsWindows() ? "Cowbell.Desktop.exe" : "Cowbell.Desktop");
        using var game = Process.Start(new ProcessStartInfo(program, ["orbs", "kill", killedAfter is null ? "--last" : "--play", folder]) { RedirectStandardOutput = true })!;
        var said = new List<string>();
        var killed = false;
        while (await game.StandardOutput.ReadLineAsync() is { } line)
        {
            said.Add(line);
            // Only the first order starts the pause; null never kills. Afterwards the loop reads
            // on to the end of the output, so that lines written during the pause count too.
            if (killed || killedAfter is not { } pause || line != Ordered) continue;
            await Task.Delay(pause, TimeProvider.System);
            game.Kill();
            killed = true;
        }
        await game.WaitForExitAsync();
        return said;
    }
}
