using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleAnimation.Cards;

/// <summary>How a card is played on the screen: what its owner's body does, and what happens at each moment of that.</summary>
public sealed record CardMotion
{
    /// <summary>A motion of the library. Its markers are the moments.</summary>
    public string Motion { get; init; } = "";

    public Course Goes { get; init; }

    /// <summary>A bone that is drawn towards the first who is hit, such as `arm_near_hand`: a thrust that doesn't miss, a gun that points at him.</summary>
    public string? Aims { get; init; }

    public IReadOnlyList<CardStep> Steps { get; init; } = [];

    /// <summary>What is in his hand meanwhile: another drawing of his weapon (`rocket`), his second one (`weapon.second`), or any picture.</summary>
    public string? Holds { get; init; }

    /// <summary>He stays in the pose, and comes back to it from everything else, for as long as he has this status.</summary>
    public StatusType? Keeps { get; init; }

    /// <summary>What he does instead when the card hits only one: three blows look silly where one lands.</summary>
    public CardMotion? Alone { get; init; }
}

/// <summary>Where a burst is seen: on him, amidst everybody of a side who stands, or above the foes at the upper edge of the screen.</summary>
public enum BurstPlace { Self, Team, Foes, Sky }

/// <summary>Where somebody goes who plays a card.</summary>
public enum Course
{
    Stays,

    /// <summary>To whoever is hit; with several blows from one to the next.</summary>
    ToTarget,

    /// <summary>Through all who are hit, beyond the last of them and back. Each is hit as he passes: at the moment `Pass`.</summary>
    ThroughRow,
}

/// <summary>Something that happens while a card is played.</summary>
public sealed record CardStep
{
    public const string Pass = "Pass";

    /// <summary>The marker at which it begins.</summary>
    public string At { get; init; } = "Fire";

    /// <summary>Seconds that it comes after the marker.</summary>
    public double After { get; init; }

    /// <summary>Which of the card's hits it brings, from 1 on; 0 for none, and nothing for all that the card does.</summary>
    public int? Hit { get; init; }

    /// <summary>The kinds of changes that it brings; nothing for all that a card does to people.</summary>
    public IReadOnlyList<ChangeType> Shows { get; init; } = [];

    /// <summary>Something that has to get there first.</summary>
    public Flight? Flight { get; init; }

    /// <summary>A motion into which everybody is forced whom the card hits: held, lifted, thrown.</summary>
    public string? Forces { get; init; }

    /// <summary>Only who gets this status reacts to it and keeps something of it; nothing for everybody whom it hits.</summary>
    public StatusType? Marks { get; init; }

    /// <summary>What whoever it hits does instead of only flinching.</summary>
    public string? Reacts { get; init; }

    /// <summary>What it leaves on whoever it hits.</summary>
    public Keepsake? Leaves { get; init; }

    /// <summary>How whoever it hits looks for a moment: `xray`, `pale`.</summary>
    public string? Looks { get; init; }

    /// <summary>Seen on whoever it protects, instead of a shield.</summary>
    public string? Guard { get; init; }

    /// <summary>Seen on everybody whom it hits.</summary>
    public string? Effect { get; init; }

    /// <summary>That is so large that whoever it hits has no bars before it.</summary>
    public bool Covers { get; init; }

    /// <summary>Heard when it hits.</summary>
    public string? Sound { get; init; }

    /// <summary>Seen where something lands; where nothing flies, at a place of his choice.</summary>
    public string? Burst { get; init; }

    public BurstPlace BurstAt { get; init; }

    /// <summary>Where on himself, and it goes along with him: a bone or a place of his drawing; nothing for his middle.</summary>
    public string? On { get; init; }

    public string? BurstSound { get; init; }

    /// <summary>How hard it hits, from 1 to 3: a pause, a shake, a rumble.</summary>
    public int Weight { get; init; } = 1;
}
