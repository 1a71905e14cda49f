using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Requests;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleView;

// What the player sees of his cards on whoever he aims at, and at whom he aims before he has thought about it.
public sealed partial class GameplayView
{
    /// <summary>What an aim is worth: somebody whom a card hurts, one who was struck before, and one whom it fells.</summary>
    private const float Hurt = 1, Struck = 2, Felled = 3;

    private CardId? _weighed;
    private CharacterId? _tapped, _advised;
    private readonly Dictionary<(CardId Card, CharacterId Target), Forecast?> _foreseen = [];
    private int _foreseenAt;

    /// <summary>The player looks at a card, or has it in his hand: whoever he aims at shows what it would do.</summary>
    public void Weigh(CardId card) => _weighed = card;

    /// <summary>He looks elsewhere.</summary>
    public void WeighNoMore(CardId card)
    {
        if (_weighed == card) _weighed = null;
    }

    /// <summary>What the card at which the player looks would do to somebody; null without one, or where it can't be told.</summary>
    public Forecast? Foretell(GameplayCharacter target) => _weighed is { } card ? Foretell(card, target) : null;

    /// <summary>What a card would do to somebody.</summary>
    public Forecast? Foretell(CardId card, GameplayCharacter target) => Foretell(card, target.CharacterId);

    /// <summary>What the card at which the player looks takes from somebody who only stands beside the one at whom he aims; 0 where it leaves him alone.</summary>
    public int ForetellBeside(GameplayCharacter one)
    {
        if (_weighed is not { } card || UnderAnim || Characters.Find(static aim => aim.IsChosen) is not { } chosen || chosen == one) return 0;
        foreach (var blow in Foretell(card, chosen)?.Beside ?? [])
            if (blow.Target == one.CharacterId) return blow.Damage;
        return 0;
    }

    /// <summary>
    /// Whoever taps his cards without looking at one has read nothing of luck: so he sees what the first one would do that he can play and that strikes.
    /// Null while he looks at one, and wherever he chooses nothing or is led.
    /// </summary>
    public Forecast? Guess(GameplayCharacter target)
    {
        if (_weighed is not null || !IsCurrentPlayerTurn || _autoPlayEnabled || GameplayData.IsHistoryReplay || Kind.IsFirstLesson(GameplayData) || TutorialController.IsExplaining
            || Tutorial.TutorialController.TryGetInstance is { IsTutorialActive: true }) return null;
        foreach (var card in Cards)
            if (card.IsReady && Foretell(card.CardId, target) is { } blow) return blow;
        return null;
    }

    /// <summary>
    /// The player's turn begins, and he aims where he did before. Whom he has tapped on himself stays his aim until that one falls. Else it goes to somebody whom a card fells,
    /// then to the one who is nearest to falling of those who were struck already; from him only if nothing gets through to him any more.
    /// </summary>
    public CharacterId AimWell(CharacterId aim)
    {
        if (_tapped == aim || _autoPlayEnabled || GameplayData.IsHistoryReplay || Kind.IsLesson || Kind.IsFirstLesson(GameplayData)) return aim;
        var cards = Cards.FindAll(static card => card.IsReady);
        var best = (Aim: aim, Worth: WorthOf(aim));
        if (best.Worth >= Felled) return (_advised = aim).Value;
        // No better reason, no other aim; but where the rules have chosen because the last one fell, nobody has seen theirs yet.
        if (_advised == aim) best.Worth = (int)best.Worth + 1;
        foreach (var one in Characters)
            if (one is { Ready: true, IsDead: false } && one.OwnerId != PlayerId && WorthOf(one.CharacterId) is var worth && worth > best.Worth)
                best = (one.CharacterId, worth);
        _advised = best.Aim;
        // Somebody may hide, or draw all aim to himself.
        if (best.Aim == aim || _levelController.SelectTarget(new SelectTargetDTO(PlayerId, _casterId, best.Aim)) is not { Root: SelectTargetChange chosen }) return aim;
        if (IsRecorded) History.AddSelectTargetAction(PlayerId, _casterId, chosen.TargetId);
        _selectedOpponentTarget = chosen.TargetId;
        return chosen.TargetId;

        // Of several who would fall the most dangerous one is worth most, of those who were struck who has the smallest part of his health left, of the others who loses the greatest.
        float WorthOf(CharacterId id)
        {
            if (GetCharacterStats(id) is not { CurrentStats: { Health: > 0 } stats, BaseStats.Health: var whole }) return 0;
            var most = 0f;
            foreach (var card in cards)
                if (Foretell(card.CardId, id) is { Damage: > 0 } blow)
                    most = Math.Max(most, blow.Damage >= stats.Health ? Felled + 1 - 1f / (1 + stats.Damage) : blow.Hindrance != StatusType.None ? 0
                        : stats.Health < whole ? Struck + 1 - (float)stats.Health / whole : Hurt + (float)blow.Damage / stats.Health);
            return most;
        }
    }

    // Asked in every frame; it changes only with what somebody does.
    private Forecast? Foretell(CardId card, CharacterId target)
    {
        if (_foreseenAt != ActionNo) _foreseen.Clear();
        _foreseenAt = ActionNo;
        if (!_foreseen.TryGetValue((card, target), out var answer)) _foreseen[(card, target)] = answer = _levelController.Foretell(card, target);
        return answer;
    }
}
