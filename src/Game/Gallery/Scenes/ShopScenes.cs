/*
 * Shows the pages and popups for a player who lacks an item, asks about one or meets a locked
 * campaign. Build prepares the HUD, the connection, the wallet and the daily missions, and only
 * then runs the variant's action from the table, so that the view opens on finished data. The
 * actions reach the shared NavigationController through Open, some by way of Find.
 */
using Cowbell.Game.Net;
using Cowbell.Game.Services;

namespace Cowbell.Game.Gallery;

/// <summary>What helps a player who lacks something.</summary>
internal sealed class ShopScenes : GalleryScene
{
    /// <summary>
    /// The lambdas run only when their variant is built, so the lookup of Campaign3 waits until
    /// then, too.
    /// </summary>
    private static readonly Dictionary<string, Action> _scenes = new()
    {
        ["find-gear"] = static () => Find("belt-2_Gear", 3),
        ["find-shards"] = static () => Find("Pig_Shard", 30),
        ["find-coins"] = static () => Find(BankItemId.Coin, 0),
        ["find-gems"] = static () => Find(BankItemId.PowerCore, 0),
        ["find-nothing"] = static () => Find("rug_frame", 1),
        ["short"] = static () => Open(UIViewName.GotoShopPopUp, new BankItem(BankItemId.PowerCore, 40)),
        ["item"] = static () => Open(UIViewName.GameItemInfoPopUp, BankItemId.TrainingModule1),
        ["item-frame"] = static () => Open(UIViewName.GameItemInfoPopUp, "rug_frame"),
        ["item-gear"] = static () => Open(UIViewName.GameItemInfoPopUp, "belt-2_Gear"),
        ["locked"] = static () => Open(UIViewName.CampaignLockedPopUp, new CampaignLockedPopUpData(LevelCollection.Instance.GetCampaign("Campaign3")!.Locks, CampaignLockSource.Campaign)),
        ["locked-preview"] = static () => Open(UIViewName.CampaignLockedPopUp, new CampaignLockedPopUpData(null, CampaignLockSource.Campaign, IsPreview: true)),
    };

    public override string Name => "shop";

    public override IReadOnlyList<string> Variants { get; } = [.. _scenes.Keys];

    public override double PictureAfter => 2;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        // Put in before the view opens, so that whoever takes IConnection from the context by then
        // gets the sample, made with Refusal.
        GameContext.Instance.Put<IConnection>(new SampleConnection(SampleConnection.Refusal));
        (UserWallet.Instance[BankItemId.XP], UserWallet.Instance["Level"], UserWallet.Instance["belt-2_Gear"]) = (6000, 20, 1);
        // Each daily task gets a state in which only the task is set; the rest keeps its defaults.
        DailyMissionController.ApplySnapshot(new DailyMissionSnapshot { Missions = [.. MissionCollection.Instance.DailyTasks.Select(static task => new DailyMissionItemState { Task = task })] });
        _scenes[variant]();
    }

    private static void Find(string item, long count) => Open(UIViewName.ShortcutPage, new BankItem(item, count));

    /// <summary>
    /// The data must be of the type that the view expects, such as a BankItem for the shop popup
    /// but a bare id for the item's info. As it is passed as an object, the compiler doesn't check
    /// this.
    /// </summary>
    private static void Open(int view, object data) => NavigationController.Instance.NavigateToView(view, data);
}
