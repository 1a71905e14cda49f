/*
 * Shows one orb of the shop with a handful of its possible rewards, the player's fragments against
 * the cost, and buttons to the orb's page and its info popup. SetItemData can be called again for
 * the same orb to refresh counts and locks; the rewards are drawn anew only when the orb differs.
 * The buttons read the stored orb when tapped. ToneOf also colours the banner of the shortcut
 * page's orb row.
 */
using System.Globalization;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Shop;

/// <summary>An orb of the shop: what may be in it, how many fragments the player has of it, and the way to the machine.</summary>
public sealed class SupplyOrbCatalogItem : Component
{
    private const string Shard = "_Shard";
    private const int MinRotation = 4, MaxRotation = 14;

    private readonly Random _dice = new();
    private GameItemView[] _rewardShowcase = null!;
    private Element _banner = null!;
    private Image _orb = null!, _fragment = null!;
    private BankItemView _txtCost = null!;
    private Label _txtName = null!, _txtDescription = null!, _txtCount = null!, _txtLocked = null!;
    private SceneObject _lockedPanel = null!, _infoNotif = null!;
    private Button _btnView = null!, _btnInfo = null!;
    private NotifBadge _notif = null!;
    private OrbData? _data;

    /// <summary>Each orb has a colour of its own.</summary>
    public static Tone ToneOf(OrbData orb) => Stage.Current.Views.Style.Tones is var tones && tones.TryGetValue(orb.Id, out var own) ? own : tones["orb"];

    public void SetItemData(OrbData orb)
    {
        // This has to compare before _data is overwritten; drawing at each refresh would reshuffle
        // and turn the tiles before the player's eyes.
        if (_data != orb) ShowRewards(orb);
        _data = orb;
        var tones = Stage.Views.Style.Tones;
        _banner.Tone = ToneOf(orb);
        _orb.Art = AssetCollection.GetOrbArt(orb.Id);
        (_txtName.Text, _txtDescription.Text) = (orb.Title, orb.Description);
        _fragment.Art = CurrencyCollection.GetCurrencyArt(orb.Cost!.Id);
        _txtCount.Text = $"{Number(orb.OrbShardCount)}/{Number(orb.Cost.Value)}";
        _txtCount.Color = orb.OrbCount > 0 ? new Hue(tones["leaf"].Light) : null;
        _txtCost.SetItem(orb.CurrencyCost);
        _lockedPanel.Shown = orb.IsLocked;
        _txtLocked.Text = DynamicTexts.GetText("OrbChamber_Locked").WithParams(Number(orb.UnlockLevel));
        var hasPillars = orb.Pillars is { Count: > 0 };
        // Without pillars there is nothing to open or explain. The badge below reads this flag, so
        // it has to be set first; a locked orb then counts 0 even if fragments suffice.
        _btnView.Usable = hasPillars && !orb.IsLocked;
        _btnInfo.Object.Shown = hasPillars;
        _infoNotif.Shown = hasPillars && !UserProfile.Instance.IsOrbInfoViewed(orb.Id);
        _notif.Show(_btnView.Usable ? orb.OrbCount : 0);
    }

    protected override void Created()
    {
        _btnView.Tapped += () => NavigationController.Instance.NavigateToView(UIViewName.OrbChamberPage, _data?.Id);
        _btnInfo.Tapped += ShowInfo;
    }

    private void ShowInfo()
    {
        if (_data is not { } orb) return;
        // Only the first look is reported. The profile is marked at once and the call isn't
        // awaited, so the popup opens without delay and a second tap sends nothing.
        if (!UserProfile.Instance.IsOrbInfoViewed(orb.Id))
        {
            _infoNotif.Shown = false;
            UserProfile.Instance.SetViewedOrbInfo(orb.Id);
            Orders.Tell(RemoteCalls.SetOrbInfoViewed, new ViewOrbInfoDTO(orb.Id), CallType.NonForceRetry, Orders.Instance.Player).Go();
        }
        NavigationController.Instance.NavigateToView(UIViewName.OrbInfoPopUp, orb);
    }

    /// <summary>Some of what may be in it, animals first, thrown down as they fall.</summary>
    private void ShowRewards(OrbData orb)
    {
        // True sorts after false, hence the descending order to bring shard ids to the front; the
        // dice then shuffle within both groups. Distinct drops rewards that several pillars share,
        // and the list fixes one draw, as each new enumeration would roll again.
        var rewards = (orb.Pillars ?? []).SelectMany(static pillar => pillar?.Items ?? []).SelectMany(static group => group?.PossibleRewards ?? []).Select(static reward => reward.Id).Distinct()
            .OrderByDescending(static id => id.EndsWith(Shard, StringComparison.Ordinal)).ThenBy(_ => _dice.Next()).ToList();
        foreach (var (place, tile) in _rewardShowcase.Index())
        {
            // With 3 rewards and 5 tiles, places 3 and 4 are hidden.
            tile.Object.Shown = place < rewards.Count;
            if (!tile.Object.Shown) continue;
            tile.SetItemData(new BankItem(rewards[place], 0));
            // The upper bound of Next is exclusive, hence the + 1. The second roll, 0 or 1,
            // becomes -1 or 1, so a roll of 9 and then 0 gives -9, and no tile lies straighter
            // than 4 either way.
            tile.Object.Angle = _dice.Next(MinRotation, MaxRotation + 1) * (_dice.Next(2) * 2 - 1);
        }
    }

    private static string Number(long number) => number.ToString("N0", CultureInfo.InvariantCulture);
}
