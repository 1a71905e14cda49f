using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Levels;

namespace Cowbell.Rules.Battle;

/// <summary>
/// The rules of one battle. It changes only when it is asked to, and every answer is a tree of all that happened, in order.
/// The same input and the same requests give the same trees.
/// </summary>
public sealed partial class BattleLogic : IGameplayLogic
{
    /// <summary>The current turn and the eight that follow are shown.</summary>
    private const int TurnsPreviewCount = 9;

    private const int MaxSkippedTurns = 1000;

    private readonly BattleIdentifiers _identifiers = new();
    private readonly Catalogue _catalogue;
    private readonly Random _presentationRandom;

    /// <summary>Refuses an input that can't be played, with the reason, before there is a battle.</summary>
    /// <param name="clock">Where the times in the answers come from.</param>
    public BattleLogic(GameplayData data, TimeProvider clock)
    {
        BattleInput.Check(data);
        _catalogue = Catalogue.Instance;
        Configs = _catalogue.GameplayConfigs;
        using var scope = Enter();
        Battle = new Battle(data, Configs, clock);
        Random = new Random(data.RandomSeed);
        TurnRandom = new Random(GetTurnSeed(data.RandomSeed));
        _presentationRandom = new Random(data.RandomSeed);
    }

    public Battle Battle { get; }
    public GameplayConfigs Configs { get; }

    /// <summary>Decides every chance: hits, random targets, random statuses.</summary>
    public Random Random { get; }

    /// <summary>Decides who goes first among those who are ready together.</summary>
    public Random TurnRandom { get; }

    /// <summary>
    /// With the same numbers in both, who begins would decide how his first blow falls. It goes by words, because
    /// neighbouring seeds begin with neighbouring numbers, and so would whatever is drawn from them.
    /// </summary>
    internal static int GetTurnSeed(int seed) => new Random($"turns {seed}").Seed;

    /// <summary>The target of the card that is being played.</summary>
    public BattleCharacter? TargetCharacter { get; private set; }

    public LogicResult InitializeBattle()
    {
        using var scope = Enter();
        var root = new CreateBattleChange(Battle.Players[1].GetTotalCharacters());
        foreach (var player in Battle.Players) root.AddPlayer(player.GetCreatePlayerData());

        var result = new LogicResult(root, Battle.ActionNo);
        CheckIsGameFinished(result);
        if (!result.IsFinished) SwitchTurn(result);
        root.Add(new DialogChange(LevelDialogTrigger.PreStartBattle));
        return result;
    }

    /// <summary>Whether one side has nobody left. A wave that waits enters before this is asked.</summary>
    public bool IsBattleFinished() => Battle.Players[0].IsDead() || Battle.Players[1].IsDead();

    public int GetCardRequiredMana(CardId id) => Battle.FindCard(id)?.GetRequiredMana() ?? -1;

    public Random GetLogicRandom() => _presentationRandom;

    public CharacterBattleStatsSnapshot? GetCharacterStats(CharacterId id) => Battle.FindCharacter(id)?.GetStatsSnapshot();

    public IReadOnlyList<CharacterStatusEffectSnapshot> GetCharacterStatusEffects(CharacterId id) =>
        Battle.FindCharacter(id) is { } character
            ? [.. character.Statuses.Select(static status => new CharacterStatusEffectSnapshot(status))]
            : [];

    /// <summary>Nothing here runs by itself, so there is nothing to end.</summary>
    public void Dispose() { }

    /// <summary>Ends a battle that can't go on: with a winner if there is one, else as a draw.</summary>
    public LogicResult Finish(Change? root)
    {
        var result = new LogicResult(root ?? new MessageChange(Battle.ActivePlayerId, "TurnWaste"), Battle.ActionNo);
        CheckIsGameFinished(result);
        if (!result.IsFinished) result.SetFinished(PlayerId.Null(), 0);
        return result;
    }

    private void CheckIsGameFinished(LogicResult result)
    {
        if (!IsBattleFinished()) return;
        var winner = Battle.Players.Find(static player => !player.IsDead());
        result.SetFinished(winner?.Id ?? PlayerId.Null(), winner?.GetStarCount() ?? 0);
    }

    /// <summary>Passes the turn on below the result's root, and looks whether that ended the battle.</summary>
    private void SwitchTurn(LogicResult result)
    {
        try
        {
            if (SwitchTurn() is not { } turn) return;
            if (result.Root is { } root) root.Add(turn);
            else result.Root = turn;
        }
        catch (BattleStalledException stalled)
        {
            stalled.Root = result.Root;
            throw;
        }

        CheckIsGameFinished(result);
    }

    private Scope Enter() => new(_identifiers, _catalogue);

    /// <summary>While a request is answered, identifiers and definitions are this battle's.</summary>
    private readonly ref struct Scope(BattleIdentifiers identifiers, Catalogue catalogue) : IDisposable
    {
        private readonly Current.Entered<BattleIdentifiers> _identifiers = Current.Enter(identifiers);
        private readonly Current.Entered<Catalogue> _catalogue = Current.Enter(catalogue);

        public void Dispose()
        {
            _catalogue.Dispose();
            _identifiers.Dispose();
        }
    }
}
