using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Logs;
using Cowbell.Rules.Battle.Requests;
using Cowbell.Rules.Battle.Simulation;

namespace Cowbell.Workshop.Simulation;

/// <summary>Plays the choices of a log again, without a screen.</summary>
/// <param name="Steps">Every answer of the rules, the opening first.</param>
/// <param name="Message">Where the log ends if the battle doesn't; null when it was played to its end.</param>
public sealed record BattleReplay(IReadOnlyList<LogicResult> Steps, string? Message)
{
    public LogicResult End => Steps[^1];

    /// <param name="input">The battle with its <see cref="GameplayData.HistoryActions"/>.</param>
    /// <param name="watch">Sees every answer, with the battle as it then is.</param>
    public static BattleReplay Run(GameplayData input, TimeProvider clock, Action<Battle, LogicResult>? watch = null)
    {
        using var logic = new BattleLogic(input, clock);
        var steps = new List<LogicResult> { logic.InitializeBattle() };
        watch?.Invoke(logic.Battle, steps[^1]);
        var actions = input.HistoryActions ?? [];
        foreach (var action in actions)
        {
            if (steps[^1].IsFinished) break;
            if (action is AutoPlayLogAction switched)
            {
                logic.SetAutoPlay(switched.CasterId, switched.IsOn);
                continue;
            }
            steps.Add(action switch
            {
                SelectCardLogAction card => logic.SelectCard(new SelectCardDTO(card.CasterId, card.CasterCharacterId, card.CardId)),
                SelectTargetLogAction aim => logic.SelectTarget(new SelectTargetDTO(aim.CasterId, aim.CasterCharacterId, aim.TargetId)),
                PassTurnLogAction pass => logic.RepeatPass(pass.CasterCharacterId) ?? throw new InvalidOperationException($"A turn is given up that nobody has, in turn {logic.Battle.TurnNo}."),
                UseElixirLogAction elixir => logic.UseElixir(new UseElixirDTO(elixir.CasterId, elixir.CasterId)),
                _ => throw new InvalidOperationException($"Nobody knows how to replay a {action.GetType().Name}."),
            });
            watch?.Invoke(logic.Battle, steps[^1]);
        }

        return new BattleReplay(steps, steps[^1].IsFinished
            ? null
            : $"The log ends after {actions.Count} choices, in turn {logic.Battle.TurnNo}; the battle was not over.");
    }
}
