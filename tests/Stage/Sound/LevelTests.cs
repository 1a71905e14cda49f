/*
 * Measures each built sound and compares it with the level written in the table of sounds. The
 * table gives names and levels; each take of a sound is then played through the mixer by Listen,
 * turned into weighted power by Weigh and cut into stretches by Windows. Music is judged by
 * Loudness over its whole length, other sounds by their Loudest moment. Loops are also checked for
 * a click or a hole where they turn.
 */
using System.Globalization;
using System.Text.RegularExpressions;

namespace Cowbell.Tests;

/// <summary>Listens to everything that the build made.</summary>
public sealed partial class LevelTests
{
    private const int Rate = SoundClip.Rate;

    [Fact]
    public void Every_sound_is_as_loud_as_its_table_says_and_every_loop_is_seamless()
    {
        var page = File.ReadAllText(Path.Combine(ContentFolder.Baked, "../../content/sound/sounds.md"));
        var music = page.IndexOf("## Music", StringComparison.Ordinal);
        // Within a row the first name goes with the first level, the second with the second. The
        // pattern leaves out the sign, so it is put back here. Rows below the music heading count
        // as music.
        var rows = Row().Matches(page).SelectMany(row => Name().Matches(row.Value).Zip(Level().Matches(row.Value), (name, level) =>
            (Name: name.Groups[1].Value, Level: -double.Parse(level.Groups[1].Value, CultureInfo.InvariantCulture), Music: row.Index > music))).ToList();
        // Fails both for a sound without a row and for a row without a sound.
        Assert.Equal(Directory.GetDirectories(Path.Combine(ContentFolder.Baked, "sound")).Select(Path.GetFileName).Order(), rows.Select(row => row.Name).Order());

        Assert.Empty(rows.AsParallel().SelectMany(row =>
        {
            var takes = Directory.GetFiles(Path.Combine(ContentFolder.Baked, "sound", row.Name)).Select(file => SoundClip.Open(row.Name, file)).ToList();
            var faults = new List<string>();
            // The average over all takes is held to the table, so a single take may stray further
            // than 1 dB.
            var level = takes.Average(take => row.Music ? Loudness(Weigh(Listen(take))) : Loudest(Weigh(Listen(take))));
            if (Math.Abs(level - row.Level) > 1) faults.Add($"{row.Name}: {level:0.0} dB instead of {row.Level}");
            foreach (var take in takes.Where(take => take.Loops))
            {
                if (Seam(Listen(take)) > 1) faults.Add($"{row.Name}: its loop clicks");
                // A hum that sinks at each turn is heard as a beat.
                if (!row.Music && Decibels(Windows(Weigh(Listen(take)), Rate / 5, 1).Min()) < level - 6) faults.Add($"{row.Name}: its loop has a hole");
            }
            return faults;
        }));
    }

    private static float[] Listen(SoundClip clip)
    {
        var mixer = new SoundMixer();
        // Without a fade the first frames come out at full strength, as Seam and the levels need
        // them. The buffer holds exactly one pass of the clip, left and right by turns.
        mixer.Play(clip, new() { FadeIn = 0 });
        var heard = new float[clip.Frames * 2];
        mixer.Mix(heard);
        return heard;
    }

    /// <summary>The power of each frame as the ear weighs it (ITU-R BS.1770).</summary>
    private static double[] Weigh(float[] samples)
    {
        var power = new double[samples.Length / 2];
        for (var side = 0; side < 2; side++)
        {
            // What the two filters remember of earlier samples; each side starts from silence.
            double s1 = 0, s2 = 0, t1 = 0, t2 = 0;
            for (var i = 0; i < power.Length; i++)
            {
                // A head lifts what is high by 4 dB; the very low counts for little.
                var x = samples[2 * i + side];
                // Two filters in a row, the second fed by the first. Each first memory takes the
                // old value of the second, so the order of these lines matters. The factors hold
                // for one sample rate and would have to change with Rate.
                var y = 1.5308412300503478 * x + s1;
                s1 = -2.6509799951547297 * x + 1.6636551132560204 * y + s2;
                s2 = 1.1690790799215869 * x - 0.7125954280732254 * y;
                var z = y + t1;
                t1 = -2 * y + 1.9891696736297957 * z + t2;
                t2 = y - 0.9891990357870394 * z;
                power[i] += z * z;
            }
        }
        return power;
    }

    /// <summary>
    /// The tiny addend keeps silence finite, at about -120.7 dB, where the logarithm of 0 would be
    /// minus infinity.
    /// </summary>
    private static double Decibels(double power) => 10 * Math.Log10(power + 1e-12) - 0.691;

    /// <summary>
    /// The loudest fifth of a second, tried from each frame on.
    /// </summary>
    private static double Loudest(double[] power) => Decibels(Windows(power, Rate / 5, 1).Max());

    /// <summary>The mean of all that is not much softer than the rest.</summary>
    private static double Loudness(double[] power)
    {
        // Blocks of 0.4 seconds, one every 0.1. Near silence goes first, then whatever is over 10
        // dB below the mean of the rest. Powers are averaged, not decibels. At least one block
        // must be above -70, since Average throws on an empty list.
        var blocks = Windows(power, Rate * 2 / 5, Rate / 10).Where(block => Decibels(block) > -70).ToList();
        var gate = Decibels(blocks.Average()) - 10;
        return Decibels(blocks.Where(block => Decibels(block) > gate).Average());
    }

    /// <summary>
    /// Gives the mean of each stretch by a running sum: one frame comes in, one goes out. With
    /// length 4 and step 2, eight frames give three means, ending at frames 3, 5 and 7. Power
    /// shorter than the length gives one mean, as if silence followed.
    /// </summary>
    private static IEnumerable<double> Windows(double[] power, int length, int step)
    {
        var sum = 0.0;
        for (var i = 0; i < Math.Max(power.Length, length); i++)
        {
            if (i < power.Length) sum += power[i];
            if (i >= length) sum -= power[i - length];
            if (i >= length - 1 && (i - length + 1) % step == 0) yield return sum / length;
        }
    }

    /// <summary>The jump from the last frame to the first, against the largest one near by.</summary>
    private static double Seam(float[] samples)
    {
        // Adding the length before the remainder wraps round both ends, so frame 0 is compared
        // with the last one and negative frames count back from the end.
        float Jump(int frame) => Math.Abs(samples[(frame * 2 + samples.Length) % samples.Length] - samples[(frame * 2 - 2 + samples.Length) % samples.Length]);
        // The neighbours are those within a hundredth of a second on either side, so a loud, rough
        // sound may jump more at its turn than a smooth one.
        return Jump(0) / Enumerable.Range(1, Rate / 100).Max(near => Math.Max(Jump(near), Jump(-near)));
    }

    [GeneratedRegex(@"^\| `.*$", RegexOptions.Multiline)]
    private static partial Regex Row();

    [GeneratedRegex("`([a-z0-9-]+)`")]
    private static partial Regex Name();

    /// <summary>
    /// Looks for the true minus sign, not the hyphen; a level written with a hyphen is not found.
    /// </summary>
    [GeneratedRegex(@"−([\d.]+)")]
    private static partial Regex Level();
}
