/*
 * Drives the home page through a Shell, the way a player would: wallet and profile are filled,
 * GoHome opens the page, and the test then taps objects by name and looks at which view is
 * current. Game state is changed inside Do and read inside Ask, and the number that follows the
 * action is the game time that is let pass. GoHome runs its callback after its own defaults and
 * before it navigates, so whatever the page must find on opening belongs in there. Tests that lead
 * to another page register its view number first.
 */
using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Workshop.Gallery;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services;
using Cowbell.Game.Tests.App;
using Cowbell.Game.Tests.Economy;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Storage;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Tests.Pages;

public sealed class HomeTests : IDisposable
{
    private readonly Shell _shell = new();

    public void Dispose() => _shell.Dispose();

    /// <summary>
    /// Progress is the count of campaign levels won. At 5 the popup doesn't come, at 6 it does, and
    /// at 6 with the deferral it stays away again.
    /// </summary>
    [Theory]
    [InlineData(5, false, false)]
    [InlineData(6, false, true)]
    [InlineData(6, true, false)]
    public void The_days_gifts_come_by_themselves_once_a_day_and_wait(int progress, bool deferred, bool shown)
    {
        // Maps the popup's number to TrialPopUp, so the checks below rest on the view number and
        // not on what the popup contains.
        _shell.Navigation.UICollection.Add(new(UIViewName.DailyRewardsPopUp, nameof(TrialPopUp), ViewType.Popup));
        GoHome(progress, before: () =>
        {
            // Has to happen before the page opens, because opening is the moment when the popup
            // would come by itself.
            if (deferred) HomePage.DeferDailyRewardsUntilNextLevel();
        });
        Assert.Equal(shown, _shell.Navigation.CurrentViewName == UIViewName.DailyRewardsPopUp);
        if (shown) _shell.Back(2);
        Assert.Equal(UIViewName.HomePage, _shell.Navigation.CurrentViewName);

        // What wasn't taken lies in the street.
        _shell.Tap("_gift");
        // Holds in all three rows: the gift in the street opens the popup even where it didn't
        // come by itself.
        Assert.Equal(UIViewName.DailyRewardsPopUp, _shell.Navigation.CurrentViewName);
        _shell.Back(2);
        Assert.Equal(UIViewName.HomePage, _shell.Navigation.CurrentViewName);

        // Midnight passes with the game open.
        _shell.Do(() => DateTimePro.SetServerTime($"{DateTimePro.UtcNowOffset.AddDays(1):o}"), 2);
        // The new day follows the same rule as the first opening. With progress unchanged, 5 is
        // still too few and the deferral still holds, so only the row that saw the popup before
        // sees it again.
        Assert.Equal(shown, _shell.Navigation.CurrentViewName == UIViewName.DailyRewardsPopUp);
    }

    [Fact]
    public void Doors_lead_to_pages_that_are_there_and_open_for_the_player()
    {
        // Two different obstacles are set up: the arena has a page but the player is too low for
        // it, while the online battle is registered under a name that no page has.
        _shell.Navigation.UICollection.Add(new(UIViewName.ArenaHomePage, nameof(TrialPage), ViewType.Page));
        _shell.Navigation.UICollection.Add(new(UIViewName.OnlineBattleHomePage, "NobodyHasBuiltIt", ViewType.Page));
        GoHome(progress: 0);
        // Jumps without animation, so the arena's door is in view by the time of the tap.
        _shell.Do(static () => HomePage.Instance!.ScrollToItemAsync(HomePageItem.Arena, animated: false, default).Go(), 1);
        _shell.Tap("ArenaDoor");
        Assert.Equal(UIViewName.HomePage, _shell.Navigation.CurrentViewName);
        Assert.NotNull(_shell.Seen("_errorScreen"));
        Assert.NotNull(_shell.Seen("_lockPanel"));
        Assert.NotNull(_shell.Seen("_closedPanel"));

        // The wallet changes while the page is open, so the lock has to go without a new
        // navigation. ViewedProfileLevel rises together with XP, so that the jump doesn't leave
        // levels the player has yet to see.
        _shell.Do(() => UserWallet.Instance.SyncWallet(new Dictionary<string, long> { [BankItemId.XP] = 1_000_000, [BankItemId.ViewedProfileLevel] = 1_000_000 }), 5);
        Assert.Null(_shell.Seen("_lockPanel"));
        _shell.Tap("ArenaDoor");
        Assert.Equal(UIViewName.ArenaHomePage, _shell.Navigation.CurrentViewName);
    }

