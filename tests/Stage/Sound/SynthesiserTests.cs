/*
 * Checks the synthesiser by measuring the samples it makes. `Tone` builds a single note,
 * `Loudness` measures its power and `Pitch` counts its waves, so filters, tuning and glides are
 * compared as decibels and hertz. The looping mix is checked at its seam, and scores written as
 * JSON are either played or refused with a message that names the place.
 */
extern alias Baker;

using Baker::Cowbell.Bake;
using Baker::Cowbell.Bake.Sound;
using Newtonsoft.Json.Linq;

// Not below `Cowbell`, where the engine's names would hide those of the synthesiser.
namespace Synthesiser.Tests;

public sealed class SynthesiserTests
{
    private const int Rate = 44100;

    /// <summary>
    /// `Env` holds rise, fall, held level and ending. A fall of 60 dB would stop at 0.001, so that
    /// is subtracted and the rest divided by 0.999 to arrive at exactly 0. Halfway, 30 dB down,
    /// 0.0307 of the way is left: 0.2 + 0.8 * 0.0307 = 0.2245.
    /// </summary>
    [Theory]
    // rise
    [InlineData(0.05, 0.5), InlineData(0.1, 1)]
    // 60 dB down to the held level: half way is 30 dB
    [InlineData(0.2, 0.2 + 0.8 * (0.031623 - 0.001) / 0.999), InlineData(0.35, 0.2)]
    // let go at 0.4
    [InlineData(0.45, 0.2 * (0.031623 - 0.001) / 0.999), InlineData(0.5, 0)]
    public void An_envelope_rises_falls_holds_and_ends(double time, double level) =>
        Assert.Equal(level, Tone(new() { Wave = Wave.Sine, Env = [0.1, 0.2, 0.2, 0.1] }, 440, 0.4).EnvelopeAt(time), 0.0001);

    [Theory]
    [InlineData("lp", 1000, -3.0), InlineData("lp", 4000, -24.5), InlineData("lp", 100, 0)]
    [InlineData("hp", 1000, -3.0), InlineData("hp", 250, -24.2), InlineData("hp", 8000, 0)]
    [InlineData("bp", 1000, 0), InlineData("bp", 4000, -8.9)]
    [InlineData("peak", 1000, 6), InlineData("peak", 100, 0.1)]
    public void Filters_let_through_what_they_should(string kind, double hz, double db)
    {
        var at = Curve.Level(1000);
        var step = kind switch
        {
            "lp" => new ChainStep { Lp = at, Q = Math.Sqrt(0.5) },
            "hp" => new() { Hp = at, Q = Math.Sqrt(0.5) },
            "bp" => new() { Bp = at },
            _ => new() { Peak = at, Db = 6 },
        };
        // Measures a quarter of a second after the first half, when the filter has settled.
        double Level(params ChainStep[] chain) => Loudness(Tone(new() { Wave = Wave.Sine, Chain = chain }, hz, 1).Play().AsSpan(Rate / 2, Rate / 4));
        // Compared with the same tone without a filter, so the level of the wave itself cancels
        // out.
        Assert.Equal(db, Level(step) - Level(), 0.3);
    }

    [Theory]
    [InlineData(65.41), InlineData(440), InlineData(1046.5), InlineData(2637)]
    public void Strings_are_in_tune(double hz)
    {
        // The low pass leaves the lowest partial, whose crossings then count the waves.
        var low = Enumerable.Repeat(new ChainStep { Lp = Curve.Level(hz) }, 4).ToArray();
        var string1 = new Layer { Wave = Wave.String, String = new() { Count = 1, Grit = 0, Ring = 4, Bright = 1 }, Chain = low };
        // In cents, hundredths of a semitone: 3 cents at 440 Hz are about 0.76 Hz. The first 0.2
        // s, with the pluck, are left out.
        Assert.Equal(0, 1200 * Math.Log2(Pitch(Tone(string1, hz, 1.2).Play().AsSpan(Rate / 5, Rate)) / hz), 3.0);
    }

    [Fact]
    public void A_glide_comes_from_the_note_before()
    {
        var tone = new Tone(new() { Wave = Wave.Sine }, 4000, 0.2, 1, Slide: -12, 1).Play();
        // Twelve semitones below 4000 Hz is 2000 Hz. The 4 ms measured hold about eight waves and
        // the glide is already under way, hence the wide tolerance.
        Assert.Equal(2000, Pitch(tone.AsSpan(0, Rate / 250)), 20.0);
        Assert.Equal(4000, Pitch(tone.AsSpan(Rate / 10, Rate / 10)), 0.1);
    }

