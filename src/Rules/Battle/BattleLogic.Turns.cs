/*
 * Picks who acts next in a battle, and works out at whom he may aim and with which cards.
 * SwitchTurn repeats its round until somebody can move or a side is dead: statuses expire and tick
 * into _passed, the turn is announced with an aim, then waiting waves and due delayed cards go
 * below it, and the aim is chosen again if they added anything. ChooseTarget has to run before
 * HasMove, which reads the target ids it writes into the turn. The lists are buffers that are
 * refilled from call to call.
 */
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

// How the turn passes on: statuses bite and wear off, waves enter, delayed cards strike, and the next one aims.
public sealed partial class BattleLogic
{
    private readonly List<BattlePlayer> _pendingStagePlayers = [];
    private readonly List<Change> _passed = [];
    private readonly List<Status> _ticking = [];
    private readonly List<BattleCharacter> _selectable = [];

    /// <summary>
    /// Passes the turn to the next character that can act; null when the battle is over. Turns that nobody could use
    /// hang below each other, and the first one carries what happened on the way.
    /// </summary>
    private SwitchTurnChange? SwitchTurn()
    {
        if (IsBattleFinished()) return null;
        SwitchTurnChange? first = null;
        MessageChange? lastWaste = null;
        List<MessageChange>? stunToasts = null;
        _passed.Clear();

        for (var skipped = 0; ; skipped++)
        {
            // Read before Battle.SwitchTurn picks the next one, because his TurnEnd statuses
            // expire only after the ticks; one that ends with his turn is still on him when they
            // act.
            var previous = Battle.ActiveCharacter;
            ResolveDrains(_passed);
            // Dead and stunned picks count as well as wasted turns, and round 1001 throws before
            // it picks anybody. SwitchTurn(LogicResult) hangs its root on the exception and
            // rethrows it.
            if (skipped == MaxSkippedTurns)
                throw new BattleStalledException($"No playable turn after {MaxSkippedTurns} turn selections.");

            var speeds = Battle.UpdateSpeedBars(TurnRandom, 1);
            var character = Battle.SwitchTurn(TurnRandom);
            character.Owner.ChargeElixir();
            ExpireStatuses(character, StatusExpiryTiming.TurnStart);
            TickStatuses();
            if (previous is not null) ExpireStatuses(previous, StatusExpiryTiming.TurnEnd);

            // Where a side stands empty the turn is announced all the same: its next wave enters below it.
            if (!IsBattleFinished())
            {
                if (character.IsDead()) continue;
                if (character.HasStatus(StatusType.Stun))
                {
                    (stunToasts ??= []).Add(character.Toast("StunToast"));
                    Battle.UseTurn(character);
                    continue;
                }
            }

            var (turn, aim) = AnnounceTurn(character);
            turn.Add(speeds);
            // Two wasted turns nest as turn, waste, turn, waste, turn. lastWaste is set whenever
            // first is, since a round that announces a turn either returns or ends by setting it.
            if (first is null) first = turn;
            else lastWaste!.Add(turn);

            // Counted once the aim and the speeds are in, so that only waves and delayed cards can
            // raise it. Passing the old aim on keeps the same target from being told twice.
            var announced = turn.SubChanges.Count;
            CreatePendingStageCharacters(turn);
            PlayDelayedAbilities(turn);
            if (turn.SubChanges.Count > announced) ChooseTarget(turn, character, aim);

            // Asked only after the waves have entered: a side whose last character bled to death
            // fights on if its next wave came in.
            var isFinished = IsBattleFinished();
            if (isFinished || HasMove(turn, character))
            {
                first.AddRange(stunToasts);
                foreach (var change in _passed) first.Add(change);
                if (isFinished) return first;
                Battle.PrepareTurnCharacters(TurnRandom, TurnsPreviewCount - 1, character);
                turn.Add(Battle.GenerateTurnsChange(TurnsPreviewCount));
                return first;
            }

            lastWaste = new MessageChange(character.Owner.Id, "TurnWaste");
            turn.Add(lastWaste);
            Battle.UseTurn(character);
            Battle.InvalidateProjectedTurns();
        }
    }

