using System.Buffers.Binary;

namespace Cowbell;

/// <summary>
/// Long music as it lies on the disk, in the open format QOA: a fifth of its samples, and read while it plays.
/// Each sample is guessed from the four before it; written is only how far off the guess was, 20 times 3 bits with one common step.
/// </summary>
public static partial class PackedSound
{
    /// <summary>So many frames can be read without those before them.</summary>
    public const int BlockFrames = 256 * SliceFrames;

    public const int SliceFrames = 20;

    /// <summary>The file's own beginning, and that of a block: what it is, and how both sides guess at its start.</summary>
    public const int FileHead = 8, BlockHead = 8 + 2 * 16;

    public const int BlockSize = BlockHead + 256 * 2 * sizeof(ulong);

    /// <summary>The bytes of a block with so many frames; only the last one has fewer than the others.</summary>
    public static int SizeOf(int frames) => BlockHead + (frames + SliceFrames - 1) / SliceFrames * 2 * sizeof(ulong);

    /// <summary>For each of 16 steps, the eight distances from the guess that can be written.</summary>
    public static IReadOnlyList<int> Distances { get; } =
        [.. from step in Enumerable.Range(1, 16)
            from share in (double[])[0.75, -0.75, 2.5, -2.5, 4.5, -4.5, 7, -7]
            select (int)Math.Round(Math.Round(Math.Pow(step, 2.75)) * share, MidpointRounding.AwayFromZero)];

    private static readonly int[] _distances = [.. Distances];

    /// <summary>What is known of one side, left or right, when its next sample is guessed.</summary>
    public partial struct Side
    {
        private int _a, _b, _c, _d, _forA, _forB, _forC, _forD;

        public readonly int Guess => (_a * _forA + _b * _forB + _c * _forC + _d * _forD) >> 13;

        public void Learn(int sample, int distance)
        {
            var change = distance >> 4;
            _forA += _a < 0 ? -change : change;
            _forB += _b < 0 ? -change : change;
            _forC += _c < 0 ? -change : change;
            _forD += _d < 0 ? -change : change;
            (_a, _b, _c, _d) = (_b, _c, _d, sample);
        }

        public static Side Read(ReadOnlySpan<byte> from)
        {
            return new() { _a = At(from, 0), _b = At(from, 1), _c = At(from, 2), _d = At(from, 3), _forA = At(from, 4), _forB = At(from, 5), _forC = At(from, 6), _forD = At(from, 7) };

            static int At(ReadOnlySpan<byte> from, int index) => BinaryPrimitives.ReadInt16BigEndian(from[(2 * index)..]);
        }
    }

    /// <summary>Reads one block, left and right in turn; its length says how much there is.</summary>
    public static void Read(ReadOnlySpan<byte> block, Span<short> samples)
    {
        for (var channel = 0; channel < 2; channel++)
        {
            var side = Side.Read(block[(8 + 16 * channel)..]);
            var place = BlockHead + sizeof(ulong) * channel;
            for (var at = channel; at < samples.Length; place += 2 * sizeof(ulong))
            {
                var slice = BinaryPrimitives.ReadUInt64BigEndian(block[place..]);
                var distances = _distances.AsSpan((int)(slice >> 60) * 8, 8);
                for (var (i, shift) = (0, 57); i < SliceFrames && at < samples.Length; i++, shift -= 3, at += 2)
                {
                    var distance = distances[(int)(slice >> shift) & 7];
                    var sample = Math.Clamp(side.Guess + distance, short.MinValue, short.MaxValue);
                    side.Learn(sample, distance);
                    samples[at] = (short)sample;
                }
            }
        }
    }
}
