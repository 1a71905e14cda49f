using System.Globalization;
using System.Text.RegularExpressions;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Bake.Sound;

/// <summary>A line of notes or drum strokes, written as a text or as several to be read one after another.</summary>
[JsonConverter(typeof(Reader))]
sealed partial record Line(string Text, int Row = 0, int Column = 0)
{
    /// <summary>Puts the lines that are only named (`@tune`) in their places.</summary>
    public string Expand(IReadOnlyDictionary<string, Line> lines, int depth = 0) => Name().Replace(Text, match =>
    {
        if (!lines.TryGetValue(match.Value[1..], out var line)) throw new ScoreFault("the name of a line", match.Value);
        if (depth > 20) throw new ScoreFault("a line that ends", $"{match.Value}, which contains itself");
        return line.Expand(lines, depth + 1);
    });

    /// <summary>Drum strokes: one sign a step, a dot rests.</summary>
    public static IEnumerable<char> Strokes(string text) => text.Where(c => c is not (' ' or '|'));

    /// <summary>Notes with the step on which they begin; checks that bar lines stand where bars end.</summary>
    public static List<Note> Notes(string text, int stepsInBar, double koron)
    {
        var notes = new List<Note>();
        var step = 0;
        foreach (var word in text.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (word == "|")
            {
                if (step % stepsInBar != 0) throw new ScoreFault($"a bar line every {stepsInBar} steps", $"one after {step}");
                continue;
            }
            var match = Written().Match(word);
            if (!match.Success) throw new ScoreFault("a note", word);
            var steps = match.Groups["steps"] is { Success: true } given ? int.Parse(given.ValueSpan, CultureInfo.InvariantCulture) : 1;
            if (steps == 0) throw new ScoreFault("a note with a length", word);
            notes.Add(new()
            {
                Step = step,
                Steps = steps,
                Pitches = match.Groups["rest"].Success ? [] : [.. match.Groups["pitch"].Captures.Select(c => Pitch(c.Value, koron))],
                Before = match.Groups["before"] is { Success: true } before ? Pitch(before.Value, koron) : null,
                Marks = match.Groups["marks"].Value,
            });
            step += steps;
        }
        return notes;
    }

    /// <summary>Semitones above the A of 440 Hz.</summary>
    private static double Pitch(string written, double koron)
    {
        var tone = written[0] switch { 'C' => -9, 'D' => -7, 'E' => -5, 'F' => -4, 'G' => -2, 'A' => 0, _ => 2 };
        var shift = written[1] switch { 'b' => -1, '#' => 1, 'k' => koron, 's' => 0.4, _ => 0 };
        return tone + shift + 12 * (written[^1] - '4');
    }

    [GeneratedRegex(@"@\w+")]
    private static partial Regex Name();

    [GeneratedRegex(@"^(?:(?<rest>-)|(?:(?<before>[A-G][b#ks]?\d)/)?(?<pitch>[A-G][b#ks]?\d)(?:\+(?<pitch>[A-G][b#ks]?\d))*)(?::(?<steps>\d+))?(?<marks>[!,'~*]*)$")]
    private static partial Regex Written();

    private sealed class Reader : JsonConverter<Line>
    {
        public override Line ReadJson(JsonReader reader, Type type, Line? existing, bool hasExisting, JsonSerializer serializer)
        {
            var place = (IJsonLineInfo)reader;
            var (row, column) = (place.LineNumber, place.LinePosition);
            var token = JToken.Load(reader);
            return new(token is JArray ? string.Join(' ', token.ToObject<string[]>()!) : (string)token!, row, column);
        }

        public override void WriteJson(JsonWriter writer, Line? value, JsonSerializer serializer) => throw new NotSupportedException();
    }
}

/// <summary>Something in a line that can't be played.</summary>
sealed class ScoreFault(string expected, string found) : Exception
{
    public string Expected => expected;
    public string Found => found;
}

/// <summary>A note as written. Pitches are semitones above the A of 440 Hz; a rest has none.</summary>
sealed record Note
{
    public int Step { get; init; }
    public int Steps { get; init; }
    public double[] Pitches { get; init; } = [];

    /// <summary>A short note that leads into this one.</summary>
    public double? Before { get; init; }
    public string Marks { get; init; } = "";

    public double Velocity => Marks.Contains('!') ? 1 : Marks.Contains(',') ? 0.6 : 0.8;
    public bool Short => Marks.Contains('\'');
    public bool Glides => Marks.Contains('~');
    public bool Trembles => Marks.Contains('*');
}
