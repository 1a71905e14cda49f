/*
 * Checks the game's sound by its samples instead of by ear. A test opens a shell, takes the mixer
 * out of it and pulls sound by hand: Skip passes over what doesn't matter, Mix draws the stretch
 * under test, Levels and Jump measure it. The game's own steps go through the shell, often with 0
 * seconds, so that the test decides how much is heard between them. Two tests open a second shell
 * on the first one's folder to see what was kept.
 */
using Cowbell.Game.App.Audio;
using Cowbell.Game.Core;
using Cowbell.Workshop.Gallery;

namespace Cowbell.Game.Tests.App;

public sealed class AudioTests
{
    /// <summary>
    /// Samples of one ear in 20 ms. The factor 0.02 in the count of silence rests on it, so both
    /// must change together.
    /// </summary>
    private const int Window = SoundClip.Rate / 50;

    /// <summary>From the menu into a battle: the one piece sinks, the other begins, and nobody hears a hole or a crack.</summary>
    [Fact]
    public void Music_moves_into_battle_without_a_gap_or_a_jump()
    {
        using var shell = new Shell();
        Assert.Equal("menu", shell.Ask(() => Sounds.Instance.Music.Piece));
        var mixer = shell.Ask(() => Sounds.Instance.Mixer);
        mixer.Skip(20 * SoundClip.Rate);
        var before = Mix(mixer, 2);
        shell.Do(() => shell.Navigation.NavigateToView(TrialViews.Fight), 0);
        shell.Do(() => AudioManager.Instance.PlayFight("any", isAgainstChief: false, hurries: false), 0);
        // Begins with the change itself, because the two steps above let no time pass.
        var after = Mix(mixer, 3);

        Assert.Equal("battle", shell.Ask(() => Sounds.Instance.Music.Piece));
        // Seven silent windows make 0.14 s and pass, eight make 0.16 s and fail.
        var silence = Levels(after).Select((level, i) => (level, i)).Where(window => window.level < 0.0005).ToList();
        Assert.True(silence.Count * 0.02 < 0.15, $"{silence.Count * 0.02} s of silence");
        // The measure is the largest step the menu makes, or the battle in its last two seconds,
        // so loud music alone doesn't fail here.
        Assert.True(Jump(after) < 1.5 * Math.Max(Jump(before), Jump(after[^(2 * SoundClip.Rate)..])), $"{Jump(before)} {Jump(after)}");
    }

    /// <summary>From one place each time, the menu's first minute would be all that is ever heard; the same holds for the battle's.</summary>
    [Fact]
    public void Music_goes_on_where_it_was_and_fights_begin_in_two_ways()
    {
        using var shell = new Shell();
        var mixer = shell.Ask(() => Sounds.Instance.Mixer);
        var audio = shell.Ask(() => AudioManager.Instance);
        mixer.Skip(40 * SoundClip.Rate);
        var (first, second) = (Fight("one"), Fight("two"));
        Assert.Equal((0, 95), (Math.Round(first.Battle), Math.Round(second.Battle)));
        Assert.InRange(first.Menu, 40, 42);
        // The menu is heard for 3 s after its place is read, so it must return a little more than
        // that further on; a restart would be near 0.
        Assert.InRange(second.Menu, first.Menu + 3, first.Menu + 4);

        (double Battle, double Menu) Fight(string name)
        {
            shell.Do(() => audio.PlayFight(name, isAgainstChief: false, hurries: false), 0);
            // The menu fades, and the gate is heard alone.
            mixer.Skip((int)(0.75 * SoundClip.Rate));
            var battle = shell.Ask(() => audio.PlayMusic("battle").Position);
            shell.Do(() => audio.PlayMusic("victory"), 0);
            mixer.Skip(SoundClip.Rate);
            var menu = shell.Ask(() => audio.PlayMusic("menu"));
            while (!menu.HasBegun) mixer.Skip(SoundClip.Rate / 10);
            // The loop goes on by tenths of a second, so the place is read at most that long after
            // the piece has begun.
            var place = menu.Position;
            mixer.Skip(3 * SoundClip.Rate);
            return (battle, place);
        }
    }

