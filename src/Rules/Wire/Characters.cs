/*
 * Carries the requests that change the player's animals, their food, cards, gear and teams, and
 * the reply that brings one animal back with the new amounts through IBringsAnimal.
 */
namespace Cowbell.Rules.Wire;

public sealed record CharacterRequest(string? CharacterId) : RequestDTO;

public sealed record CharacterResponse : WalletResponse, IBringsAnimal
{
    public CharacterDynamicData? Character { get; init; }
}

public sealed record UpgradeXPRequest : RequestDTO
{
    public string? CharacterId { get; set; }

    /// <summary>The food that is eaten.</summary>
    public List<BankItem>? XPModules { get; set; }
}

public sealed record UpgradeCardRequest : RequestDTO
{
    public string? CharacterId { get; set; }
    public string? CardId { get; set; }
}

public sealed record CraftGearRequest : RequestDTO
{
    public CraftGearRequest(string? gearId, int amount)
    {
        // Gives the request its operation id as soon as it exists. Json.NET also reads through
        // this constructor and matches parameters to properties by name, so rename both together.
        EnsureOperationId();
        GearId = gearId;
        Amount = amount;
    }

    public string? GearId { get; set; }
    public int Amount { get; set; }
}

public sealed record EquipGearRequest : RequestDTO
{
    public EquipGearRequest(string? characterId, int gearIndex)
    {
        EnsureOperationId();
        CharacterId = characterId;
        GearIndex = gearIndex;
    }

    public int GearIndex { get; set; }
    public string? CharacterId { get; set; }
}

/// <summary>
/// TargetGearLevel is the level to reach, not the number of steps: from 3 to 5 it is 5, not 2.
/// </summary>
public sealed record BulkUpgradeGearRequest(string? CharacterId, int TargetGearLevel) : RequestDTO;

/// <summary>The team that a player keeps for one group of battles.</summary>
public sealed record SetCharacterDTO(string? Squad, List<CharacterPointerId>? Characters) : RequestDTO;
