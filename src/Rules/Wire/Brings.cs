namespace Cowbell.Rules.Wire;

// What replies bring besides the amounts of a WalletResponse. The game takes each of them over in one place, whatever was asked for.

/// <summary>What was won. It is in the amounts already.</summary>
public interface IBringsPrizes
{
    List<BankItem>? Prizes { get; }
}

/// <summary>One of the player's animals, as it is now.</summary>
public interface IBringsAnimal
{
    CharacterDynamicData? Character { get; }
}

/// <summary>Animals that have joined the player, by their ids.</summary>
public interface IBringsFriends
{
    List<string>? Characters { get; }
}

/// <summary>The energy for campaigns, and what is left of the tries at a level.</summary>
public interface IBringsEnergy
{
    CampaignEnergyStatus? Energy { get; }

    CampaignEnergyNodeStatus? Node => null;
}

/// <summary>The tasks of the day.</summary>
public interface IBringsTasks
{
    DailyMissionSnapshot? MissionSnapshot { get; }
}
