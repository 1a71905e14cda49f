/*
 * Turns the sections of a score into a growing list of voices, each a tone with its time, level
 * and place. Play expands each track's line and hands it to PlayDrums or PlayTune; both repeat it
 * over the section and end in Strike, which adds one voice per instrument layer. Dice, stroke
 * count and last pitches carry on from section to section, so sections must be played in their
 * order for the same result. Faults in a line come out as a ContentException with its row and
 * column.
 */
using static Cowbell.Bake.Sound.Units;

namespace Cowbell.Bake.Sound;

/// <summary>Plays a score section by section, track by track, with hands that are never quite exact.</summary>
sealed class Band(Score score, string piece, IReadOnlyDictionary<string, Instrument> instruments)
{
    /// <summary>
    /// Seconds: between the notes of a chord, between tremolo strokes at best, and from a lead-in
    /// note to its main note.
    /// </summary>
    private const double Strum = 0.012, Tremble = 0.08, LeadIn = 0.075;

    /// <summary>
    /// The first pitch of the last note by track name, from which a gliding note sets out, even
    /// across sections.
    /// </summary>
    private readonly Dictionary<string, double> _last = [];
    /// <summary>
    /// The seed is fixed, so the same score gives the same voices; one more roll anywhere shifts
    /// all that follow.
    /// </summary>
    private Dice _hands = new(7);
    private int _strokes;

    public List<Voice> Voices { get; } = [];

    /// <param name="start">The step of the piece on which the section begins.</param>
    public void Play(string name, Section section, int start)
    {
        foreach (var (trackName, line) in section.Play)
        {
            try
            {
                if (!score.Tracks.TryGetValue(trackName, out var track)) throw new ScoreFault("a track", trackName);
                var part = new Part(track, trackName, section, start, section.Bars * score.StepsInBar);
                var text = line.Expand(score.Lines);
                if (track.Kit is null) PlayTune(part, text);
                else PlayDrums(part, text);
            }
            catch (ScoreFault fault)
            {
                throw new ContentException(line.Row, line.Column, $"{fault.Expected} in {piece}, section {name}, track {trackName}", fault.Found);
            }
        }
    }

    private sealed record Part(Track Track, string Name, Section Section, int Start, int Length)
    {
        /// <summary>The steps on which a line of this length begins: a short one is repeated until it has filled the section.</summary>
        public IEnumerable<int> Rounds(int steps)
        {
            // Zero is tested first because the remainder would divide by it. In a section of 32
            // steps, a line of 16 begins on 0 and 16, and one of 12 is refused.
            if (steps == 0 || Length % steps != 0) throw new ScoreFault($"a line that fills {Length} steps", $"{steps} steps");
            for (var round = 0; round < Length; round += steps) yield return round;
        }
    }

    private void PlayDrums(Part part, string text)
    {
        var strokes = Line.Strokes(text).ToArray();
        foreach (var round in part.Rounds(strokes.Length))
            for (var i = 0; i < strokes.Length; i++)
            {
                if (strokes[i] == '.') continue;
                if (!part.Track.Kit!.TryGetValue(strokes[i], out var drum)) throw new ScoreFault("a stroke of the kit", $"{strokes[i]}");
                // A kit entry holds the instrument's name, then the velocity. The pitch of 0
                // counts only for layers without their own Hz.
                Strike(part, InstrumentOf((string)drum[0]!), round + i, 0, 0, score.StepSeconds, (double)drum[1], 0);
            }
    }

    private void PlayTune(Part part, string text)
    {
        var instrument = InstrumentOf(part.Track.Play);
        var notes = Line.Notes(text, score.StepsInBar, score.Koron);
        foreach (var round in part.Rounds(notes.Sum(n => n.Steps)))
            foreach (var note in notes)
                if (note.Pitches.Length > 0)
                    PlayNote(part, instrument, note, round + note.Step);
    }

    private void PlayNote(Part part, Instrument instrument, Note note, int step)
    {
        var length = note.Steps * score.StepSeconds;
        var held = note.Short ? 0.4 : part.Track.Hold;
        if (note.Before is { } before)
            Strike(part, instrument, step, -LeadIn, HzOf(before, part), 0.07, 0.8 * note.Velocity, 0);

        // Semitones from this note back to the last one: coming from 0 up to 3 gives −3. The first
        // note of a track has nothing to glide from.
        var slide = note.Glides && _last.TryGetValue(part.Name, out var last) ? last - note.Pitches[0] : 0;
        // Rounded to whole strokes that fill the note evenly: 0.5 s / 0.08 is 6.25, so 6 strokes
        // of about 0.083 s.
        var strokes = note.Trembles ? Math.Max(1, (int)Math.Floor(length / Tremble + 0.5)) : 1;
        for (var stroke = 0; stroke < strokes; stroke++)
        {
            // After the full first stroke, weaker and stronger ones take turns, like a hand going
            // back and forth.
            var velocity = note.Velocity * (stroke == 0 ? 1 : stroke % 2 == 1 ? 0.38 : 0.5);
            for (var i = 0; i < note.Pitches.Length; i++)
                Strike(part, instrument, step, stroke * length / strokes + i * Strum, HzOf(note.Pitches[i], part),
                    length / strokes * held, velocity, stroke == 0 ? slide : 0);
        }
        _last[part.Name] = note.Pitches[0];
    }

    private void Strike(Part part, Instrument instrument, int step, double later, double hz, double length, double velocity, double slide)
    {
        var track = part.Track;
        var whole = part.Start + step;
        // Counted in steps of the whole piece, not of the section.
        var accent = whole % score.Steps == 0 ? 0.5 : -0.5;
        // Moves evenly through the section: from −6 to 0, the middle step gets −3.
        var swell = part.Section.Swell[0] + (part.Section.Swell[1] - part.Section.Swell[0]) * step / part.Length;
        var db = track.Db + instrument.Db + swell + accent + 0.6 * _hands.Swing();
        // Swing delays odd steps by a part of a step; the last term strays by at most 4 ms either
        // way.
        var time = (whole + (whole % 2 == 1 ? score.Swing : 0)) * score.StepSeconds + later + 0.004 * _hands.Swing();
        for (var i = 0; i < instrument.Layers.Length; i++)
        {
            var layer = instrument.Layers[i];
            // Seeds return after four strikes, so repeated strokes vary within a small set.
            var tone = new Tone(layer, layer.Hz ?? hz, layer.Len ?? length, velocity, slide, (uint)(_strokes % 4 * 31 + i + 1));
            // A lead-in or an early hand on step 0 would begin before the piece; it is held at 0.
            Voices.Add(new(tone, Math.Max(0, time) + layer.At, db + layer.Db, track.Pan + layer.Pan, track.Room, track.Echo));
        }
        _strokes++;
    }

    private Instrument InstrumentOf(string? name) =>
        name is not null && instruments.TryGetValue(name, out var instrument) ? instrument : throw new ScoreFault("an instrument", $"'{name}'");

    private static double HzOf(double pitch, Part part) => 440 * Semitones(pitch + part.Track.Semis);
}
