using System.Numerics;

namespace Cowbell;

/// <summary>Plays the game's sounds by name. Everything in it runs in real time, whatever the speed of the battle.</summary>
public sealed class Sounds : SceneSingleton<Sounds>
{
    private const float MostPan = 0.5f;

    private readonly Dictionary<string, Sound> _known = [];
    private readonly List<(PlayingSound Sound, SoundOptions Options)> _placed = [];
    private SoundOutput? _output;
    private long _heard;

    public Sounds() => Music = new Music(this);

    public SoundMixer Mixer { get; } = new();

    public Music Music { get; }

    /// <summary>Lets the player hear it. Without a sound card the game plays on silently; time passes for sounds all the same.</summary>
    public void OpenDevice() => _output ??= new SoundOutput(Mixer, Stage.Log);

    /// <summary>Starts a sound, each time with another of its takes.</summary>
    public PlayingSound Play(string name, in SoundOptions options = default)
    {
        var sound = Get(name);
        var take = options.Take is { } wanted ? sound.Takes[wanted]
            : options.AnyTake ? sound.Takes[Stage.Dice.Next(sound.Takes.Count)]
            : sound.NextTake();
        return Play(take, options);
    }

    /// <summary>Starts a single clip.</summary>
    /// <returns>Its handle; one that is over already if three copies of the sound have just begun.</returns>
    public PlayingSound Play(SoundClip clip, in SoundOptions options = default)
    {
        var settled = options;
        // A piece of music that begins anew is no crowd.
        if (options.Bus != "Music" && _known.TryGetValue(clip.Name, out var sound))
        {
            if (sound.Begin(Stage.RealTime.Now + Clock.Ticks(options.Delay)) is not { } loudness) return default;
            settled = options with { Volume = (options.Volume ?? 1) * loudness };
        }
        if (options.Pitch is var (low, high) && low != high)
        {
            var pitch = low + (high - low) * Stage.Dice.NextSingle();
            settled = settled with { Pitch = (pitch, pitch) };
        }
        var playing = Mixer.Play(clip, settled);
        if (options.Follow != null)
        {
            _placed.Add((playing, settled));
            Place(playing, settled);
        }
        return playing;
    }

    /// <summary>A sound with its takes. The first call opens it and reads it ahead: ask early for what must not wait for the disk.</summary>
    public Sound Get(string name)
    {
        if (_known.TryGetValue(name, out var sound)) return sound;
        var folder = Path.Combine(ContentFolder.Baked, "sound", name);
        var files = Directory.Exists(folder) ? Directory.GetFiles(folder).Where(static file => Path.GetExtension(file) is ".wav" or ".qoa").ToArray() : [];
        if (files.Length == 0) throw new FileNotFoundException($"There is no sound '{name}': expected WAV or QOA files in {folder}");
        Array.Sort(files, StringComparer.Ordinal);
        sound = _known[name] = new Sound(name, [.. files.Select(file => SoundClip.Open(name, file))]);
        if (_output != null) Task.Run(sound.ReadAhead);
        return sound;
    }

    /// <summary>Takes in a sound that was made or loaded elsewhere.</summary>
    [Kept("Tests hear sounds whose every sample they know.")]
    public void Add(Sound sound) => _known[sound.Name] = sound;

    private long Now => Stage.RealTime.Now * SoundClip.Rate / TimeSpan.TicksPerSecond;

    protected override void Enabled()
    {
        base.Enabled();
        _heard = Now;
    }

    protected override void LateUpdate()
    {
        for (var i = _placed.Count - 1; i >= 0; i--)
            if (!_placed[i].Options.Follow.Alive() || !Place(_placed[i].Sound, _placed[i].Options)) _placed.RemoveAt(i);

        // The sound card sets the pace. Where none does, the stage's own clock moves the sounds on.
        var now = Now;
        if (_output is not { Plays: true }) Mixer.Skip((int)(now - _heard));
        _heard = now;
    }

    protected override void Destroyed()
    {
        _output?.Dispose();
        base.Destroyed();
    }

    private bool Place(PlayingSound sound, in SoundOptions options)
    {
        var screen = new Vector2(Stage.Screen.Width, Stage.Screen.Height);
        var away = (Vector2.Transform(options.Offset, options.Follow!.ToScreen) - screen / 2) * (1080 / screen.Y);
        var pan = Math.Clamp(away.X / (screen.X / screen.Y * 540), -1, 1) * MostPan;
        var nearness = options.Reach is var (near, far) ? Math.Clamp((far - away.Length()) / (far - near), 0, 1) : 1;
        return sound.Move(pan, nearness);
    }
}
