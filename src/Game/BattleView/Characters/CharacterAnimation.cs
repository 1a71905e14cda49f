namespace Cowbell.Game.BattleView.Characters;

/// <summary>How a fighter does one kind of thing: the motion, and what may follow it.</summary>
/// <param name="Motion">A motion of the library.</param>
public sealed record CharacterAnimation(string Motion)
{
    /// <summary>Seconds after which it counts as finished, drawn anew each time; for motions that go round.</summary>
    public (float Least, float Most)? DurationRange { get; init; }

    /// <summary>One of these follows; none ends the chain.</summary>
    public IReadOnlyList<AnimationType> NextStates { get; init; } = [AnimationType.Idle];

    /// <summary>What follows this time.</summary>
    public AnimationType NextType => NextStates.Count == 0 ? AnimationType.None : NextStates[Stage.Current.Dice.Next(NextStates.Count)];
}
