/*
 * Makes string tones from delay lines. The constructor works out stroke, loss and damping for each
 * string at the tone's plain note. Add then reads one period back, dulls and weakens that value,
 * adds what is left of the stroke and writes the sum into the line. The pitch may change from
 * block to block, since Add takes the delay anew from hz.
 */
using static Cowbell.Bake.Sound.Units;

namespace Cowbell.Bake.Sound;

/// <summary>Plucked or hammered strings: a stroke runs round a delay line and loses a little at each turn.</summary>
sealed class Strings : Source
{
    private readonly One[] _strings;
    private readonly double _note;

    public Strings(Tone tone)
    {
        var pluck = tone.Layer.String;
        var dice = new Dice(tone.Seed);
        _note = tone.Note;
        _strings = new One[pluck.Count];
        // The strings are spread evenly round the note: 3 strings with 6 cents lie at −6, 0 and 6.
        // The dice go by reference, so that each string goes on drawing where the last one
        // stopped.
        for (var i = 0; i < _strings.Length; i++)
            _strings[i] = new One(pluck, Semitones(pluck.Cents * (i - (pluck.Count - 1) / 2.0) / 100), _note, tone.Velocity, ref dice);
    }

    public override void Fill(Span<double> block, double hz)
    {
        block.Clear();
        foreach (var one in _strings) one.Add(block, hz);
    }

    private sealed class One
    {
        /// <summary>
        /// A power of two, so that &amp; wraps the index, also below 0. The delay must be above 2
        /// and at most 4095 samples, or the four points reach values not yet written or already
        /// overwritten.
        /// </summary>
        private const int Length = 4096;
        private readonly double[] _line = new double[Length];
        private readonly double[] _stroke;
        private readonly double _detune, _loss, _damp;
        private double _low;
        private int _now;

        public One(Pluck pluck, double detune, double note, double velocity, ref Dice dice)
        {
            _detune = detune;
            var hz = note * detune;
            // Keeps r below 1, and so a above 0 for the division.
            var bright = Math.Min(pluck.Bright, 0.9 * pluck.Ring);
            // A thousandth is left after Ring seconds: at 100 Hz and 3 seconds, 300 turns of about
            // 0.977 each.
            _loss = Math.Pow(10, -3 / (hz * pluck.Ring));
            var r = Math.Pow(10, 3 / (hz * pluck.Ring) - 3 / (hz * bright));
            var a = 1 - r * r;
            var b = 1 - r * r * Math.Cos(2 * Math.PI * 4000 / Rate);
            // The smaller root of a·d² − 2b·d + a = 0, with which the low pass lets through just r
            // at 4000 Hz.
            _damp = (b - Math.Sqrt(b * b - a * a)) / a;
            _stroke = Stroke(pluck, hz, velocity, ref dice);
        }

        private static double[] Stroke(Pluck pluck, double hz, double velocity, ref Dice dice)
        {
            var n = (int)(Rate / hz);
            var stroke = new double[n + 400];
            stroke[0] = Math.Sqrt(n);
            // The opposite stroke mutes the partials that have a node at the pick: at 0.25, every
            // fourth.
            stroke[(int)(pluck.Pick * n)] -= Math.Sqrt(n);
            for (var i = 0; i < n; i++) stroke[i] += 2 * pluck.Grit * dice.Swing();

            var k = Pole(Math.Min(16000, pluck.Soft * Math.Pow(velocity, 0.7)));
            for (var pass = 0; pass < 2; pass++)
            {
                var z = 0.0;
                foreach (ref var x in stroke.AsSpan()) x = z += k * (x - z);
            }
            var share = 1 / Math.Sqrt(pluck.Count);
            foreach (ref var x in stroke.AsSpan()) x *= share;

            // High partials run a little faster than low ones, as in a stiff string.
            for (var pass = 0; pass < 12; pass++)
            {
                var m = 0.0;
                foreach (ref var x in stroke.AsSpan())
                {
                    var u = x + 0.7 * m;
                    x = m - 0.7 * u;
                    m = u;
                }
            }
            // A constant offset would pass the damping undiminished and go round with the line.
            var mean = stroke.Average();
            foreach (ref var x in stroke.AsSpan()) x -= mean;
            return stroke;
        }

        public void Add(Span<double> block, double hz)
        {
            var w = 2 * Math.PI * hz * _detune / Rate;
            var (sin, cos) = Math.SinCos(w);
            // One period less the lag of the low pass, which would otherwise make the string flat.
            var delay = (2 * Math.PI - Math.Atan2(_damp * sin, 1 - _damp * cos)) / w;
            var line = _line;
            foreach (ref var sample in block)
            {
                var place = _now - delay;
                var before = (int)Math.Floor(place);
                var x = place - before;
                var p0 = line[(before - 1) & (Length - 1)];
                var p1 = line[before & (Length - 1)];
                var p2 = line[(before + 1) & (Length - 1)];
                var p3 = line[(before + 2) & (Length - 1)];
                var y = p1 + x / 2 * (p2 - p0 + x * (2 * p0 - 5 * p1 + 4 * p2 - p3 + x * (3 * (p1 - p2) + p3 - p0)));
                _low = (1 - _damp) * y + _damp * _low;
                var value = (_now < _stroke.Length ? _stroke[_now] : 0) + _loss * _low;
                line[_now & (Length - 1)] = value;
                sample += value;
                _now++;
            }
        }
    }
}
