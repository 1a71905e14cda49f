/*
 * Shows one animal with everything that can be done for it, and steps through the list of animals
 * by the arrows. Arrows and refreshes go through ShowNextCharacter, which fetches the record,
 * replaces Data and hands both to ShowData, where every section is drawn again. NotifUpdated
 * redraws the whole page, while changes to the wallet or the collection redo only the gear
 * buttons. _data and _dynamicData hold what is on show; ShowData sets them before anything else,
 * because methods such as ShowPower read them.
 */
using System.Globalization;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.Pages.Animals;

/// <summary>
/// Where one animal grows: it joins, gets stars, eats, wears gear and learns its cards. The arrows lead on to the others.
/// What it shows always comes from the player's records; an order only changes these.
/// </summary>
public sealed partial class UpgradePage : UIView<UpgradePageData>
{
    private const double CountingTime = 0.8;

    private CharacterFigure _character = null!;
    private SceneObject _stand = null!, _yardstick = null!, _rope = null!;
    private Label _txtName = null!, _txtTags = null!, _txtPower = null!;
    private Row _cardLayout = null!, _boostPanel = null!;
    private Button _btnNext = null!, _btnPrevious = null!, _btnStats = null!;
    private CharacterUpdateNotice _updateNotice = null!;
    /// <summary>
    /// _powerCharacter is the animal whose power stands on the label. It follows _data only at the
    /// end of ShowPower, which is how that method tells growth from a change of animal.
    /// </summary>
    private CharacterData? _data, _powerCharacter;
    private CharacterDynamicData? _dynamicData;
    private Tween? _powerTween;
    /// <summary>
    /// Follows the label even in the middle of a count, so that an interrupted count goes on from
    /// the number last seen.
    /// </summary>
    private int _displayedPower;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static UpgradePage? Instance => NavigationController.FindOpen<UpgradePage>();

    public Button UnlockButton => _btnUnlock;

    /// <summary>Whether somebody is about to join without a tap.</summary>
    public bool IsLettingIn { get; private set; }

    /// <summary>Leads to the food.</summary>
    public Button TrainingButton => _btnLevelUpgrade;

    public string? CharacterId => _data?.Id;

    public override void Init()
    {
        var data = Data;
        // The collection's record goes first; the one handed over with the page counts only where
        // the collection has none.
        ShowData(data.Data, UserCharacterCollection.Instance.GetUserCharacterData(data.Data.Id) ?? data.DynamicData);
        // Must follow ShowData, which sets _dynamicData: an animal that already has a record isn't
        // let in again.
        if (data.Joins && _dynamicData is null) LetIn(Showing).Go();
    }

    public void ShowData(CharacterData data, CharacterDynamicData? dynamicData)
    {
        (_data, _dynamicData) = (data, dynamicData);
        _character.LoadCharacterArt(data, Showing).Go();
        _yardstick.Shown = dynamicData is not null;
        _rope.Shown = dynamicData is null;
        _txtName.Text = data.Name;
        _txtTags.Text = string.Join(DynamicTexts.GetText("Comma"), data.Tags?.Select(static tag => tag.TagName) ?? []);
        ShowPower(CharacterUtility.CalculatePower(data, dynamicData));
        ShowBoost(data, dynamicData is not null);
        SetRankPanel(data, dynamicData);
        SetLevelPanel(data, dynamicData);
        _cardLayout.Fill<CardItem, CardData>(data.Cards, (item, card) => item.SetData(card, data, dynamicData));
        SetGearPanel(data, dynamicData);
        _updateNotice.SetData(data);
        // Stays last, since the panels filled above would otherwise show themselves again.
        if (data.RequiresVisualUpdate) HideUpgrades();
    }

    /// <summary>Goes on to another animal; for the one that is shown, brings everything up to date.</summary>
    public void ShowNextCharacter(CharacterData nextData)
    {
        var record = UserCharacterCollection.Instance.GetUserCharacterData(nextData.Id);
        // The copy takes over the list in All as it is instead of building it anew, so the arrows
        // keep their order while the player moves along.
        Data = Data with { Data = nextData, DynamicData = record };
        ShowData(nextData, record);
    }

