using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Shop.Shortcut;

/// <summary>Every place where something is found that the player lacks, with a way there. It is opened with the thing, and with how many he wants.</summary>
public sealed class ShortcutPage : UIView<BankItem>
{
    /// <summary>What nearly every level gives is told of those that give most; a long row of the others, or of locks, would help nobody.</summary>
    private const int MostLevels = 5;

    private GameItemView _hudIcon = null!;
    private Label _txtHudTitle = null!, _txtEmpty = null!;
    private Scroll _scroll = null!;
    private Row _centerLayout = null!;
    private float _seen;
    private bool _isOver;

    /// <summary>What the player is looking for, also on the pages to which this one or a lesson has led him.</summary>
    public static BankItem? TrackingItem => (NavigationController.FindOpen<ShortcutPage>() is { _isOver: false } search ? search.DataOrDefault : null) ?? TutorialController.TryGetInstance?.Wanted;

    /// <summary>The player leaves it all behind. The page to which he goes must know that already while it is opened, and this one still lies below it.</summary>
    public static void EndSearch()
    {
        if (NavigationController.FindOpen<ShortcutPage>() is { } search) search._isOver = true;
    }

    /// <summary>Whoever came for something hears of it, also where it wasn't there: none of it, or null where it came or he has enough.</summary>
    public static BankItem? FindMissed(List<BankItem> prizes) =>
        TrackingItem is { Value: > 0 } wanted && !prizes.Exists(prize => prize.Id == wanted.Id) && UserWallet.Instance[wanted.Id] < wanted.Value ? new BankItem(wanted.Id, 0) : null;

    /// <summary>Who looks for coins on the way to a shard is still looking for that.</summary>
    public override bool IsReplacedBy(object? data) => data is not BankItem other || other.Id == Data.Id;

    public override void Init()
    {
        _isOver = false;
        _hudIcon.SetItemData(new BankItem(Data.Id, 0));
        _txtHudTitle.Text = DynamicTexts.GetText<BankItem>(Data.Id, "$_Title");
        // Whoever comes back goes on where he has looked.
        if (_centerLayout.Object.Children.Count > 0) _seen = _scroll.Position;
        Clear();
        _txtEmpty.Object.Shown = false;
        Show(Data.Id, Showing).Go();
    }

    /// <summary>It stays in sight below a popup, in which the player may have taken what it offers.</summary>
    public override void Enable()
    {
        var hasStayed = !Showing.IsCancellationRequested;
        base.Enable();
        if (!hasStayed || !NavigationController.Instance.IsNavigatingBack) return;
        _seen = _scroll.Position;
        Show(Data.Id, Showing).Go();
    }

    protected override void Enabled()
    {
        base.Enabled();
        // It changes stars, tries and what the player has.
        Listen<AutoWinCompleted>(_ => Init());
    }

    private void Clear()
    {
        foreach (var entry in _centerLayout.Object.Children.ToArray()) entry.Destroy();
    }

    private async Task Show(string wanted, CancellationToken showing)
    {
        var levels = LevelCollection.Instance.FindItemInCampaign(wanted);
        // Tries are told for one tale at a time; without a line nobody waits for the others.
        foreach (var tale in levels.Where(static level => level.IsUnlocked).Select(static level => level.CampaignId).Distinct())
            if (!await CampaignEnergyController.Instance.RefreshAsync(login: false, tale)) break;
        var isShopOpen = await SupplyController.Instance.RefreshAsync();
        // Of an honour that was reached since, only the number is known.
        if (isShopOpen) await AchievementController.Instance.RefreshAsync(CallType.NonForceCancel);
        // Others find this page once it is open.
        await Frames.Next(showing);
        if (showing.IsCancellationRequested || wanted != Data.Id) return;
        Clear();
        ShowWays(wanted, levels, isShopOpen && NavigationController.Instance.CanOpen(UIViewName.SupplyPage) ? SupplyController.Instance.FindItemInSupply(wanted).ToLookup(static shelf => shelf.IsAvailable) : null);
        _txtEmpty.Object.Shown = _centerLayout.Object.Children.Count == 0;
        // Only what was laid out can be scrolled.
        await Frames.After(FrameStage.Layout, showing);
        _scroll.Position = _seen;
    }

