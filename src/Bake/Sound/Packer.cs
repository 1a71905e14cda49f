/*
 * Turns a recording into QOA bytes: an eight-byte head, then blocks, each with its own head and
 * slices of left and right in turn. Pack walks the sound, and PackSlice chooses the bits of one
 * slice. Guesses and last steps are carried from slice to slice and across blocks, so slices must
 * be packed in the order in which they are written.
 */
using System.Buffers.Binary;
using static Cowbell.PackedSound;

namespace Cowbell.Bake.Sound;

/// <summary>Writes what <see cref="PackedSound"/> reads.</summary>
static class Packer
{
    // Which of the eight distances is nearest to −8 to 8 steps.
    private static readonly int[] _nearest = [7, 7, 7, 5, 5, 3, 3, 1, 0, 0, 2, 2, 4, 4, 6, 6, 6];

    /// <summary>
    /// Rounded powers: 1 for the first step, 7 for the second, 2048 for the sixteenth.
    /// </summary>
    private static readonly int[] _steps = [.. Enumerable.Range(1, 16).Select(static step => (int)Math.Round(Math.Pow(step, 2.75)))];

    private static readonly int[] _distances = [.. Distances];

    public static byte[] Pack(Recording sound)
    {
        using var file = new MemoryStream();
        Span<byte> number = stackalloc byte[8];
        file.Write("qoaf"u8);
        BinaryPrimitives.WriteInt32BigEndian(number, sound.Frames);
        file.Write(number[..4]);
        Side[] sides = [Side.First, Side.First];
        int[] steps = [0, 0];
        for (var start = 0; start < sound.Frames; start += BlockFrames)
        {
            var frames = Math.Min(BlockFrames, sound.Frames - start);
            var head = new byte[BlockHead];
            BinaryPrimitives.WriteInt32BigEndian(head, 2 << 24 | Units.Rate);
            BinaryPrimitives.WriteInt16BigEndian(head.AsSpan(4), (short)frames);
            BinaryPrimitives.WriteInt16BigEndian(head.AsSpan(6), (short)SizeOf(frames));
            // Written as the guesses stand before the block's first slice, since PackSlice moves
            // them on; eight 16-bit numbers a side make the 16 bytes.
            for (var side = 0; side < 2; side++) sides[side].Write(head.AsSpan(8 + 16 * side));
            file.Write(head);
            for (var at = start; at < start + frames; at += SliceFrames)
                for (var side = 0; side < 2; side++)
                {
                    BinaryPrimitives.WriteUInt64BigEndian(number, PackSlice(sound.Samples, 2 * at + side, Math.Min(SliceFrames, start + frames - at), ref sides[side], ref steps[side]));
                    file.Write(number);
                }
        }
        return file.ToArray();
    }

    /// <summary>Tries all steps, beginning with the last one, which is often the best again.</summary>
    private static ulong PackSlice(short[] samples, int start, int count, ref Side side, ref int step)
    {
        // The first step is kept apart, as step itself changes during the search. Side is a
        // struct, so each try learns on its own copy.
        var (best, least, slice, first) = (side, long.MaxValue, 0ul, step);
        for (var i = 0; i < 16; i++)
        {
            var tried = (first + i) % 16;
            var (now, loss, bits) = (side, 0L, (ulong)tried);
            for (var at = 0; at < count && loss < least; at++)
            {
                var (sample, guess) = (samples[start + 2 * at], now.Guess);
                var nearest = _nearest[Math.Clamp(Divide(sample - guess, _steps[tried]), -8, 8) + 8];
                var distance = _distances[tried * 8 + nearest];
                var heard = Math.Clamp(guess + distance, short.MinValue, short.MaxValue);
                // Long, because a difference of up to 65535 squared doesn't fit into an int.
                long off = sample - heard;
                loss += off * off + now.Strain * now.Strain;
                now.Learn(heard, distance);
                bits = bits << 3 | (uint)nearest;
            }
            // A try that stopped early has unfinished bits and is dropped here; on a tie the
            // earlier one stays.
            if (loss >= least) continue;
            (best, least, slice, step) = (now, loss, bits << 3 * (SliceFrames - count), tried);
        }
        side = best;
        return slice;
    }

    // Rounded away from zero: small sounds shall not fall silent.
    private static int Divide(int value, int step)
    {
        // 3 over a step of 7 rounds to 0, and the signs then make it 1; 10 gives 1 and stays 1.
        var rounded = (int)Math.Round((double)value / step, MidpointRounding.AwayFromZero);
        return rounded + Math.Sign(value) - Math.Sign(rounded);
    }
}
