/*
 * Checks mixing, named sounds and changes of music by the samples that come out. Clips from
 * `Steady` hold one constant value, so a single frame shows what volume, pan, fades and ducking
 * make of it. `WithSounds` registers such clips under names, and `Hear` mixes a stretch of time
 * and returns its last frame. `Hear` also moves the mixer on, so an expected number depends on the
 * calls before it, and reordering them changes the results. Tests with a stage move its time
 * separately, through `Advance`.
 */
using System.Numerics;

namespace Cowbell.Tests;

public sealed class MixerTests
{
    private const int Rate = SoundClip.Rate;
    /// <summary>
    /// Half of 32768, so a wave with this peak is heard at 0.5.
    /// </summary>
    private const short Loud = 16384;

    [Fact]
    public void A_bus_sets_the_level_of_its_sounds_and_of_no_others()
    {
        var mixer = new SoundMixer();
        // Pan -1 puts a sound wholly on the left, at √2 times its level, and pan 1 does so on the
        // right. Each bus can thus be read from its own channel.
        mixer.Play(Steady(1), new() { Bus = "Music", Pan = -1 });
        mixer.Play(Steady(1), new() { Bus = "Battle", Pan = 1 });
        mixer.Bus("Music").Decibels = -6;
        // -6 dB is a factor of 10^(-6/20) = 0.501.
        Assert.Equal((0.5 * 0.501 * Math.Sqrt(2), 0.5 * Math.Sqrt(2)), Hear(mixer, 0.5), _near);

        mixer.Bus("Music").Decibels = -80;
        // Thrown away, to give the new volume time to take hold before the next reading.
        Hear(mixer, 0.1);
        Assert.Equal((0, 0.5 * Math.Sqrt(2)), Hear(mixer, 0.1), _near);
    }

    [Fact]
    public void Fades_are_straight_and_a_stopped_sound_ends_with_its_fade()
    {
        var mixer = new SoundMixer();
        var sound = mixer.Play(Steady(10), new() { Delay = 0.5, FadeIn = 1 });
        // The delay ends at 0.5 s and the fade of 1 s starts there: 0 now, half of 0.5 at 1 s, all
        // of it at 1.5 s.
        Assert.Equal(0, Hear(mixer, 0.5).Left, 0.001);
        Assert.Equal(0.25, Hear(mixer, 0.5).Left, 0.001);
        Assert.Equal(0.5, Hear(mixer, 0.5).Left, 0.001);

        Assert.True(sound.Stop(0.4));
        Assert.Equal(0.25, Hear(mixer, 0.2).Left, 0.001);
        Assert.True(sound.IsPlaying);
        // 0.2 + 0.21 s lies just past the fade of 0.4 s, so the sound must be silent and over.
        Assert.Equal(0, Hear(mixer, 0.21).Left, 0.001);
        Assert.False(sound.IsPlaying);

        // Its voice now plays something else, which the old handle can't touch.
        var next = mixer.Play(Steady(10));
        Assert.False(sound.Stop());
        Assert.True(next.IsPlaying);
    }

    [Fact]
    public void The_deepest_ducking_counts_and_goes_down_fast_and_up_slowly()
    {
        var mixer = new SoundMixer();
        mixer.Play(Steady(20), new() { Bus = "Music" });
        var music = mixer.Bus("Music");
        var speech = music.Duck(-12);
        // Ducking is straight in decibels: half of the way to -12 dB after 0.1 s, all of it after
        // 0.2 s. The way back takes 0.8 s, hence -6 dB again 0.4 s after `Dispose`.
        Assert.Equal(0.5 * Gain(-6), Hear(mixer, 0.1).Left, 0.01);
        Assert.Equal(0.5 * Gain(-12), Hear(mixer, 0.11).Left, 0.001);
        // A second, weaker duck must change nothing. If the two were added, -18 dB would be heard.
        using (music.Duck(-6)) Assert.Equal(0.5 * Gain(-12), Hear(mixer, 1).Left, 0.001);
        speech.Dispose();
        Assert.Equal(0.5 * Gain(-6), Hear(mixer, 0.4).Left, 0.01);
        Assert.Equal(0.5, Hear(mixer, 0.41).Left, 0.001);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(1.5f)]
    public void A_loop_has_no_seam_at_any_pitch(float pitch)
    {
        // A whole number of waves: any gap, jump or missing frame at the seam breaks the curve.
        var wave = new short[Rate / 100 * 2];
        // `i / 2` is the frame, so both channels get the same value. Rate / 100 frames are 10 ms,
        // two waves of 200 Hz.
        for (var i = 0; i < wave.Length; i++) wave[i] = (short)(Loud * Math.Sin(2 * Math.PI * (i / 2) * 200 / Rate));
        var mixer = new SoundMixer();
        mixer.Play(SoundClip.Of("wave", wave, loops: true), new() { FadeIn = 0, Pitch = (pitch, pitch) });
        // 0.2 s is 20 times round the loop at pitch 1 and 30 times at 1.5, so many seams are
        // heard.
        var heard = new float[Rate / 5 * 2];
        mixer.Mix(heard);
        // The expected curve runs on without regard to the loop, so a slip at one seam would show
        // in the frames after it as well.
        for (var i = 0; i < heard.Length / 2; i++) Assert.Equal(0.5 * Math.Sin(2 * Math.PI * i * pitch * 200 / Rate), heard[2 * i], 0.001);
    }

