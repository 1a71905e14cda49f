using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;
using Cowbell.Workshop;
using static Cowbell.Journeys.Tests.Learner;

namespace Cowbell.Journeys.Tests;

/// <summary>What home shows to whoever has come far.</summary>
public sealed class TourTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-tours-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>He was invited to his own page, and went into the arena: later he was led there as if he had never seen it.</summary>
    [Fact]
    public void Who_finds_a_house_while_he_is_invited_elsewhere_isnt_led_there_any_more()
    {
        using var game = Return(_folder.FullName, 18, [], new() { ["XP"] = 20_000, ["ViewedProfileLevel"] = 60 });
        Follow(game, static () => IsAt(UIViewName.DailyRewardsPopUp));
        game.Ask(static () => { Pause.Instance.Begin(); return true; });
        game.Advance(1);
        game.Tap("_btnClose");
        game.Until(static () => Pupil.FindPointer() is not null);
        game.Ask(static () => { Door.To(UIViewName.ArenaHomePage).Enter(); return true; });
        game.Until(static () => UserProfile.Instance.IsTutorialViewed(TutorialType.ArenaTutorial));
        Assert.False(game.Ask(static () => UserProfile.Instance.IsTutorialViewed(TutorialType.ProfileTutorial)));
        game.Advance(2);
    }

    /// <summary>He had looked at his honours before there were any to take.</summary>
    [Fact]
    public void Who_has_seen_his_honours_isnt_led_there_any_more()
    {
        using var game = Return(_folder.FullName, 4, [], []);
        game.Advance(2);
        game.Ask(static () => { Door.To(UIViewName.AchievementPage).Enter(); return true; });
        game.Until(static () => UserProfile.Instance.IsTutorialViewed(TutorialType.Honours));
    }

    [Fact]
    public void At_home_he_gets_his_gifts_then_a_name_and_then_is_led_into_the_new_houses_one_after_each_fight()
    {
        using var game = Return(_folder.FullName, 18, [], new() { ["XP"] = 20_000, ["ViewedProfileLevel"] = 60 });
        Visit(UIViewName.DailyRewardsPopUp);
        game.Advance(1);
        game.Tap("_btnClose");
        game.Advance(2);
        // That was enough until his next fight, however often he comes home.
        Leave(hasFought: false);
        game.Advance(5);
        Assert.Equal((UIViewName.HomePage, false), game.Ask(static () => (NavigationController.Instance.CurrentViewName, TutorialController.Instance.IsBusy)));

        Leave();
        Visit(UIViewName.ChangeDisplayNamePopUp);
        // He has a name already, if only the server's: whether he wants another is his business.
        game.Tap("_btnClose");
        game.Until(static () => UserProfile.Instance.IsTutorialViewed(TutorialType.ProfileTutorial) && IsAt(UIViewName.ProfilePage));
        game.Advance(1);
        game.Tap("_rename");
        game.Until(static () => IsAt(UIViewName.ChangeDisplayNamePopUp));
        game.Ask(static () => NavigationController.Instance.CurrentView!.Object.Below<TextField>()!.Text = "Goli");
        game.Advance(1);
        game.Tap("_btnSave");
        game.Until(static () => IsAt(UIViewName.ProfilePage));
        Assert.Equal("Goli", game.Ask(static () => GameServerManager.Instance.User!.DisplayName));

        // After a tour he has a pause without.
        Leave();
        game.Advance(5);
        Assert.Equal((UIViewName.HomePage, true), game.Ask(static () => (NavigationController.Instance.CurrentViewName, Pupil.FindPointer() is null)));
        Leave();
        TurnAway();
        Visit(UIViewName.BlitzHomePage);
        Follow(game, static () => UserProfile.Instance.IsTutorialViewed(TutorialType.BlitzTutorial));
        Leave();
        Leave();
        Visit(UIViewName.ArenaHomePage);
        Follow(game, static () => UserProfile.Instance.IsTutorialViewed(TutorialType.ArenaTutorial));
        game.Until(static () => NavigationController.Instance.CanNavigationBack && !TutorialController.Instance.IsBusy);

        // An invitation keeps him from nothing: he goes through another door, and is asked again two fights later.
        void TurnAway()
        {
            game.Until(static () => Pupil.FindPointer() is not null);
            game.Tap("CharactersDoor");
            game.Until(static () => IsAt(UIViewName.CharactersPage));
            Leave();
            Leave();
        }

        void Visit(int view) => Follow(game, () => IsAt(view));

        void Leave(bool hasFought = true)
        {
            if (game.Ask(static () => IsAt(UIViewName.HomePage)))
            {
                game.Advance(1);
                game.Tap("CharactersDoor");
                game.Until(static () => IsAt(UIViewName.CharactersPage));
            }
            if (hasFought) game.Ask(static () => { Pause.Instance.Begin(); return true; });
            game.Advance(1);
            game.Tap("_btnHome");
        }
    }
}
