/*
 * Answers the battle screen from the envelopes that OnlineBattleService keeps, and sends real
 * moves through it. A played card or a wait returns null at once; the outcome arrives later
 * through ResultReceived, and OnResult passes it to the callback given at construction. Previews,
 * aiming, forecasts and stats are answered on the spot from the last known board, without a
 * request. The constructor subscribes to the service, so Dispose must be called to end that.
 */
using System.Globalization;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Requests;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.Services.Online;

/// <summary>
/// What the battle's screen has in place of the rules in a live match: cards go to the server, and what it has played comes back when it comes.
/// Only whether somebody may be aimed at is answered here, so that a tap is.
/// </summary>
public sealed class OnlineBattleLogic : IGameplayLogic
{
    private readonly OnlineBattleService _service;
    private readonly Action<LogicResult> _callback;
    private readonly Rules.Core.Random _presentationRandom = new(1);

    public OnlineBattleLogic(OnlineBattleService service, Action<LogicResult> callback)
    {
        (_service, _callback) = (service, callback);
        service.ResultReceived += OnResult;
    }

    /// <summary>
    /// The newest step counts; the first board serves only while there is no step.
    /// </summary>
    private OnlineEnvelope? Known => _service.Latest ?? _service.Bootstrap;

    public LogicResult? InitializeBattle() => _service.Bootstrap?.Result;

    public LogicResult? SelectCard(SelectCardDTO input)
    {
        // A preview changes nothing on the server. A real play returns null, which here means that
        // the result comes later through the callback.
        if (input.Preview) return Answer(Foresee(input));
        _service.SelectCard(input.CasterId, input.CardId);
        return null;
    }

    public bool IsCornered => Known?.IsCornered == true;

    public LogicResult? Wait(CharacterId casterId)
    {
        // Waiting travels as a move with NoCard, so the service drops it like a card while another
        // move is pending or the match isn't in play.
        _service.SelectCard(casterId, new CardId(OnlineInput.NoCard));
        return null;
    }

    /// <summary>Nobody brings a potion to a live match.</summary>
    public LogicResult? UseElixir(UseElixirDTO input) => null;

    public Forecast? ForetellElixir(CharacterId target) => null;

    public LogicResult? SelectTarget(SelectTargetDTO input)
    {
        // An unknown caster has no owner and is refused too. Under auto play the caster's owner
        // isn't compared, but the player must still be the one whom the envelope names.
        if (Known?.PlayerId != input.CasterPlayerId || (!_service.IsAutoPlayEnabled && Find(input.CasterId)?.OwnerId != input.CasterPlayerId)) return Refuse("NotYourTurnError");
        // Refuses a target that is unknown, has no health left or is on the player's own side.
        if (Find(input.TargetId) is not { Stats.CurrentStats.Health: > 0 } target || target.OwnerId == input.CasterPlayerId) return Refuse("TargetConditionNotMetError");
        if (!target.IsSelectable) return Answer(Toast(target.Id, "StealthToast"));

        // The first taunting character of the target's owner draws the aim. If 7 is tapped while 9
        // taunts beside it, the answer names 9 and carries a toast about 9. Characters can't be
        // null here, since Find has just found the target in it.
        var aim = Known.Characters!.Find(other => other.OwnerId == target.OwnerId && other.IsTaunting) ?? target;
        var root = new SelectTargetChange { CasterId = input.CasterPlayerId, TargetId = aim.Id, PlayableCards = [] };
        if (aim != target) root.Add(Toast(aim.Id, "TauntToast"));
        return Answer(root);

        MessageChange Toast(CharacterId about, string message) => new(input.CasterPlayerId, about, message, "", ToastColor.Orange);
        LogicResult Refuse(string message) => Answer(new MessageChange(input.CasterPlayerId, message));
    }

    /// <summary>The server's own switch counts: <see cref="OnlineBattleService.SetAutoPlayAsync"/>.</summary>
    public void SetAutoPlay(PlayerId playerId, bool isAutoPlay) { }