    [Fact]
    public void Mixing_allocates_nothing()
    {
        var mixer = new SoundMixer();
        // Pitch 1 and 2 take turns and the fades are long, so plain copying, resampling and
        // changing gains are all measured.
        for (var i = 0; i < 24; i++) mixer.Play(Steady(20, 0.01), new() { Pitch = (1 + i % 2, 1 + i % 2), FadeIn = 5 });
        var samples = new float[2048];
        // One call before measuring, so that what is set up once doesn't count.
        mixer.Mix(samples);
        Assert.Equal(0, Memory.TakenBy(() => { for (var i = 0; i < 400; i++) mixer.Mix(samples); }));
    }

    [Fact]
    public void Three_copies_at_once_are_enough_and_takes_take_turns()
    {
        using var stage = new Stage();
        using var entered = stage.Enter();
        var sounds = WithSounds(("tick", 0.05, 0.2), ("tick", 0.05, 0.3));
        // The length tells which take was chosen: 0.2, 0.3, then 0.2 again. The fourth copy is
        // refused and gets a handle of length 0 instead of null.
        Assert.Equal([0.2, 0.3, 0.2, 0], Enumerable.Range(0, 4).Select(_ => Math.Round(sounds.Play("tick").Length, 3)));
        stage.Advance(0.11);
        // After 0.11 s not even the shortest take of 0.2 s is over, so it is the time since the
        // last starts that makes room, not the end of a copy.
        Assert.True(sounds.Play("tick").IsPlaying);
    }

    [Fact]
    public void Without_a_device_sounds_take_their_time_and_then_are_over()
    {
        using var stage = new Stage { Speed = 3 };
        using var entered = stage.Enter();
        stage.Advance(5);
        var sounds = WithSounds(("call", 0.1, 1.0));
        var call = sounds.Play("call", new() { Delay = 0.5 });
        stage.Advance(1.45);
        // Delay and length make 1.5 s: still playing at 1.45 s, over at 1.55 s. Neither the
        // stage's speed of 3 nor the 5 s before the start may shorten that.
        Assert.True(call.IsPlaying);
        stage.Advance(0.1);
        Assert.False(call.IsPlaying);
    }

    [Fact]
    public void A_sound_follows_its_object_over_the_window()
    {
        using var stage = new Stage();
        using var entered = stage.Enter();
        var sounds = WithSounds(("hum", 0.5, 100));
        var bee = new SceneObject("bee", stage.Root) { Position = new Vector2(1920, 540) };
        sounds.Play("hum", new() { Follow = bee, Reach = (100, 1820) });
        // The bee is 960 from the middle of the window, and (1820 - 960) / (1820 - 100) = 0.5
        // halves the level of 0.5 to 0.25. The angle of 0.375π lies halfway between the middle
        // (0.25π) and wholly right (0.5π).
        Assert.Equal((0.25 * Math.Sqrt(2) * Math.Cos(0.375 * Math.PI), 0.25 * Math.Sqrt(2) * Math.Sin(0.375 * Math.PI)), Hear(sounds.Mixer, 0.1), _near);
        bee.Position = new Vector2(960, 540);
        // The stage has to advance for the new position to reach the mixer, and the first 0.1 s
        // heard lets the change settle.
        stage.Advance(0.02);
        Hear(sounds.Mixer, 0.1);
        Assert.Equal((0.5, 0.5), Hear(sounds.Mixer, 0.1), _near);
    }

