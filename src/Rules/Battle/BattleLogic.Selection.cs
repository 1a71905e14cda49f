/*
 * Answers what a side asks for: to preview or play a card, to aim at an opponent, or to pass when
 * cornered. SelectTarget stores the aim in the player's TargetedCharacter, and SelectCard reads it
 * from there, not from its request. A valid play runs through the card, an ally's assist, the
 * drains, the check for the end and then the change of turn. Refusals come back as a LogicResult
 * with a message, while Wait answers null.
 */
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Requests;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

// What a side may ask for: to aim at an opponent, and to play a card there.
public sealed partial class BattleLogic
{
    private const float AssistDelay = 0.5f;

    /// <summary>Plays a card at once on the target at which its side aims, and passes the turn on. As a preview it only tells whom the card is for.</summary>
    public LogicResult SelectCard(SelectCardDTO input)
    {
        using var scope = Enter();
        var active = Battle.ActiveCharacter;
        var card = Battle.FindCard(input.CardId);
        // An unknown id leaves card null, which differs from active, so it is refused here and
        // card can be used below.
        if (active is null || active.Id != input.CasterId || active.Owner.Id != input.PlayerId || card?.Owner != active)
            return Refuse(input.PlayerId, "NotYourTurnError");
        if (card.CanPlay(this) is { } refusal) return new LogicResult(refusal, Battle.ActionNo);
        // Leaves before the action time, the move number or TargetCharacter is touched.
        if (input.Preview) return new LogicResult(Foresee(card), Battle.ActionNo);

        var target = active.Owner.TargetedCharacter;
        TargetCharacter = target;
        if (target is null || !card.IsCardTargetConditionMet(this, target))
        {
            Battle.UpdateMoveNumber(isValidAction: false);
            return Refuse(input.PlayerId, "TargetConditionNotMetError");
        }

        Battle.SetActionTime();
        var root = PlayCard(active, card, target, isAssist: false);
        Assist(root, active, target);
        Battle.UpdateMoveNumber(isValidAction: true);
        // Drains wait until card and assist are both done, and the end is checked after them, so
        // what they do counts before the turn may pass.
        ResolveDrains(root);

        var result = new LogicResult(root, Battle.ActionNo);
        CheckIsGameFinished(result);
        if (!result.IsFinished) SwitchTurn(result);
        root.Add(new SelectCardChange { CasterId = input.PlayerId, CharacterId = input.CasterId, CardId = CardId.Null() });
        return result;
    }

    /// <summary>Aims at an opponent. Somebody who taunts draws the aim to himself.</summary>
    public LogicResult SelectTarget(SelectTargetDTO input)
    {
        var active = Battle.ActiveCharacter;
        var player = Battle.FindPlayer(input.CasterPlayerId);
        var isTurnOwner = active?.Owner == player;
        // A side on auto play may aim out of turn, and its CasterId isn't compared. If active and
        // player are both null, isTurnOwner is true, but this check still refuses.
        if (active is null || player is null || !(player.IsAutoPlay || (isTurnOwner && active.Id == input.CasterId)))
            return Refuse(input.CasterPlayerId, "NotYourTurnError");

        if (isTurnOwner) Battle.SetActionTime();
        var chosen = Battle.FindCharacter(input.TargetId);
        if (chosen is null || chosen.IsDead() || chosen.Owner == player)
            return Refuse(player.Id, "TargetConditionNotMetError");

        chosen.Owner.GetSelectableTargetCharacters(_selectable);
        if (!_selectable.Contains(chosen))
            return new LogicResult(ToastFor(player, chosen, "StealthToast"), Battle.ActionNo);

        var target = FindTaunter(chosen.Owner, _selectable) ?? chosen;
        player.TargetedCharacter = target;
        var root = new SelectTargetChange
        {
            CasterId = player.Id,
            TargetId = target.Id,
            PlayableCards = isTurnOwner ? GetPlayableCards(active, target) : [],
        };
        if (target != chosen) root.Add(ToastFor(player, target, "TauntToast"));
        return new LogicResult(root, Battle.ActionNo);
    }

    /// <summary>
    /// True when each card of the active character is unplayable, or is barred from or deadly on
    /// each target; no cards or no targets count as cornered too. With 30 HP, a card that costs 30
    /// is deadly; at 31 HP it is a way out, unless the answers to it kill. A card whose blows can't
    /// be foretold isn't deadly.
    /// </summary>
    public bool IsCornered
    {
        get
        {
            if (Battle.ActiveCharacter is not { } active || IsBattleFinished()) return false;
            var targets = FindTargets(Battle.GetNextPlayer(active.Owner));
            return Array.TrueForAll(active.Cards, card => !card.IsPlayable(this) || targets.TrueForAll(target => !card.IsCardTargetConditionMet(this, target) || IsDeadly(card, target)));
        }
    }

    public LogicResult? Wait(CharacterId casterId) => Battle.ActiveCharacter is { } active && active.Id == casterId && IsCornered ? PassTurn(active) : null;

    /// <summary>Somebody of the caster's side who promised it joins the attack with his reaction card.</summary>
    private void Assist(PlayCardChange root, BattleCharacter caster, BattleCharacter target)
    {
        if (caster.Owner.GetFirstStatus(StatusType.Assist) is not { } assist) return;
        var ally = assist.Target;
        // The promise is used up before the target is looked at: if he is dead or the ally has no
        // reaction card, the consumed status is still reported, without a second play.
        if (ally.ConsumeStatus(assist) is not { } consumed) return;

        consumed.Delay = AssistDelay;
        if (!target.IsDead() && ally.GetReactionCard() is { } reaction)
        {
            var play = PlayCard(ally, reaction, target, isAssist: true);
            play.Add(ToastFor(caster.Owner, ally, "AssistToast"));
            consumed.Add(play);
        }

        root.Add(consumed);
    }

    private static MessageChange ToastFor(BattlePlayer player, BattleCharacter character, string message) =>
        new(player.Id, character.Id, message, "", ToastColor.Orange);

    private LogicResult Refuse(PlayerId player, string message) => new(new MessageChange(player, message), Battle.ActionNo);
}
