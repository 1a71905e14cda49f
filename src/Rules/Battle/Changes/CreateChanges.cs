using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Rules.Battle.Changes;

/// <summary>The battle begins: who stands where on both sides.</summary>
public sealed class CreateBattleChange : Change
{
    public CreateBattleChange() { }

    public CreateBattleChange(int totalEnemies) => TotalEnemies = totalEnemies;

    public override ChangeType Type => ChangeType.CreateBattle;
    public List<CreatePlayerData>? PlayersData { get; set; }

    /// <summary>The opponents of all waves.</summary>
    public int TotalEnemies { get; set; }

    public void AddPlayer(CreatePlayerData player) => (PlayersData ??= []).Add(player);
}

/// <summary>New characters enter a side: a wave, or a summoned helper.</summary>
public sealed class CreateCharacterChange : Change
{
    public override ChangeType Type => ChangeType.CreateCharacter;
    public PlayerId OwnerId { get; set; }
    public List<CreateCharacterData>? Characters { get; set; }

    public bool ContainsCharacter(CharacterId id) => Characters?.Exists(character => character.CharacterId == id) == true;
}

/// <summary>One side as the battle begins.</summary>
public sealed class CreatePlayerData
{
    public string? OwnerStringId { get; set; }
    public PlayerId OwnerId { get; set; }
    public PlayerBehaviorType BehaviorType { get; set; }
    public bool IsAutoPlay { get; set; }
    public string? ElixirId { get; set; }
    public List<CreateCharacterData>? CharactersData { get; set; }
}

/// <summary>One character as it enters the battle.</summary>
public sealed class CreateCharacterData
{
    public CharacterId CharacterId { get; set; }
    public int SlotId { get; set; }
    public int HP { get; set; }
    public CharacterDynamicData? DynamicData { get; set; }
    public CardId[]? CardIds { get; set; }
    public CardId ReactionCardId { get; set; }
    public bool HasReactionCard { get; set; }
}

/// <summary>What the screen needs to set up one card.</summary>
public sealed record CreateCardData(string CardStringId, CardId CardId, int Level);
