using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// Many small pictures that come, fly and go. Where each is follows from its birth and the time since, so a slow frame changes nothing;
/// all of them are drawn with one call, and none allocates.
/// </summary>
public sealed class Particles(ParticleStyle style) : Component
{
    private static readonly SKSamplingOptions smooth = new(SKFilterMode.Linear);
    [ThreadStatic] private static SKPaint? paint;

    private readonly Particle[] living = new Particle[style.Limit];
    private readonly SKRect[] sources = new SKRect[style.Limit];
    private readonly SKRotationScaleMatrix[] places = new SKRotationScaleMatrix[style.Limit];
    private readonly SKColor[] colors = new SKColor[style.Limit];
    private int alive, come, wanted;
    private float now, next, first;
    private (float Start, float Length) fading;

    private struct Particle
    {
        public Vector2 From, Speed;
        public float Born, Life, Size, Angle, Spin;
        public int Turn;
    }

    public ParticleStyle Style => style;

    /// <summary>How fast their time runs.</summary>
    public float Pace { get; set; } = 1;

    /// <summary>Where they fly, if their style aims; in the units of their object.</summary>
    public Vector2 Target { get; set; }

    /// <summary>Where the ground lies below the object.</summary>
    public Vector2 Feet { get; set; }

    /// <summary>Whether more are to come.</summary>
    public bool Emitting { get; private set; }

    /// <summary>How many there are.</summary>
    public int Count => alive;

    public bool Over => !Emitting && alive == 0;

    /// <summary>Begins anew, so many milliseconds before the moment from which its style counts.</summary>
    public void Play(float early = 0)
    {
        Clear();
        now = -early;
        next = style.At;
        come = 0;
        first = Stage.Dice.NextSingle();
        wanted = style.Chain ? Links : (int)MathF.Round(style.Count.Draw(Stage.Dice));
        Emitting = true;
        fading = default;
    }

    /// <summary>No more come; the living fly on.</summary>
    public void Stop() => Emitting = false;

    /// <summary>Takes all away at once.</summary>
    public void Clear()
    {
        alive = 0;
        Emitting = false;
    }

    /// <summary>No more come, and the living fade within a time.</summary>
    public void FadeOut(double seconds)
    {
        Stop();
        fading = (now, (float)seconds * 1000);
    }

    // Its pictures are painted before the first particle comes.
    protected override void Created() => ParticlePictures.Instance.Of(style);

    protected override void Update()
    {
        now += (float)Stage.GameTime.Step * 1000 * Pace;
        while (Emitting && next <= now)
        {
            if (alive < living.Length) living[alive++] = Make(next);
            come++;
            next += style.Every;
            if (wanted > 0 ? come >= wanted : style.Every <= 0) Emitting = false;
        }
        if (fading.Length > 0 && now >= fading.Start + fading.Length) alive = 0;
        var kept = 0;
        for (var i = 0; i < alive; i++)
            if (now < living[i].Born + living[i].Life) living[kept++] = living[i];
        alive = kept;
    }

    protected override void Draw(Sheet sheet)
    {
        if (alive == 0 || ParticlePictures.Instance.Of(style) is not { } atlas) return;
        var faded = fading.Length > 0 ? Math.Clamp(1 - (now - fading.Start) / fading.Length, 0, 1) : 1;
        for (var i = 0; i < places.Length; i++)
        {
            if (i < alive) Lay(i, atlas, faded * sheet.Alpha);
            else if (sources[i].Width == 0) break;
            else sources[i] = default;
        }
        paint ??= new SKPaint();
        var clean = sheet.Canvas.Save();
        if (style.Flat != 1) sheet.Canvas.Scale(1, style.Flat);
        sheet.Canvas.DrawAtlas(atlas.Image, sources, places, colors, SKBlendMode.Modulate, smooth, paint);
        sheet.Canvas.RestoreToCount(clean);
    }

    private Vector2 Begin => style.Place + (style.Feet ? Feet : Vector2.Zero);

    private int Links => Math.Max(1, (int)MathF.Round((Target - Begin).Length() / (ParticlePictures.Link * style.Size.From)));

    private Particle Make(float born)
    {
        var dice = Stage.Dice;
        var turn = come;
        // Chance alone would bunch a few; with this step each next one lands in the widest gap.
        var spread = (first + turn * 0.618034f) % 1;
        var from = Begin + style.Area * new Vector2(spread - 0.5f, dice.NextSingle() - 0.5f);
        var life = style.Life.Draw(dice);
        var size = style.Size.Draw(dice);
        var angle = style.Angle.Draw(dice);
        var way = (style.Direction + (spread - 0.5f) * style.Cone) * MathF.PI / 180;
        var speed = style.Speed.Draw(dice) * new Vector2(MathF.Cos(way), MathF.Sin(way));
        if (style.Chain)
        {
            var whole = Target - Begin;
            from = Begin + whole * (turn + 0.5f) / wanted;
            size = whole.Length() / wanted / ParticlePictures.Link;
            angle = MathF.Atan2(whole.Y, whole.X) * 180 / MathF.PI;
        }
        else if (style.Aim)
        {
            var time = life / 1000;
            speed = (Target - from) / time - new Vector2(0, style.Gravity * time / 2);
        }
        return new Particle { From = from, Speed = speed, Born = born, Life = life, Size = size, Angle = angle, Spin = style.Spin.Draw(dice), Turn = turn };
    }

    private void Lay(int i, BodyAtlas atlas, float alpha)
    {
        ref readonly var one = ref living[i];
        var age = now - one.Born;
        var time = age / 1000;
        var place = one.From + one.Speed * time + new Vector2(0, style.Gravity * time * time / 2);
        var angle = one.Angle + one.Spin * time;
        if (style.Sway != 0)
        {
            var swing = MathF.Sin(age / style.SwayTime * MathF.Tau + one.Turn * 2.4f);
            place.X += swing * style.Sway;
            angle += swing * 20;
        }
        var picture = (one.Turn + (style.Swap > 0 ? (int)(age / style.Swap) : 0)) % atlas.Sources.Length;
        var scale = one.Size * style.Growth.At(age) / atlas.Density;
        var (sin, cos) = MathF.SinCos(angle * MathF.PI / 180);
        (sin, cos) = (sin * scale, cos * scale);
        var corner = atlas.Origins[picture] * atlas.Density;
        places[i] = new SKRotationScaleMatrix(cos, sin,
            place.X + cos * corner.X - sin * corner.Y, place.Y / style.Flat + sin * corner.X + cos * corner.Y);
        sources[i] = atlas.Sources[picture];
        colors[i] = SKColors.White.WithAlpha((byte)(Math.Clamp(alpha * style.Fade.At(age), 0, 1) * 255 + 0.5f));
    }
}
