using SkiaSharp;

namespace Cowbell;

/// <summary>
/// Gives out baked pictures by address and keeps their pixels: painted on other threads for the size in which they are shown,
/// shared by all who show them, gone soon after the last of these.
/// </summary>
public sealed class Pictures : SceneSingleton<Pictures>
{
    /// <summary>A frame takes no more new pixels than this, so that a page of pictures doesn't make it late.</summary>
    private const long BytesInFrame = 24 << 20;

    /// <summary>When so many have gone, as with a page or a battle, their places are given back to the system.</summary>
    private const long MostGone = 16 << 20;

    /// <summary>Where a list is put in order anew, one row gives up what another shows with the next frame.</summary>
    private const double KeptUnseen = 0.3;

    private readonly Dictionary<(string Address, int Density), Raster> _rasters = [];
    private readonly Queue<(Raster Raster, double Until)> _unseen = [];
    private readonly Workshop<Raster> _workshop = new();
    private readonly HashSet<string> _reported = new(StringComparer.OrdinalIgnoreCase);

    private PictureIndex? _index;
    private long _received, _gone;

    /// <summary>Which pictures there are.</summary>
    public PictureIndex Index
    {
        get => _index ??= PictureIndex.Default;
        init => _index = value;
    }

    /// <summary>Paints on other threads without a window, too.</summary>
    public bool AsInWindow { get; init; }

    /// <summary>How many pictures are kept as pixels.</summary>
    public int Kept => _rasters.Count;

    /// <summary>How many are being painted; <see cref="Ready"/> waits for them.</summary>
    public int Coming => _workshop.Coming;

    /// <summary>Somebody's own handle of a picture, to be disposed by him. Where there is no such picture he gets a placeholder.</summary>
    /// <param name="zoom">For large pictures under a camera: how many times their own size they are painted, however they are shown. 0 follows what is shown.</param>
    public Picture Get(string address, float zoom = 0)
    {
        var entries = Index[address];
        if (entries.Count > 0)
            return new Picture(this, address, entries, zoom);
        if (_reported.Add(address))
            Stage.Log($"Expected a picture at '{address}', found none{Index.Guess(address)}");
        var frame = SKRect.Create(128, 128);
        return new Picture(this, address, [new PictureEntry(address, frame, frame, new SKPoint(64, 64), "", 0, 0)], zoom);
    }

    protected override void Update()
    {
        _received = 0;
        while (_received < BytesInFrame && _workshop.Deliver(Stage)) { }
        while (_unseen.TryPeek(out var left) && left.Until <= Clock.Real.Time)
            Drop(_unseen.Dequeue().Raster);
        // What has come was painted elsewhere first.
        _gone += _received;
        if (_gone < MostGone || Coming > 0 || Stage.Graphics is not { } graphics)
            return;
        _gone = 0;
        graphics.PurgeUnlockedResources(scratchResourcesOnly: false);
        Task.Run(Rasterizer.Tidy);
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        _workshop.Close();
        foreach (var raster in _rasters.Values)
            raster.Dispose();
        _rasters.Clear();
    }

    /// <summary>The pixels of a picture at a density; on their way, or there at once where nobody's frames can be late.</summary>
    internal Raster Take(string address, IReadOnlyList<PictureEntry> entries, float density)
    {
        var key = (address, Step(density));
        if (!_rasters.TryGetValue(key, out var raster))
            Paint(_rasters[key] = raster = new Raster(address, entries, density));
        raster.Users++;
        return raster;
    }

    /// <summary>Pixels for somebody who wants nothing else, outside of all sharing.</summary>
    internal Texture PaintTexture(string address, IReadOnlyList<PictureEntry> entries, float density)
    {
        var raster = new Raster(address, entries, density);
        raster.Paint(Index);
        raster.Show(null);
        return new Texture(raster.Image!);
    }

    internal void Return(Raster raster)
    {
        if (--raster.Users > 0 || Dead)
            return;
        if (PaintsAtOnce || raster.Large)
            Drop(raster);
        else
            _unseen.Enqueue((raster, Clock.Real.Time + KeptUnseen));
    }

    private void Drop(Raster raster)
    {
        // Somebody else shows it, or it has gone already.
        if (raster.Users > 0 || !IsKept(raster))
            return;
        _rasters.Remove((raster.Address, Step(raster.Density)));
        if (raster.Image is null)
            return;
        _gone += raster.Pixels.Width * raster.Pixels.Height * 4L;
        raster.Dispose();
    }

    /// <summary>Without a window nobody waits for a frame, so pictures are there at once and always sharp.</summary>
    internal bool PaintsAtOnce => Stage.Graphics is null && !AsInWindow;

    private bool IsKept(Raster raster) => _rasters.GetValueOrDefault((raster.Address, Step(raster.Density))) == raster;

    // Sizes that differ by less than a thousandth look the same.
    private static int Step(float density) => (int)MathF.Round(MathF.Log(density) * 1000);

    private void Paint(Raster raster)
    {
        var from = Index;
        _workshop.Order(() =>
        {
            raster.Paint(from);
            return raster;
        }, Receive, PaintsAtOnce);
    }

    private void Receive(Raster raster)
    {
        _received += (long)raster.Pixels.Width * raster.Pixels.Height * 4;
        if (!IsKept(raster))
        {
            raster.Dispose();
            return;
        }
        raster.Show(Stage.Graphics);
        if (raster.Fault is { } fault && _reported.Add(raster.Address))
            Stage.Log(fault);
    }
}
