/*
 * Lists the statuses that lie on one fighter and keeps the list current. SetData moves the
 * subscription from the previous fighter's view to the new one's and fills the list at once; after
 * that each battle state update runs Refresh, which reads the statuses anew and hands them with
 * their metadata to the row items. Destroyed ends the subscription.
 */
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleView.Info;

/// <summary>What lies on a fighter now, in words. It follows the battle while it is open.</summary>
public sealed class CharacterInfoStatusEffectsView : Component
{
    private Column _itemLayout = null!;
    private Box _emptyState = null!;
    private Label _txtEmptyState = null!;
    private GameplayCharacter? _character;

    public void SetData(GameplayCharacter character)
    {
        // Must come before the field is overwritten, since Leave unsubscribes through it;
        // otherwise the previous fighter's view would go on calling Refresh.
        Leave();
        _character = character;
        character.View.OnBattleStateUpdated += Refresh;
        Refresh();
    }

    protected override void Created() => _txtEmptyState.Text = DynamicTexts.GetText("Status_CharacterInfo_NoActiveStatus");

    protected override void Destroyed() => Leave();

    private void Leave()
    {
        // The field is null until the first SetData, so Destroyed can come here with nothing to
        // unsubscribe.
        if (_character.Alive()) _character.View.OnBattleStateUpdated -= Refresh;
    }

    private void Refresh()
    {
        if (!_character.Alive()) return;
        // The pattern also drops statuses without metadata, which is why the row callback below
        // may use the metadata without a null check.
        var effects = _character.View.GetCharacterStatusEffects(_character.CharacterId)
            .Where(static status => StatusCollection.GetMetadata(status.Type) is { Hidden: false }).ToList();
        _itemLayout.Fill<CharacterInfoStatusEffectItem, CharacterStatusEffectSnapshot>(effects, static (item, status) => item.SetData(StatusCollection.GetMetadata(status.Type)!, status));
        _emptyState.Object.Shown = effects.Count == 0;
    }
}

/// <summary>One status: its name, what it does, and how long it stays.</summary>
public sealed class CharacterInfoStatusEffectItem : Component
{
    private Image _imgIcon = null!;
    private Label _txtTitle = null!, _txtDescription = null!, _txtTurns = null!;

    public void SetData(StatusMetadata metadata, CharacterStatusEffectSnapshot status)
    {
        _imgIcon.Art = StatusCollection.GetIcon(status.Type);
        (_txtTitle.Text, _txtDescription.Text) = (metadata.Title, metadata.PopupDescription);
        _txtTurns.Object.Shown = status.Duration == StatusDuration.Temporary;
        _txtTurns.Text = DynamicTexts.GetText("Status_CharacterInfo_Turns_Remaining").WithParam(status.RemainingTurns);
    }
}
