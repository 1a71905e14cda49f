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

    protected override void PlaceContent(Vector2 room, Vector2 middle)
    {
        foreach (var child in Flowing)
        {
            var size = child.Measure(ShareOf(child, room));
            var free = room - size;
            child.Place(middle + free * new Vector2((Align.X ?? 0.5f) - 0.5f, (Align.Y ?? 0.5f) - 0.5f), size);
        }
    }
}
