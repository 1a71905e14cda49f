using Cowbell.Game.App.Hud;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Profile;
using Cowbell.Rules.Levels;
using Newtonsoft.Json;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>What a player is shown at home once he has come far enough for it, and has all lessons of the tale behind him.</summary>
internal static class HomeTours
{
    /// <summary>For so many levels of the commander a door has just opened.</summary>
    private const int NewsFor = 2;

    /// <summary>The next one, or null.</summary>
    public static int? Due
    {
        get
        {
            if (TutorialCollection.Instance is not { ShowTutorials: true } lessons) return null;
            // That is only a word, and soon no news any more. Whoever has been there knows.
            var opensAt = ChallengeCollection.Instance.UnlockLevel;
            if (!ProfileLevel.Reaches(opensAt + NewsFor) && !UserProfile.Instance.IsTutorialViewed(TutorialType.ChallengeTutorial) && IsDue(TutorialType.ChallengesOpen, opensAt) is { } news) return news;
            if (!lessons.AreOver(HomePage.CurrentCampaignLevel)) return null;
            // When the next chapter has just opened he goes there.
            var won = HomePage.CurrentCampaignLevel;
            if (won == CampaignData.LevelsPerChapter) return null;
            // Before the first chief he has other things in mind.
            return (won < CampaignData.LevelsPerChapter ? null : IsDue(TutorialType.ProfileTutorial, ProfileDefinition.Instance.TutorialLevel)) ?? IsDue(TutorialType.BlitzTutorial, BlitzDefinition.Instance.UnlockLevel)
                ?? IsDue(TutorialType.ArenaTutorial, ArenaDefinition.Instance.UnlockLevel);
        }
    }

    /// <summary>The player has come to a page. Whoever found a house by himself isn't led there any more.</summary>
    public static void Note(UIView page)
    {
        int? tour = page.ViewName switch { UIViewName.BlitzHomePage => TutorialType.BlitzTutorial, UIViewName.ArenaHomePage => TutorialType.ArenaTutorial, UIViewName.AchievementPage => TutorialType.Honours, _ => null };
        if (!TutorialCollection.Instance.ShowTutorials || TutorialController.Instance.IsBusy || TutorialController.Instance.IsTouring(page.ViewName)) return;
        if (tour is { } seen && !UserProfile.Instance.IsTutorialViewed(seen)) TutorialController.Instance.SetViewed(seen);
        // His name is a matter for the moment when he looks at it.
        if (page is ProfilePage { DataOrDefault: null }) TutorialController.Instance.ExecuteFeatureTutorialAsync(TutorialType.ProfileTutorial, page.Showing).Go();
    }

    private static int? IsDue(int tour, int level) => ProfileLevel.Reaches(level) && !UserProfile.Instance.IsTutorialViewed(tour) ? tour : null;
}

/// <summary>Who the player is stands somewhere. Whoever is still called as the server called him may choose a name; only without any he has to.</summary>
public sealed class ProfileTutorial : TutorialBase
{
    private static string Speaker => ProfileDefinition.Instance.TutorialCharacterId;

    /// <summary>The player goes on only with a name of his own.</summary>
    public bool IsRenameRequired { get; private set; }

    protected override async Task ShowTutorialTask()
    {
        await Invite(static _ => HudController.Instance.ProfileButton, UIViewName.ProfilePage, DynamicTexts.GetText("Tutorial_Profile_Intro"), Speaker);
        await ComeTo<ProfilePage>(static _ => ProfileController.Instance.IsInitialized);
        if (ProfileController.Instance.Self is not { RenameCount: 0 } || !Navigation.CanOpen(UIViewName.ChangeDisplayNamePopUp)) return;
        IsRenameRequired = string.IsNullOrWhiteSpace(GameServerManager.Instance.User?.DisplayName);
        if (!IsRenameRequired)
        {
            using var arrow = HandController.Instance.ShowArrow(ProfilePage.Instance!.RenameButton);
            // The photo below shows his friends.
            await Remark(Speaker, DynamicTexts.GetText("Tutorial_Profile_Rename"), inSky: true);
            return;
        }
        await Lead(static () => IsReached(UIViewName.ChangeDisplayNamePopUp), At<ProfilePage>(static page => page.RenameButton, DynamicTexts.GetText("Tutorial_Profile_Rename"), speaker: Speaker));
        await Frames.Until(static () => !IsReached(UIViewName.ChangeDisplayNamePopUp), Running);
        if (IsRenameRequired && !UserProfile.Instance.IsTutorialViewed(TutorialType.ProfileTutorial)) throw new LessonLeftException("The player has no name yet.");
    }
}

/// <summary>Somebody invites the player to a house that has just opened, and says inside what happens there.</summary>
public abstract class HouseTutorial : TutorialBase
{
    protected abstract string Host { get; }

    protected abstract HomePageItem House { get; }

    public abstract int Inside { get; }

    protected abstract string Invitation { get; }

    protected abstract string[] Story { get; }

    protected override async Task ShowTutorialTask()
    {
        await ShowHouse(House);
        await Invite(home => home.ButtonTo(Inside), Inside, Invitation, Host);
        await Come(() => IsViewReady(Navigation.FindViewInStack(Inside)), () => IsReached(Inside));
        foreach (var line in Story) await Tell(Host, line);
    }
}

/// <summary>The tournaments.</summary>
public sealed class BlitzTutorial : HouseTutorial
{
    [JsonProperty] public string BlitzTutorialCharacterId { get; set; } = "Onagar";

    protected override string Host => BlitzTutorialCharacterId;
    protected override HomePageItem House => HomePageItem.Blitz;
    public override int Inside => UIViewName.BlitzHomePage;
    protected override string Invitation => DynamicTexts.GetText("Tutorial_Blitz_Intro");
    protected override string[] Story => [DynamicTexts.GetText("Tutorial_Blitz_Events"), DynamicTexts.GetText("Tutorial_Blitz_Rewards")];
}

/// <summary>The ladder on which places are won from others.</summary>
public sealed class ArenaTutorial : HouseTutorial
{
    protected override string Host => ArenaDefinition.Instance.TutorialCharacterId;
    protected override HomePageItem House => HomePageItem.Arena;
    public override int Inside => UIViewName.ArenaHomePage;
    protected override string Invitation => DynamicTexts.GetText("Tutorial_Arena_Intro");
    protected override string[] Story => [DynamicTexts.GetText("Tutorial_Arena_Overview")];
}
