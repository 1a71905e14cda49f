using System.Numerics;
using Cowbell.Rules.Definitions.Statuses;
using Newtonsoft.Json;

namespace Cowbell.Game.BattleAnimation.Cards;

/// <summary>How something gets from him to whoever it is meant for. Times are seconds, lengths are units of the board.</summary>
public sealed record Flight
{
    /// <summary>`weapon` for what he holds, or a picture.</summary>
    public string? Thing { get; init; }

    /// <summary>Lightning instead of a thing.</summary>
    public BoltStyle? Bolt { get; init; }

    /// <summary>A slot of his drawing that reaches there itself and comes back: the <see cref="Thing"/> is how it looks then.</summary>
    public string? Limb { get; init; }

    /// <summary>How far a limb brings along whoever it hits.</summary>
    public float Pulls { get; init; }

    /// <summary>A bone or a place of his drawing from which it leaves, such as `muzzle`, or `sky`; else what he holds.</summary>
    public string? From { get; init; }

    /// <summary>A bone of whoever it is meant for, `ground` for his feet, or `sky`; else his middle.</summary>
    public string? To { get; init; }

    /// <summary>How far beside that it arrives.</summary>
    [JsonConverter(typeof(PairConverter))]
    public Vector2 Beside { get; init; }

    /// <summary>The slot of the other side on whose ground it lands; for a <see cref="CardStep.Hit"/> whoever stands there, and the ground only where that is nobody.</summary>
    public int? Slot { get; init; }

    /// <summary>One for each who is touched, instead of one for the first.</summary>
    public bool Each { get; init; }

    /// <summary>One for all: it goes from each who is touched to whoever is next, so many seconds away.</summary>
    public float Chain { get; init; }

    /// <summary>No more than so many fly, or are visited; whoever gets none shares his nearest neighbour's.</summary>
    public int Most { get; init; } = int.MaxValue;

    /// <summary>It goes up out of sight, and comes down on whoever it is meant for.</summary>
    public bool Sky { get; init; }

    /// <summary>It comes back to his hand, on the other side of the straight way.</summary>
    public bool Back { get; init; }

    /// <summary>Time on its way; as long again on its way back.</summary>
    public float Duration { get; init; } = 0.38f;

    /// <summary>How far it gets in a second, if whoever stands farther away is hit later; the time above is then the least.</summary>
    public float Speed { get; init; }

    /// <summary>Time for which it lies there before it goes off.</summary>
    public float Fuse { get; init; }

    /// <summary>Time for which it stays where it has hit before it turns back.</summary>
    public float ImpactPause { get; init; }

    /// <summary>Time for which it sticks in whoever it hits; then it is gone.</summary>
    public float Sticks { get; init; }

    /// <summary>It stays where it has landed for as long as he has this status; one that ends takes one of them with it.</summary>
    public StatusType? Lies { get; init; }

    /// <summary>How high the middle of its path lies above the straight way.</summary>
    public float ArcHeight { get; init; } = 90;

    /// <summary>Where on its way it is highest: 0 near him, 1 near the goal.</summary>
    public float ApexPosition { get; init; } = 0.5f;

    /// <summary>How it gets on along its path.</summary>
    public Ease Progress { get; init; }

    /// <summary>How often it turns round.</summary>
    public float Turns { get; init; } = 2;

    /// <summary>The angle of its tip in the drawing, if it flies with that ahead instead of turning.</summary>
    public float? Tip { get; init; }

    /// <summary>How large a picture is, and how much it grows on its way.</summary>
    public float Size { get; init; } = 0.5f;

    /// <inheritdoc cref="Size"/>
    public float Growth { get; init; } = 1;

    /// <summary>The marker at which he catches it again. He stands still at `Wait` until it comes.</summary>
    public string? Caught { get; init; }

    /// <summary>Heard when he catches it again.</summary>
    public string? CatchSound { get; init; }

    /// <summary>Where it is when a share of its time has passed. After the end it goes on along the same curve.</summary>
    public Vector2 EvaluatePosition(Vector2 from, Vector2 to, float time)
    {
        var t = time > 1 ? time : Progress.At(time);
        var middle = Vector2.Lerp(from, to, ApexPosition) - new Vector2(0, 2 * ArcHeight);
        return Vector2.Lerp(Vector2.Lerp(from, middle, t), Vector2.Lerp(middle, to, t), t);
    }

    public float EvaluateAngle(float start, float time) => start + 360 * Turns * time;
}
