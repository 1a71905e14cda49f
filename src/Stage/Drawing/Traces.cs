using System.Runtime.InteropServices;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// What a frame drew, and where: compared with the frame before it tells which parts of the window look different now,
/// whoever changed them in whatever way.
/// </summary>
internal sealed class Traces
{
    private const int MostPieces = 16;

    /// <summary>Each piece takes as long as so many pixels more.</summary>
    private const long PriceOfPiece = 25_000;

    private readonly List<SKRectI> _changed = [];
    private List<Trace> _now = [], _before = [];
    private Component? _who;
    private ulong _sum;
    private SKRectI _area, _ground;

    /// <summary>All that one component drew before its children, or after them.</summary>
    private readonly record struct Trace(Component Who, ulong Sum, SKRectI Area);

    /// <summary>The parts of the window that look different now.</summary>
    public IReadOnlyList<SKRectI> Changed => _changed;

    /// <summary>Who looks different now, or is gone; once for each picture that changed.</summary>
    public List<Component> Changers { get; } = [];

    /// <summary>Whether only such things have moved as do so for ever, by themselves.</summary>
    public bool Calm { get; private set; }

    /// <summary>Whether there is a frame before this one to compare it with.</summary>
    public bool Known { get; private set; }

    /// <summary>All that was drawn since somebody's turn began, as a number.</summary>
    public ulong Sum => _sum;

    /// <summary>A number that is another one for other values.</summary>
    public static long SumOf<T>(ReadOnlySpan<T> values) where T : unmanaged
    {
        var sum = 0x9E3779B97F4A7C15UL;
        foreach (var part in MemoryMarshal.Cast<T, uint>(values)) sum = Mix(sum, part);
        return (long)sum;
    }

    /// <summary>A new frame begins.</summary>
    public void Begin()
    {
        (_before, _now) = (_now, _before);
        _now.Clear();
        _ground = default;
    }

    /// <summary>Nobody kept account of the frames since.</summary>
    public void Forget()
    {
        _now.Clear();
        Changers.Clear();
        Known = false;
    }

    /// <summary>From now on it is this one who draws.</summary>
    public void Turn(Component? who)
    {
        if (_who != null && !_area.IsEmpty) _now.Add(new Trace(_who, _sum, _area));
        (_who, _sum, _area) = (who, 0, default);
    }

    public void Note(long what) => _sum = Mix(_sum, (ulong)what);

    public void Note(SKCanvas canvas, SKRect area, SKPaint? paint, long what = 0, long how = 0)
    {
        var matrix = canvas.TotalMatrix;
        var seen = SKRectI.Ceiling(matrix.MapRect(area), outwards: true);
        // Smooth edges reach into the next pixel.
        seen.Inflate(1, 1);
        seen.Intersect(canvas.DeviceClipBounds);
        if (seen.IsEmpty) return;
        _area = _area.IsEmpty ? seen : SKRectI.Union(_area, seen);
        var sum = Mix(_sum, (ulong)SumOf<SKMatrix>([matrix]));
        sum = Mix(sum, (ulong)SumOf<SKRect>([area]));
        sum = Mix(sum, (ulong)SumOf<SKRectI>([seen]));
        if (paint != null) sum = Mix(sum, (uint)paint.Color);
        if (Brush.Filter is { } filter && paint == Brush.Paint) sum = Mix(sum, (ulong)filter.Handle);
        _sum = Mix(Mix(sum, (ulong)what), (ulong)how);
    }

    /// <summary>Whatever lies below this part of the window isn't seen.</summary>
    public void Cover(SKRectI part)
    {
        if (SizeOf(part) > SizeOf(_ground)) _ground = part;
    }

    /// <summary>Whether the frame fills a part of the window by itself, so that nothing has to be cleared away there.</summary>
    public bool Fills(SKRectI part) => _ground.Contains(part);

    /// <summary>The frame is complete: finds what is different.</summary>
    public void Compare()
    {
        Turn(null);
        _changed.Clear();
        Changers.Clear();
        Calm = Known;
        int now = 0, before = 0;
        while (now < _now.Count && before < _before.Count)
        {
            if (_now[now].Who == _before[before].Who) Compare(_now[now++], _before[before++]);
            else
            {
                // Whoever came, went or changed places: up to him who is still there.
                var (come, gone) = FindNext(now, before);
                while (come-- > 0) Change(_now[now++]);
                while (gone-- > 0) Change(_before[before++]);
            }
        }
        while (now < _now.Count) Change(_now[now++]);
        while (before < _before.Count) Change(_before[before++]);
        Known = true;
    }

    /// <summary>How many came and how many went until both frames go on with the same one.</summary>
    private (int Come, int Gone) FindNext(int now, int before)
    {
        for (var step = 1; now + step < _now.Count || before + step < _before.Count; step++)
        {
            if (now + step < _now.Count && _now[now + step].Who == _before[before].Who) return (step, 0);
            if (before + step < _before.Count && _before[before + step].Who == _now[now].Who) return (0, step);
        }
        return (1, 1);
    }

    private void Compare(in Trace now, in Trace before)
    {
        if (now.Sum == before.Sum) return;
        Change(now);
        Change(before);
    }

    private void Change(in Trace trace)
    {
        Calm = Calm && Breathes(trace.Who.Object);
        Changers.Add(trace.Who);
        var area = trace.Area;
        while (FindPartner(area) is var partner and >= 0)
        {
            area.Union(_changed[partner]);
            _changed.RemoveAt(partner);
        }
        _changed.Add(area);
    }

    /// <summary>The piece that costs least together with an area, if that is less than drawing both; with too many pieces it is in any case.</summary>
    private int FindPartner(SKRectI area)
    {
        var (best, least) = (-1, _changed.Count < MostPieces ? PriceOfPiece : long.MaxValue);
        for (var i = 0; i < _changed.Count; i++)
        {
            var more = SizeOf(SKRectI.Union(area, _changed[i])) - SizeOf(area) - SizeOf(_changed[i]);
            if (more < least) (best, least) = (i, more);
        }
        return best;
    }

    private static long SizeOf(SKRectI area) => (long)area.Width * area.Height;

    private static bool Breathes(SceneObject? thing)
    {
        var breathes = false;
        for (; thing != null; thing = thing.Parent)
        {
            var components = thing.Components;
            for (var i = 0; i < components.Count; i++)
            {
                // Whatever a camera looks at is a battle: smooth at all times, but for its breaks.
                if (components[i] is Camera) return thing.Stage.Speed == 0;
                breathes |= components[i] is IBreathing { Breathes: true };
            }
        }
        return breathes;
    }

    private static ulong Mix(ulong sum, ulong part)
    {
        sum = (sum ^ part) * 0x9FB21C651E98DF25UL;
        return sum ^ (sum >> 32);
    }
}

/// <summary>Moves by itself for as long as it is seen, like whoever breathes. Half as many pictures are enough for that.</summary>
public interface IBreathing
{
    /// <summary>Whether it does so now, and nothing else.</summary>
    bool Breathes { get; }
}
