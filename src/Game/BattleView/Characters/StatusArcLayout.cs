using System.Numerics;

namespace Cowbell.Game.BattleView.Characters;

/// <summary>A shallow arc over the middle of the bars.</summary>
public sealed class StatusArcLayout
{
    /// <summary>So many icons fit above the bars.</summary>
    public const int Capacity = 4;

    private const float ItemSize = 56, Spacing = -2, Radius = 300, ItemTilt = 0.5f;

    /// <summary>How an arc of so many icons lies: the angle from one to the next, and how high it rises.</summary>
    public readonly record struct ArcFrame(float Step, float Sag);

    public ArcFrame CreateFrame(int count)
    {
        const float step = (ItemSize + Spacing) / Radius;
        var half = step * (count - 1) / 2;
        return new ArcFrame(step, Radius * (1 - MathF.Cos(half)));
    }

    /// <summary>Where the middle of one of several icons lies, and how far it leans.</summary>
    public (Vector2 Place, float Tilt) Evaluate(ArcFrame frame, int count, int index)
    {
        var angle = frame.Step * ((count - 1) / 2f - index);
        var place = new Vector2(Radius * MathF.Sin(angle), Radius * (1 - MathF.Cos(angle)) - frame.Sag);
        return (place, angle * 180 / MathF.PI * ItemTilt);
    }
}
