/*
 * Plays a live match on a second server process that stands for a friend's, and checks that a
 * closed game is led back to it, that it can be given up, and that it ends when the server has
 * lost it. Begin takes both tests to the same point: a guest with three bought animals, a filled
 * team and a battle in progress. The friend's server must run before Begin, because the guest's
 * account and purse lie there. Told and Shown write the health of the fighters in the same form,
 * so equal strings mean that the screen agrees with the service.
 */
using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Game.Core;
using Cowbell.Game.Data;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Online;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Services.Online;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Workshop.Trials;

namespace Cowbell.Journeys.Tests;

/// <summary>A live match as its player meets it, on a friend's server.</summary>
public sealed class LiveMatchTests : IDisposable
{
    /// <summary>
    /// The limit for waits that hang on the server's clock or on several turns, where the usual one
    /// of Until may be too short.
    /// </summary>
    private const double LongWhile = 400;

    private static readonly string[] _friends = ["Fox", "Goat", "Ibis"];

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-live-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public async Task A_guest_fights_on_his_friends_server_is_led_back_there_and_can_give_it_up()
    {
        // The friend's server and the guest's game get a folder each, so their saved data can't
        // mix.
        var friend = _folder.CreateSubdirectory("friend").FullName;
        using var host = await ServerProcess.Start(ConnectedGame.ServerOf(friend), "--network");
        var own = _folder.CreateSubdirectory("own").FullName;
        // The host is replaced by the loopback address, because both sides run on this machine;
        // the rest of the invitation stays as the server's folder gives it.
        var invitation = $"{GameServer.Invite(ConnectedGame.ServerOf(friend)) with { Host = "127.0.0.1" }}";
        using (var game = new ConnectedGame(own, invitation: invitation))
        {
            Begin(game, friend);
            // Ibis lays his mines; whoever has the turn before him strikes.
            game.Until(static () =>
            {
                // Until asks this condition again and again, so it also plays: on the player's
                // turn it picks the second card for Ibis and the first for the others. The list
                // pattern doesn't match while there are no cards.
                var view = GameplayView.Instance;
                if (view is { IsCurrentPlayerTurn: true, UnderAnim: false, Cards: [var first, .. var others] })
                    (view.GetCharacter(view.TurnCharacterId)!.Data.Id == "Ibis" ? others[0] : first).SelectCard();
                // The game is closed right after this, so the mine must lie there and the movement
                // must be over.
                return Mines() > 0 && !view.UnderAnim;
            }, LongWhile);
        }

        // His game is closed in the middle of the match. The next one leads him there by itself.
        using var next = new ConnectedGame(own, invitation: invitation);
        // Same folder and same invitation, but no Begin: nothing is tapped, so the battle can come
        // up only if the game finds its own way back.
        next.Start();
        next.Until(Stands);
        Assert.Equal(next.Ask(Told), next.Ask(Shown));
        // What lies there lies there still.
        Assert.Equal((true, true), next.Ask(static () => (Mines() > 0, Mines() == GameplayView.Instance.Characters.Sum(static one => one.Hud.Status.Shown.Count(static status => status.Type == StatusType.Trap)))));

        next.Press(Key.Escape);
        next.Until(() => IsAt(UIViewName.PauseGamePopUp));
        next.Tap("_btnExit");
        next.Until(() => IsAt(UIViewName.OnlineBattleHomePage));
        // After giving up there is nothing to resume, unlike after merely closing the game.
        Assert.False(next.Play(() => OnlineBattleService.Instance.TryResumeAsync()));
    }