    private (SwitchTurnChange Turn, SelectTargetChange? Aim) AnnounceTurn(BattleCharacter character)
    {
        var turn = new SwitchTurnChange
        {
            TurnPlayerId = character.Owner.Id,
            TurnCharacterId = character.Id,
            TurnEndTs = Battle.TurnEndTs,
            PreviousCardsMana = Battle.PreviousTurnMana,
            ElixirMana = character.Owner.ElixirMana,
        };
        return (turn, ChooseTarget(turn, character, null));
    }

    /// <summary>Aims where the side aimed before, else nearby; somebody who taunts draws all aim to himself.</summary>
    /// <param name="announced">The aim that the turn has told so far.</param>
    private SelectTargetChange? ChooseTarget(SwitchTurnChange turn, BattleCharacter character, SelectTargetChange? announced)
    {
        var owner = character.Owner;
        var previous = owner.TargetedCharacter;
        var opponent = Battle.GetNextPlayer(owner);
        opponent.GetSelectableTargetCharacters(_selectable);
        var taunter = FindTaunter(opponent, _selectable);
        // Without an earlier aim, nearness counts from place 0, which gives the lowest slot. If
        // the last target stood in 4 and has fallen, 3 and 5 are equally near, and the one listed
        // first wins.
        var target = taunter
            ?? (previous is not null && _selectable.Contains(previous) ? previous : BattlePlayer.SuggestTargetCharacter(_selectable, previous));

        // Kept for the side, not for the character, so its next character starts from the same
        // aim. A taunter stays the aim after his taunt ends, while he is selectable and nobody
        // else taunts.
        owner.TargetedCharacter = target;
        turn.CardsMana = character.GetCardsMana();
        turn.SelectableTargetIds = taunter is null ? GetIds(_selectable) : [taunter.Id];
        turn.RemainingEnemies = Battle.Players[1].GetRemainingCharacters();
        if (target is null) return announced;

        if (announced?.TargetId != target.Id)
        {
            var isNew = previous is not null && previous != target;
            announced = new SelectTargetChange { CasterId = owner.Id, TargetId = target.Id, RequiresTargetUpdate = isNew };
            turn.Add(announced);
        }

        announced.PlayableCards = GetPlayableCards(character, target);
        return announced;
    }

    /// <summary>Whether the other side may aim at somebody, and whether he draws all its aim to himself.</summary>
    public (bool IsSelectable, bool IsTaunting) DescribeAim(BattleCharacter character)
    {
        character.Owner.GetSelectableTargetCharacters(_selectable);
        return (_selectable.Contains(character), FindTaunter(character.Owner, _selectable) == character);
    }

    /// <summary>At whom of a side the other one may aim.</summary>
    private List<BattleCharacter> FindTargets(BattlePlayer side)
    {
        // Without a taunter the shared buffer itself is returned. The next aim that is worked out
        // overwrites it, so a caller has to be done with it by then.
        side.GetSelectableTargetCharacters(_selectable);
        return FindTaunter(side, _selectable) is { } taunter ? [taunter] : _selectable;
    }

    /// <summary>
    /// Only the first taunt in the order of the side's characters counts. If its Target has fallen,
    /// or hides while others don't, nobody draws the aim, even if a second one taunts.
    /// </summary>
    private static BattleCharacter? FindTaunter(BattlePlayer player, List<BattleCharacter> selectable) =>
        player.GetFirstStatus(StatusType.Taunt)?.Target is { } taunter && selectable.Contains(taunter) ? taunter : null;

    /// <summary>Whether the character can play any card on anybody at whom it may aim.</summary>
    private bool HasMove(SwitchTurnChange turn, BattleCharacter character)
    {
        // Asked again because a delayed card may have struck him since SwitchTurn looked, and
        // because that look is left out while a side stands empty.
        if (character.IsDead() || character.HasStatus(StatusType.Stun)) return false;
        foreach (var card in character.Cards)
        {
            if (!card.IsPlayable(this)) continue;
            foreach (var id in turn.SelectableTargetIds!)
                if (card.IsCardTargetConditionMet(this, Battle.FindCharacter(id))) return true;
        }

        return false;
    }

