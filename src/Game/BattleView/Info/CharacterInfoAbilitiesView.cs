/*
 * Lists a fighter's cards in a row and explains the chosen one beneath. SetData fills the row, and
 * each item works out for itself whether it is locked. The view then selects the first unlocked
 * card; later a toggle that is switched on calls back into Select, which marks that item and
 * writes its texts.
 */
using System.Globalization;

namespace Cowbell.Game.BattleView.Info;

/// <summary>A fighter's cards, one of them explained.</summary>
public sealed class CharacterInfoAbilitiesView : Component
{
    private Row _cardLayout = null!, _cardLevel = null!;
    private Label _txtCardName = null!, _txtCardLevel = null!, _txtCardDescription = null!;
    private CharacterDynamicData? _dynamicData;

    public void SetData(CharacterData characterData, CharacterDynamicData? dynamicData)
    {
        // Kept before anything is selected, because Select reads the card's level from it.
        _dynamicData = dynamicData;
        _cardLayout.Fill<CharacterInfoAbilityItem, CardData>(characterData.Cards,
            (item, card) => item.Initialize(characterData, card, dynamicData, Select));
        // Needs the filled row, since Initialize is what sets IsUnlocked. With every card locked
        // nothing is selected, and the texts of the former fighter are emptied.
        var first = Items.FirstOrDefault(static item => item.IsUnlocked);
        if (first != null) Select(first);
        else
        {
            _txtCardName.Text = _txtCardDescription.Text = "";
            _cardLevel.Object.Shown = false;
        }
    }

    /// <summary>
    /// Evaluated anew at each use. Hidden children are passed over, and each shown one must carry a
    /// CharacterInfoAbilityItem.
    /// </summary>
    private IEnumerable<CharacterInfoAbilityItem> Items => _cardLayout.Object.Children.Where(static child => child.Shown).Select(static child => child.Get<CharacterInfoAbilityItem>()!);

    private void Select(CharacterInfoAbilityItem chosen)
    {
        foreach (var item in Items) item.SetSelectState(item == chosen);
        var level = _dynamicData?.GetCardLevel(chosen.Data.Id) ?? 0;
        _txtCardName.Text = chosen.Data.Title;
        _cardLevel.Object.Shown = true;
        // Levels count from 0 but are shown from 1: level 0, or no dynamic data, reads "1".
        _txtCardLevel.Text = (level + 1).ToString(CultureInfo.InvariantCulture);
        _txtCardDescription.Text = chosen.Data.GetDescription(level) ?? "";
    }
}

/// <summary>A card among a fighter's others: with its level, or locked.</summary>
public sealed class CharacterInfoAbilityItem : Component
{
    private Toggle _btnCard = null!;
    private Image _imgIcon = null!, _lockPanel = null!;
    private Label _txtLevel = null!;
    private Action<CharacterInfoAbilityItem>? _selectCallback;

    public CardData Data { get; private set; } = null!;

    public bool IsUnlocked { get; private set; }

    public void Initialize(CharacterData owner, CardData card, CharacterDynamicData? dynamicData, Action<CharacterInfoAbilityItem> selectCallback)
    {
        (Data, _selectCallback) = (card, selectCallback);
        // Without dynamic data the comparison is null == false, which is false, so the card counts
        // as locked.
        IsUnlocked = dynamicData?.IsCardLocked(card) == false;
        _imgIcon.Art = card.CardArtLoader;
        _imgIcon.Grey = !IsUnlocked;
        _lockPanel.Object.Shown = !IsUnlocked;
        _txtLevel.Object.Shown = IsUnlocked;
        _txtLevel.Text = ((dynamicData?.GetCardLevel(card.Id) ?? 0) + 1).ToString(CultureInfo.InvariantCulture);
        _btnCard.Tone = Stage.Views.Style.Tones[CardArt.ToneOf(owner, card, !IsUnlocked)];
        _btnCard.Usable = IsUnlocked;
    }

    /// <summary>
    /// Select calls this for the tapped item too; if it raised Changed, choosing a card would lead
    /// back into Select.
    /// </summary>
    public void SetSelectState(bool state) => _btnCard.SetSilently(state);

    protected override void Created() => _btnCard.Changed += isOn =>
    {
        if (isOn) _selectCallback?.Invoke(this);
    };
}