    [Fact]
    public void What_rings_on_behind_a_loop_is_heard_at_its_beginning()
    {
        // Starting at 0.8 and held for 0.2, the tone is let go just where the loop of one second
        // ends, so its ending of 0.5 s has to wrap round to the beginning.
        var tone = Tone(new() { Wave = Wave.Sine, Env = [0.01, 0, 1, 0.5] }, 440, 0.2);
        var mix = new Mix { Voices = [new(tone, 0.8, -6, 0, 0, 0)], Length = 2, Loop = 1 };
        var loop = mix.Render();
        Assert.True(loop.Loops);
        Assert.Equal(Rate, loop.Frames);
        // The wave goes through the seam: no step there is larger than its steepest one before.
        int Step(int frame) => Math.Abs(loop.Samples[frame % Rate * 2] - loop.Samples[(frame + Rate - 1) % Rate * 2]);
        // The lower bound of 1 rules out a seam between two silent frames.
        Assert.InRange(Step(Rate), 1, Enumerable.Range(Rate - 200, 200).Max(Step));
        // The cast matters: `Math.Abs` of a short throws for -32768.
        Assert.Contains(loop.Samples[..200], sample => Math.Abs((int)sample) > 2000);
    }

    [Theory]
    [InlineData("C4:4 D4:4", "D... B...", null)]
    [InlineData("C4:4 D4:3", "D...", "a line that fills 8 steps in march, section A, track tune, found 7 steps")]
    [InlineData("C4:3 | D4:5", "D...", "a bar line every 8 steps in march, section A, track tune, found one after 3")]
    [InlineData("C4:4 H4:4", "D...", "a note in march, section A, track tune, found H4:4")]
    [InlineData("@chorus", "D...", "the name of a line in march, section A, track tune, found @chorus")]
    [InlineData("C4:8", "X...", "a stroke of the kit in march, section A, track drums, found X")]
    public void A_score_is_refused_with_piece_section_and_track(string tune, string drums, string? fault)
    {
        var score = JObject.Parse($$"""
            { "bpm": 120, "beats": 2, "steps": 4, "order": ["A"],
              "tracks": { "tune": { "play": "beep" }, "drums": { "kit": { "D": ["beep", 1], "B": ["beep", 1] } } },
              "sections": { "A": { "bars": 1, "play": {
                "tune": "{{tune}}", "drums": "{{drums}}" } } } }
            """).As<Score>();
        var band = new Dictionary<string, Instrument> { ["beep"] = new() { Layers = [new() { Wave = Wave.Sine, Hz = 100, Len = 0.1 }] } };
        // Two notes and two strokes make four voices.
        if (fault is null) Assert.Equal(4, score.Play("march", band).Voices.Count);
        else
        {
            var error = Assert.Throws<ContentException>(() => score.Play("march", band));
            Assert.Equal((4, "expected " + fault), (error.Line, error.Message));
        }
    }

    private static Tone Tone(Layer layer, double hz, double length) => new(layer, hz, length, 1, 0, 1);

    /// <summary>
    /// Mean power in decibels. Twice the amplitude gives 6 dB more.
    /// </summary>
    private static double Loudness(Span<float> samples)
    {
        var sum = 0.0;
        foreach (var x in samples) sum += x * x;
        return 10 * Math.Log10(sum / samples.Length);
    }

    /// <summary>From the first to the last rising crossing of zero.</summary>
    private static double Pitch(Span<float> samples)
    {
        // Waves start at -1 because n crossings enclose n - 1 waves. At least two crossings are
        // needed for a meaningful result.
        var (first, last, waves) = (-1.0, 0.0, -1);
        for (var i = 1; i < samples.Length; i++)
        {
            // A sample of exactly 0 counts as below, so a crossing that hits it is counted once.
            if (samples[i - 1] > 0 || samples[i] <= 0) continue;
            // Places the crossing between the two samples on a straight line: from -1 to 3 it lies
            // 0.75 before i.
            last = i - samples[i] / (samples[i] - samples[i - 1]);
            if (first < 0) first = last;
            waves++;
        }
        return waves * Rate / (last - first);
    }
}