    /// <summary>The slot that wants a piece of gear; null when none does.</summary>
    public UpgradeGearItem? FindGearItem(string id) => Array.Find(_gearItems, item => item.Gear?.Id == id);

    protected override void Created()
    {
        _btnNext.Tapped += ShowNextCharacter;
        _btnPrevious.Tapped += ShowPreviousCharacter;
        _btnStats.Tapped += ShowCharacterStats;
        BindOrders();
    }

    protected override void Enabled()
    {
        base.Enabled();
        Stage.Messages.Listen<NotifUpdated>(this, "", _ => Refresh());
        Stage.Messages.Listen<StorageObjectUpdated>(this, UserWallet.Instance.ObjectName, _ => RefreshGearButtons());
        Stage.Messages.Listen<StorageObjectUpdated>(this, UserCharacterCollection.Instance.ObjectName, _ => RefreshGearButtons());
        NavigationController.Instance.OnNavigatedToView += MakeRoom;
    }

    protected override void Disabled()
    {
        base.Disabled();
        // On the way out the controller may be gone already; then there is nothing left to
        // unsubscribe from.
        if (NavigationController.TryGetInstance is { } navigation) navigation.OnNavigatedToView -= MakeRoom;
    }

    /// <summary>While its growth is celebrated, the animal isn't seen twice.</summary>
    private void MakeRoom(UIView top) => _stand.Shown = top is not UpgradePopUp;

    private void Refresh()
    {
        if (_data is not null) ShowNextCharacter(_data);
    }

    private void ShowNextCharacter() => Step(1);

    private void ShowPreviousCharacter() => Step(-1);

    private void ShowCharacterStats() => NavigationController.Instance.NavigateToView(UIViewName.CharacterStatsPopUp, _data);

    private void Step(int by)
    {
        var all = Data.All;
        if (all.Count == 0) return;
        HideEquippedStats();
        var place = all.FindIndex(character => character.Id == _data?.Id);
        // Wraps around at both ends. With five animals, forward from place 4 gives (4 + 1 + 5) % 5
        // = 0, and back from place 0 gives (0 - 1 + 5) % 5 = 4; without the added count the
        // remainder would be -1. An animal that isn't in the list leads to the first or the last
        // one, depending on the direction.
        ShowNextCharacter(all[place < 0 ? (by > 0 ? 0 : all.Count - 1) : (place + by + all.Count) % all.Count]);
    }

    /// <summary>The same animal's power counts up to what it has become.</summary>
    private void ShowPower(int power)
    {
        // A count still under way would go on writing its own numbers over the new ones.
        _powerTween?.Stop();
        if (_powerCharacter == _data && _displayedPower != power)
            _powerTween = this.Tween(static (page, value) => page.WritePower((int)MathF.Round(value)), _displayedPower, power, CountingTime, Ease.CubicOut);
        else WritePower(power);
        _powerCharacter = _data;
    }

    private void WritePower(int power)
    {
        _displayedPower = power;
        _txtPower.Text = power.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>How its cards strengthen itself and its friends.</summary>
    private void ShowBoost(CharacterData data, bool isOwned)
    {
        // Takes the first three different types in the order of the cards: of A, A, B, C, D it
        // keeps A, B and C. Cards without statuses add nothing.
        var boosts = data.Cards.SelectMany(static card => card.GetAllStatuses() ?? [])
            .Where(static status => status.EffectType == StatusEffectType.Positive).DistinctBy(static status => status.Type).Take(3).ToArray();
        _boostPanel.Object.Shown = isOwned && boosts.Length > 0;
        _boostPanel.Fill<CharacterInfoStatusItem, StatusData>(boosts, static (item, status) => item.SetStatus(status));
    }
}
