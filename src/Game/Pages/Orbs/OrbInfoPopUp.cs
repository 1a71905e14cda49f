using System.Globalization;
using Cowbell.Game.Pages.Orbs.Machine;

namespace Cowbell.Game.Pages.Orbs;

/// <summary>What can be in an orb: first the groups of each of its places, then the odds of one group.</summary>
public sealed class OrbInfoPopUp : UIView<OrbData>
{
    private const float BesidePrizes = 20;

    private SceneObject _normalPanel = null!, _infoPanel = null!;
    private Button _btnClose = null!;
    private Element _orb = null!;
    private Image _orbIcon = null!;
    private Label _txtTitle = null!, _txtUnknown = null!;
    private Column _pillarLayout = null!, _infoLayout = null!;

    public override void Init()
    {
        var orb = Data;
        Show(odds: false);
        _txtTitle.Text = orb.Title;
        _orbIcon.Art = AssetCollection.GetOrbArt(orb.Id);
        // Where there is nothing to read beside it, it stands in the middle.
        var isUnknown = orb.Pillars is null or [];
        (_txtUnknown.Object.Shown, _orb.Left) = (isUnknown, isUnknown ? null : BesidePrizes);
        _pillarLayout.Fill<PillarView, (string, OrbPillarData?)>((orb.Pillars ?? []).Select((pillar, place) => (NameOf(OrbMachineView.PlaceOf(place, orb.Pillars!.Count)), (OrbPillarData?)pillar)),
            (view, pillar) => view.SetItemData(pillar.Item1, pillar.Item2?.Items ?? [], group => OnInfoRequested(pillar.Item2!, group)));
    }

    /// <summary>From the odds it leads back to the groups.</summary>
    public override void RequestNavigateBack()
    {
        if (_infoPanel.Shown) Show(odds: false);
        else base.RequestNavigateBack();
    }

    protected override void Created() => _btnClose.Tapped += NavigationController.Instance.SendNavigateBackRequest;

    private static string NameOf(int place) => place switch
    {
        0 => DynamicTexts.GetText("OrbChamber_Left"),
        1 => DynamicTexts.GetText("OrbChamber_Center"),
        _ => DynamicTexts.GetText("OrbChamber_Right"),
    };

    private void Show(bool odds) => (_normalPanel.Shown, _infoPanel.Shown) = (!odds, odds);

    /// <summary>Shows how likely each prize of a group is.</summary>
    public void OnInfoRequested(OrbPillarData pillar, OrbPillarItem group)
    {
        Show(odds: true);
        _infoLayout.Fill<PrizeItem, OrbOdds>(OrbOdds.Of(pillar, group), static (item, odds) => item.SetOdds(odds.Prize, odds.InGroup, odds.Final));
    }
}

/// <summary>One place of an orb and what can come out of it.</summary>
public sealed class PillarView : Component
{
    private Label _txtTitle = null!;
    private Column _items = null!;

    public void SetItemData(string title, IEnumerable<OrbPillarItem?> groups, Action<OrbPillarItem> onInfoRequested)
    {
        _txtTitle.Text = title;
        _items.Fill<PillarItem, OrbPillarItem>(groups.OfType<OrbPillarItem>(), (item, group) => item.SetItemData(group, onInfoRequested));
    }
}

/// <summary>A group of prizes and its chance; a tap shows what is in it.</summary>
public sealed class PillarItem : Component
{
    private Label _txtTitle = null!, _txtChance = null!;
    private OrbPillarItem? _data;
    private Action<OrbPillarItem>? _onInfoRequested;

    public void SetItemData(OrbPillarItem data, Action<OrbPillarItem> onInfoRequested)
    {
        (_data, _onInfoRequested) = (data, onInfoRequested);
        _txtTitle.Text = DynamicTexts.Instance.GetText(data.DescKey ?? "", "");
        _txtChance.Text = string.Format(CultureInfo.InvariantCulture, "{0:0.###}%", data.Chance);
    }

    protected override void Created() => Object.Get<Button>()!.Tapped += () => _onInfoRequested?.Invoke(_data!);
}
