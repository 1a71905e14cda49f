/*
 * Shows the pages and pop-ups on which animals gain levels, stars, gear and cards. Build lays the
 * HUD, lets Fill give the player a fixed wallet and five animals, and then runs the action stored
 * under the variant's name. An action changes the wallet or a record where it needs to and opens
 * its view, mostly through Page, or through Over, which puts a second view on top of Page. Wallet,
 * animals and navigation are shared instances, so changes are made before the view that should
 * show them.
 */
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Animals.CardAbility;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Json;

namespace Cowbell.Workshop.Gallery;

/// <summary>The pages on which animals grow, for players who have little, much, and everything.</summary>
internal sealed class UpgradeScenes : GalleryScene
{
    /// <summary>
    /// An action runs after Fill, so it states just what differs from that player. A new entry
    /// becomes a variant by itself, since Variants reads the keys; a key written twice would
    /// quietly replace the earlier entry.
    /// </summary>
    private static readonly Dictionary<string, Action> _scenes = new()
    {
        ["page"] = () => Page("Onagar"),
        ["page-poor"] = () => Page("Dog"),
        ["page-new"] = () => { UserWallet.Instance[BankItemId.Coin] = 0; Page("Goat"); },
        ["page-top"] = () => Page("Velmora"),
        ["page-long"] = () => Page("Sheep"),
        ["page-ready"] = () => Page("Fox"),
        ["page-short"] = () => { UserWallet.Instance[BankItemId.Coin] = 150; UserWallet.Instance["Dog_Shard"] = 80; Page("Dog"); ItemFinder.TellShortage([new(BankItemId.Coin, 4000)]); },
        ["page-dear"] = () => { UserWallet.Instance[BankItemId.Coin] = 4500; UserWallet.Instance["Dog_Shard"] = 80; Page("Dog"); },
        ["page-find"] = () => { Page("Pig"); ItemFinder.Find(new("Pig_Shard", 30)); },
        ["page-locked"] = () => Page("Kuala"),
        ["page-update"] = () =>
        {
            // The round trip through JSON gives a separate copy, so the version set on it does not
            // reach the Kuala that other views look up.
            var newer = Serialization.Deserialize<CharacterData>(Serialization.Serialize(CharacterCollection.Instance.GetCharacter("Kuala")!))!;
            // No int is greater, so no version number of the game can go beyond this demand.
            newer.MinimumVersion = int.MaxValue;
            // Page would look the animal up by its id and miss the changed copy, so the view is
            // opened directly.
            NavigationController.Instance.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(newer, null));
        },
        ["roster"] = () => NavigationController.Instance.NavigateToView(UIViewName.CharactersPage),
        ["roster-new"] = () =>
        {
            // Of the five from Fill this leaves Onagar and Dog. The list is there because Fill has
            // just made it.
            UserCharacterCollection.Instance.Characters!.RemoveAll(static animal => animal.Id is not ("Onagar" or "Dog"));
            NavigationController.Instance.NavigateToView(UIViewName.CharactersPage);
        },
        ["joined"] = () => NavigationController.Instance.NavigateToView(UIViewName.CharacterUnlockedPage, CharacterCollection.Instance.GetCharacter("Goat")),
        ["joined-long"] = () => NavigationController.Instance.NavigateToView(UIViewName.CharacterUnlockedPage, CharacterCollection.Instance.GetCharacter("Sheep")),
        ["craft-ready"] = () => { UserWallet.Instance["shoe-1_Gear"] = 3; Craft("Onagar", 2); },
        ["craft-poor"] = () => { (UserWallet.Instance["shoe-1_Gear"], UserWallet.Instance[BankItemId.Coin]) = (3, 40); Craft("Onagar", 2); },
        ["craft-missing"] = () => { UserWallet.Instance["cloak-1_Gear"] = 0; Craft("Dog", 4); },
        ["craft-deep"] = () =>
        {
            // Craft picks the gear by the animal's GearLevel, so the level must be raised from 1
            // to 3 before the call. The worn gear is emptied with it, as it belonged to the
            // earlier tier.
            UserCharacterCollection.Instance.GetUserCharacterData("Onagar")!.GearLevel = 3;
            UserCharacterCollection.Instance.GetUserCharacterData("Onagar")!.CurrentGears = [];
            Craft("Onagar", 0);
        },
        ["craft-found"] = () => Craft("Goat", 0),
        ["craft-early"] = () => { UserWallet.Instance["belt-1_Gear"] = 1; Craft("Goat", 3); },
        ["craft-worn"] = () => Craft("Onagar", 0),
        ["info"] = () => Info("Wolf"),
        ["info-long"] = () => Info("Musashi"),
        ["info-own"] = () => NavigationController.Instance.NavigateToView(UIViewName.CharacterInfoPage, new CharacterInfoPageData(UserCharacterCollection.Instance.GetUserCharacterData("Onagar")!, IsUserCharacter: true)),
        ["info-tip"] = () => { Info("Kuala"); HoldFirstMark().Go(); },
        ["stats"] = () => Over("Onagar", UIViewName.CharacterStatsPopUp, static (data, _) => data),
        ["stats-long"] = () => Over("Kuala", UIViewName.CharacterStatsPopUp, static (data, _) => data),
        ["training"] = () => { Over("Onagar", UIViewName.TrainingPage, static (data, own) => new TrainingPageData(data, own!)); TrainingPage.Instance!.SetUpgradeLevel(20); },
        ["training-most"] = () =>
        {
            Over("Onagar", UIViewName.TrainingPage, static (data, own) => new TrainingPageData(data, own!));
            // TrainingPage.Instance is used without a check, so Over must have opened the page
            // first.
            TrainingPage.Instance!.SetUpgradeLevel(21);
            OverlayScreen.Instance.ShowWarning(DynamicTexts.GetText("TrainingModuleWarning"));
        },
        ["training-begin"] = () => Over("Dog", UIViewName.TrainingPage, static (data, own) => new TrainingPageData(data, own!)),
        ["training-full"] = () => { UserWallet.Instance[BankItemId.XP] = 0; Over("Sheep", UIViewName.TrainingPage, static (data, own) => new TrainingPageData(data, own!)); },
        ["training-top"] = () => Over("Velmora", UIViewName.TrainingPage, static (data, own) => new TrainingPageData(data, own!)),
        ["training-poor"] = () =>
        {
            // The food is taken away before the page opens, so Sheep finds none of these four
            // kinds there.
            for (var food = 1; food <= 4; food++) UserWallet.Instance[$"TrainingModule{food}"] = 0;
            Over("Sheep", UIViewName.TrainingPage, static (data, own) => new TrainingPageData(data, own!));
        },
        ["grown-level"] = () => Over("Onagar", UIViewName.UpgradePopUp, static (data, own) => new UpgradePopUpData(data, own!, Later(own!, xp: 1200))),
        ["grown-star"] = () => Over("Dog", UIViewName.UpgradePopUp, static (data, own) => new UpgradePopUpData(data, own!, Later(own!, stars: 1)) { IsRankUpgrade = true }),
        ["grown-tier"] = () => Over("Sheep", UIViewName.UpgradePopUp, static (data, own) => new UpgradePopUpData(data, own!, Later(own!, tiers: 1)) { IsGearUpgrade = true }),
        ["bulk-gear"] = () => Over("Onagar", UIViewName.BulkGearUpgradePopUp, static (data, own) => new BulkGearUpgradePopUpData(data, own!)),
        ["card"] = () => Card("Onagar", 0),
        ["card-improved"] = () => { Card("Onagar", 0); ImproveAsync("Onagar").Go(); },
        ["card-poor"] = () => { UserWallet.Instance[BankItemId.Coin] = 20; Card("Dog", 1); },
        ["card-early"] = () => Card("Goat", 2),
        ["card-top"] = () => { UserCharacterCollection.Instance.GetUserCharacterData("Velmora")!.GetOrAddCard("Velmora-2").Level = 2; Card("Velmora", 1); },
        ["card-locked"] = () => Card("Kuala", 0),
    };

    public override string Name => "upgrade";

    public override IReadOnlyList<string> Variants { get; } = [.. _scenes.Keys];

    public override double PictureAfter => 2.5;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        // Fill has to come before the action: it replaces the list of animals and overwrites
        // wallet entries, and would undo what the action had set.
        Fill(UserWallet.Instance, UserCharacterCollection.Instance);
        _scenes[variant]();
    }

    /// <summary>A player who has played for some weeks.</summary>
    private static void Fill(UserWallet wallet, UserCharacterCollection animals)
    {
        // Amounts are set, not added, so what the wallet held of these items does not matter.
        // Items not listed keep their amount.
        foreach (var (id, amount) in (ReadOnlySpan<(string, long)>)
            [
                (BankItemId.XP, 3300), (BankItemId.Coin, 12_450), ("Onagar_Shard", 48), ("Dog_Shard", 18), ("Fox_Shard", 30), ("Kuala_Shard", 16), ("Monkey_Shard", 40), ("Pig_Shard", 21),
                (BankItemId.TrainingModule1, 12), (BankItemId.TrainingModule2, 6), (BankItemId.TrainingModule3, 3),
                ("belt-2_Gear", 1), ("cloak-1_Gear", 2), ("charm-2_Gear", 1), ("shoe-1_Gear", 4), ("bell-1_Gear", 3),
            ]) wallet[id] = amount;
        // A fresh list drops animals from before. It must be made ahead of the first Join, which
        // adds to it.
        animals.Characters = [];
        // After the id come stars, XP and tier, and the rest are worn gear: Onagar has 3 stars,
        // 4600 XP, tier 1 and gear 0, 1 and 4. So Craft for Onagar opens a worn piece with slot 0
        // and a missing one with slot 2. Join returns the record, so that a card can be set on it
        // at once.
        Join("Onagar", 3, 4600, 1, 0, 1, 4).GetOrAddCard("Onagar-1").Level = 1;
        Join("Dog", 3, 3100, 1, 0, 1, 2);
        Join("Goat", 1, 0, 0);
        // Sheep wears 0 to 5 at tier 0, and is the animal that "grown-tier" takes to tier 1.
        Join("Sheep", 2, 900, 0, 0, 1, 2, 3, 4, 5);
        Join("Velmora", 7, 72_000, 4);

        // Adds the animal without looking for the same id, so each id should be joined once. With
        // no gear given, CurrentGears is an empty list.
        CharacterDynamicData Join(string id, int stars, int xp, int tier, params int[] gears)
        {
            var animal = new CharacterDynamicData(id, userInteracted: true) { RankLevel = stars, XP = xp, GearLevel = tier, CurrentGears = [.. gears] };
            animals.Characters.Add(animal);
            return animal;
        }
    }

    /// <summary>
    /// Makes a second record for the state after growing and leaves the first as it was, since the
    /// pop-up is given both. Onagar with 4600 XP and xp: 1200 becomes 5800. A new tier starts with
    /// no gear worn; otherwise the worn gear carries over. Card levels are not carried over.
    /// </summary>
    private static CharacterDynamicData Later(CharacterDynamicData now, int xp = 0, int stars = 0, int tiers = 0) =>
        new(now.Id!, true) { XP = now.XP + xp, RankLevel = now.RankLevel + stars, GearLevel = now.GearLevel + tiers, CurrentGears = tiers > 0 ? [] : now.CurrentGears };

    /// <summary>
    /// Finds the gear from the animal's present tier and the slot, counted from zero: Dog at tier 1
    /// with slot 4 gives the fifth piece for tier 1. The animal must be one of the player's, and
    /// its tier must still have an upgrade with that slot, or the lookup fails.
    /// </summary>
    private static void Craft(string id, int slot) => Over(id, UIViewName.CraftPage, (data, own) => new CraftPageData
    {
        Data = data, DynamicData = own!, Index = slot, GearData = GearCollection.Instance.FindGearData(data.GetGearUpgrade(own!.GearLevel)!.Gears![slot].GearId)!,
    });

    /// <summary>
    /// Uses a new record that is not added to the player's animals, so it also works for those the
    /// player does not have, such as Wolf.
    /// </summary>
    private static void Info(string id) =>
        NavigationController.Instance.NavigateToView(UIViewName.CharacterInfoPage, new CharacterInfoPageData(new CharacterDynamicData(id, userInteracted: true), IsUserCharacter: false));

    // As soon as it has its place.
    private static async Task HoldFirstMark()
    {
        // CurrentView is read as soon as the method is called, so the info page must already be
        // open; its Showing goes along with the wait.
        await Clock.Frame.Delay(0.5, NavigationController.Instance.CurrentView!.Showing);
        // If there is no ItemTip on the stage, nothing opens.
        Stage.Current.Root.Below<ItemTip>()?.Open();
    }

    /// <summary>The first card is at its next level, as after a purchase.</summary>
    private static async Task ImproveAsync(string animal)
    {
        await Clock.Frame.Delay(1.5, NavigationController.Instance.CurrentView!.Showing);
        // Onagar's first card has level 1 from Fill, so it goes to 2 while the pop-up is open.
        UserCharacterCollection.Instance.GetUserCharacterData(animal)!.GetOrAddCard($"{animal}-1").Level++;
        // Sent after the level has changed, so that a listener reading the card finds the new
        // level.
        Stage.Current.Messages.Send(new NotifUpdated());
    }

    /// <summary>
    /// The place counts from zero in the animal's Cards. The player's record is not used, so the
    /// card of an animal not yet won, such as Kuala, can be shown too.
    /// </summary>
    private static void Card(string id, int place) => Over(id, UIViewName.CardAbilityPopUp, (data, _) => new CardAbilityPopUpData(data, data.Cards[place]));

    /// <summary>A view as it lies over the animal's page.</summary>
    private static void Over(string id, int view, Func<CharacterData, CharacterDynamicData?, object> data)
    {
        // The animal's page goes first, so that the second view lies over it. The function then
        // gets the player's record, which is null for an animal not won; those that write own!
        // need an animal from Fill.
        Page(id);
        NavigationController.Instance.NavigateToView(view, data(CharacterCollection.Instance.GetCharacter(id)!, UserCharacterCollection.Instance.GetUserCharacterData(id)));
    }

    private static void Page(string id)
    {
        var data = CharacterCollection.Instance.GetCharacter(id)!;
        // Kuala and Pig are not among the animals Fill joins, so the page gets no record for them
        // and shows an animal still to be won.
        NavigationController.Instance.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(data, UserCharacterCollection.Instance.GetUserCharacterData(id)));
    }
}
