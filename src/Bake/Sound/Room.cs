/*
 * Adds reverberation to both channels: the input loses its rumble, is smeared by two all-passes
 * and circulates in eight delay lines, each read at its oldest value before that is overwritten.
 * The lines start empty in each Run, but the all-passes keep their memory in the object, so each
 * Run wants a new Room.
 */
using static Cowbell.Bake.Sound.Units;

namespace Cowbell.Bake.Sound;

/// <summary>The room that sounds stand in: eight delay lines that feed each other.</summary>
sealed class Room(double seconds)
{
    /// <summary>
    /// Different primes, so that the lines' echoes seldom fall together.
    /// </summary>
    private static readonly int[] _sizes = [1123, 1327, 1523, 1733, 1949, 2179, 2381, 2593];
    private static readonly bool[] _turned = [false, false, true, true, false, false, true, true];

    private readonly AllPass _first = new(241), _second = new(577);

    public void Run(float[] input, float[] left, float[] right)
    {
        var (rumble, dull) = (Pole(140), Pole(4500));
        var lines = _sizes.Select(size => new double[size]).ToArray();
        var place = new int[_sizes.Length];
        // A thousandth is left after the given seconds, whichever line the sound went through.
        var fade = _sizes.Select(size => Math.Pow(10, -3 * size / (seconds * Rate))).ToArray();
        Span<double> z = stackalloc double[_sizes.Length];
        z.Clear();
        var low = 0.0;
        for (var i = 0; i < input.Length; i++)
        {
            low += rumble * (input[i] - low);
            var x = _second.Next(_first.Next(input[i] - low));
            var sum = 0.0;
            for (var j = 0; j < z.Length; j++) sum += z[j] += dull * (lines[j][place[j]] - z[j]);
            // Taking a quarter of the sum from each of the eight lines mixes them without changing
            // their energy: eight ones give 2, and each becomes −1.
            sum /= 4;
            for (var j = 0; j < z.Length; j++)
            {
                lines[j][place[j]] = fade[j] * (z[j] - sum) + (_turned[j] ? -x : x);
                if (++place[j] == _sizes[j]) place[j] = 0;
            }
            left[i] += (float)(0.35 * (z[0] + z[2] + z[4] + z[6]));
            right[i] += (float)(0.35 * (z[1] + z[3] + z[5] + z[7]));
        }
    }

    private sealed class AllPass(int size)
    {
        private readonly double[] _memory = new double[size];
        private int _place;

        public double Next(double x)
        {
            var old = _memory[_place];
            var u = x - 0.6 * old;
            _memory[_place] = u;
            if (++_place == size) _place = 0;
            return old + 0.6 * u;
        }
    }
}