    /// <summary>Three shields in one frame are a little louder than one; a fourth adds nothing.</summary>
    [Fact]
    public void Equal_sounds_at_once_stay_softer_than_an_explosion()
    {
        using var shell = new Shell();
        shell.Do(() => AudioManager.Instance.StopMusic(0), 0.1);
        var mixer = shell.Ask(() => Sounds.Instance.Mixer);
        var (three, four, explosion) = (Energy("shield", 3), Energy("shield", 4), Energy("explosion", 1));
        Assert.Equal(three, four, 0.0001);
        Assert.True(three < explosion, $"{three} {explosion}");

        double Energy(string sound, int copies)
        {
            // Lets the sounds of the call before die away, or they would count in this sum.
            mixer.Skip(20 * SoundClip.Rate);
            shell.Do(() => { for (var i = 0; i < copies; i++) Sounds.Instance.Play(sound); }, 0);
            var energy = Levels(Mix(mixer, 1)).Sum(static level => level * level);
            shell.Advance(1);
            return energy;
        }
    }

    /// <summary>
    /// The first shell is still open when the second one starts, so the switch must be stored when
    /// it is set, not when the game closes.
    /// </summary>
    [Fact]
    public void Switches_are_heard_at_once_and_after_a_new_start()
    {
        using var shell = new Shell();
        var mixer = shell.Ask(() => Sounds.Instance.Mixer);
        mixer.Skip(20 * SoundClip.Rate);
        Assert.True(Levels(Mix(mixer, 1)).Max() > 0.01);
        shell.Do(() => GameSettingsUtility.SetMusicOn(false), 0.1);
        // Thrown away: the music may still be sinking here, and the next line demands exactly
        // zero.
        Mix(mixer, 0.1);
        Assert.Equal(0, Levels(Mix(mixer, 1)).Max());

        using var again = new Shell(shell.Folder);
        mixer = again.Ask(() => Sounds.Instance.Mixer);
        mixer.Skip(20 * SoundClip.Rate);
        Assert.Equal(0, Levels(Mix(mixer, 1)).Max());
        again.Do(() => GameSettingsUtility.SetMusicOn(true), 0.1);
        Mix(mixer, 0.1);
        Assert.True(Levels(Mix(mixer, 1)).Max() > 0.01);
    }

    [Fact]
    public void A_sound_stays_as_loud_as_it_was_made_on_this_device()
    {
        using var shell = new Shell();
        shell.Do(() =>
        {
            var click = AudioManager.Instance.GetAudioPlayer(AudioType.NormalBtn)!;
            (click.Volume, click.Pitch) = (0.3f, (0.9f, 1.1f));
            click.SaveParameters();
        });
        using var again = new Shell(shell.Folder);
        var kept = again.Ask(() => AudioManager.Instance.GetAudioPlayer(AudioType.NormalBtn)!);
        Assert.Equal((0.3f, (0.9f, 1.1f)), (kept.Volume, kept.Pitch));
    }

    private static float[] Mix(SoundMixer mixer, double seconds)
    {
        // Both ears lie in turn in one array: a second takes twice Rate numbers.
        var samples = new float[(int)(seconds * SoundClip.Rate) * 2];
        mixer.Mix(samples);
        return samples;
    }

    /// <summary>
    /// The root of the mean square for every 20 ms, both ears together. Squares keep the signs from
    /// cancelling: 0.5 and -0.5 give 0.5, not 0.
    /// </summary>
    private static IEnumerable<double> Levels(float[] samples) =>
        samples.Chunk(2 * Window).Select(window => Math.Sqrt(window.Average(sample => (double)sample * sample)));

    /// <summary>The greatest step from one sample of an ear to its next: a cut makes one that no instrument makes.</summary>
    private static double Jump(float[] samples) => Enumerable.Range(2, samples.Length - 2).Max(i => Math.Abs(samples[i] - samples[i - 2]));
}
