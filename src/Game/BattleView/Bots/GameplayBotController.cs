using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Game.BattleView.Bots;

/// <summary>
/// Plays for a side that has nobody at the screen: the opponent, or the player's own team when he lets it go. It uses the same
/// calls as a finger, waits while something is shown, and thinks for a moment.
/// </summary>
public sealed class GameplayBotController(GameplayView view, PlayerId playerId, bool isBot, bool isAutoPlay)
{
    private const double ShortestThought = 0.5, LongestThought = 1, Patience = 0.1;

    // Refusals after which another try may succeed: something has changed since the turn was read.
    private static readonly string[] _passing = ["NotYourTurnError", "TargetConditionNotMetError", "StealthToast", "TauntToast", "NotEnoughManaError", "AngerTriggerError"];

    private enum Outcome { Moved, Refused, Stuck }

    private bool _autoPlay = isAutoPlay;
    private bool _isExecuting, _isReplaced;
    private int _executionGeneration;

    public PlayerId ControlledPlayerId => playerId;

    /// <summary>Whether it may move at all now. In a recorded battle every move is in the record.</summary>
    public bool CanExecute => view is { Active: true, CanRunBots: true, IsOnline: false, GameplayData.IsHistoryReplay: false } && !_isReplaced && (isBot || _autoPlay);

    /// <summary>Told of every change that has been shown.</summary>
    public void ExecuteChangeTask(Change? change)
    {
        if (change is SwitchTurnChange || (change is SelectTargetChange aim && aim.CasterId == playerId)) StartExecution();
    }

    public void SetAutoPlay(bool autoPlay)
    {
        if (_autoPlay == autoPlay) return;
        _autoPlay = autoPlay;
        _executionGeneration++;
        StartExecution();
    }

    /// <summary>Another one in its place, since it has stopped answering.</summary>
    public GameplayBotController Replace()
    {
        _isReplaced = true;
        return new GameplayBotController(view, playerId, isBot, _autoPlay);
    }

    public void ResumeExecution() => StartExecution();

    public void StartExecution()
    {
        if (!_isExecuting && CanExecute) ExecuteAsync().Go();
    }

    private async Task ExecuteAsync()
    {
        _isExecuting = true;
        var generation = _executionGeneration;
        var failures = 0;
        try
        {
            while (MayGoOn())
            {
                await Frames.Next(view.Lifetime);
                if (view.UnderAnim || !view.TutorialController.IsReady) continue;
                if (view.GetBotTurn(playerId) is null) return;
                await Clock.Game.Delay(ShortestThought + (LongestThought - ShortestThought) * view.Stage.Dice.NextDouble(), view.Lifetime);
                if (!MayGoOn() || view.UnderAnim) continue;
                if (view.GetBotTurn(playerId) is not { } turn) return;
                try
                {
                    var outcome = await Move(turn, MayGoOn);
                    if (outcome == Outcome.Stuck) return;
                    failures = outcome == Outcome.Refused ? failures + 1 : 0;
                }
                catch (Exception error) when (error is not OperationCanceledException)
                {
                    view.Stage.Report(error);
                    failures++;
                }
                if (failures > 0) await Clock.Real.Delay(Math.Min(failures, 3) * Patience, view.Lifetime);
            }
        }
        finally
        {
            _isExecuting = false;
            // Switched over while it thought: whoever is in charge now begins anew.
            if (generation != _executionGeneration) StartExecution();
        }

        bool MayGoOn() => CanExecute && generation == _executionGeneration;
    }

    private async Task<Outcome> Move(SwitchTurnChange turn, Func<bool> mayGoOn)
    {
        // The player's own is his alone to spend.
        if (isBot && view.IsTimeForElixir(playerId))
        {
            await view.UseElixir(playerId);
            return Outcome.Moved;
        }
        var aim = turn.SubChanges.OfType<SelectTargetChange>().FirstOrDefault();
        if (aim?.PlayableCards is not { Length: > 0 }) aim = await FindTarget(turn, mayGoOn);
        if (!mayGoOn()) return Outcome.Moved;
        if (aim is null)
        {
            await view.EndUnplayableBotTurn(playerId, turn.TurnCharacterId);
            return Outcome.Moved;
        }

        var result = await view.SelectCard(playerId, turn.TurnCharacterId, aim.PlayableCards![^1]);
        if (result?.Root is not MessageChange refusal) return Outcome.Moved;
        if (_passing.Contains(refusal.Message)) return Outcome.Refused;
        LogManager.LogError($"GameplayBot stopped after rejected card: {refusal.Message}");
        return Outcome.Stuck;
    }

    private async Task<SelectTargetChange?> FindTarget(SwitchTurnChange turn, Func<bool> mayGoOn)
    {
        foreach (var target in turn.SelectableTargetIds ?? [])
        {
            if (!mayGoOn()) return null;
            var result = await view.SelectTarget(playerId, turn.TurnCharacterId, target);
            if (result?.Root is SelectTargetChange { PlayableCards.Length: > 0 } aim) return aim;
        }
        return null;
    }
}