    private CardId[] GetPlayableCards(BattleCharacter character, BattleCharacter target)
    {
        Span<CardId> playable = stackalloc CardId[character.Cards.Length];
        var count = 0;
        foreach (var card in character.Cards)
            if (card.IsPlayableOn(this, target)) playable[count++] = card.Id;
        if (count > 1 && character.Owner.IsAutoPlay) PutWorthwhileLast(playable[..count], target);
        return playable[..count].ToArray();
    }

    private static CharacterId[] GetIds(List<BattleCharacter> characters)
    {
        var ids = new CharacterId[characters.Count];
        for (var i = 0; i < ids.Length; i++) ids[i] = characters[i].Id;
        return ids;
    }

    private void ExpireStatuses(BattleCharacter character, StatusExpiryTiming timing)
    {
        var before = _passed.Count;
        character.RemoveTemporaryStatus(force: false, timing, _passed);
        // Visits only what was just appended: with 3 entries before and 2 new ones, indices 3 and
        // 4. The cast needs RemoveTemporaryStatus to append nothing but StatusChange.
        for (var i = before; i < _passed.Count; i++) Battle.InvalidateAfter(((StatusChange)_passed[i]).StatusType);
    }

    /// <summary>Bleedings and regenerations act on everybody, whosever turn it is.</summary>
    private void TickStatuses()
    {
        foreach (var character in Battle.Characters)
        {
            character.GetTickingStatuses(_ticking);
            foreach (var status in _ticking)
            {
                // An earlier bleeding may have killed him; his remaining statuses, regenerations
                // included, then no longer act.
                if (character.IsDead()) break;
                if (Tick(character, status) is { } change) _passed.Add(change);
            }
        }
    }

    /// <summary>
    /// Both go by the caster's stats, not the bearer's, and drop fractions: Strength 30 with Damage
    /// 250 passes on 75, Value 5 with Health 1230 passes on 61. Whatever ticks and isn't a
    /// StatusBleeding heals.
    /// </summary>
    private Change? Tick(BattleCharacter character, Status status) => status.Data is StatusBleeding bleeding
        ? DamageCharacter(
            character, (int)(status.Strength * status.Caster.Stats.Damage / 100f),
            bleeding.IgnoreArmor, bleeding.IgnoreDodge, bleeding.IgnoreBlock, status.Caster)
        : HealCharacter(character, (int)(status.Value * status.Caster.Stats.Health / 100f));

    /// <summary>Lets in the waves that waited for a loss.</summary>
    private void CreatePendingStageCharacters(Change root)
    {
        // Being listed only gets a side asked: with MaxAliveCharacters 2 and three still standing,
        // its wave stays out.
        foreach (var player in _pendingStagePlayers) root.Add(player.CreateNextStageCharacters(Battle));
        _pendingStagePlayers.Clear();
    }

    private void PlayDelayedAbilities(SwitchTurnChange turn)
    {
        if (Battle.DelayedActions.Count == 0) return;
        // A copy, so the list may change while abilities are played; what is added meanwhile isn't
        // looked at in this pass.
        foreach (var action in Battle.DelayedActions.ToArray())
        {
            if (action.GetDelayedAbilities(Battle.TurnNo) is not { } due) continue;
            var change = new DelayedPlayCardChange
            {
                CasterId = action.Caster.Id,
                CardId = action.Card.Id,
                TargetId = action.Target?.Id ?? CharacterId.Null(),
            };
            // What the card was aimed at, not whomever somebody has chosen since.
            TargetCharacter = action.Target;
            PlayAbilities(action.Caster, action.Card, due, change);
            turn.Add(change);
        }

        Battle.DelayedActions.RemoveAll(static action => action.IsDone());
    }
}