    public int GetCardRequiredMana(CardId id) => FindCard(id)?.RequiredMana ?? 0;

    public CardSnapshot? GetCardSnapshot(CardId id, CharacterId? target)
    {
        if (FindCard(id) is not { } card) return null;
        // Without a target the blow's fields stay at null, None, false or 0, and only what belongs
        // to the card itself is filled in.
        var blow = target is { } aim ? Foretell(id, aim) : null;
        return new CardSnapshot(card.IsLocked, card.IsUsedUp, blow?.Damage, blow?.Hindrance ?? StatusType.None, blow?.IsDeadly == true, blow?.Cost ?? 0, card.Revival, card.Riser);
    }

    /// <summary>
    /// Blows is keyed by the target's number as culture-free text, so 12 is looked up as "12". Null
    /// means an unknown card, or one with no entry for this target.
    /// </summary>
    public Forecast? Foretell(CardId id, CharacterId target) => FindCard(id)?.Blows?.GetValueOrDefault(Name(target.Id));

    public Rules.Core.Random GetLogicRandom() => _presentationRandom;

    public CharacterBattleStatsSnapshot? GetCharacterStats(CharacterId id) => Find(id)?.Stats;

    public IReadOnlyList<CharacterStatusEffectSnapshot> GetCharacterStatusEffects(CharacterId id) => Find(id)?.Statuses is { } statuses
        ? statuses.ConvertAll(static status => new CharacterStatusEffectSnapshot(status.Type, status.Duration, status.RemainingTurns, status.InstanceId, status.RemainingUses))
        : [];

    public void Dispose() => _service.ResultReceived -= OnResult;

    private void OnResult(OnlineEnvelope step)
    {
        // Steps without a result aren't passed on.
        if (step.Result is { } result) _callback(result);
    }

    // What the rules answer when a card is taken in the hand.
    private SelectCardChange Foresee(SelectCardDTO input)
    {
        var (root, own) = (new SelectCardChange { CasterId = input.PlayerId, CharacterId = input.CasterId, CardId = input.CardId }, new PreviewCardChange());
        // An unknown card gives a bare root, with neither a preview nor possible targets.
        if (FindCard(input.CardId) is not { } card) return root;
        // The keys are character numbers as text. An entry that doesn't help is shown as damage,
        // one that helps has no effect type.
        foreach (var (id, helps) in card.Own ?? []) own.Add(new PreviewChange { Target = new CharacterId(int.Parse(id, CultureInfo.InvariantCulture)), Effect = helps ? null : EffectType.Damage });
        root.Add(own);
        // Whatever isn't for his own side alone can be let go on anybody at whom he may aim.
        if (card.Blows is null && card.Own is not null) return root;
        var pool = (Known?.Characters ?? []).FindAll(one => one.OwnerId != input.PlayerId && one.IsSelectable);
        // One taunting character narrows the choice to itself, in step with SelectTarget: of 7, 8
        // and 9 with 9 taunting, only 9 remains.
        root.PossibleTargets = [.. (pool.Find(static one => one.IsTaunting) is { } taunting ? [taunting] : pool).Select(static one => one.Id)];
        return root;
    }

    private OnlineCardSnapshot? FindCard(CardId id)
    {
        var name = Name(id.Id);
        // Cards are looked for with every character, not just the caster, and in Latest only.
        foreach (var character in _service.Latest?.Characters ?? [])
            if (character.Cards?.TryGetValue(name, out var card) == true) return card;
        return null;
    }

    private static string Name(int id) => id.ToString(CultureInfo.InvariantCulture);

    private OnlineCharacterSnapshot? Find(CharacterId id) => Known?.Characters?.Find(character => character.Id == id);

    /// <summary>
    /// Stamps an answer made here with the action number of the last known result, or 0 before
    /// there is one, so it doesn't advance the count.
    /// </summary>
    private LogicResult Answer(Change root) => new(root, Known?.Result?.ActionNo ?? 0);
}
