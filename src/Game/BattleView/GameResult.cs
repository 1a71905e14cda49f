namespace Cowbell.Game.BattleView;

/// <summary>How a battle ended for the player.</summary>
public enum GameResultState { Win = 0, Lose = 1, Draw = 2 }

/// <summary>What a battle hands to the page that shows its result.</summary>
public sealed record FinishGamePopUpData
{
    public LevelType LevelType { get; init; }
    public string? MatchId { get; init; }
    public string? BlitzMatchId { get; init; }
    public int LevelId { get; init; }
    public int StarCount { get; init; }

    /// <summary>Seconds.</summary>
    public int Duration { get; init; }

    public string? BattleId { get; init; }
    public GameResultState State { get; init; }
    public bool IsHistoryReplay { get; init; }

    /// <summary>Whether the player's team played more than half of its cards by itself.</summary>
    public bool IsAutoPlayed { get; init; }

    /// <summary>What the player did, for a server that decides the battle.</summary>
    public string Moves { get; init; } = "";

    /// <summary>Who fought for the player, guests too.</summary>
    public IReadOnlyList<CharacterData> Team { get; init; } = [];

    /// <summary>Those whom he had against him, wave by wave.</summary>
    public IReadOnlyList<CharacterStageData> Opponents { get; init; } = [];

    /// <summary>Everybody of both sides who has stood on the field.</summary>
    public IReadOnlyList<Fighter> Fighters { get; init; } = [];

    /// <summary>How much of all opponents was brought down, from 0 to 1.</summary>
    public float Way { get; init; }

    /// <summary>Leaves the result and the battle behind it.</summary>
    public Action? BackAction { get; init; }
}

/// <summary>How somebody came out of a battle.</summary>
/// <param name="FelledBy">Null for whoever stands, and where no opponent's card did it.</param>
public sealed record Fighter(CharacterData Animal, bool IsOwn, bool HasFallen, Feller? FelledBy = null);

/// <summary>With which card somebody felled another.</summary>
public sealed record Feller(CharacterData Animal, CardData Card);
