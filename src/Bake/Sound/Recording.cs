using System.Runtime.InteropServices;
using System.Text;
using static Cowbell.Bake.Sound.Units;

namespace Cowbell.Bake.Sound;

/// <summary>A finished sound: 16-bit stereo, left and right in turn.</summary>
sealed record Recording(short[] Samples, bool Loops)
{
    private const int FadeOut = 882;
    private const float Audible = 0.0002f;

    public int Frames => Samples.Length / 2;
    public double Seconds => (double)Frames / Rate;

    /// <summary>Sets the level, bends peaks softly, and closes the loop or ends it in silence.</summary>
    public static Recording Finish(float[] left, float[] right, double gain, int? loop)
    {
        if (loop is { } round)
        {
            Wrap(ref left, round);
            Wrap(ref right, round);
        }
        Level(left, gain);
        Level(right, gain);
        if (loop is null) End(ref left, ref right);

        var samples = new short[left.Length * 2];
        for (var i = 0; i < left.Length; i++)
        {
            samples[2 * i] = (short)MathF.Round(left[i] * short.MaxValue);
            samples[2 * i + 1] = (short)MathF.Round(right[i] * short.MaxValue);
        }
        return new(samples, loop is not null);
    }

    private static void Wrap(ref float[] track, int loop)
    {
        var round = new float[loop];
        for (var i = 0; i < track.Length; i++) round[i % loop] += track[i];
        track = round;
    }

    private static void Level(float[] track, double gain)
    {
        foreach (ref var sample in track.AsSpan())
        {
            var x = sample * gain;
            var size = Math.Abs(x);
            sample = (float)(size <= 0.7 ? x : Math.CopySign(0.7 + 0.28 * Math.Tanh((size - 0.7) / 0.28), x));
        }
    }

    private static void End(ref float[] left, ref float[] right)
    {
        var last = left.Length - 1;
        while (last > 0 && Math.Abs(left[last]) <= Audible && Math.Abs(right[last]) <= Audible) last--;
        Array.Resize(ref left, last + 1 + FadeOut);
        Array.Resize(ref right, last + 1 + FadeOut);
        for (var i = 1; i <= FadeOut; i++)
        {
            var level = 1 - (float)i / FadeOut;
            left[last + i] *= level;
            right[last + i] *= level;
        }
    }

    /// <summary>A WAV file; one that repeats carries a loop over its whole length.</summary>
    public byte[] ToWav()
    {
        const int formatSize = 16, loopSize = 60;
        var data = MemoryMarshal.AsBytes(Samples.AsSpan());
        using var stream = new MemoryStream(data.Length + 200);
        using var writer = new BinaryWriter(stream, Encoding.ASCII);
        writer.Write("RIFF"u8);
        writer.Write(4 + 8 + formatSize + (Loops ? 8 + loopSize : 0) + 8 + data.Length);
        writer.Write("WAVEfmt "u8);
        writer.Write(formatSize);
        writer.Write((short)1);
        writer.Write((short)2);
        writer.Write(Rate);
        writer.Write(Rate * 4);
        writer.Write((short)4);
        writer.Write((short)16);
        if (Loops)
        {
            writer.Write("smpl"u8);
            writer.Write(loopSize);
            // Maker, product, nanoseconds a sample, middle C, its fraction, two of SMPTE, one loop, no more data;
            // then the loop: name, forwards, first and last frame, fraction, for ever.
            foreach (var value in (ReadOnlySpan<int>)[0, 0, 1_000_000_000 / Rate, 60, 0, 0, 0, 1, 0, 0, 0, 0, Frames - 1, 0, 0]) writer.Write(value);
        }
        writer.Write("data"u8);
        writer.Write(data.Length);
        writer.Write(data);
        return stream.ToArray();
    }
}
