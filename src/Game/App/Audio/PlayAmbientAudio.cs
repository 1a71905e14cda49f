namespace Cowbell.Game.App.Audio;

/// <summary>Something that is heard for as long as its object is there: `PlayAmbientAudio.Sound="orb-hum"`.</summary>
public sealed class PlayAmbientAudio : Component
{
    private PlayingSound _playing;

    public SoundName Sound { get; set; }

    public float Volume { get; set; } = 1;

    /// <summary>Heard from where the object is.</summary>
    public bool Tracking { get; set; }

    /// <summary>False: it plays to its end.</summary>
    public bool StopOnDisable { get; set; } = true;

    protected override void Enabled() =>
        _playing = Sounds.Instance.Play(Sound.Name, new() { Volume = Volume, Follow = Tracking ? Object : null });

    protected override void Disabled()
    {
        if (StopOnDisable) _playing.Stop();
    }
}
