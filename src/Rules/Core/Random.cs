using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Cowbell.Rules.Core;

/// <summary>
/// The random numbers of a battle: the same seed gives the same numbers on every machine, for good.
/// Everything here is exact on purpose; another rounding or one draw more changes every battle ever recorded.
/// </summary>
[Kept("A generator is whole, whatever today's battles draw.", nameof(ChangeSeed), nameof(GetInitialRandomStateForSeed), nameof(LoadState), nameof(SaveState), nameof(NextBool), nameof(NextByte), nameof(NextBytes), nameof(NextDouble), nameof(NextDoubles), nameof(NextFloat), nameof(NextString))]
public sealed class Random
{
    private const int SeedArrayLength = 56;
    private const int MBIG = int.MaxValue;
    private const int MSEED = 161803398;

    private readonly int[] _seedArray = new int[SeedArrayLength];
    private int _inext;
    private int _inextp;

    /// <summary>Seeded with a number that nobody can foresee. Battles never use it.</summary>
    public Random() : this(Guid.NewGuid().GetHashCode()) { }

    public Random(int seed) => SetSeed(seed);

    /// <summary>Seeded with words. A text's own hash code would be another one at every start.</summary>
    public Random(string seed) : this(BinaryPrimitives.ReadInt32LittleEndian(SHA256.HashData(Encoding.UTF8.GetBytes(seed)))) { }

    public Random(int[] saveState) => LoadState(saveState);

    public int Seed { get; set; }

    public void ChangeSeed(int seed) => SetSeed(seed);

    public void SetSeed(int seed)
    {
        unchecked
        {
            Seed = seed;
            var subtraction = seed == int.MinValue ? int.MaxValue : Math.Abs(seed);
            var mj = MSEED - subtraction;
            _seedArray[55] = mj;
            var mk = 1;
            for (var i = 1; i < 55; i++)
            {
                var ii = 21 * i % 55;
                _seedArray[ii] = mk;
                mk = mj - mk;
                if (mk < 0) mk += MBIG;
                mj = _seedArray[ii];
            }

            for (var pass = 0; pass < 4; pass++)
            for (var i = 1; i < SeedArrayLength; i++)
            {
                _seedArray[i] -= _seedArray[1 + (i + 30) % 55];
                if (_seedArray[i] < 0) _seedArray[i] += MBIG;
            }
        }

        _inext = 0;
        _inextp = 21;
    }

    /// <summary>A whole number from 0 to 2147483646.</summary>
    public int Next()
    {
        if (++_inext >= SeedArrayLength) _inext = 1;
        if (++_inextp >= SeedArrayLength) _inextp = 1;
        var draw = unchecked(_seedArray[_inext] - _seedArray[_inextp]);
        if (draw == MBIG) draw--;
        else if (draw < 0) draw += MBIG;
        _seedArray[_inext] = draw;
        return draw;
    }

    public int Next(int maxValue) => Next(0, maxValue);

    /// <summary>A whole number from <paramref name="minValue"/> up to, but without, <paramref name="maxValue"/>.</summary>
    public int Next(int minValue, int maxValue)
    {
        if (minValue > maxValue)
            throw new ArgumentOutOfRangeException(nameof(minValue), "minValue cannot be greater than maxValue");
        var range = (long)maxValue - minValue;
        if (range <= int.MaxValue) return minValue + (int)(NextDouble() * range);

        long draw = Next();
        if (Next() % 2 == 0) draw = -draw;
        var share = (draw + 2147483646.0) / 4294967293.0;
        return unchecked((int)(minValue + (long)(share * range)));
    }

    public double NextDouble() => Next() * (1.0 / MBIG);

    public double NextDouble(double minValue, double maxValue) => (maxValue - minValue) * NextDouble() + minValue;

    public void NextDoubles(double[] values)
    {
        for (var i = 0; i < values.Length; i++) values[i] = NextDouble();
    }

    public float NextFloat() => (float)NextDouble();

    public float NextFloat(float minValue, float maxValue) => (maxValue - minValue) * NextFloat() + minValue;

    public byte NextByte() => (byte)(NextDouble() * 256);

    public void NextBytes(byte[] values)
    {
        for (var i = 0; i < values.Length; i++) values[i] = NextByte();
    }

    public bool NextBool() => (int)(NextDouble() * 2) == 1;

    public string NextString(char[] possibleCharacters, int length)
    {
        var text = new char[length];
        for (var i = 0; i < length; i++) text[i] = possibleCharacters[Next(0, possibleCharacters.Length)];
        return new string(text);
    }

    /// <summary>Shuffles from the back. <see cref="ListUtility.Shuffle"/> goes from the front: the orders differ.</summary>
    public void Shuffle<T>(IList<T> items)
    {
        for (var left = items.Count; left > 1;)
        {
            var k = Next(0, left);
            left--;
            (items[k], items[left]) = (items[left], items[k]);
        }
    }

    public T Choose<T>(IList<T> items) => items[Next(0, items.Count)];

    /// <summary>One of the items, each as often as its weight says; null where there is none.</summary>
    public T? Draw<T>(IReadOnlyList<T> items, Func<T, double> weight) where T : class
    {
        var left = NextDouble() * items.Sum(weight);
        return items.FirstOrDefault(item => (left -= weight(item)) < 0) ?? (items.Count > 0 ? items[^1] : null);
    }

    public int[] SaveState()
    {
        var state = new int[SeedArrayLength + 2];
        SaveState(state);
        return state;
    }

    public void SaveState(int[] buffer)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(buffer.Length, SeedArrayLength + 2, nameof(buffer));
        _seedArray.CopyTo(buffer, 0);
        buffer[^2] = _inextp;
        buffer[^1] = _inext;
    }

    public void LoadState(int[] saveState)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(saveState.Length, SeedArrayLength + 2, nameof(saveState));
        Array.Copy(saveState, _seedArray, SeedArrayLength);
        _inextp = saveState[^2];
        _inext = saveState[^1];
    }

    public static int[] GetInitialRandomStateForSeed(int seed) => new Random(seed).SaveState();
}
