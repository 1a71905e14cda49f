namespace Cowbell.Rules.Player;

/// <summary>What a player is shown only once and that isn't a lesson; its number stands in his profile beside those of the lessons.</summary>
public static class TutorialType
{
    /// <summary>The first lesson, with the first battle.</summary>
    public const int BattleTutorial = 1;

    /// <summary>What was won often is an honour, and has its page.</summary>
    public const int Honours = 9;

    /// <summary>The challenges have opened.</summary>
    public const int ChallengesOpen = 13;

    public const int GoatMiniHint = -2;
    public const int OnagerMiniHint = -3;
    public const int FoxMiniHint = -4;

    /// <summary>After the first defeat high up in the tower.</summary>
    public const int TowerMiniHint = -5;

    /// <summary>What the monkey says to whoever sees his slot machine for the first time.</summary>
    public const int PachinkoTutorial = -6;

    public const int ChallengeTutorial = -7;
    public const int ChallengeLevelTutorial = -8;
    public const int FirstBattleLossDialog = -9;
    public const int BlitzTutorial = -11;
    public const int ProfileTutorial = -12;
    public const int ArenaTutorial = -13;

    /// <summary>Whoever has played a card that wants a full bell needs no lesson about it.</summary>
    public const int BellCard = -14;

    /// <summary>How a potion is thrown, when the first one is ready.</summary>
    public const int ElixirTutorial = -15;

    public const int DodgeHint = -16;
    public const int BlockHint = -17;

    /// <summary>What whoever keeps a house says to those who come for the first time.</summary>
    public const int EventTutorial = -18, OnlineTutorial = -19, DeathLineTutorial = -20, PotionTutorial = -21;

    /// <summary>Whoever has the feather isn't lucky: the next blow surely misses him.</summary>
    public const int FeatherHint = -22;

    public static IReadOnlyList<int> Houses { get; } = [EventTutorial, OnlineTutorial, DeathLineTutorial, PotionTutorial];
}
