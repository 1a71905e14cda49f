using static Cowbell.Bake.Sound.Units;

namespace Cowbell.Bake.Sound;

/// <summary>One stroke of one layer. Equal tones sound equal, so each is made once.</summary>
/// <param name="Hz">The pitch, before the layer's own shift.</param>
/// <param name="Length">How long it is held.</param>
/// <param name="Slide">How far the note before lay above this one, to glide from there.</param>
readonly record struct Tone(Layer Layer, double Hz, double Length, double Velocity, double Slide, uint Seed)
{
    private const double SlideTime = 0.07;

    /// <summary>Seconds until it is silent.</summary>
    public double Duration
    {
        get
        {
            var (attack, decay, sustain, release) = (Layer.Env[0], Layer.Env[1], Layer.Env[2], Layer.Env[3]);
            var whole = Length + release;
            return decay > 0 && sustain == 0 ? Math.Min(whole, attack + decay) : whole;
        }
    }

    public float[] Play()
    {
        var samples = new float[(int)Math.Ceiling(Duration * Rate)];
        var source = Source.Of(this);
        var chain = Layer.Chain.Select(Link.Of).ToArray();
        Span<double> block = stackalloc double[Block];
        for (var start = 0; start < samples.Length; start += Block)
        {
            var time = (double)start / Rate;
            var hz = PitchAt(time);
            source.Fill(block, hz);
            foreach (var link in chain) link.Run(block, time, hz);
            var count = Math.Min(Block, samples.Length - start);
            for (var i = 0; i < count; i++)
                samples[start + i] = (float)(block[i] * Velocity * EnvelopeAt((double)(start + i) / Rate));
        }
        return samples;
    }

    /// <summary>The pitch without bend, vibrato and slide.</summary>
    public double Note => Hz * Semitones(Layer.Semis);

    private double PitchAt(double time)
    {
        var semis = Layer.Bend?.At(time) ?? 0;
        if (Layer.Vib is [var rate, var depth, var delay] && time > delay)
            semis += depth * Math.Min(1, (time - delay) / 0.2) * Math.Sin(2 * Math.PI * rate * (time - delay));
        if (time < SlideTime) semis += Slide * (0.5 + 0.5 * Math.Cos(Math.PI * time / SlideTime));
        return semis == 0 ? Note : Note * Semitones(semis);
    }

    public double EnvelopeAt(double time)
    {
        var (attack, decay, sustain, release) = (Layer.Env[0], Layer.Env[1], Layer.Env[2], Layer.Env[3]);
        var level = time < attack ? 0.5 - 0.5 * Math.Cos(Math.PI * time / attack) : 1;
        if (decay > 0 && time >= attack) level *= sustain + (1 - sustain) * Falling((time - attack) / decay);
        if (time >= Length) level *= Falling((time - Length) / release);
        return level;
    }

    private static double Falling(double x) => x < 1 ? (Math.Exp(-Fall * x) - 0.001) / 0.999 : 0;
}
