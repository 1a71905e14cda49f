using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;

namespace Cowbell.Rules.Player;

/// <summary>What the player could do for his animals with what the wallet holds: the marks on the pages.</summary>
public sealed partial class UserCharacterCollection
{
    /// <summary>Whether there is any food.</summary>
    public static bool HasXPModule
    {
        get
        {
            var wallet = UserWallet.Instance;
            return (long)wallet.GetTrainingModule1() + wallet.GetTrainingModule2() + wallet.GetTrainingModule3() + wallet.GetTrainingModule4() > 0;
        }
    }

    public bool IsUpgradeReadyForAnyCharacter()
    {
        if (Characters is null) return false;
        var profileLevel = ProfileLevel.Index;
        var hasXPModule = HasXPModule;
        return Characters.Exists(character => IsUpgradeReady(character, profileLevel, hasXPModule))
            || CharacterCollection.Instance.GetUserCharacters().Exists(IsReadyToUnlock);
    }

    public bool IsUpgradeReadyForCharacter(CharacterDynamicData? dynamicData) =>
        dynamicData is not null && IsUpgradeReady(dynamicData, ProfileLevel.Index, HasXPModule);

    /// <summary>A meal, a star or a card level is within reach.</summary>
    public bool IsUpgradeReady(CharacterDynamicData character, int profileLevel, bool hasXPModule) =>
        character.GetCharacterData() is { } data
        && (hasXPModule && IsTrainingReady(data, character, profileLevel) || IsRankReady(data, character)
            || Array.Exists(data.Cards, card => IsAbilityUpgradeReady(data, character, card)));

    public bool IsReadyToUnlock(CharacterData character) => !character.RequiresVisualUpdate
        && GetUserCharacterData(character.Id) is null && UserWallet.Instance.GetShard(character.ShardId) >= character.RequiredShard;

    public bool IsAbilityUpgradeReady(CharacterData data, CharacterDynamicData? dynamicData, CardData card)
    {
        if (dynamicData is null || dynamicData.IsCardLocked(card)) return false;
        var level = dynamicData.GetCardLevel(card.Id);
        if (level >= card.Levels.Length - 1) return false;

        var cost = UpgradeDefinition.Instance.GetCardLevelUpgrade(Array.IndexOf(data.Cards, card), level)?.Cost;
        return cost is { Length: > 0 } && Array.TrueForAll(cost, CanPay) && dynamicData.XPLevel + 1 >= card.Levels[level + 1].UnlockLevel;
    }

    private static bool IsTrainingReady(CharacterData data, CharacterDynamicData character, int profileLevel)
    {
        var upgrades = UpgradeDefinition.Instance;
        return character.XPLevel < upgrades.GetHighestTraining(data, profileLevel)
            && upgrades.TrainingModules.Exists(food => food is not null && UserWallet.Instance[food.Name] >= 1 && CanPay(food.Cost));
    }

    private static bool IsRankReady(CharacterData data, CharacterDynamicData character) =>
        UpgradeDefinition.Instance.RankUpgrades.At(character.RankLevel) is { } upgrade
        && UserWallet.Instance.GetShard(data.ShardId) >= upgrade.RequiredShard
        && character.RankLevel < (data.RankUpgrades?.Count ?? 0)
        && CanPay(upgrade.Cost);

    private static bool CanPay(BankItem? cost) => cost is not null && UserWallet.Instance[cost.Id] >= cost.Value;
}
