using System.Globalization;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.Pages.Animals;

/// <summary>What one card does at its owner's level, in words, damage and marks.</summary>
public sealed class CharacterInfoCardItem : Component
{
    private Label _txtTitle = null!, _txtDescription = null!, _txtBadgeInfo = null!;
    private Image _imgCardArt = null!, _imgBadgeIcon = null!;
    private Box _cardFrame = null!;
    private Row _badgePanel = null!, _statusLayout = null!;

    /// <param name="strength">The owner's damage, of which the card deals its share.</param>
    public void SetCardData(CharacterData owner, CardData card, int level, int strength)
    {
        _txtTitle.Text = card.Title;
        _txtDescription.Text = card.GetDescription(level) ?? "";
        _imgCardArt.Art = card.CardArtLoader;
        _cardFrame.Tone = Stage.Views.Style.Tones[CardArt.ToneOf(owner, card, isLocked: false)];
        SetCartBadge(card, level, strength);
        SetCardStatus(card);
    }

    /// <summary>What it deals in the hand of somebody of this strength: in all, or to each one where it strikes many. 0 where it deals none.</summary>
    public static int DamageOf(CardData card, int level, int strength) => strength
        * (card.BadgeInfoType == CardBadgeInfoType.DamageSum ? card.GetEffectValue(EffectType.Damage, level) : card.GetEffectValueForEach(EffectType.Damage, level)) / 100;

    private void SetCartBadge(CardData card, int level, int strength)
    {
        var damage = DamageOf(card, level, strength);
        _badgePanel.Object.Shown = _imgBadgeIcon.Object.Shown = damage > 0;
        _txtBadgeInfo.Text = damage.ToString(CultureInfo.InvariantCulture);
    }

    private void SetCardStatus(CardData card) => _statusLayout.Fill<CharacterInfoStatusItem, StatusData>(
        (card.GetAllStatuses() ?? []).DistinctBy(static status => status.Type), static (item, status) => item.SetStatus(status));
}

/// <summary>A mark that the card leaves on somebody. While a finger rests on it, it says what it does.</summary>
public sealed class CharacterInfoStatusItem : Component
{
    private const float Edge = 30;

    private Image _imgStatusIcon = null!;
    private StatusData? _status;

    public void SetStatus(StatusData status)
    {
        _status = status;
        _imgStatusIcon.Art = StatusCollection.GetIcon(status.Type);
    }

    protected override void Created() => _imgStatusIcon.Object.Add(new ItemTip(() => _status is { Type: var type } ? StatusCollection.GetMetadata(type)?.PopupDescription : null, Edge));
}
