namespace Cowbell.Game.Pages.Challenges;

/// <summary>The archery stand. Its badge counts the challenges that can be played today.</summary>
internal sealed class ChallengeDoor : Door
{
    public override int ViewName => UIViewName.ChallengePage;

    public override int UnlockLevel => ChallengeCollection.Instance.UnlockLevel;

    public override Badge Badge => ChallengeCollection.Instance.GetPlayableChallengesCount();
}
