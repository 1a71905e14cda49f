/*
 * Shows either the page of challenges or the levels of one of them, over the page from HudScene.
 * Build first writes friends, viewed tutorials and plays into the shared profile, and only then
 * navigates, since the pages are to find that state. The challenge used is the first one active
 * today, so the scene needs at least one.
 */
using Cowbell.Game.Pages.Challenges;
using Cowbell.Rules.Levels;

namespace Cowbell.Workshop.Gallery;

/// <summary>The challenges of a day and their levels, with little and with much behind one.</summary>
internal sealed class ChallengeScene : GalleryScene
{
    public override string Name => "challenges";

    public override IReadOnlyList<string> Variants => ["today", "spent", "first-visit", "levels", "levels-won", "levels-spent", "levels-shut", "levels-first-visit"];

    public override double PictureAfter => 2;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        foreach (var friend in (string[])["Onagar", "Dog", "Goat", "Fox"]) UserCharacterCollection.Instance.AddCharacter(friend, userInteracted: true);
        var profile = UserProfile.Instance;
        // Covers first-visit and levels-first-visit, which alone leave both tutorials unmarked
        // here.
        if (!variant.EndsWith("first-visit", StringComparison.Ordinal))
        {
            profile.SetViewedTutorial(TutorialType.ChallengeTutorial);
            profile.SetViewedTutorial(TutorialType.ChallengeLevelTutorial);
        }
        var today = ChallengeCollection.Instance.Challenges!.First(static challenge => challenge.IsChallengeActive());
        // On Fridays all of them are open.
        if (variant == "levels-shut") today = new ChallengeData { Id = today.Id, Icon = today.Icon, Levels = today.Levels, ActiveDays = [DateTimePro.ZoneNow.AddDays(1).DayOfWeek] };
        // The copy made for levels-shut keeps the Id, so the plays are booked on the same
        // challenge. Both spent variants count 3 plays, the others 1.
        profile.UpdateUserChallenge(today.Id, new UserChallenge { LastPlayTS = DateTimePro.UnixNow, PlayCount = variant.EndsWith("spent", StringComparison.Ordinal) ? 3 : 1 });
        if (!variant.StartsWith("levels", StringComparison.Ordinal))
        {
            NavigationController.Instance.NavigateToView(UIViewName.ChallengePage);
            return;
        }
        var won = variant == "levels" ? 2 : variant == "levels-won" ? 5 : 0;
        UserWallet.Instance[today.LevelId] = won;
        // Stars alternate from level 0 on: five won levels get 3, 2, 3, 2, 3. With none won the
        // loop does nothing.
        for (var level = 0; level < won; level++) profile.SetLevelStarCount(today.Id, level, 3 - level % 2);
        NavigationController.Instance.NavigateToView(UIViewName.ChallengeLevelPage, today);
    }
}
