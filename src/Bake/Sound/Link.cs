/*
 * Processes blocks of samples in place, one link for each step of a chain. Link.Of picks the kind
 * of link from the step, and Run is then called block after block, in order of time, because a
 * filter carries its state from one block to the next. Curves and tremolo are read once per block,
 * so its length sets how finely they move.
 */
using System.Diagnostics;
using static Cowbell.Bake.Sound.Units;

namespace Cowbell.Bake.Sound;

/// <summary>One working step of a chain, with its memory.</summary>
abstract class Link
{
    /// <summary>
    /// The time and pitch given hold for the whole block.
    /// </summary>
    public abstract void Run(Span<double> block, double time, double hz);

    /// <summary>
    /// The first property given decides; the order matters only if a step has several.
    /// </summary>
    public static Link Of(ChainStep step) => step switch
    {
        { Lp: { } curve } => new Filter(step, curve, FilterKind.Low),
        { Hp: { } curve } => new Filter(step, curve, FilterKind.High),
        { Bp: { } curve } => new Filter(step, curve, FilterKind.Band),
        { Peak: { } curve } => new Filter(step, curve, FilterKind.Peak),
        { Drive: { } amount } => new Drive(amount),
        { Gain: { } curve } => new Loudness(curve),
        { Trem: { } rate } => new Tremolo(rate, step.Depth),
        _ => throw new UnreachableException("every step was checked when it was read"),
    };

    private enum FilterKind { Low, High, Band, Peak }

    private sealed class Filter(ChainStep step, Curve curve, FilterKind kind) : Link
    {
        /// <summary>
        /// Kept as logarithms so that a sweep moves evenly to the ear: halfway from 200 to 800 Hz
        /// lies 400, not 500.
        /// </summary>
        private readonly Curve _logHz = curve.Select(Math.Log);
        private readonly double _k = 1 / step.Q;
        private readonly double _lift = (Gain(step.Db) - 1) / step.Q;
        private double _hz, _a1, _a2, _a3, _s1, _s2;

        public override void Run(Span<double> block, double time, double hz)
        {
            // With Follow the curve is a multiple of the note's pitch: 2 at 440 Hz gives 880. The
            // limits also keep the tangent in Tune away from zero.
            Tune(Math.Clamp(Math.Exp(_logHz.At(time)) * (step.Follow ? hz : 1), 20, 18000));
            var (s1, s2) = (_s1, _s2);
            foreach (ref var x in block)
            {
                // One pass yields the band part v1 and the low part v2; high and peak are mixed
                // from these and the input. s1 and s2 are the memory for the next sample.
                var v3 = x - s2;
                var v1 = _a1 * s1 + _a2 * v3;
                var v2 = s2 + _a2 * s1 + _a3 * v3;
                s1 = 2 * v1 - s1;
                s2 = 2 * v2 - s2;
                x = kind switch
                {
                    FilterKind.Low => v2,
                    FilterKind.High => x - _k * v1 - v2,
                    FilterKind.Band => _k * v1,
                    _ => x + _lift * v1,
                };
            }
            (_s1, _s2) = (s1, s2);
        }

        private void Tune(double hz)
        {
            // Level curves skip the costly tangent. _hz starts at 0, below the lowest limit, so
            // the first block is sure to be tuned.
            if (hz == _hz) return;
            _hz = hz;
            var g = Math.Tan(Math.PI * hz / Rate);
            _a1 = 1 / (1 + g * (g + _k));
            _a2 = g * _a1;
            _a3 = g * _a2;
        }
    }

    private sealed class Drive(double amount) : Link
    {
        /// <summary>
        /// Brings an input of 1 back to 1: for an amount of 2, tanh gives about 0.964 and the scale
        /// is about 1.037.
        /// </summary>
        private readonly double _scale = 1 / Math.Tanh(amount);

        public override void Run(Span<double> block, double time, double hz)
        {
            foreach (ref var x in block) x = Math.Tanh(amount * x) * _scale;
        }
    }

    private sealed class Loudness(Curve db) : Link
    {
        public override void Run(Span<double> block, double time, double hz)
        {
            var gain = Gain(db.At(time));
            foreach (ref var x in block) x *= gain;
        }
    }

    private sealed class Tremolo(double rate, double depth) : Link
    {
        public override void Run(Span<double> block, double time, double hz)
        {
            // Swings between 1 and 1 − depth, starting at 1: a depth of 0.5 falls to 0.5 after
            // half a period.
            var gain = 1 - depth * (0.5 - 0.5 * Math.Cos(2 * Math.PI * rate * time));
            foreach (ref var x in block) x *= gain;
        }
    }
}
