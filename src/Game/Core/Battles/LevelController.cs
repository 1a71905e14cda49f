using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Requests;

namespace Cowbell.Game.Core.Battles;

/// <summary>
/// The one door between the battle's screen and whatever decides the battle: the rules on this device or a live match.
/// What only the rules here can answer is none in a live match.
/// </summary>
public sealed class LevelController : Component
{
    private IGameplayLogic? _battleLogic;

    private IGameplayLogic Logic => _battleLogic ?? throw new InvalidOperationException("The battle has no logic yet: expected SetLogic before this.");

    private BattleLogic? Local => _battleLogic as BattleLogic;

    /// <summary>What the side that plays here has done, for whoever decides the battle.</summary>
    public BattleMoves Moves { get; private set; } = new(isAutoPlay: false);

    /// <summary>The logic belongs to the controller from now on; the one before ends.</summary>
    public void SetLogic(IGameplayLogic battleLogic)
    {
        _battleLogic?.Dispose();
        _battleLogic = battleLogic;
        Moves = new BattleMoves(Local?.Battle.Players[0].IsAutoPlay == true);
    }

    public LogicResult? InitializeLevel() => Ask(Logic.InitializeBattle);

    public LogicResult? SelectCard(SelectCardDTO dto)
    {
        if (dto.Preview) return Logic.SelectCard(dto);
        var aim = GetSelectedTarget(dto.PlayerId);
        var result = Ask(() => Logic.SelectCard(dto));
        if (IsOwn(dto.PlayerId) && aim is { } target && result is { IsFinished: true } or { Root: not MessageChange }) Moves.AddCard(dto.CardId, target);
        return result;
    }

    public LogicResult? SelectTarget(SelectTargetDTO dto) => Logic.SelectTarget(dto);

    public LogicResult? UseElixir(UseElixirDTO dto) => Ask(() => Logic.UseElixir(dto));

    /// <inheritdoc cref="BattleLogic.IsTimeForElixir"/>
    public bool IsTimeForElixir(PlayerId playerId) => Local?.Battle.FindPlayer(playerId) is { } side && BattleLogic.IsTimeForElixir(side);

    public void SetAutoPlay(PlayerId playerId, bool isAutoPlay)
    {
        _battleLogic?.SetAutoPlay(playerId, isAutoPlay);
        if (IsOwn(playerId)) Moves.AddAutoPlay(Local!.Battle.ActionNo, isAutoPlay);
    }

    public int GetCardRequiredMana(CardId cardId) => Logic.GetCardRequiredMana(cardId);

    public Rules.Core.Random GetLogicRandom() => Logic.GetLogicRandom();

    public CharacterBattleStatsSnapshot? GetCharacterStats(CharacterId characterId) => _battleLogic?.GetCharacterStats(characterId);

    public IReadOnlyList<CharacterStatusEffectSnapshot> GetCharacterStatusEffects(CharacterId characterId) =>
        _battleLogic?.GetCharacterStatusEffects(characterId) ?? [];

    /// <summary>Gives up an automatic side's turn if it has nothing to play.</summary>
    public LogicResult? EndUnplayableBotTurn(PlayerId playerId, CharacterId casterId)
    {
        var passed = Ask(() => Local?.EndUnplayableBotTurn(playerId, casterId));
        if (IsOwn(playerId) && passed is not null) Moves.AddPass();
        return passed;
    }

    /// <inheritdoc cref="IGameplayLogic.IsCornered"/>
    public bool IsCornered => _battleLogic?.IsCornered == true;

    /// <inheritdoc cref="IGameplayLogic.Wait"/>
    public LogicResult? Wait(CharacterId casterId)
    {
        var passed = Ask(() => Logic.Wait(casterId));
        if (passed is not null) Moves.AddPass();
        return passed;
    }

    /// <summary>Moves an automatic side on that has stopped answering.</summary>
    public LogicResult? EndStalledBotTurn() => Ask(() => Local?.EndStalledBotTurn());

    /// <summary>Gives a turn up because a record says so.</summary>
    public LogicResult? RepeatPass(CharacterId casterId) => Ask(() => Local?.RepeatPass(casterId));

    public CharacterId? GetSelectedTarget(PlayerId playerId) => Local?.GetSelectedTarget(playerId);

    public SwitchTurnChange? GetBotTurn(PlayerId playerId) => Local?.GetBotTurn(playerId);

    public CardSnapshot? GetCardSnapshot(CardId cardId, CharacterId? target) => Logic.GetCardSnapshot(cardId, target);

    public Forecast? Foretell(CardId cardId, CharacterId target) => Logic.Foretell(cardId, target);

    public Forecast? ForetellElixir(CharacterId target) => Logic.ForetellElixir(target);

    public int? GetRemainingEnemies() => Local?.Battle.Players[1].GetRemainingCharacters();

    protected override void Destroyed()
    {
        _battleLogic?.Dispose();
        _battleLogic = null;
    }

    private bool IsOwn(PlayerId playerId) => Local?.Battle.Players[0].Id == playerId;

    /// <summary>A battle that can't go on ends here, so that its screen doesn't wait for ever.</summary>
    private LogicResult? Ask(Func<LogicResult?> request)
    {
        try
        {
            return request();
        }
        catch (BattleStalledException stalled) when (Local is { } local)
        {
            LogManager.LogError(stalled.Message);
            return local.Finish(stalled.Root);
        }
    }
}
