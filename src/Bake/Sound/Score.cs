/*
 * Holds a score as read from JSON and turns it into a Mix. Play walks the order with a running
 * count of steps, lets a Band play each section at that place, and hands the band's voices on with
 * the length, echo and loop worked out from the tempo. A section may stand in the order more than
 * once and is then played anew at its later place.
 */
using Newtonsoft.Json.Linq;
using static Cowbell.Bake.Sound.Units;

namespace Cowbell.Bake.Sound;

/// <summary>A piece of music as written: tracks, sections, and the order in which they are played.</summary>
sealed class Score
{
    public required double Bpm { get; init; }
    public required int Beats { get; init; }
    public required int Steps { get; init; }
    public double Swing { get; init; }
    public double Koron { get; init; } = -0.5;
    public bool Loop { get; init; }
    public double Tail { get; init; }
    public double Room { get; init; } = 1.2;
    public double Db { get; init; }
    public EchoTime? Echo { get; init; }
    public required Dictionary<string, Track> Tracks { get; init; }
    public Dictionary<string, Line> Lines { get; init; } = [];
    public required Dictionary<string, Section> Sections { get; init; }
    public required string[] Order { get; init; }

    public int StepsInBar => Beats * Steps;
    /// <summary>
    /// At 120 beats a minute and 4 steps a beat, a step takes 0.125 seconds.
    /// </summary>
    public double StepSeconds => 60 / Bpm / Steps;

    public static Score Load(string path) => SoundFile.Load(path).As<Score>();

    /// <summary>Plays the piece on the given instruments.</summary>
    public Mix Play(string name, IReadOnlyDictionary<string, Instrument> instruments)
    {
        var band = new Band(this, name, instruments);
        var start = 0;
        foreach (var section in Order)
        {
            // The order is plain strings that don't know their place in the file, so the fault is
            // put at 1, 1.
            if (!Sections.TryGetValue(section, out var part)) throw new ContentException(1, 1, $"names of sections in the order of {name}", section);
            band.Play(section, part, start);
            // Counted in whole steps, so no rounding adds up over a long piece.
            start += part.Bars * StepsInBar;
        }
        var end = start * StepSeconds;
        // A loop is made 5 seconds longer than its round, and Recording.Finish folds that rest
        // back onto the beginning. A piece that ends gets its own tail instead.
        return new()
        {
            Voices = band.Voices,
            Db = Db,
            RoomSeconds = Room,
            Echo = Echo is { } echo ? new(Samples(echo.Steps * StepSeconds), echo.Feedback, echo.Lp) : null,
            Length = end + (Loop ? 5 : Tail),
            Loop = Loop ? end : null,
        };
    }
}

/// <summary>What one voice of the band plays on: an instrument, or a drum kit with a letter for each stroke.</summary>
sealed class Track
{
    public string? Play { get; init; }
    public Dictionary<char, JArray>? Kit { get; init; }
    public double Db { get; init; }
    public double Pan { get; init; }
    public double Room { get; init; } = 0.15;
    public double Echo { get; init; }
    public double Semis { get; init; }
    public double Hold { get; init; } = 0.95;
}

sealed class Section
{
    public required int Bars { get; init; }
    public double[] Swell { get; init; } = [0, 0];
    public required Dictionary<string, Line> Play { get; init; }
}

sealed class EchoTime
{
    /// <summary>
    /// In steps of the score, so the echo keeps to the tempo. It must come to at least one sample,
    /// as EchoSettings takes its place modulo the delay.
    /// </summary>
    public double Steps { get; init; }
    public double Feedback { get; init; }
    public double Lp { get; init; }
}

/// <summary>An instrument is a few layers that sound together.</summary>
sealed class Instrument
{
    public double Db { get; init; }
    public required Layer[] Layers { get; init; }

    public static Dictionary<string, Instrument> Load(string path) =>
        SoundFile.Load(path).Properties().ToDictionary(p => p.Name, p => p.Value.As<Instrument>());
}
