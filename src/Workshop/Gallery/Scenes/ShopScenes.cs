/*
 * Stages the shop page, the page that tells where to get an item, and the popups for items,
 * missing currency and locked campaigns. Build does most of the work: it installs the server's
 * answer, fills the wallet, sets the season's event, adds animals and overrules some of this for
 * single variants. Only then does it run the variant's action, which mainly opens a view with its
 * data. Goods turns a tab of the supply definition into the stock the server would report.
 */
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Shop;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial;

namespace Cowbell.Workshop.Gallery;

/// <summary>The shop, and what helps a player who lacks something.</summary>
internal sealed class ShopScenes : GalleryScene
{
    /// <summary>
    /// Several variants have the same action, such as "daily", "first", "sold-out", "owned" and
    /// "waiting"; what sets them apart is in Build. A new variant that needs goods must also be
    /// named in the switch there, or it gets the refusal.
    /// </summary>
    private static readonly Dictionary<string, Action> _scenes = new()
    {
        ["daily"] = static () => Open(UIViewName.SupplyPage, null),
        ["first"] = static () => Open(UIViewName.SupplyPage, null),
        ["sold-out"] = static () => Open(UIViewName.SupplyPage, null),
        ["gear"] = static () => Open(UIViewName.SupplyPage, new SupplyShortcutData { TabId = "Main", SubTabId = "Gears", ItemId = "collar-2_Gear" }),
        ["owned"] = static () => Open(UIViewName.SupplyPage, null),
        ["heroes"] = static () => Open(UIViewName.SupplyPage, new SupplyShortcutData { TabId = "Heroes", SubTabId = "Season1" }),
        ["heroes-lesson"] = static () => { Open(UIViewName.SupplyPage, new SupplyShortcutData { TabId = "Heroes", SubTabId = "Season1" }); PointAtFirst().Go(); },
        ["closed"] = static () => Open(UIViewName.SupplyPage, new SupplyShortcutData { TabId = "Heroes" }),
        ["orbs"] = static () => Open(UIViewName.SupplyPage, new SupplyOrbShortcutData("Heroes")),
        ["orbs-more"] = static () => Open(UIViewName.SupplyPage, new SupplyOrbShortcutData("Main")),
        ["event"] = static () => Open(UIViewName.SupplyPage, new SupplyShortcutData { TabId = "Event" }),
        ["waiting"] = static () => Open(UIViewName.SupplyPage, null),
        ["find-gear"] = static () => Find("belt-2_Gear", 3),
        ["find-enough"] = static () => Find("belt-2_Gear", 1),
        ["find-shards"] = static () => Find("Pig_Shard", 30),
        ["find-coins"] = static () => Find(BankItemId.Coin, 0),
        ["find-gems"] = static () => Find(BankItemId.PowerCore, 0),
        ["find-rockets"] = static () => Find(BankItemId.BlitzCharge, 0),
        ["find-tokens"] = static () => Find(BankItemId.PachinkoToken, 1),
        ["find-nothing"] = static () => Find("rug_frame", 1),
        ["short"] = static () => Open(UIViewName.GotoShopPopUp, new BankItem(BankItemId.PowerCore, 40)),
        ["item"] = static () => Open(UIViewName.GameItemInfoPopUp, BankItemId.TrainingModule1),
        ["item-shard"] = static () => Open(UIViewName.GameItemInfoPopUp, "Pig_Shard"),
        ["item-frame"] = static () => Open(UIViewName.GameItemInfoPopUp, "rug_frame"),
        ["item-gear"] = static () => Open(UIViewName.GameItemInfoPopUp, "belt-2_Gear"),
        ["item-chest"] = static () => Open(UIViewName.GameItemInfoPopUp, UserProfile.Instance.AddChest(new UserChestData("sample", [ChestCollection.Instance.Chests![1].Id!]) { Rarity = ChestRarity.Epic })!.Id),
        ["locked"] = static () => Open(UIViewName.CampaignLockedPopUp, new CampaignLockedPopUpData(LevelCollection.Instance.GetCampaign("Campaign3")!.Locks, CampaignLockSource.Campaign)),
        ["locked-preview"] = static () => Open(UIViewName.CampaignLockedPopUp, new CampaignLockedPopUpData(null, CampaignLockSource.Campaign, IsPreview: true)),
    };

    public override string Name => "shop";

    public override IReadOnlyList<string> Variants { get; } = [.. _scenes.Keys];

    public override double PictureAfter => 2;