    /// <summary>
    /// The first view is entered from the street and the rest from there. The inbox alone leads
    /// back to the gate, but after the arena it keeps the arena's place. Chapter and shortcut give
    /// that place up, and entering the arena once more after the shortcut wins it back.
    /// </summary>
    [Theory]
    [InlineData(false, UIViewName.ArenaHomePage)]
    [InlineData(false, UIViewName.ArenaHomePage, UIViewName.InboxPage)]
    [InlineData(true, UIViewName.ProfilePage)]
    [InlineData(true, UIViewName.InboxPage)]
    [InlineData(true, UIViewName.ArenaHomePage, UIViewName.ChapterPage)]
    [InlineData(true, UIViewName.ArenaHomePage, UIViewName.ShortcutPage)]
    [InlineData(false, UIViewName.ArenaHomePage, UIViewName.ShortcutPage, UIViewName.ArenaHomePage)]
    public void Who_steps_out_of_a_house_stands_before_it(bool comesByGate, params int[] way)
    {
        foreach (var page in way) _shell.Navigation.UICollection.Add(new(page, nameof(TrialPage), ViewType.Page));
        GoHome(progress: 0);
        // GoHome leaves the player at the gate. Moving him to the event first means that a row
        // expecting the gate can't pass merely because nothing has scrolled.
        _shell.Do(static () => HomePage.Instance!.ScrollToItemAsync(HomePageItem.Event, animated: false, default).Go(), 1);
        _shell.Do(() => _shell.Navigation.NavigateToView(way[0]), 1);
        foreach (var page in way[1..]) _shell.Do(() => _shell.Navigation.NavigateToView(page), 1);
        // Comes home with a cleared stack and not by going back, so the place before the house has
        // to be remembered apart from the stack.
        _shell.Do(() => _shell.Navigation.NavigateToView(UIViewName.HomePage, clearStack: true), 1);
        Assert.Equal(comesByGate, _shell.Ask(static () => HomePage.Instance!.Object.Below<HomePageScrollPanel>()!.IsAtGate));
    }

    /// <summary>Pages have their titles above them, popups have them on their boards, and each text stands once.</summary>
    [Fact]
    public void A_door_is_called_like_the_page_or_popup_behind_it() =>
        Assert.Equal(
            (GalleryStage.Content.DynamicTable["InboxPage_Title"], GalleryStage.Content.StaticTable["AutoWinPopUp_Title"]),
            _shell.Ask(static () => (new DoorTo(UIViewName.InboxPage).Title, new DoorTo(UIViewName.AutoWinPopUp).Title)));

    /// <summary>
    /// Knows nothing but its view number, so the title it gives has to be worked out by Door from
    /// that number.
    /// </summary>
    private sealed class DoorTo(int viewName) : Door
    {
        public override int ViewName => viewName;
    }

    [Fact]
    public void An_egg_left_closed_waits_in_the_street()
    {
        // The chest is added before the page opens and has the id "won", by which it is removed
        // further down.
        GoHome(progress: 0, before: () => UserProfile.Instance.AddChest(new UserChestData("won", [ChestCollection.Instance.Chests![0].Id!])));
        _shell.Tap("_waitingEgg");
        Assert.Equal(UIViewName.EggChestPopUp, _shell.Navigation.CurrentViewName);
        // Waits for the button itself and not for a fixed time, so the length of what plays before
        // it doesn't matter.
        _shell.Until(() => _shell.Seen("_btnSkip") is not null);
        _shell.Tap("_btnSkip");
        // Skipping doesn't use up the egg: it is still in the profile, and so still in the street.
        Assert.NotNull(_shell.Seen("_waitingEgg"));
        _shell.Do(() => UserProfile.Instance.RemoveChest("won"));
        // Sent after the chest is gone. A page that looked again on an earlier message would still
        // find the egg.
        _shell.Do(() => Stage.Current.Messages.Send(new NotifUpdated()));
        Assert.Null(_shell.Seen("_waitingEgg"));
    }

