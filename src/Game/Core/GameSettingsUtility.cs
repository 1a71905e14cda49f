/*
 * Keeps the player's settings in `Preferences` and passes changes to the running game. Getters
 * read the stored value on each call, so no copy here can go stale. Setters for sound and full
 * screen also change the live audio or screen, while vibration and speed are only stored.
 * `ApplySounds` goes the other way, pushing the stored sound switches into an audio manager.
 */
using Cowbell.Game.App.Audio;

namespace Cowbell.Game.Core;

/// <summary>The player's settings: read and written here alone.</summary>
public static class GameSettingsUtility
{
    /// <summary>
    /// These strings are the keys in the saved file; renaming one makes players fall back to the
    /// default.
    /// </summary>
    private const string Music = "isMusicOn";
    private const string Sfx = "isSfxOn";
    private const string Battle = "isBattleOn";
    private const string Vibrate = "VibrateIsOn";
    private const string FullScreen = "isFullScreen";
    private const string Speed = "GameplaySpeed";

    /// <summary>Whether a setting is the computer's, whoever plays on it.</summary>
    public static bool IsOfComputer(string key) => key is Music or Sfx or Battle or Vibrate or FullScreen or Speed;

    public static bool IsMusicOn => Preferences.Instance.GetBool(Music, true);
    public static bool IsSfxOn => Preferences.Instance.GetBool(Sfx, true);
    public static bool IsBattleOn => Preferences.Instance.GetBool(Battle, true);
    public static bool IsVibrateOn => Preferences.Instance.GetBool(Vibrate, true);

    public static bool IsFullScreen => Preferences.Instance.GetBool(FullScreen);

    /// <summary>1 to 3.</summary>
    public static int GameplaySpeed => ValidSpeed(Preferences.Instance.GetInt(Speed, 1));

    /// <summary>Has the sound follow the settings as they are kept.</summary>
    public static void ApplySounds()
    {
        // Without an audio manager there is nothing to switch; the setters likewise still store
        // their value then.
        if (AudioManager.TryGetInstance is not { } audio) return;
        audio.SetMusicEnable(IsMusicOn);
        audio.SetSfxEnable(IsSfxOn);
        audio.SetBattleEnable(IsBattleOn);
    }

    public static void SetMusicOn(bool active)
    {
        var audio = AudioManager.TryGetInstance;
        audio?.SetMusicEnable(active);
        Preferences.Instance.Set(Music, active);
        // Enabling comes before playing, and switching off needs no further call here.
        if (active) audio?.PlayMusic();
    }

    public static void SetSfxOn(bool active)
    {
        AudioManager.TryGetInstance?.SetSfxEnable(active);
        Preferences.Instance.Set(Sfx, active);
    }

    public static void SetBattleOn(bool active)
    {
        AudioManager.TryGetInstance?.SetBattleEnable(active);
        Preferences.Instance.Set(Battle, active);
    }

    public static void SetVibrateOn(bool active) => Preferences.Instance.Set(Vibrate, active);

    public static void SetFullScreen(bool active)
    {
        Preferences.Instance.Set(FullScreen, active);
        Stage.Current.Screen.IsFull = active;
    }

    public static void SetGameplaySpeed(int speed) => Preferences.Instance.Set(Speed, ValidSpeed(speed));

    /// <summary>
    /// Out of range means back to 1, not to the nearest bound: 5 gives 1, not 3. It runs on reading
    /// and writing, so a bad stored number never reaches callers.
    /// </summary>
    private static int ValidSpeed(int speed) => speed is >= 1 and <= 3 ? speed : 1;
}