    /// <summary>
    /// For each tab Goods takes its own shelves, or those of the first tab if it has none, and
    /// drops shelves on which no slot has an entry for the level. A slot offers the entry at its
    /// place modulo the number of entries: slot 4 with three entries gets the second one. Slot 2 is
    /// always sold, and in a sold-out tab so is the whole "Daily" shelf.
    /// </summary>
    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        // Null never brings the goods, the listed variants get a full stock, and all others a
        // refusal. Disabled tabs appear only in "event", "closed" locks all tabs but Main, and
        // only Main can be sold out. "first" has the stock of level 6, the rest that of level 10.
        // The next reset lies 5 hours, 12 minutes and 44 seconds ahead.
        GameContext.Instance.Put<IConnection>(new SampleConnection(variant switch
        {
            "waiting" => null,
            "daily" or "first" or "sold-out" or "gear" or "owned" or "heroes" or "heroes-lesson" or "closed" or "orbs" or "orbs-more" or "event" or "find-gear" or "find-enough" => new GetSupplyResponse { DefinitionVersion = SupplyDefinition.Instance.Version, EventActive = variant == "event", NextResetTS = DateTimePro.UnixNow + 18_764, Tabs = [.. SupplyDefinition.Instance.Tabs!.Where(tab => tab is not null && (!tab.Disabled || variant == "event")).Select(tab => Goods(tab!, isLocked: variant == "closed" && tab!.Id != "Main", variant == "first" ? 6 : 10, isSoldOut: variant == "sold-out" && tab!.Id == "Main"))] },
            _ => SampleConnection.Refusal,
        }));
        foreach (var (fragment, count) in (ReadOnlySpan<(string, long)>)[("OrbFragment-flame", 16), ("OrbFragment-wave", 4), ("OrbFragment-bell", 1), (BankItemId.ShopCredit, 45)]) UserWallet.Instance[fragment] = count;
        // Has to follow the loop above, which would set the count back to 16.
        if (variant == "event") UserWallet.Instance["OrbFragment-flame"] = 50_000;
        // The definition is shared by the scenes, so the flag is also set to false; otherwise it
        // would stay on after "event" had been shown.
        if (SupplyDefinition.Instance.Event is { } season) season.Enabled = variant == "event";
        // Called when the answer and the event flag are in place, so that the controller starts
        // with this variant's shop.
        SupplyController.Instance.OnLoggedIn();
        (UserWallet.Instance[BankItemId.XP], UserWallet.Instance["Level"], UserWallet.Instance["belt-2_Gear"]) = (6000, 20, 1);
        // Each daily task gets a state that names only the task and leaves the rest at its
        // defaults.
        DailyMissionController.ApplySnapshot(new DailyMissionSnapshot { Missions = [.. MissionCollection.Instance.DailyTasks.Select(static task => new DailyMissionItemState { Task = task })] });
        // Only these variants get the three animals. Each is added first, because its XP and gear
        // level are set on the entry that the player then has.
        if (variant is "first" or "gear" or "owned" or "heroes" or "item-gear") foreach (var (animal, xp) in (ReadOnlySpan<(string, int)>)[("Onagar", 3000), ("Dog", 3000), ("Sheep", 900)])
        {
            UserCharacterCollection.Instance.AddCharacter(animal, userInteracted: true);
            var owned = UserCharacterCollection.Instance.GetUserCharacterData(animal)!;
            (owned.XP, owned.GearLevel) = (xp, 1);
        }
        if (variant == "owned") UserWallet.Instance["bell-2_Gear"] = 1;
        // With five more the dog has all for his next star; for the monkey he still has to save.
        if (variant == "heroes")
        {
            UserWallet.Instance[BankItemId.Coin] = 5000;
            var dog = UserCharacterCollection.Instance.GetUserCharacterData("Dog")!;
            // Leaves the dog three shards short: if his next star costs 20, he has 17. First
            // throws if that price has no part in Dog_Shard.
            UserWallet.Instance["Dog_Shard"] = Growth.CanAddStar(dog, UserWallet.Instance).Price.First(static part => part.Id == "Dog_Shard").Value - 3;
            // Puts the dog into the team of the first campaign, in slot 1.
            UserProfile.Instance.SetCharacters(LevelCollection.Instance.GetCampaign(0)!.Id, [new CharacterPointerId { SlotId = 1, CharacterId = "Dog" }]);
        }
        // Overrules the XP of 6000 set for all variants above, so it must come after it.
        if (variant == "first") (UserWallet.Instance[BankItemId.XP], UserWallet.Instance[BankItemId.Coin], UserWallet.Instance[BankItemId.PowerCore]) = (330, 320, 60);
        // Last, because the views are opened here and should find everything above already set.
        _scenes[variant]();
    }

    /// <summary>One thing of each pool; the third is sold.</summary>
    private static SupplyTabStatus Goods(SupplyTabData tab, bool isLocked, int level, bool isSoldOut) => new()
    {
        Id = tab.Id,
        Locked = isLocked,
        UnlockLevel = 12,
        // An event has whatever it brings along.
        SubTabs = (tab.SubTabs is { Count: > 0 } own ? own : SupplyDefinition.Instance.Tabs![0]!.SubTabs!).FindAll(shelf => shelf!.Slots!.Exists(slot => SupplyDefinition.Instance.GetEntries(slot, level).Count > 0)).ConvertAll(shelf => new SupplySubTabStatus
        {
            Id = shelf!.Id,
            RefreshCost = new BankItem(BankItemId.PowerCore, 20),
            Offers = [.. shelf.Slots!.Select((slot, place) => SupplyDefinition.Instance.GetEntries(slot, level) is var entries && entries[place % entries.Count] is var entry
                ? new SupplyOffer { Slot = place, Item = entry.Item, Price = entry.Price, Purchased = place == 2 || isSoldOut && shelf.Id == "Daily" } : new SupplyOffer())],
        }),
    };

    /// <summary>As the lesson does, once the goods are there.</summary>
    private static async Task PointAtFirst()
    {
        // The page opens before its goods have arrived, so this waits until the page exists, is
        // ready and holds an item. The pattern tests the instance first, so a page that is not
        // there yet is not read.
        await Frames.Until(static () => SupplyPage.Instance is { IsReady: true } page && page.Goods.Object.All<SupplyItem>().Any(), CancellationToken.None);
        // The hand points at the button of the second item, since ElementAt counts from 0.
        HandController.Instance.ShowHand(SupplyPage.Instance!.Goods.Object.All<SupplyItem>().ElementAt(1).PurchaseButton);
    }

    /// <summary>
    /// The count is how many the player needs. Build puts one belt-2_Gear into the wallet, so
    /// asking for 3 leaves him short while asking for 1 is already met.
    /// </summary>
    private static void Find(string item, long count) => Open(UIViewName.ShortcutPage, new BankItem(item, count));

    private static void Open(int view, object? data) => NavigationController.Instance.NavigateToView(view, data);
}
