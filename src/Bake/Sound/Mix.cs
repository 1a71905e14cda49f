using static Cowbell.Bake.Sound.Units;

namespace Cowbell.Bake.Sound;

/// <summary>A tone with its place in the sound: when, how loud, where, and its shares of room and echo.</summary>
readonly record struct Voice(Tone Tone, double At, double Db, double Pan, double Room, double Echo);

/// <summary>All voices of one sound, and what happens to them together.</summary>
sealed record Mix
{
    public required IReadOnlyList<Voice> Voices { get; init; }
    public double Db { get; init; }

    /// <summary>How long the room rings.</summary>
    public double RoomSeconds { get; init; } = 0.8;
    public EchoSettings? Echo { get; init; }

    /// <summary>Seconds that are made, with all that rings on.</summary>
    public required double Length { get; init; }

    /// <summary>Seconds after which it begins anew; what rings on longer is heard in the next round.</summary>
    public double? Loop { get; init; }

    /// <summary>Makes the sound. Tones are made in parallel and added in order, so that it comes out the same each time.</summary>
    public Recording Render()
    {
        var length = Samples(Length);
        var (left, right, room, echo) = (new float[length], new float[length], new float[length], new float[length]);
        var tones = Voices.Select(v => v.Tone).Distinct().AsParallel().Select(t => (t, t.Play())).ToDictionary(p => p.t, p => p.Item2);
        foreach (var voice in Voices)
        {
            var tone = tones[voice.Tone];
            var start = Samples(voice.At);
            var gain = Gain(voice.Db);
            var (sin, cos) = Math.SinCos((Math.Clamp(voice.Pan, -1, 1) + 1) * Math.PI / 4);
            var count = Math.Min(tone.Length, length - start);
            Add(tone, left, start, count, Math.Sqrt(2) * cos * gain);
            Add(tone, right, start, count, Math.Sqrt(2) * sin * gain);
            if (voice.Room > 0) Add(tone, room, start, count, voice.Room * gain);
            if (voice.Echo > 0) Add(tone, echo, start, count, voice.Echo * gain);
        }
        Echo?.Run(echo, left, right, room);
        if (Voices.Any(v => v.Room > 0 || v.Echo > 0)) new Room(RoomSeconds).Run(room, left, right);
        return Recording.Finish(left, right, Gain(Db), Loop is { } loop ? Samples(loop) : null);
    }

    private static void Add(float[] tone, float[] track, int start, int count, double gain)
    {
        var factor = (float)gain;
        for (var i = 0; i < count; i++) track[start + i] += factor * tone[i];
    }
}

/// <summary>An echo that wanders from left to right.</summary>
sealed record EchoSettings(int Delay, double Feedback, double LowPass)
{
    public void Run(float[] input, float[] left, float[] right, float[] room)
    {
        var k = Pole(LowPass);
        var (keptLeft, keptRight) = (new double[Delay], new double[Delay]);
        double l = 0, r = 0;
        for (var i = 0; i < input.Length; i++)
        {
            var slot = i % Delay;
            var (oldLeft, oldRight) = (keptLeft[slot], keptRight[slot]);
            l += k * ((i < Delay ? 0 : input[i - Delay]) + Feedback * oldRight - l);
            r += k * (oldLeft - r);
            (keptLeft[slot], keptRight[slot]) = (l, r);
            left[i] += (float)l;
            right[i] += (float)r;
            room[i] += (float)(0.3 * (l + r));
        }
    }
}
