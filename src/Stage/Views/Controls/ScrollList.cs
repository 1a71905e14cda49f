using System.Numerics;

namespace Cowbell;

/// <summary>
/// A long list of like things. Only those in sight exist; they are used again and again, so filling one must set everything in it.
/// </summary>
public sealed class ScrollList : Scroll
{
    private readonly Dictionary<int, SceneObject> _rows = [];
    private readonly Stack<SceneObject> _spare = new();
    private Func<SceneObject>? _make;
    private Action<SceneObject, int>? _fill;

    /// <summary>How large each is.</summary>
    public Vector2 Item { get; set; }

    public Vector2 Gap { get; set; }

    /// <summary>How many stand beside each other.</summary>
    public int Columns { get; set; } = 1;

    public int Count { get; private set; }

    /// <summary>Shows so many things, each as a view of a class.</summary>
    public void Fill<T>(int count, Action<T, int> set) where T : Component
    {
        Clear();
        _make = () => Stage.Views.Make<T>(Object).Object;
        _fill = (row, index) => set(row.Get<T>()!, index);
        Resize(count);
    }

    /// <summary>Things were added or taken away; those in sight are filled again.</summary>
    public void Resize(int count)
    {
        Count = count;
        if (Size == Vector2.Zero) Rebuild();
        Content = ContentSize(Size);
        foreach (var index in _rows.Keys.Where(index => index >= count).ToArray()) PutAway(index);
        Refresh();
        Supply();
    }

    /// <summary>Fills those in sight again.</summary>
    public void Refresh()
    {
        foreach (var (index, row) in _rows.ToArray()) _fill!(row, index);
    }

    /// <summary>The object that shows a thing, or null while that is out of sight.</summary>
    [Kept("Tests look where a row lies.")]
    public SceneObject? RowOf(int index) => _rows.GetValueOrDefault(index);

    /// <summary>Scrolls until a thing lies in the middle, as far as there is room.</summary>
    public Tween Center(int index, double seconds = 0.25) =>
        Travel(BeginOf(index) + (Item[Along] - (Size - Pad.Size)[Along]) / 2, seconds);

    // Before the layout, so that new ones have started when they are seen.
    protected override void LateUpdate() => Supply();

    protected override void PlaceContent(Vector2 room, Vector2 middle)
    {
        Content = ContentSize(room);
        foreach (var (index, row) in _rows)
        {
            var place = PlaceOf(room, middle, BeginOf(index), Item);
            var beside = index % Columns;
            place[1 - Along] += ((Columns - 1) / 2f - beside) * (Item + Gap)[1 - Along] * (Axis == Axis.Down ? 1 : -1);
            Of(row)!.Place(place, Item);
        }
    }

    private float BeginOf(int index) => index / Columns * (Item + Gap)[Along];

    private protected override Vector2 ContentSize(Vector2 room)
    {
        var lines = (Count + Columns - 1) / Columns;
        var size = Vector2.Zero;
        size[Along] = Math.Max(0, lines * (Item + Gap)[Along] - Gap[Along]);
        size[1 - Along] = Columns * (Item + Gap)[1 - Along] - Gap[1 - Along];
        return size;
    }

    /// <summary>Sees to it that exactly those in sight are there, and one line more at either end for what sticks out.</summary>
    private void Supply()
    {
        if (_fill == null || Size == Vector2.Zero) return;
        var step = (Item + Gap)[Along];
        var first = Math.Max(0, (int)(Position / step) - 1) * Columns;
        var end = Math.Min(Count, ((int)((Position + Size[Along]) / step) + 2) * Columns);
        foreach (var index in _rows.Keys)
            if (index < first || index >= end) PutAway(index);
        for (var index = first; index < end; index++)
        {
            if (_rows.ContainsKey(index)) continue;
            var row = _spare.TryPop(out var used) ? used : _make!();
            _rows[index] = row;
            row.Shown = true;
            _fill(row, index);
        }
    }

    private void PutAway(int index)
    {
        if (!_rows.Remove(index, out var row)) return;
        row.Shown = false;
        _spare.Push(row);
    }

    private void Clear()
    {
        foreach (var row in _rows.Values.Concat(_spare)) row.Destroy();
        _rows.Clear();
        _spare.Clear();
    }
}
