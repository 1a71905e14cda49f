/*
 * Packs a looping recording, plays it beside the unpacked samples through two mixers with equal
 * settings, and compares the results sample by sample. Because the difference counts as noise, a
 * shift in time at the seam would fail just as poor quality would.
 */
extern alias Baker;

using Baker::Cowbell.Bake.Sound;

namespace Cowbell.Tests;

public sealed class PackedSoundTests
{
    [Theory]
    [InlineData(1)]
    [InlineData(1.1f)]
    public void Packed_music_sounds_like_the_original_also_where_it_begins_anew(float pitch)
    {
        // Eight whole blocks and the beginning of a ninth.
        const int frames = 8 * 5120 + 30;
        // The channels get different waves, so mixing them up would show. The peaks stay below
        // 12000, within a short.
        var samples = Enumerable.Range(0, 2 * frames).Select(static i => (short)(9000 * Math.Sin(i / 2 * (i % 2 == 0 ? 0.05 : 0.11)) + 3000 * Math.Sin(i / 2 * 0.4))).ToArray();
        var file = Path.GetTempFileName();
        File.WriteAllBytes(file, Packer.Pack(new Recording(samples, Loops: true)));

        var (original, packed) = (Hear(SoundClip.Of("original", samples, loops: true)), Hear(SoundClip.Open("packed", file)));
        File.Delete(file);
        var (loudness, noise) = (original.Sum(static x => x * x), original.Zip(packed, static (a, b) => (a - b) * (a - b)).Sum());
        // Noise must be at least 40 dB down, a ten-thousandth of the power.
        Assert.InRange(10 * Math.Log10(loudness / noise), 40, double.PositiveInfinity);

        float[] Hear(SoundClip clip)
        {
            var mixer = new SoundMixer();
            mixer.Play(clip, new() { Pitch = (pitch, pitch), From = 0.5 });
            // 2.5 times the clip's frames, so its end is passed at least twice.
            var heard = new float[5 * frames];
            mixer.Mix(heard);
            return heard;
        }
    }
}
