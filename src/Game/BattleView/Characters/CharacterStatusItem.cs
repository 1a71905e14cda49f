using System.Globalization;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleView.Characters;

/// <summary>The icon of one status, with the turns or uses that are left of it. A tap tells more.</summary>
public sealed class CharacterStatusItem : Component
{
    private Image _imgIcon = null!;
    private Label _txtCounter = null!;
    private GameplayCharacter? _character;

    public void SetStatus(StatusInstanceData status, GameplayCharacter? character)
    {
        _character = character;
        _imgIcon.Art = StatusCollection.GetIcon(status.Type);
        var left = status.Duration == StatusDuration.Temporary ? status.RemainingTurns : status.RemainingUses;
        SetCounter(left, visible: status.Duration == StatusDuration.Temporary ? left > 1 : !StatusRules.IsCharged(status.Type) && left > 0);
    }

    private void SetCounter(int value, bool visible)
    {
        _txtCounter.Object.Shown = visible;
        _txtCounter.Text = value.ToString(CultureInfo.InvariantCulture);
    }

    protected override void Created() => Element.Of(Object)!.Tapped += () => _character?.ShowEffects();
}
