using System.Buffers.Binary;

namespace Cowbell;

/// <content>What only whoever writes it needs.</content>
public static partial class PackedSound
{
    /// <content>Guesses to begin with, to choose among and to note down.</content>
    public partial struct Side
    {
        /// <summary>How the first block begins.</summary>
        public static Side First => new() { _forC = -(1 << 13), _forD = 1 << 14 };

        /// <summary>How far the weights have gone from what fits into 16 bits.</summary>
        public readonly long Strain => Math.Max(0, (((long)_forA * _forA + (long)_forB * _forB + (long)_forC * _forC + (long)_forD * _forD) >> 18) - 0x8ff);

        public readonly void Write(Span<byte> to)
        {
            foreach (var number in (ReadOnlySpan<int>)[_a, _b, _c, _d, _forA, _forB, _forC, _forD])
            {
                BinaryPrimitives.WriteInt16BigEndian(to, (short)number);
                to = to[2..];
            }
        }
    }
}
