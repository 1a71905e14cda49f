/*
 * Makes the raw samples of a tone, before links and envelope. Source.Of picks a source by the
 * layer's wave, and Tone.Play calls Fill block after block with the pitch at each block's start. A
 * source keeps its state from one call to the next so that the blocks join up, and so belongs to
 * one playing of one tone.
 */
using static Cowbell.Bake.Sound.Units;

namespace Cowbell.Bake.Sound;

/// <summary>Where a tone comes from: makes the next samples at a given pitch.</summary>
abstract class Source
{
    public abstract void Fill(Span<double> block, double hz);

    public static Source Of(Tone tone) => tone.Layer.Wave switch
    {
        Wave.Noise => new Noise(tone.Seed),
        Wave.Modes => new Body(tone.Layer.Modes),
        Wave.String => new Strings(tone),
        _ => new Oscillator(tone.Layer.Wave, tone.Layer.Width),
    };
}

sealed class Noise(uint seed) : Source
{
    private Dice _dice = new(seed);

    public override void Fill(Span<double> block, double hz)
    {
        foreach (ref var x in block) x = _dice.Swing();
    }
}

/// <summary>Sine, triangle, saw and square, the jumps of the last two rounded so that they don't hiss.</summary>
sealed class Oscillator(Wave wave, double width) : Source
{
    private double _phase;

    public override void Fill(Span<double> block, double hz)
    {
        var step = hz / Rate;
        foreach (ref var x in block)
        {
            // The triangle is shifted by 0.75 to begin at 0 and rise. The square lies at 2 −
            // 2·width and −2·width, so its mean is 0: a width of 0.25 gives 1.5 and −0.5.
            x = wave switch
            {
                Wave.Sine => Math.Sin(2 * Math.PI * _phase),
                Wave.Triangle => 4 * Math.Abs(Fraction(_phase + 0.75) - 0.5) - 1,
                Wave.Saw => 2 * _phase - 1 - Edge(_phase, step),
                _ => (_phase < width ? 2 : 0) - 2 * width + Edge(_phase, step) - Edge(Fraction(_phase + 1 - width), step),
            };
            _phase = Fraction(_phase + step);
        }
    }

    private static double Fraction(double x) => x - Math.Floor(x);

    /// <summary>
    /// Bends the samples within one step of a jump by 2, so that both sides meet halfway. With a
    /// step of 0.02, phase 0.99 gives 0.25 and phase 0.01 gives −0.25.
    /// </summary>
    private static double Edge(double phase, double step)
    {
        if (phase < step)
        {
            var u = phase / step;
            return 2 * u - u * u - 1;
        }
        if (phase > 1 - step)
        {
            var u = (phase - 1) / step + 1;
            return u * u;
        }
        return 0;
    }
}

/// <summary>Bells, drums, wood and metal: partials that die away, each a pointer that turns and shrinks.</summary>
sealed class Body : Source
{
    private const double Silent = 1e-12;
    private readonly double[] _ratio, _fade, _cos, _sin;
    private readonly double[] _turnCos, _turnSin;
    private double _hz;

    public Body(double[][] modes)
    {
        _ratio = [.. modes.Select(m => m[0])];
        // The level goes into the cosine while the sine starts at 0, so each partial enters
        // without a click.
        _cos = [.. modes.Select(m => m[1])];
        // After m[2] seconds the partial has shrunk to exp(−Fall) of its level.
        _fade = [.. modes.Select(m => Math.Exp(-Fall / (m[2] * Rate)))];
        _sin = new double[modes.Length];
        _turnCos = new double[modes.Length];
        _turnSin = new double[modes.Length];
    }

    public override void Fill(Span<double> block, double hz)
    {
        block.Clear();
        for (var m = 0; m < _ratio.Length; m++)
        {
            if (hz != _hz)
            {
                var (s, c) = Math.SinCos(2 * Math.PI * _ratio[m] * hz / Rate);
                (_turnSin[m], _turnCos[m]) = (_fade[m] * s, _fade[m] * c);
            }
            var (sin, cos, turnSin, turnCos) = (_sin[m], _cos[m], _turnSin[m], _turnCos[m]);
            // A pointer shrinks at each turn, so one that has fallen silent needs no more work.
            if (Math.Abs(sin) + Math.Abs(cos) < Silent) continue;
            foreach (ref var x in block)
            {
                x += sin;
                (sin, cos) = (sin * turnCos + cos * turnSin, cos * turnCos - sin * turnSin);
            }
            (_sin[m], _cos[m]) = (sin, cos);
        }
        // Set only after the loop, since each partial compares with the old pitch.
        _hz = hz;
    }
}
