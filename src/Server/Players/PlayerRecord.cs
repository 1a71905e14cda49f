using Cowbell.Rules.Battle;
using Cowbell.Rules.Storage;
using Cowbell.Rules.Wire;
using Newtonsoft.Json;

namespace Cowbell.Server.Players;

/// <summary>All that the server keeps of a player beside his amounts. It is stored as one JSON document.</summary>
public sealed class PlayerRecord
{
    private const int MostBattles = 10;

    /// <summary>Nobody has played before 2020. A clock that says so has lost its battery.</summary>
    public const long Beginning = 1_577_836_800;

    public string DisplayName { get; set; } = "";
    public int RenameCount { get; set; }
    public UserAvatarData Avatar { get; set; } = new();

    /// <summary>The build that he began with.</summary>
    public int RegisterBuild { get; set; }

    /// <summary>What is tried with some players only; drawn when the account begins.</summary>
    public ABTestGroup ABTestGroup { get; set; }

    public UserProfile Profile { get; set; } = new();
    public UserCharacterCollection Characters { get; set; } = new();
    public UserLevelResult LevelResult { get; set; } = new();
    public UserDeathLine DeathLine { get; set; } = new();

    /// <summary>The last battles of campaigns, challenges and events that he has begun, the newest at the end, each until it is reported. That may be long after it was fought, and after he has begun others.</summary>
    public List<OpenBattle> Battles { get; set; } = [];

    public EnergyRecord Energy { get; set; } = new();
    public BlitzRecord Blitz { get; set; } = new();
    public ArenaRecord Arena { get; set; } = new();

    /// <summary>1 and 2: the beginner's tasks, which stay until they are done. 3: those of the day.</summary>
    public int MissionPhase { get; set; } = 1;

    /// <summary>Finished on an earlier day and not yet paid.</summary>
    public List<DailyTaskType> LateTasks { get; set; } = [];

    /// <summary>The day on which he last did what a task may ask for.</summary>
    public Dictionary<DailyTaskType, int> LastDone { get; set; } = [];

    /// <summary>What lay in the last chest of each kind that he won.</summary>
    public Dictionary<string, string> LastFillings { get; set; } = [];

    /// <summary>How often he did what achievements count.</summary>
    public Dictionary<string, long> Deeds { get; set; } = [];

    public Dictionary<string, AchievementProgress> Achievements { get; set; } = [];

    /// <summary>As he was last told.</summary>
    public int ClaimableAchievements { get; set; }

    public VisitRecord Visits { get; set; } = new();

    public ShopRecord Shop { get; set; } = new();

    /// <summary>Since when the free orb has been charging, in Unix seconds.</summary>
    public long TimedOrbSince { get; set; }

    /// <summary>What came out of the last orbs, until the player has seen it.</summary>
    public OrbOperationResult? UnseenOrb { get; set; }

    /// <summary>He knows the slot machine.</summary>
    public bool HasPlayedPachinko { get; set; }

    /// <summary>Three of a kind have made the slot machine generous, until he comes to it anew: in Unix seconds, when that must have been at the latest.</summary>
    public long PachinkoGenerousUntil { get; set; }

    /// <summary>How it was kept when there was one of each kind.</summary>
    [JsonProperty] private OpenBattle? Battle { set => Keep(value); }
    [JsonProperty] private OpenBattle? ChallengeBattle { set => Keep(value); }
    [JsonProperty] private OpenBattle? EventBattle { set => Keep(value); }

    public OpenBattle BeginBattle(string campaign, int level)
    {
        var battle = OpenBattle.Begin(campaign, level);
        Keep(battle);
        return battle;
    }

    /// <summary>The open battle that a report speaks of, or null. One that names none means the last one there.</summary>
    public OpenBattle? FindBattle(LevelFinishRequest report) =>
        Battles.FindLast(battle => battle.Campaign == report.Campaign && battle.Level == report.Level && (report.BattleId ?? battle.Id) == battle.Id);

    /// <summary>What was noted while the clock was ahead happened now: nobody waits until that day comes. And whoever began when it had forgotten the year begins today.</summary>
    public void LeaveFuture(long now)
    {
        TimedOrbSince = Math.Min(TimedOrbSince, now);
        Energy.GrownTS = Math.Min(Energy.GrownTS, now);
        Energy.GiftTS = Math.Min(Energy.GiftTS, now);
        Profile.RegisteredTS = now >= Beginning && Profile.RegisteredTS is > 0 and < Beginning ? now : Math.Min(Profile.RegisteredTS, now);
    }

