using System.Numerics;

namespace Cowbell;

/// <summary>Lays its children on each other, in the middle unless it says otherwise.</summary>
public class Box : Element
{
    protected override Vector2 MeasureContent(Vector2 room)
    {
        var largest = Vector2.Zero;
        foreach (var child in Flowing) largest = Vector2.Max(largest, child.Measure(ShareOf(child, room)));
        return largest;
    }
}
