/*
 * Numbers the kinds of change and turns a kind back into an object of the matching class. Change
 * names this converter in its attribute, and its subclasses report their kind through Type, the
 * opposite direction to Create. A new kind therefore needs an enum member, an arm in the switch
 * and a class whose Type agrees with both.
 */
using Cowbell.Rules.Json;

namespace Cowbell.Rules.Battle.Changes;

/// <summary>The kinds of change. The numbers travel.</summary>
public enum ChangeType
{
    /// <summary>
    /// Members may be reordered, but a changed number would make JSON written earlier read as
    /// another kind. Zero is also what an unset ChangeType holds.
    /// </summary>
    Message = 0,
    CreateBattle = 1,
    SwitchTurn = 2,
    SelectableCard = 3,
    SelectCard = 4,
    PlayCard = 5,
    Damage = 6,
    Heal = 7,
    Destroy = 8,
    Status = 9,
    Resurrect = 10,
    LockCard = 11,
    CounterAttack = 12,
    Dialog = 13,
    PreviewCard = 14,
    Preview = 15,
    Anger = 16,
    DelayedPlayCard = 17,
    PlayElixir = 18,
    CreateCharacter = 19,
    SelectTarget = 20,
    UpdateSpeed = 21,
    UpdateMana = 22,
    Turns = 23,
}

public sealed class ChangeConverter : KindConverter<Change, ChangeType>
{
    protected override string MemberName => "changeType";

    /// <summary>
    /// Only picks the class and leaves its members unfilled. Type has no setter, so this choice
    /// alone fixes the kind: 17 gives a DelayedPlayCardChange, whose Type is DelayedPlayCard again.
    /// A number without an arm, such as 24, throws.
    /// </summary>
    protected override Change Create(ChangeType kind) => kind switch
    {
        ChangeType.Message => new MessageChange(),
        ChangeType.CreateBattle => new CreateBattleChange(),
        ChangeType.SwitchTurn => new SwitchTurnChange(),
        ChangeType.SelectableCard => new SelectableCardChange(),
        ChangeType.SelectCard => new SelectCardChange(),
        ChangeType.PlayCard => new PlayCardChange(),
        ChangeType.Damage => new DamageChange(),
        ChangeType.Heal => new HealChange(),
        ChangeType.Destroy => new DestroyChange(),
        ChangeType.Status => new StatusChange(),
        ChangeType.Resurrect => new ResurrectChange(),
        ChangeType.LockCard => new LockCardChange(),
        ChangeType.CounterAttack => new CounterAttackChange(),
        ChangeType.Dialog => new DialogChange(),
        ChangeType.PreviewCard => new PreviewCardChange(),
        ChangeType.Preview => new PreviewChange(),
        ChangeType.Anger => new AngerChange(),
        ChangeType.DelayedPlayCard => new DelayedPlayCardChange(),
        ChangeType.PlayElixir => new PlayElixirChange(),
        ChangeType.CreateCharacter => new CreateCharacterChange(),
        ChangeType.SelectTarget => new SelectTargetChange(),
        ChangeType.UpdateSpeed => new UpdateSpeedChange(),
        ChangeType.UpdateMana => new UpdateManaChange(),
        ChangeType.Turns => new TurnsChange(),
        _ => throw new ArgumentOutOfRangeException(nameof(kind), kind, "No change has this kind."),
    };
}
