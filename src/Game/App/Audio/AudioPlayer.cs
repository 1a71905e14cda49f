using System.Globalization;

namespace Cowbell.Game.App.Audio;

/// <summary>How a sound is played wherever it is asked for: how loud, where it belongs, and whether it may play over itself.</summary>
[Kept("For tools that tune a sound while it plays.", nameof(SaveParameters))]
public sealed class AudioPlayer(SoundName sound)
{
    private readonly List<PlayingSound> _voices = [];

    public SoundName Sound => sound;

    /// <summary>"SFX", "Battle" or "Music": which of the player's switches it heeds.</summary>
    public string Bus { get; init; } = "SFX";

    /// <summary>What plays already follows.</summary>
    public float Volume
    {
        get;
        set
        {
            field = value;
            foreach (var voice in _voices) voice.SetVolume(value);
        }
    } = 1;

    /// <summary>Each time it gets a pitch between these.</summary>
    public (float Low, float High)? Pitch { get; set; }

    /// <summary>One at a time: asked for again, it plays on.</summary>
    public bool Singleton { get; init; }

    public double? PlayFadeTime { get; init; }

    public double InterruptFadeTime { get; init; } = 0.2;

    /// <param name="tracking">The object that it is heard from.</param>
    public PlayingSound Play(SceneObject? tracking = null, double delay = 0)
    {
        _voices.RemoveAll(static voice => !voice.IsPlaying);
        if (Singleton && _voices.Count > 0) return _voices[0];
        var voice = Sounds.Instance.Play(sound.Name, new() { Bus = Bus, Volume = Volume, Pitch = Pitch, FadeIn = PlayFadeTime, Delay = delay, Follow = tracking });
        _voices.Add(voice);
        return voice;
    }

    /// <summary>Keeps its volume and pitch for this device.</summary>
    public void SaveParameters() => Preferences.Instance.Set(Key, string.Create(CultureInfo.InvariantCulture, $"{Volume} {Pitch?.Low ?? 1} {Pitch?.High ?? 1}"));

    /// <summary>Takes up again what was kept, if anything was.</summary>
    public void LoadParameters()
    {
        // What can't be read is as good as never kept: no sound is worth a start that fails.
        var kept = Preferences.Instance.GetString(Key).Split(' ')
            .Select(static part => float.TryParse(part, CultureInfo.InvariantCulture, out var value) && float.IsFinite(value) ? value : (float?)null).ToArray();
        if (kept is not [{ } volume, { } low, { } high]) return;
        (Volume, Pitch) = (volume, (low, high));
    }

    private string Key => $"{sound}_parameters";

    /// <summary>Ends all that it still plays.</summary>
    /// <returns>How many that were.</returns>
    public int Stop()
    {
        var stopped = _voices.Count(voice => voice.Stop(InterruptFadeTime));
        _voices.Clear();
        return stopped;
    }
}
