using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Requests;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleView;

// What the player sees of his cards on whoever he aims at, and at whom he aims before he has thought about it.
public sealed partial class GameplayView
{
    private CardId? _weighed;
    private CharacterId? _tapped;
    private readonly FirstAim _firstAim = new();
    private readonly Dictionary<(CardId Card, CharacterId Target), Forecast?> _foreseen = [];
    private readonly Dictionary<CharacterId, Forecast?> _poured = [];

    /// <summary>The player has his potion in his hand, or asks where it goes.</summary>
    public bool IsElixirWeighed { get; set; }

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

    /// <summary>What the potion in the player's hand would do to somebody; null while he holds none.</summary>
    public Forecast? ForetellElixir(GameplayCharacter target)
    {
        if (!IsElixirWeighed || UnderAnim) return null;
        if (!_poured.TryGetValue(target.CharacterId, out var answer)) _poured[target.CharacterId] = answer = _levelController.ForetellElixir(target.CharacterId);
        return answer;
    }

    /// <summary>What the card at which the player looks takes from somebody who only stands beside the one at whom he aims, or plays it; 0 where it leaves him alone.</summary>
    public int ForetellBeside(GameplayCharacter one)
    {
        if (_weighed is not { } card || UnderAnim || Characters.Find(static aim => aim.IsChosen) is not { } chosen || chosen == one) return 0;
        if (one.CharacterId == _casterId) return Foretell(card, chosen)?.Cost ?? 0;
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
            if (card.IsReady && Foretell(card.CardId, target) is { } blow) return blow is { Chance: >= AimForecast.Usual, Hindrance: StatusType.None } ? null : blow;
        return null;
    }

    /// <summary>The player's turn begins, and he aims where it is worth most. Whom he has tapped on himself stays his aim until that one falls.</summary>
    public CharacterId AimWell(CharacterId aim)
    {
        if (_tapped == aim || _autoPlayEnabled || GameplayData.IsHistoryReplay || Kind.IsLesson || Kind.IsFirstLesson(GameplayData)) return aim;
        var others = Characters.Where(one => one is { Ready: true, IsDead: false } && one.OwnerId != PlayerId).Select(static one => one.CharacterId);
        var best = _firstAim.Choose(aim, others, [.. Cards.Where(static card => card.IsReady).Select(static card => card.CardId)], Foretell, GetCharacterStats);
        // Somebody may hide, or draw all aim to himself.
        if (best == aim || _levelController.SelectTarget(new SelectTargetDTO(PlayerId, _casterId, best)) is not { Root: SelectTargetChange chosen }) return aim;
        if (IsRecorded) History.AddSelectTargetAction(PlayerId, _casterId, chosen.TargetId);
        _selectedOpponentTarget = chosen.TargetId;
        return chosen.TargetId;
    }

    /// <summary>Something has happened, so it may be otherwise now.</summary>
    private void ForgetForecasts()
    {
        _foreseen.Clear();
        _poured.Clear();
        _isCornered = null;
    }

    // Asked in every frame; it changes only with what somebody does.
    private Forecast? Foretell(CardId card, CharacterId target)
    {
        if (!_foreseen.TryGetValue((card, target), out var answer)) _foreseen[(card, target)] = answer = _levelController.Foretell(card, target);
        return answer;
    }
}
