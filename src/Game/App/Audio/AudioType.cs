/*
 * Numbers under which AudioManager finds what to play, looking first among its music and then
 * among its single sounds. Each must stay unique: a second entry under the same key would silently
 * replace the first, and a number shared with music would play the music.
 */
namespace Cowbell.Game.App.Audio;

/// <summary>The sounds that code asks for by number; <see cref="AudioManager"/> knows what each is.</summary>
public static class AudioType
{
    /// <summary>
    /// Has no entry in AudioManager, so playing it gives a default PlayingSound.
    /// </summary>
    public const int None = 0;
    public const int NormalBtn = 1;
    public const int CancelBtn = 2;
    public const int ConfirmBtn = 3;
    public const int Popup = 4;
    public const int Upgrade = 5;
    public const int PopupShow = 10;
    public const int EarnXp = 51;
    public const int LevelUp = 52;
    public const int CoinSpawn = 53;
    public const int CoinCollect = 54;
    public const int OrbMachineClose = 56;
    public const int OrbMachineSlam = 57;
    public const int OrbMachineCharge = 58;
    public const int OrbMachineRelease = 59;
    public const int OrbPadSteam = 60;
    public const int OrbRewardAppear = 61;
    public const int OrbMachinePress = 62;
    public const int OrbMachineCreak = 63;
    public const int OrbTubeBubble = 64;
    public const int OrbIdleHum = 65;
    public const int OrbIdleClank = 66;
    /// <summary>
    /// Shares its clip with OrbMachineCharge but has its own player, so each is stopped separately.
    /// </summary>
    public const int OrbBulkCharge = 67;
    public const int OrbBulkReveal = 68;
    public const int MenuMusic = 1000;
    public const int GameplayMusic = 1001;
    public const int IntroMusic = 1002;
    public const int BattleImpact = 2000;
}
