namespace Cowbell;

/// <summary>A sound that was started: ask whether it still plays, change it, stop it. Once it is over, nothing happens any more.</summary>
public readonly struct PlayingSound
{
    private readonly SoundMixer? _mixer;
    private readonly SoundVoice? _voice;
    private readonly int _turn;

    internal PlayingSound(SoundMixer mixer, SoundVoice voice) => (_mixer, _voice, _turn) = (mixer, voice, voice.Turn);

    public bool IsPlaying => Ask(static _ => true);

    /// <summary>False while its delay runs.</summary>
    public bool HasBegun => Ask(static voice => voice.HasBegun);

    /// <summary>Seconds into the clip.</summary>
    public double Position => Ask(static voice => voice.Place);

    /// <summary>Length of the clip in seconds; 0 when it is over.</summary>
    public double Length => Ask(static voice => voice.Clip!.Seconds);

    /// <summary>Fades out and ends, if told so only after some seconds.</summary>
    /// <returns>Whether there was anything to stop.</returns>
    public bool Stop(double fade = 0.2, double after = 0) => Tell((fade, after), static (voice, how) => voice.Stop(how.fade, how.after));

    public bool SetVolume(float volume) => Tell(volume, static (voice, value) => voice.Volume = value);

    internal bool Move(float pan, float nearness) =>
        Tell((pan, nearness), static (voice, value) => (voice.Pan, voice.Nearness) = value);

    private T? Ask<T>(Func<SoundVoice, T> question)
    {
        if (_mixer is null || _voice is null) return default;
        lock (_mixer.Gate) return _voice.Turn == _turn ? question(_voice) : default;
    }

    private bool Tell<T>(T value, Action<SoundVoice, T> change)
    {
        if (_mixer is null || _voice is null) return false;
        lock (_mixer.Gate)
        {
            if (_voice.Turn != _turn) return false;
            change(_voice, value);
            return true;
        }
    }
}