    private void Keep(OpenBattle? battle)
    {
        if (battle is null) return;
        // Nobody hears of a defeat in a campaign or a challenge.
        if (Battles.Count >= MostBattles) Battles.RemoveAt(0);
        Battles.Add(battle);
    }
}

/// <summary>A battle that was begun and not yet reported.</summary>
/// <param name="Campaign">Or the challenge or season.</param>
public sealed record OpenBattle(string Id, string Campaign, int Level)
{
    public static OpenBattle Begin(string campaign, int level) => new(Guid.NewGuid().ToString("D"), campaign, level);
}

/// <summary>What a player does in the tournaments. His points stand beside those of the others.</summary>
public sealed class BlitzRecord
{
    /// <summary>The one in which he plays.</summary>
    public string? Tournament { get; set; }

    /// <summary>How many levels he has gone up there, through all tiers.</summary>
    public int Step { get; set; }

    public BlitzOffer? Offer { get; set; }

    /// <summary>The battle that he is in. The next one takes its place.</summary>
    public BlitzMatch? Match { get; set; }

    /// <summary>The day on which the uses below were counted.</summary>
    public int Day { get; set; }

    /// <summary>By animal.</summary>
    public Dictionary<string, BlitzUse> Uses { get; set; } = [];
}

/// <summary>Whom he may fight next, as he was told.</summary>
/// <param name="Power">That of the team for which they were chosen.</param>
/// <param name="Cost">Null for nothing.</param>
public sealed record BlitzOffer(int Power, List<BlitzOpponent> Opponents, BankItem? Cost);

/// <param name="Points">What a victory gives, before it is multiplied.</param>
public sealed record BlitzMatch(string Id, string Tournament, long Points, Duel Duel);

/// <param name="Times">Today.</param>
/// <param name="RestedTS">When it can fight again, in Unix seconds.</param>
public sealed record BlitzUse(int Times, long RestedTS);

/// <param name="PaidSteps">How many of its steps he has claimed.</param>
/// <param name="CountedFrom">What had been reached when the step in progress began, where each begins anew.</param>
public sealed record AchievementProgress(int PaidSteps, long CountedFrom);

/// <summary>On how many days a player was there.</summary>
public sealed class VisitRecord
{
    /// <summary>The midnight before the last one, in Unix seconds.</summary>
    public long LastTS { get; set; }

    public int Days { get; set; }
    public int Streak { get; set; }
    public int BestStreak { get; set; }

    /// <summary>How many letters of the village's tale he has got, and on which of his days the last one came.</summary>
    public int TaleLetters { get; set; }

    /// <inheritdoc cref="TaleLetters"/>
    public int TaleDay { get; set; }
}

/// <summary>What a player has used of his energy's daily shares.</summary>
public sealed class EnergyRecord
{
    /// <summary>Up to when the energy has grown, in Unix seconds.</summary>
    public long GrownTS { get; set; }

    /// <summary>The day on which the counts below were made.</summary>
    public int Day { get; set; }

    public int Purchases { get; set; }

    /// <summary>By campaign and level.</summary>
    public Dictionary<string, LevelUse> Levels { get; set; } = [];

    /// <summary>When the window of the last login gift opened.</summary>
    public long GiftTS { get; set; }

    /// <summary>The profile level up to which its energy was given.</summary>
    public int PaidLevel { get; set; }

    public long Version { get; set; }
}

public sealed class LevelUse
{
    public int Attempts { get; set; }
    public int Refreshes { get; set; }
}

/// <summary>What a player did at the shop since its shelves were filled.</summary>
public sealed class ShopRecord
{
    /// <summary>When they were filled, in Unix seconds.</summary>
    public long FilledTS { get; set; }

    /// <summary>The player's level then: it decides what the shelves hold.</summary>
    public int Level { get; set; }

    /// <summary>What would have finished something that he had begun then: it is drawn more often.</summary>
    public List<string> Wanted { get; set; } = [];

    /// <summary>What was of no use to him then: it isn't drawn.</summary>
    public List<string> Useless { get; set; } = [];

    /// <summary>How often each sub-tab was filled anew for a price.</summary>
    public Dictionary<string, int> Refreshes { get; set; } = [];

    /// <summary>The player's level when that was done.</summary>
    public Dictionary<string, int> Levels { get; set; } = [];

    /// <summary>The sold places, as "tab/sub-tab/slot".</summary>
    public List<string> Sold { get; set; } = [];

    public bool TutorialPrepared { get; set; }
    public bool TutorialPurchased { get; set; }

    /// <summary>When the shelves were filled from which he bought it.</summary>
    public long TutorialSoldTS { get; set; }
}
