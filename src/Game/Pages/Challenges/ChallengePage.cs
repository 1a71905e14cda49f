/*
 * Fills the row with the challenges that are active today in front, and does so again when news
 * comes on a later day than the one noted in _day.
 */
using Cowbell.Game.Tutorial;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Challenges;

/// <summary>The lane where each challenge has its stall. Today's stand first.</summary>
public sealed class ChallengePage : UIView
{
    private Row _challengeLayout = null!;
    private DateTimeOffset _day;

    public override void Init()
    {
        ShowChallenges();
        ShowTutorial().Go();
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<NotifUpdated>(_ =>
        {
            if (_day != DateTimePro.Today) ShowChallenges();
        });
    }

    private void ShowChallenges()
    {
        _day = DateTimePro.Today;
        // True sorts above false when descending, and the sort is stable, so within the active and
        // the inactive ones the collection's order stays.
        _challengeLayout.Fill<ChallengeItem, ChallengeData>((ChallengeCollection.Instance.Challenges ?? []).OrderByDescending(static challenge => challenge.IsChallengeActive()),
            static (item, challenge) => item.SetItemData(challenge));
    }

    private Task ShowTutorial() => Introductions.TellOnce(TutorialType.ChallengeTutorial, this, "Goat", DynamicTexts.GetText("ChallengeTutorial1"), onRight: true);
}
