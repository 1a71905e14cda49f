/*
 * Draws one card as a button for CardAbilityPopUp, with its lock, level and upgrade mark. SetData
 * comes first, as it stores the card and the callback; a tap hands the item to that callback, and
 * the popup answers by calling SetSelectState on its items. Lock and mark are worked out only in
 * SetData.
 */
using System.Globalization;
using System.Numerics;

namespace Cowbell.Game.Pages.Animals.CardAbility;

/// <summary>A card of the hand beside the popup that explains it. The chosen one comes out a little.</summary>
public sealed class CardItem : Component
{
    private const float SelectedXPos = 36, NormalXPos = 0;

    private Button _btnSelect = null!;
    private Image _imgIcon = null!, _lockPanel = null!;
    private SceneObject _selectPanel = null!, _cardTrans = null!;
    private Label _notifPanel = null!, _txtLevel = null!;
    private Action<CardItem>? _selectCallback;
    private Tween? _move;

    public CardData Data { get; private set; } = null!;

    public void SetData(CardData data, CharacterData character, CharacterDynamicData? dynamicData, Action<CardItem> selectCallback)
    {
        (Data, _selectCallback) = (data, selectCallback);
        var isLocked = CharacterDynamicData.IsCardLocked(data, dynamicData);
        _btnSelect.Tone = Stage.Views.Style.Tones[CardArt.ToneOf(character, data, isLocked)];
        _imgIcon.Art = data.CardArtLoader;
        _imgIcon.Grey = isLocked;
        _lockPanel.Object.Shown = isLocked;
        _txtLevel.Object.Shown = !isLocked;
        // Relies on IsCardLocked being true when dynamicData is null. Level 0 is shown as 1.
        if (!isLocked) _txtLevel.Text = (dynamicData!.GetCardLevel(data.Id) + 1).ToString(CultureInfo.InvariantCulture);
        _notifPanel.Object.Shown = dynamicData is not null && Growth.CanImprove(dynamicData, data, UserWallet.Instance).IsOpen;
    }

    public void SetSelectState(bool state)
    {
        _selectPanel.Shown = state;
        // The new move starts from wherever the stopped one left the card, so a quick change of
        // selection doesn't make it jump.
        _move?.Stop();
        _move = this.Tween(static (item, x) => item._cardTrans.Position = new Vector2(x, 0), _cardTrans.Position.X, state ? SelectedXPos : NormalXPos, 0.15);
    }

    protected override void Created() => _btnSelect.Tapped += SelectItem;

    private void SelectItem() => _selectCallback?.Invoke(this);
}