    /// <summary>The surest first: what he has already or only has to take, what comes by itself, what is sold now, what is won for certain; then luck, and last what has to wait.</summary>
    private void ShowWays(string wanted, List<ShortcutCampaignData> levels, ILookup<bool, SupplyShortcutData>? shelves)
    {
        if (Data.Value > 0 && UserWallet.Instance[wanted] >= Data.Value) Add<EnoughShortcutItem>(static _ => { });
        var places = Door.All.Where(door => door.IsOpen && door.Gives(wanted)).ToLookup(door => door.Holds(wanted));
        AddAll<DoorShortcutItem, Door>(places[true], static (item, door) => item.SetItemData(door));
        if (BankDef.Instance.Currencies.GetValueOrDefault(wanted) is { IsAutoSource: true } currency) Add<RefillShortcutItem>(item => item.SetItemData(currency));
        AddAll<SupplyShortcutItem, SupplyShortcutData>(shelves?[true].Where(static shelf => shelf.IsAffordable) ?? [], static (item, shelf) => item.SetItemData(shelf));

        var reached = (from level in levels
                       where level.IsUnlocked
                       let prize = PrizeOf(level, wanted)
                       orderby prize.IsLeftToChance, prize.Count descending
                       select (Level: level, prize.IsLeftToChance)).ToLookup(static entry => CampaignEnergyController.Instance.GetStartBlocker(entry.Level.CampaignId, entry.Level.Level) == CampaignStartBlocker.None);
        var open = reached[true].Take(MostLevels).ToLookup(static entry => entry.IsLeftToChance, static entry => entry.Level);
        var blocked = reached[false].Select(static entry => entry.Level).ToLookup(ChapterUnlockLevelItem.IsOpen);
        var doors = places[false].ToLookup(static door => door.IsLeftToChance);
        AddAll<ChapterUnlockLevelItem, ShortcutCampaignData>(open[false], static (item, level) => item.SetItemData(level));
        AddAll<DoorShortcutItem, Door>(doors[false], static (item, door) => item.SetItemData(door));
        var challenges = (Door.To(UIViewName.ChallengePage).IsOpen ? ChallengeCollection.Instance.FindItemInChallenges(wanted) : []).ToLookup(static challenge => challenge.CanPlayMore());
        AddAll<ChallengeShortcutItem, ChallengeData>(challenges[true], static (item, challenge) => item.SetItemData(challenge));
        AddAll<ChapterUnlockLevelItem, ShortcutCampaignData>(open[true], static (item, level) => item.SetItemData(level));
        AddAll<DoorShortcutItem, Door>(doors[true], static (item, door) => item.SetItemData(door));
        // He can buy what they lack.
        AddAll<ChapterUnlockLevelItem, ShortcutCampaignData>(blocked[true].Take(MostLevels), static (item, level) => item.SetItemData(level));

        // One that he can't pay is named only where he would find no other way; from there he is helped to its price.
        var hasWay = _centerLayout.Object.Children.Count > 0;
        if (!hasWay) AddAll<SupplyShortcutItem, SupplyShortcutData>(shelves?[true] ?? [], static (item, shelf) => item.SetItemData(shelf));
        AddAll<OrbChamberItem, OrbData>(OrbDefinition.Instance.FindItemInOrb(wanted).Select(OrbDefinition.Instance.GetOrbData).OfType<OrbData>()
            .Where(orb => !orb.IsLocked && (orb.AffordableCount > 0 || !hasWay && orb.SelectedCost?.Id != wanted)), static (item, orb) => item.SetItemData(orb));
        AddAll<ChapterUnlockLevelItem, ShortcutCampaignData>(blocked[false].Take(MostLevels), static (item, level) => item.SetItemData(level));
        AddAll<ChallengeShortcutItem, ChallengeData>(challenges[false], static (item, challenge) => item.SetItemData(challenge));
        AddAll<SupplyShortcutItem, SupplyShortcutData>(shelves?[false] ?? [], static (item, shelf) => item.SetItemData(shelf));
        AddAll<ChapterLockLevelItem, ShortcutCampaignData>(levels.Where(static level => !level.IsUnlocked).Take(MostLevels), static (item, level) => item.SetItemData(level));
    }

    private static (bool IsLeftToChance, long Count) PrizeOf(ShortcutCampaignData where, string wanted)
    {
        var isWon = UserProfile.Instance.GetLevelStarCount(where.CampaignId ?? "", where.Level) > 0;
        return LevelCollection.Instance.GetLevel(where.CampaignId, where.Level) is { } level
            ? (level.IsLeftToChance(wanted, isWon), level.GetAggregatedPrizes(isWon).Find(prize => prize.Id == wanted)?.Value ?? 0)
            : (true, 0);
    }

    private void AddAll<T, TWay>(IEnumerable<TWay> ways, Action<T, TWay> set) where T : Component
    {
        foreach (var way in ways) Add<T>(item => set(item, way));
    }

    private void Add<T>(Action<T> set) where T : Component => Stage.Views.Make(_centerLayout.Object, set);
}
