using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// Many small pictures that come, fly and go. Where each is follows from its birth and the time since, so a slow frame changes nothing;
/// all of them are drawn with one call, and none allocates.
/// </summary>
public sealed class Particles(ParticleStyle style) : Component
{
    private static readonly SKSamplingOptions _smooth = new(SKFilterMode.Linear);
    [ThreadStatic] private static SKPaint? _paint;

    private readonly Particle[] _living = new Particle[style.Room];
    private readonly SKRect[] _sources = new SKRect[style.Room];
    private readonly SKRotationScaleMatrix[] _places = new SKRotationScaleMatrix[style.Room];
    private readonly SKColor[] _colors = new SKColor[style.Room];
    private BodyAtlas? _laid;
    private int _alive, _come, _wanted;
    private float _now, _next, _first;
    private (float Start, float Length) _fading;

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
    public int Count => _alive;

    public bool Over => !Emitting && _alive == 0;

    /// <summary>Begins anew, so many milliseconds before the moment from which its style counts.</summary>
    public void Play(float early = 0)
    {
        Clear();
        _now = -early;
        _next = style.At;
        _come = 0;
        _first = Stage.Dice.NextSingle();
        _wanted = (int)MathF.Round(style.Count.Draw(Stage.Dice));
        Emitting = true;
        _fading = default;
    }

    /// <summary>No more come; the living fly on.</summary>
    public void Stop() => Emitting = false;

    /// <summary>Takes all away at once.</summary>
    public void Clear()
    {
        _alive = 0;
        _laid = null;
        Emitting = false;
    }

    /// <summary>No more come, and the living fade within a time.</summary>
    public void FadeOut(double seconds)
    {
        Stop();
        _fading = (_now, (float)seconds * 1000);
    }

    // Its pictures are painted before the first particle comes.
    protected override void Created() => ParticlePictures.Instance.Of(style);

    protected override void Update()
    {
        _now += (float)Stage.GameTime.Step * 1000 * Pace;
        while (Emitting && _next <= _now)
        {
            if (_alive < _living.Length) _living[_alive++] = Make(_next);
            _come++;
            _next += style.Every;
            if (_wanted > 0 ? _come >= _wanted : style.Every <= 0) Emitting = false;
        }
        if (_fading.Length > 0 && _now >= _fading.Start + _fading.Length) _alive = 0;
        var kept = 0;
        for (var i = 0; i < _alive; i++)
            if (_now < _living[i].Born + _living[i].Life) _living[kept++] = _living[i];
        _alive = kept;
    }

    protected override void Draw(Sheet sheet)
    {
        if (_alive == 0 || ParticlePictures.Instance.Of(style) is not { } atlas) return;
        // Clouds and glows are large: where the processor draws, they wait for the frames in which everybody moves.
        if (!Stage.IsBetween || _laid != atlas) Lay(atlas, sheet.Alpha);
        _paint ??= new SKPaint();
        sheet.Canvas.DrawAtlas(atlas.Image, _sources, _places, _colors, _smooth, _paint);
    }

    private Vector2 Begin => style.Place + (style.Feet ? Feet : Vector2.Zero);

    private Particle Make(float born)
    {
        var dice = Stage.Dice;
        var turn = _come;
        // Chance alone would bunch a few; with this step each next one lands in the widest gap.
        var spread = (_first + turn * 0.618034f) % 1;
        var from = Begin + style.Area * new Vector2(spread - 0.5f, dice.NextSingle() - 0.5f);
        var life = style.Life.Draw(dice);
        var size = style.Size.Draw(dice);
        var angle = style.Flat == 1 ? style.Angle.Draw(dice) : 0;
        var way = (style.Direction + (spread - 0.5f) * style.Cone) * MathF.PI / 180;
        var speed = style.Speed.Draw(dice) * new Vector2(MathF.Cos(way), MathF.Sin(way));
        if (style.Aim)
        {
            var time = life / 1000;
            speed = (Target - from) / time - new Vector2(0, style.Gravity * time / 2);
        }
        return new Particle { From = from, Speed = speed, Born = born, Life = life, Size = size, Angle = angle, Spin = style.Spin.Draw(dice), Turn = turn };
    }

    private void Lay(BodyAtlas atlas, float alpha)
    {
        _laid = atlas;
        if (_fading.Length > 0) alpha *= Math.Clamp(1 - (_now - _fading.Start) / _fading.Length, 0, 1);
        for (var i = 0; i < _places.Length; i++)
        {
            if (i < _alive) Lay(i, atlas, alpha);
            else if (_sources[i].Width == 0) break;
            else _sources[i] = default;
        }
    }

    private void Lay(int i, BodyAtlas atlas, float alpha)
    {
        ref readonly var one = ref _living[i];
        var age = _now - one.Born;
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
        _places[i] = new SKRotationScaleMatrix(cos, sin,
            place.X + cos * corner.X - sin * corner.Y, place.Y + sin * corner.X + cos * corner.Y);
        _sources[i] = atlas.Sources[picture];
        _colors[i] = SKColors.White.WithAlpha((byte)(Math.Clamp(alpha * style.Fade.At(age), 0, 1) * 255 + 0.5f));
    }
}