    [Fact]
    public void Music_changes_at_the_end_of_a_bar_and_goes_on_where_it_was_left()
    {
        using var stage = new Stage();
        using var entered = stage.Enter();
        var sounds = WithSounds(("menu", 0.1, 90), ("battle", 0.2, 95), ("boss", 0.4, 70), ("victory", 0.3, 5));
        var (music, mixer) = (sounds.Music, sounds.Mixer);

        var menu = music.Play("menu");
        Hear(mixer, 10);
        music.Play("battle", new() { Out = 0.4, From = 7.62 });
        // The old piece is halfway through its fade of 0.4 s, while the new one has no fade in and
        // is at full level at once.
        Assert.Equal(0.1 / 2 + 0.2, Hear(mixer, 0.2).Left, 0.001);
        Hear(mixer, 1.5);
        Assert.False(menu.IsPlaying);

        // 7.62 + 1.7 s are 9.32 s; the bar of 2 s ends 0.68 s later.
        music.Play("boss", new() { Bar = 2 });
        // Heard 1 ms before the bar ends and again 1 ms after it, which pins the change to that
        // spot.
        Assert.Equal(0.2, Hear(mixer, 0.679).Left, 0.001);
        Assert.Equal(0.4, Hear(mixer, 0.002).Left, 0.001);

        music.Play("menu", new() { Out = 1.2, In = 1.2, GoesOn = true });
        // Asking for the piece that is already playing returns it without starting it anew, so
        // this reads its position. It was heard for 10 s and for 0.4 s of fading out.
        Assert.Equal(10.4, music.Play("menu").Position, 0.001);
        Assert.Equal((0.1 + 0.4) / 2, Hear(mixer, 0.6).Left, 0.001);
        Assert.Equal(11.0, music.Play("menu").Position, 0.001);

        // A fade and a moment of quiet, then the result; what follows waits until that is over.
        music.Play("victory", new() { Out = 0.3, Pause = 0.8 });
        Assert.Equal(0, Hear(mixer, 0.7).Left, 0.001);
        Assert.Equal(0.3, Hear(mixer, 1).Left, 0.001);
        music.Play("menu", new() { AtEnd = true, In = 2, From = 10 });
        Assert.Equal(0.3, Hear(mixer, 4).Left, 0.001);
        // The pause counts from the call, so the result runs from 0.8 s to 5.8 s. Now, at 6.8 s,
        // the menu is 1 s into its fade of 2 s: half of 0.1.
        Assert.Equal(0.05, Hear(mixer, 1.1).Left, 0.001);
    }

    private static readonly Comparer _near = new();

    private sealed class Comparer : IEqualityComparer<(double, double)>
    {
        public bool Equals((double, double) a, (double, double) b) => Math.Abs(a.Item1 - b.Item1) < 0.002 && Math.Abs(a.Item2 - b.Item2) < 0.002;

        /// <summary>
        /// Pairs that are nearly equal must share a hash code, and no rounding could promise that,
        /// so they share one constant.
        /// </summary>
        public int GetHashCode((double, double) pair) => 0;
    }

    private static double Gain(double db) => Math.Pow(10, db / 20);

    private static SoundClip Steady(double seconds, double level = 0.5, string name = "steady")
    {
        var samples = new short[(int)Math.Round(seconds * Rate) * 2];
        // Level 0.5 gives 16383.5, rounded to the even 16384, which is heard as exactly 0.5.
        Array.Fill(samples, (short)Math.Round(level * short.MaxValue));
        return SoundClip.Of(name, samples);
    }

    /// <summary>Plays on and returns the last frame heard.</summary>
    private static (double Left, double Right) Hear(SoundMixer mixer, double seconds)
    {
        // Two values a frame, left then right. A time that rounds to no frame would leave nothing
        // to return.
        var samples = new float[(int)Math.Round(seconds * Rate) * 2];
        mixer.Mix(samples);
        return (samples[^2], samples[^1]);
    }

    private static Sounds WithSounds(params (string Name, double Level, double Seconds)[] takes)
    {
        var sounds = Sounds.Instance;
        // Grouping keeps the order of the takes, on which the test of their turns relies.
        foreach (var sound in takes.GroupBy(take => take.Name))
            sounds.Add(new Sound(sound.Key, [.. sound.Select(take => Steady(take.Seconds, take.Level, take.Name))]));
        return sounds;
    }
}