    /// <summary>Asked again, a server that has begun anew says so once, and not for ever.</summary>
    [Fact]
    public async Task A_match_that_its_server_has_lost_ends_on_its_page()
    {
        var friend = _folder.CreateSubdirectory("friend").FullName;
        using var host = await ServerProcess.Start(ConnectedGame.ServerOf(friend), "--network");
        using var game = new ConnectedGame(_folder.CreateSubdirectory("own").FullName, invitation: $"{GameServer.Invite(ConnectedGame.ServerOf(friend)) with { Host = "127.0.0.1" }}");
        Begin(game, friend);
        // Killed without a farewell; the game has to notice the loss by itself and say so.
        host.Kill();
        game.Until(static () => NoticePopUp.Instance.IsActive);
        game.Advance(1);
        // Esc gives nothing up.
        game.Press(Key.Escape);
        game.Advance(0.5);
        game.Tap(Retry().Object.ScreenPlace);
        game.Advance(0.5);
        // The button is still there, so Esc has not closed the notice, and it can't be pressed
        // again while the tapped attempt is under way.
        Assert.False(Retry().Usable);

        // The new process runs on the same folder, yet the match must end with the text for an
        // unavailable one.
        using var next = await ServerProcess.Start(ConnectedGame.ServerOf(friend), "--network");
        game.Until(static () => IsAt(UIViewName.OnlineResultPage), LongWhile);
        Assert.Equal(game.Ask(static () => DynamicTexts.GetText(ErrorKeys.OnlineMatchUnavailable)), game.Seen("_note")!.Get<Label>()!.Text);

        // Looks the button up anew at each call, so its present state is seen.
        Button Retry() => game.Ask(static () => NoticePopUp.Instance.Buttons.Last(static button => button.Active));
    }

    /// <summary>From his first start into a match.</summary>
    private static void Begin(ConnectedGame game, string friend)
    {
        game.Start();
        game.Until(() => IsAt(UIViewName.HomePage) && NoticePopUp.Instance.IsActive);
        game.Advance(1);
        game.Tap(game.Ask(static () => NoticePopUp.Instance.Buttons.Single(static button => button.Active).Object.ScreenPlace));
        // The purse is written on the friend's server under the guest's user id, which is known
        // only after the start. Each animal gets 100 shards to be unlocked with.
        new ServerPurse(friend, game.Ask(() => GameServerManager.Instance.User!.UserId)).Write(
            _friends.ToDictionary(static animal => $"{animal}_Shard", static _ => 100L).Append(new(BankItemId.XP, 5000)).Append(new(BankItemId.ViewedProfileLevel, 99)));
        foreach (var animal in _friends) Assert.True(game.Play(() => RemoteCalls.UnlockCharacter.Ask(new CharacterRequest(animal).AtAnyPrice($"{animal}_Shard"))).IsSuccessful);
        // Purse and characters were changed on the server, so the game's copies are fetched before
        // the team is chosen.
        foreach (var record in (Rules.Storage.StorageObject[])[game.Account.Wallet, game.Account.Characters]) Assert.True(game.Play(() => StorageObjectController.Instance.ReSyncStorageObjects(record)).IsSuccessful);

        Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(UIViewName.OnlineBattleHomePage)));
        game.Until(() => IsAt(UIViewName.OnlineBattleHomePage));
        game.Tap("_btnAttack");
        game.Until(static () => NavigationController.Instance.CurrentView is SelectTeamPage { IsReady: true, IsFullyVisible: true });
        game.Ask(static () => { SelectTeamPage.Instance!.FillCharacterSlotsAutomatically(); return true; });
        game.Tap("_btnFight");
        // The server looks for another player first, by its own clock, and this game is faster than any clock.
        game.Until(Stands, LongWhile);
        Assert.Equal(game.Ask(Told), game.Ask(Shown));
        game.Until(static () => OnlineBattleService.Instance.State == OnlineBattleState.Playing);
    }

    private static bool IsAt(int view) => NavigationController.Instance.CurrentView is { IsFullyVisible: true } current && current.ViewName == view;

    /// <summary>
    /// Ten fighters must be there as well; a view that is ready with fewer doesn't count as the
    /// match.
    /// </summary>
    private static bool Stands() => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false, Characters.Count: 10 };

    private static int Mines() => GameplayView.Instance.SlotController.Object.Children.Count(static thing => thing.Name == "places/objects/weapon-mine");

    /// <summary>
    /// Health below zero is written as 0: 120 and -5 become "120 0". The order is that of the
    /// service's list, which Shown matches by sorting by id.
    /// </summary>
    private static string Told() => string.Join(' ', OnlineBattleService.Instance.Latest!.Characters!.Select(static one => Math.Max(0, one.Stats!.CurrentStats.Health)));

    private static string Shown() => string.Join(' ', GameplayView.Instance.Characters.OrderBy(static one => one.CharacterId.Id).Select(static one => Math.Max(0, one.Hud.HP)));
}