    [Fact]
    public void At_midnight_doors_show_what_the_new_day_brings()
    {
        _shell.Navigation.UICollection.Add(new(UIViewName.ChallengePage, nameof(TrialPage), ViewType.Page));
        GoHome(progress: 0, before: () =>
        {
            (UserWallet.Instance[BankItemId.XP], UserWallet.Instance[BankItemId.ViewedProfileLevel]) = (1_000_000, 1_000_000);
            // Every challenge counts as played 100 times just now, so none has a try left today
            // and the badge has no reason to show until the date changes.
            foreach (var challenge in ChallengeCollection.Instance.Challenges!)
                UserProfile.Instance.UpdateUserChallenge(challenge.Id, new UserChallenge { LastPlayTS = DateTimePro.UnixNow, PlayCount = 100 });
            // GoHome opens the page without a login, so NewDay is told of one by hand.
            NewDay.Instance.OnLoggedIn();
        });
        // Without this check, a badge that was there all along would pass for one brought by the
        // new day.
        Assert.False(IsBadgeShown());
        _shell.Do(() => DateTimePro.SetServerTime($"{DateTimePro.UtcNowOffset.AddDays(1):O}"));
        Assert.True(IsBadgeShown());

        // Single also demands that exactly one door leads to the challenges; none or two would
        // throw.
        bool IsBadgeShown() => _shell.Ask(() => HomePage.Instance!.Object.All<HomeDoor>().Single(static door => door.To.ViewName == UIViewName.ChallengePage).Object.Below<NotifBadge>()!.Object.Active);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void He_first_comes_home_past_what_waits_there_and_a_tap_on_the_way_counts(bool taps)
    {
        _shell.Navigation.UICollection.Add(new(UIViewName.ChallengePage, nameof(TrialPage), ViewType.Page));
        // After 0.35 seconds he is still on his way, which the next line makes sure of. With the
        // usual 2 seconds he would have arrived before the tap.
        GoHome(progress: 0, before: static () => (UserWallet.Instance[BankItemId.XP], UserWallet.Instance[BankItemId.ViewedProfileLevel]) = (1_000_000, 1_000_000), wait: 0.35);
        Assert.False(IsAtGate());
        // Untouched, he has 0.35 + 1.5 = 1.85 seconds in all to reach the gate. With the tap, the
        // walk must give way to the challenge page.
        if (taps) _shell.Tap("ChallengeDoor", 2);
        else _shell.Do(static () => { }, 1.5);
        Assert.Equal((taps ? UIViewName.ChallengePage : UIViewName.HomePage, !taps), (_shell.Navigation.CurrentViewName, IsAtGate()));

        // Gives false when there is no home page, as may be the case once the tap has led to
        // another one.
        bool IsAtGate() => _shell.Ask(static () => HomePage.Instance is { } home && home.Object.Below<HomePageScrollPanel>()!.IsAtGate);
    }

    /// <summary>On the way there lies a challenge, which only invites.</summary>
    [Fact]
    public void The_arrow_leads_to_the_prize_that_it_names()
    {
        foreach (var page in (int[])[UIViewName.ChallengePage, UIViewName.SupplyPage]) _shell.Navigation.UICollection.Add(new(page, nameof(TrialPage), ViewType.Page));
        GoHome(progress: 0, before: static () => (UserWallet.Instance[BankItemId.XP], UserWallet.Instance[BankItemId.ViewedProfileLevel], UserWallet.Instance["OrbFragment-flame"]) = (1_000_000, 1_000_000, 1000));
        _shell.Do(static () => HomePage.Instance!.ScrollToItemAsync(HomePageItem.Arena, animated: false, default).Go(), 1);
        // Read before the tap, because the walk changes where the player stands and with it what
        // the arrow may say.
        var named = _shell.Seen("_txtBack")!.Get<Label>()!.Text;
        _shell.Tap("_btnBack", 3);
        // The door he stands before is the one nearest to the middle of the screen. On a screen
        // 1000 wide the middle is 500, so of doors at 300 and 540 the second wins, with a distance
        // of 40 against 200.
        Assert.Equal(named, _shell.Ask(static () => HomePage.Instance!.Object.All<HomeDoor>().MinBy(static door => Math.Abs(door.Object.ScreenPlace.X - door.Stage.Screen.Width / 2f))!.Title));
    }

    /// <summary>The street may be there before a slow server has told how far he is.</summary>
    [Fact]
    public void An_honour_that_is_near_is_told_as_soon_as_it_is_known()
    {
        // Filled by the callback, since GoHome makes the connection itself and doesn't hand it
        // out.
        HandConnection server = null!;
        GoHome(progress: 0, before: () =>
        {
            server = (HandConnection)IConnection.Instance;
            // The services are logged in by hand, which sends the request for achievements that is
            // left unanswered for now.
            foreach (var service in (IPlayerService[])[AchievementController.Instance, Outlook.Instance]) service.OnLoggedIn();
        });
        Assert.False(_shell.Ask(static () => OverlayScreen.Instance.IsTelling));
        // Takes the first such request and would throw if none had been sent. With 29 of 30
        // battles won, the honour is one step away.
        _shell.Do(() => server.Of(RemoteCalls.GetAchievements.Name)[0].Answer.SetResult(new GetAchievementsResponse { Achievements = [new() { Id = "WinCampaignBattles", Progress = 29, Target = 30 }] }));
        Assert.True(_shell.Ask(static () => OverlayScreen.Instance.IsTelling));
    }

    /// <summary>
    /// The callback comes after the defaults, so it can overwrite any of them and already finds the
    /// connection in place. It comes before the navigation, so the page opens on what it has set.
    /// The wait is the time that passes after all this.
    /// </summary>
    private void GoHome(int progress, Action? before = null, double wait = 2) => _shell.Do(() =>
    {
        // Home asks for the free orbs; who has no session would be sent to sign in.
        GameContext.Instance.Put<IConnection>(new HandConnection());
        UserProfile.Instance.SetState(StorageObjectState.Synced);
        UserWallet.Instance.SetState(StorageObjectState.Synced);
        // The wallet keeps campaign progress as an amount under the campaign's LevelId.
        UserWallet.Instance[Rules.Definitions.LevelCollection.Instance.GetCampaign(0)!.LevelId] = progress;
        // Whoever is new has gifts of his own.
        UserProfile.Instance.RegisteredTS = DateTimePro.UnixNow;
        before?.Invoke();
        _shell.Navigation.StartingViewName = UIViewName.HomePage;
        _shell.Navigation.NavigateToView(UIViewName.HomePage, clearStack: true);
    }, wait);
}
