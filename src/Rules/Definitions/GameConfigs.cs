using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

/// <summary>The game's zone, and when some features open.</summary>
public sealed class GameConfigs : DefinitionObject
{
    public static GameConfigs Instance => Catalogue.Instance.GameConfigs;

    public override string ObjectName => "game_configs";

    /// <summary>Minutes from UTC: where the game's day begins.</summary>
    public int TimeZoneOffset { get; set; }

    [JsonProperty(nameof(ElixirUnlockLevel))] private int _elixirUnlockLevel = 13;
    [JsonProperty(nameof(DeathLineUnlockLevel))] private int _deathLineUnlockLevel = 21;

    /// <summary>Where players come home to the tower, its first hour leads past potions and the death line.</summary>
    [JsonProperty] private int TowerElixirUnlockLevel { get; set; } = 5;
    [JsonProperty] private int TowerDeathLineUnlockLevel { get; set; } = 6;

    [JsonIgnore] public int ElixirUnlockLevel => HasTower ? TowerElixirUnlockLevel : _elixirUnlockLevel;
    [JsonIgnore] public int DeathLineUnlockLevel => HasTower ? TowerDeathLineUnlockLevel : _deathLineUnlockLevel;

    /// <summary>Where newer games are found: an address that begins with https. Empty while there is none.</summary>
    public string UpdatePage { get; set; } = "";

    /// <summary>Who changes what a player has: the server alone, the game too while the server is away, or the game alone.</summary>
    public BankKind Bank { get; set; }

    /// <summary>Of some pages there are two. Which is shown: home (HomePage or HomePageOld), the arena's menu (ArenaMainPage or ArenaHomePage), its ranking (ArenaRankingPage or ArenaLeaderboardPage), and where its teams are chosen (SelectTeamPage or ArenaTeamPage).</summary>
    public Dictionary<string, string> ChosenPages { get; set; } = [];

    /// <summary>Whether players come home to the game's earlier home, and through the tower to the levels.</summary>
    [JsonIgnore] public bool HasTower => ChosenPages.GetValueOrDefault("HomePage") == "HomePageOld";
}

public enum BankKind { Online = 0, Hybrid = 1, Offline = 2 }

/// <summary>The heroes of tomorrow, shown on the home page.</summary>
public sealed class CharacterPreviewDefinition : DefinitionObject
{
    public static CharacterPreviewDefinition Instance => Catalogue.Instance.CharacterPreviewDefinition;

    public override string ObjectName => "character_preview_definition";

    public bool IsEnabled { get; set; }
    public string PackLabel { get; set; } = "FutureCharacters";
    public string LeftPrefabAddress { get; set; } = "previews/left";
    public string RightPrefabAddress { get; set; } = "previews/right";
    public string? LeftCharacterId { get; set; }
    public string? RightCharacterId { get; set; }
}

/// <summary>What every new player finds in his box.</summary>
[Kept("A letter brings its own picture.", nameof(Default), nameof(Arena))]
public sealed class InboxConfig : DefinitionObject
{
    public static InboxConfig Instance => Catalogue.Instance.InboxConfig;

    public override string ObjectName => "inbox_config";

    public ImageAsset Default { get; set; } = new LocalImageAsset();
    public ImageAsset Arena { get; set; } = new LocalImageAsset();
    public List<Letter> Welcome { get; set; } = [];

    /// <summary>Other words for the letters of the arena, each day the next: to whom it kept his place at night, and to whom nobody came.</summary>
    public List<Letter> ArenaHeld { get; set; } = [];

    /// <inheritdoc cref="ArenaHeld"/>
    public List<Letter> ArenaPaid { get; set; } = [];

    /// <summary>A tale in letters, one after the other.</summary>
    public List<Letter> Tale { get; set; } = [];

    /// <summary>On which day of playing the tale begins, and after how many more it goes on.</summary>
    public int TaleBegins { get; set; } = 4;

    /// <inheritdoc cref="TaleBegins"/>
    public int TaleGoesOn { get; set; } = 7;
}

/// <summary>The trials that run just now.</summary>
public sealed class ABTestCollection : DefinitionObject
{
    public static ABTestCollection Instance => Catalogue.Instance.ABTestCollection;

    public override string ObjectName => "ab_test_collection";

    public List<ABTestDef>? Tests { get; set; }

    public bool IsTestActive(string testName) => Tests?.Exists(test => test.TestName == testName) == true;
}

[Kept("For whoever reads the file.", nameof(Description))]
public sealed class ABTestDef
{
    public string TestName { get; set; } = "";
    public string? Description { get; set; }
}
