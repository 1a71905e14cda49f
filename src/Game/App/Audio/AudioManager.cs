namespace Cowbell.Game.App.Audio;

/// <summary>Sounds by number, the click of every button, the player's three switches, and the music that belongs to what is shown.</summary>
public sealed class AudioManager : SceneSingleton<AudioManager>
{
    /// <summary>Short enough to be at once, long enough not to crack.</summary>
    private const double SwitchTime = 0.05;

    private readonly Dictionary<int, AudioPlayer> _players = new()
    {
        [AudioType.NormalBtn] = new("click"),
        [AudioType.CancelBtn] = new("back"),
        [AudioType.ConfirmBtn] = new("confirm"),
        [AudioType.Popup] = new("popup"),
        [AudioType.PopupShow] = new("popup"),
        [AudioType.Upgrade] = new("equip"),
        [AudioType.EarnXp] = new("xp"),
        [AudioType.LevelUp] = new("levelup-rise"),
        [AudioType.CoinSpawn] = new("coin-appear"),
        [AudioType.CoinCollect] = new("coin-land"),
        [AudioType.OrbMachineClose] = new("orb-start"),
        [AudioType.OrbMachineSlam] = new("orb-slam"),
        [AudioType.OrbMachineCharge] = new("orb-charge") { Singleton = true },
        [AudioType.OrbMachineRelease] = new("orb-finish"),
        [AudioType.OrbPadSteam] = new("orb-pad"),
        [AudioType.OrbRewardAppear] = new("orb-prize"),
        [AudioType.OrbMachinePress] = new("orb-press"),
        [AudioType.OrbMachineCreak] = new("chest-creak"),
        [AudioType.OrbTubeBubble] = new("orb-bubble"),
        [AudioType.OrbIdleHum] = new("orb-hum") { Singleton = true },
        [AudioType.OrbIdleClank] = new("orb-clank"),
        [AudioType.OrbBulkCharge] = new("orb-charge") { Singleton = true },
        [AudioType.OrbBulkReveal] = new("orb-finish"),
        [AudioType.BattleImpact] = new("hit-fist") { Bus = "Battle" },
    };

    private readonly Dictionary<int, string> _music = new()
    {
        [AudioType.MenuMusic] = "menu", [AudioType.GameplayMusic] = "battle", [AudioType.IntroMusic] = "menu",
    };

    private string? _wanted, _ofPages, _lastFight;
    private int _fights;

    private static Sounds Sounds => Sounds.Instance;

    /// <summary>Plays what stands for a number; nothing where there is none.</summary>
    /// <param name="tracking">The object that it is heard from.</param>
    public PlayingSound Play(int type, SceneObject? tracking = null) =>
        _music.TryGetValue(type, out var piece) ? PlayMusic(piece) : GetAudioPlayer(type)?.Play(tracking) ?? default;

    /// <summary>Stops all that was started by this number.</summary>
    /// <returns>How many that were.</returns>
    public int Stop(int type)
    {
        if (!_music.TryGetValue(type, out var piece)) return GetAudioPlayer(type)?.Stop() ?? 0;
        if (Sounds.Music.Piece != piece) return 0;
        StopMusic();
        return 1;
    }

    /// <summary>The music of the page that is shown, or none. Whatever a battle or a result plays is theirs and stays.</summary>
    public void SetMenuMusicActive(string? piece)
    {
        if (piece != null) PlayMusic(piece);
        else if (_ofPages != null && _wanted == _ofPages) StopMusic();
        _ofPages = piece;
    }

    public AudioPlayer? GetAudioPlayer(int whatType) => _players.GetValueOrDefault(whatType);

    /// <summary>Goes over to a piece, in the way that suits the two.</summary>
    public PlayingSound PlayMusic(string piece)
    {
        _wanted = piece;
        return Sounds.Music.Play(piece, MusicChanges.Between(Sounds.Music.Piece, piece));
    }

    /// <summary>The music of a fight. Its piece opens in two ways, and they take turns; who knows the fight already, or hurries, hears the tune at once.</summary>
    /// <param name="fight">Which one it is.</param>
    public void PlayFight(string fight, bool isAgainstChief, bool hurries)
    {
        var piece = _wanted = isAgainstChief ? "boss" : "battle";
        Sounds.Music.Play(piece, MusicChanges.Between(Sounds.Music.Piece, piece) with { From = isAgainstChief ? 0 : MusicChanges.OpeningOf(_fights++, hurries || fight == _lastFight) });
        _lastFight = fight;
    }

    public void StopMusic(double fade = 0.4)
    {
        _wanted = null;
        Sounds.Music.Stop(fade);
    }

    /// <summary>Lowers the music for as long as the result isn't disposed, so that something else is heard.</summary>
    public static IDisposable DuckMusic(float decibels) => Sounds.Mixer.Bus("Music").Duck(decibels);

    /// <summary>The same until a token ends.</summary>
    public static void DuckMusic(float decibels, CancellationToken until) =>
        until.Register(static lowered => ((IDisposable)lowered!).Dispose(), DuckMusic(decibels));

    public void SetMusicEnable(bool active) => Switch("Music", active);

    public void SetSfxEnable(bool active) => Switch("SFX", active);

    public void SetBattleEnable(bool active) => Switch("Battle", active);

    /// <summary>Starts the music that belongs to what is shown. What is switched off plays on unheard, so this is only for where none was begun.</summary>
    public void PlayMusic()
    {
        if (_wanted != null && Sounds.Music.Piece is null) PlayMusic(_wanted);
    }

    protected override void Created()
    {
        foreach (var player in _players.Values) player.LoadParameters();
    }

    protected override void Enabled()
    {
        base.Enabled();
        GameSettingsUtility.ApplySounds();
        Stage.Taps.ButtonTapped += Click;
    }

    protected override void Disabled() => Stage.Taps.ButtonTapped -= Click;

    private static void Switch(string bus, bool on) => Sounds.Mixer.Bus(bus).Fade(on ? 0 : SoundBus.Silence, SwitchTime);

    private void Click(Button button)
    {
        if (button.Sound is { } own)
        {
            // Some are heard by what they do.
            if (own.Name.Length > 0) Sounds.Play(own.Name);
        }
        else if (button is Toggle toggle) Sounds.Play(toggle.IsOn ? "toggle-on" : "toggle-off");
        else Play(AudioType.NormalBtn);
    }
}
