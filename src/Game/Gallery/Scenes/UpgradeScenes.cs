/*
 * Opens the upgrade page for one animal per variant, with the same sample player behind them all.
 * Build makes the HUD, then Fill overwrites wallet entries and replaces the player's animals, and
 * the variant's action comes last, because Page reads the player's data for the animal at that
 * moment.
 */
using Cowbell.Game.App;
using Cowbell.Game.Pages.PreBattle;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;

namespace Cowbell.Game.Gallery;

/// <summary>The pages on which animals grow, for players who have little, much, and everything.</summary>
internal sealed class UpgradeScenes : GalleryScene
{
    /// <summary>
    /// Fill doesn't join Fox and Kuala, so "page-ready" and "page-locked" show animals outside the
    /// player's collection, with 30 and 16 shards in the wallet. "page-new" runs after Fill, so its
    /// zero replaces the 12,450 coins.
    /// </summary>
    private static readonly Dictionary<string, Action> _scenes = new()
    {
        ["page"] = () => Page("Onagar"),
        ["page-poor"] = () => Page("Dog"),
        ["page-new"] = () => { UserWallet.Instance[BankItemId.Coin] = 0; Page("Goat"); },
        ["page-top"] = () => Page("Velmora"),
        ["page-long"] = () => Page("Sheep"),
        ["page-ready"] = () => Page("Fox"),
        ["page-locked"] = () => Page("Kuala"),
    };

    public override string Name => "upgrade";

    public override IReadOnlyList<string> Variants { get; } = [.. _scenes.Keys];

    public override double PictureAfter => 2.5;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        Fill(UserWallet.Instance, UserCharacterCollection.Instance);
        _scenes[variant]();
    }

    /// <summary>A player who has played for some weeks.</summary>
    private static void Fill(UserWallet wallet, UserCharacterCollection animals)
    {
        // Amounts are set, not added, so these ids end up the same whatever the wallet held; ids
        // that aren't listed keep what they had.
        foreach (var (id, amount) in (ReadOnlySpan<(string, long)>)
            [
                (BankItemId.XP, 3300), (BankItemId.Coin, 12_450), ("Onagar_Shard", 48), ("Dog_Shard", 18), ("Fox_Shard", 30), ("Kuala_Shard", 16), ("Monkey_Shard", 40), ("Pig_Shard", 21),
                (BankItemId.TrainingModule1, 12), (BankItemId.TrainingModule2, 6), (BankItemId.TrainingModule3, 3),
                ("belt-2_Gear", 1), ("cloak-1_Gear", 2), ("charm-2_Gear", 1), ("shoe-1_Gear", 4), ("bell-1_Gear", 3),
            ]) wallet[id] = amount;
        // A fresh list, so that building the scene again doesn't add an animal twice.
        animals.Characters = [];
        // The numbers are stars, XP, gear tier and then the current gears: Onagar has 3 stars,
        // 4600 XP, tier 1 and gears 0, 1 and 4. Join returns the animal it has added, so its card
        // can still be raised here.
        Join("Onagar", 3, 4600, 1, 0, 1, 4).GetOrAddCard("Onagar-1").Level = 1;
        Join("Dog", 3, 3100, 1, 0, 1, 2);
        Join("Goat", 1, 0, 0);
        Join("Sheep", 2, 900, 0, 0, 1, 2, 3, 4, 5);
        Join("Velmora", 7, 72_000, 4);

        // Without gears, as for Goat and Velmora, the list is empty and not null.
        CharacterDynamicData Join(string id, int stars, int xp, int tier, params int[] gears)
        {
            var animal = new CharacterDynamicData(id, userInteracted: true) { RankLevel = stars, XP = xp, GearLevel = tier, CurrentGears = [.. gears] };
            animals.Characters.Add(animal);
            return animal;
        }
    }

    private static void Page(string id)
    {
        var data = CharacterCollection.Instance.GetCharacter(id)!;
        NavigationController.Instance.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(data, UserCharacterCollection.Instance.GetUserCharacterData(id)));
    }
}
