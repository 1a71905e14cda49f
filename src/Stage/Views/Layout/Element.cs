using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// A rectangle of the interface. It is as large as somebody wrote, as what is left, or as its content, and it turns and grows
/// about its middle, which is also where its own units begin.
/// </summary>
public abstract partial class Element : Component
{
    /// <summary>Distance from an edge of the parent. Whoever names one is placed by its edges and takes no room in the parent.</summary>
    public float? Left { get; set; }

    /// <inheritdoc cref="Left"/>
    public float? Right { get; set; }

    /// <inheritdoc cref="Left"/>
    public float? Top { get; set; }

    /// <inheritdoc cref="Left"/>
    public float? Bottom { get; set; }

    public Length Width { get; set; }

    public Length Height { get; set; }

    /// <summary>Moves it afterwards; no neighbour makes room for it.</summary>
    public float X { get; set; }

    /// <inheritdoc cref="X"/>
    public float Y { get; set; }

    public Edges Pad { get; set; }

    public Align Align { get; set; }

    /// <summary>How large it was made, in units. After changes ask <see cref="Rebuild"/> first.</summary>
    public Vector2 Size { get; private set; }

    /// <summary>Its rectangle in its own units.</summary>
    public SKRect Area => new(-Size.X / 2, -Size.Y / 2, Size.X / 2, Size.Y / 2);

    /// <summary>The size that its container counted on.</summary>
    internal Vector2 Wanted;

    private bool ByEdges => Left != null || Right != null || Top != null || Bottom != null;

    /// <summary>The element of an object, or null.</summary>
    public static Element? Of(SceneObject thing)
    {
        var components = thing.Components;
        return components.Count > 0 && components[0] is Element first ? first : thing.Get<Element>();
    }

    /// <summary>Gives it and its children their places at once, for code that asks where they are before the next frame.</summary>
    public void Rebuild() => Object.Above<Canvas>()?.LayOut();

    /// <summary>The size it wants. `given` is what its container decided, NaN where it left that open.</summary>
    internal Vector2 Measure(Vector2 given)
    {
        if (float.IsNaN(given.X) && Width.Units is { } width) given.X = width;
        if (float.IsNaN(given.Y) && Height.Units is { } height) given.Y = height;
        if (!float.IsNaN(given.X) && !float.IsNaN(given.Y)) return given;
        var content = MeasureContent(given - Pad.Size) + Pad.Size;
        return new Vector2(float.IsNaN(given.X) ? content.X : given.X, float.IsNaN(given.Y) ? content.Y : given.Y);
    }

    /// <summary>Puts it somewhere in its parent's units, and everything below it.</summary>
    internal void Place(Vector2 middle, Vector2 size)
    {
        Size = size;
        Object.Origin = middle + new Vector2(X, Y);
        var children = Object.Children;
        for (var i = 0; i < children.Count; i++)
            if (children[i].Shown && Of(children[i]) is { ByEdges: true } child) child.PlaceByEdges(size, Shift);
        PlaceContent(size - Pad.Size, Pad.Shift + Shift);
    }

    /// <summary>Moves all that lies on it.</summary>
    private protected virtual Vector2 Shift => Vector2.Zero;

    /// <summary>How large the content is in a room whose sides may be NaN, that is: open.</summary>
    protected abstract Vector2 MeasureContent(Vector2 room);

    /// <summary>Gives the children in the flow their places, in a room around a middle: on each other, unless a container knows better.</summary>
    protected virtual void PlaceContent(Vector2 room, Vector2 middle)
    {
        foreach (var child in Flowing)
        {
            var size = child.Measure(ShareOf(child, room));
            var free = room - size;
            child.Place(middle + free * new Vector2((Align.X ?? 0.5f) - 0.5f, (Align.Y ?? 0.5f) - 0.5f), size);
        }
    }

    /// <summary>The children that their container places.</summary>
    private protected Flow Flowing => new(Object.Children);

    /// <summary>What a child gets along each side if it asks for a share of the whole room.</summary>
    private protected static Vector2 ShareOf(Element child, Vector2 room) =>
        new(child.Width.Share > 0 ? room.X : float.NaN, child.Height.Share > 0 ? room.Y : float.NaN);

    private void PlaceByEdges(Vector2 room, Vector2 shift)
    {
        var size = Measure(new Vector2(Stretch(room.X, Left, Right, Width), Stretch(room.Y, Top, Bottom, Height)));
        Place(shift + new Vector2(Middle(room.X, Left, Right, size.X), Middle(room.Y, Top, Bottom, size.Y)), size);
    }

    private static float Stretch(float room, float? near, float? far, Length wanted) =>
        (near != null && far != null && wanted.Units == null) || wanted.Share > 0 ? room - (near ?? 0) - (far ?? 0) : float.NaN;

    private static float Middle(float room, float? near, float? far, float size) =>
        near != null && far != null ? (near.Value - far.Value) / 2
        : near != null ? near.Value + (size - room) / 2
        : far != null ? (room - size) / 2 - far.Value
        : 0;

    /// <summary>Walks through the children in the flow without allocating.</summary>
    private protected struct Flow(IReadOnlyList<SceneObject> children)
    {
        private int _next;

        public Element Current { get; private set; } = null!;

        public readonly Flow GetEnumerator() => this;

        public bool MoveNext()
        {
            while (_next < children.Count)
            {
                var thing = children[_next++];
                if (!thing.Shown || Of(thing) is not { ByEdges: false } child) continue;
                Current = child;
                return true;
            }
            return false;
        }
    }
}
