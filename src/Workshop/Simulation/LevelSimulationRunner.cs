/*
 * Plays one prepared battle under consecutive seeds and gathers how each run ended. Run spreads
 * the battles over the cores and puts each result into the slot of its own index, so their order
 * doesn't depend on which finishes first. RunOnce sets up a battle with its log and turns failures
 * into results. Play asks the policy of whoever is to act for a card, logs it and hands it to the
 * rules until they call the battle finished, measuring meanwhile how hard it was on the player's
 * side, Players[0].
 */
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Logs;
using Cowbell.Rules.Battle.Requests;
using Cowbell.Rules.Battle.Simulation;

namespace Cowbell.Workshop.Simulation;

/// <summary>Plays a battle many times without a screen.</summary>
public static class LevelSimulationRunner
{
    /// <summary>Keeps the choices apart from the battle's own random numbers.</summary>
    private const int ChoiceSeed = 0x6D2B79F5;

    /// <summary>
    /// Runs on several cores share this one instance, so it must keep nothing that belongs to a
    /// single battle.
    /// </summary>
    private static readonly RandomPolicy _anything = new();
    private static readonly TimeProvider _standingClock = new StandingClock();

    /// <summary>Many battles, each with the seed after the last one's, on all cores. Every core asks for policies of its own.</summary>
    public static LevelSimulationReport Run(GameplayData data, int runCount, int baseSeed, int maxActions, Func<IMovePolicy>? player = null, Func<IMovePolicy>? opponent = null)
    {
        ArgumentNullException.ThrowIfNull(data);
        // The report divides by the number of runs and takes their maximum, so there must be at
        // least one.
        ArgumentOutOfRangeException.ThrowIfLessThan(runCount, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(maxActions, 1);
        var catalogue = Catalogue.Instance;
        var runs = new LevelSimulationRunResult[runCount];
        Parallel.For(0, runCount, () => (player?.Invoke(), opponent?.Invoke()), (run, _, policies) =>
        {
            // Taken once by the caller, the catalogue is entered anew around each run and left
            // before the thread goes on to another.
            using var entered = Current.Enter(catalogue);
            // With base seed 7, run 3 plays seed 10; past the largest int the seeds wrap round to
            // the smallest instead of throwing.
            runs[run] = RunOnce(data, unchecked(baseSeed + run), maxActions, policies.Item1, policies.Item2);
            return policies;
        }, static _ => { });
        return new LevelSimulationReport(runs);
    }

    /// <summary>One battle. Without policies, both sides play anything.</summary>
    /// <param name="watch">Sees every answer of the rules.</param>
    public static LevelSimulationRunResult RunOnce(
        GameplayData data, int seed, int maxActions, IMovePolicy? player = null, IMovePolicy? opponent = null, Action<Battle, LogicResult>? watch = null)
    {
        GameLog? history = null;
        BattleLogic? logic = null;
        try
        {
            // The log and the battle get copies of their own: neither can change the other, or the caller's input.
            var logged = BattleCopy.CopyBattleData(data, seed);
            history = new GameLog(logged) { IsSimulation = true, Actions = [] };
            logic = new BattleLogic(BattleCopy.CopyBattleData(data, seed), _standingClock);
            // Some cards have limits for whoever plays by himself.
            if (player is BotPolicy) logic.Battle.Players[0].SetAutoPlay(true);
            return Play(logic, history, seed, maxActions, player ?? _anything, opponent ?? _anything, watch);
        }
        catch (BattleStalledException stalled)
        {
            // A battle that stalls when it is already decided still counts as won or lost, but
            // without the measures that Play adds at its end.
            return logic!.IsBattleFinished()
                ? CreateFinishedResult(seed, logic.Battle, history!)
                : CreateResult(seed, LevelSimulationOutcome.Stuck, logic.Battle, 0, history, stalled.Message);
        }
        catch (Exception error) when (error is not OutOfMemoryException)
        {
            // Caught here, a failing battle costs one run and not the whole batch. If it failed
            // before there was a battle, its actions and turns are 0.
            return CreateResult(seed, LevelSimulationOutcome.Error, logic?.Battle, 0, history, error.ToString());
        }
    }

    private static LevelSimulationRunResult Play(
        BattleLogic logic, GameLog history, int seed, int maxActions, IMovePolicy player, IMovePolicy opponent, Action<Battle, LogicResult>? watch)
    {
        var battle = logic.Battle;
        // XOR with a constant maps different seeds to different ones, so each seed keeps its own
        // series of choices and repeats it when played again.
        var turn = new SimulatedTurn(logic, history, new Rules.Core.Random(seed ^ ChoiceSeed));
        var (acted, isUnfair) = (new HashSet<CharacterId>(), false);
        (int Turn, int Living)? alone = null;
        (double hardest, double? calm) = (0, null);
        LogicResult? result = logic.InitializeBattle();
        watch?.Invoke(battle, result);
        while (!result.IsFinished)
        {
            // The loop asks first whether the battle is finished, so one that ends on exactly the
            // last permitted action still counts as finished.
            if (battle.ActionNo >= maxActions) return Stuck($"Reached the {maxActions} action limit.");
            if (battle.ActiveCharacter is not { } actor || actor.IsDead()) return Stuck("No active living character.");

            if (BattleLogic.IsTimeForElixir(actor.Owner))
            {
                // Logged before it is played, so that the history of a battle that fails here
                // includes the choice that led to it.
                history.AddUseElixirAction(actor.Owner.Id, 0);
                result = logic.UseElixir(new UseElixirDTO(actor.Owner.Id, actor.Owner.Id));
                watch?.Invoke(battle, result);
                continue;
            }

            var policy = actor.Owner == battle.Players[0] ? player : opponent;
            if (policy.Choose(turn) is not { } card)
                return Stuck("No playable card and target combination for the active character.");

            // Set only once, before the player's first card takes effect: if his weakest has 30 of
            // 120 health left, this is 0.25, reported as 25.
            if (actor.Owner == battle.Players[0]) calm ??= battle.Players[0].Characters.Min(static one => Math.Max(0.0, one.HP) / one.Stats.Health);
            acted.Add(actor.Id);
            var before = battle.ActionNo;
            history.AddSelectCardAction(actor.Owner.Id, actor.Id, card, 0);
            result = logic.SelectCard(new SelectCardDTO(actor.Owner.Id, actor.Id, card));
            watch?.Invoke(battle, result);
            // A refused card leaves the action number as it was; going on would count a move that
            // never happened.
            if (battle.ActionNo == before)
                return CreateResult(seed, LevelSimulationOutcome.Error, battle, 0, history, $"The selected card {card} was rejected after target selection.");
            if (actor.Owner == battle.Players[1]) hardest = Math.Max(hardest, FindHardestBlow(battle.Players[0], result.Root));
            // Fixed when the last opponent is first seen alone, with the living of both sides as
            // divisor: from turn 10 with three players left, an end in turn 18 gives 8 / 4 = 2
            // rounds.
            if (battle.Players[1].GetRemainingCharacters() == 1) alone ??= (battle.TurnNo, battle.Players[0].GetAliveCharactersCount() + 1);
            // Whoever has played a card is in the set before its effects are read, so falling by
            // his own card isn't unfair. Once true, it stays true.
            isUnfair |= battle.Players[0].Characters.Exists(one => one.IsDead() && !acted.Contains(one.Id));
        }

        return CreateFinishedResult(seed, battle, history) with
        {
            IsUnfair = isUnfair, HardestBlow = 100 * hardest, FirstLife = 100 * (calm ?? 0), LastStand = alone is { } since ? (battle.TurnNo - since.Turn) / (double)since.Living : 0,
        };

        LevelSimulationRunResult Stuck(string reason) => CreateResult(seed, LevelSimulationOutcome.Stuck, battle, 0, history, reason);
    }

    /// <summary>What one card took from somebody, or would have taken had he been whole, as a share of his full health. What comes with the next turn isn't the card's.</summary>
    private static double FindHardestBlow(BattlePlayer side, Change? played)
    {
        // Several hits on the same target add up: 30 and 20 on somebody with 200 health make 0.25.
        // The side needs at least one character, as Max throws on none.
        var taken = new Dictionary<CharacterId, int>();
        Read(played);
        return side.Characters.Select(one => taken.GetValueOrDefault(one.Id) / (double)one.Stats.Health).Max();

        void Read(Change? change)
        {
            // Stops at the turn switch with all that hangs below it.
            if (change is null or SwitchTurnChange) return;
            if (change is DamageChange hit) taken[hit.TargetId] = taken.GetValueOrDefault(hit.TargetId) + hit.Force;
            foreach (var child in change.SubChanges) Read(child);
        }
    }

    private static LevelSimulationRunResult CreateFinishedResult(int seed, Battle battle, GameLog history)
    {
        // If both sides have fallen there is no winner, and that counts as a loss with 0 stars.
        var winner = battle.Players.Find(static player => !player.IsDead());
        var outcome = winner == battle.Players[0] ? LevelSimulationOutcome.Win : LevelSimulationOutcome.Loss;
        return CreateResult(seed, outcome, battle, winner?.GetStarCount() ?? 0, history, null);
    }

    private static LevelSimulationRunResult CreateResult(
        int seed, LevelSimulationOutcome outcome, Battle? battle, int stars, GameLog? history, string? error) =>
        new(seed, outcome, battle?.ActionNo ?? 0, battle?.TurnNo ?? 0, stars, error, history);

    /// <summary>Simulated battles happen outside of time.</summary>
    private sealed class StandingClock : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => DateTimeOffset.UnixEpoch;
    }
}
