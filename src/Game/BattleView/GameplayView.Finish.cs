using Cowbell.Game.Matches;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.BattleView;

// The end: last words, then the outcome goes to the displays, which send the player on.
public sealed partial class GameplayView
{
    private const double LongestIdle = 10, LastLook = 0.9, NumbersGo = 0.15;

    private double _idle;
    private int _replacedAt;

    public GameResultState CalculateResultState(PlayerId winner) =>
        winner == PlayerId.Null() ? GameResultState.Draw : winner == PlayerId ? GameResultState.Win : GameResultState.Lose;

    /// <summary>What the battle hands to whoever settles it or shows its result.</summary>
    public FinishGamePopUpData SumUp(GameResultState state, int starCount) => new()
    {
        LevelType = GameplayData.LevelType, MatchId = GameplayData.MatchId, BlitzMatchId = GameplayData.BlitzMatchId, LevelId = GameplayData.LevelId, StarCount = starCount,
        Duration = GameplayData.Duration, BattleId = GameplayData.BattleId, State = state, IsHistoryReplay = GameplayData.IsHistoryReplay, IsAutoPlayed = _automaticCards * 2 > _ownCards, Moves = Moves,
        Team = [.. (GameplayData.PlayerData?.CharacterStages ?? []).SelectMany(static stage => stage.Characters ?? []).Select(static fighter => fighter.GetCharacterData()).OfType<CharacterData>()],
        Opponents = GameplayData.OpponentData?.CharacterStages ?? [],
        Fighters = Characters.ConvertAll(static fighter => new Fighter(fighter.Data, fighter.Slot.IsPlayerSlot, HasFallen: fighter.Hud.HP <= 0, fighter.Hud.HP <= 0 ? fighter.FelledBy : null)),
        Way = MeasureWay(),
    };

    /// <summary>Whoever hasn't come yet is still whole.</summary>
    private float MeasureWay()
    {
        var rivals = Characters.FindAll(static fighter => !fighter.Slot.IsPlayerSlot);
        var all = Math.Max(rivals.Count, (GameplayData.OpponentData?.CharacterStages ?? []).Sum(static wave => wave.Characters?.Count ?? 0));
        return all == 0 ? 0 : rivals.Sum(static rival => 1 - Math.Clamp(rival.Hud.HP / (float)Math.Max(1, rival.Hud.MaxHP), 0, 1)) / all;
    }

    /// <summary>The rules have decided the battle. The player still has to see its last blow, but a victory is his already.</summary>
    private void Decide(LogicResult result)
    {
        IsDecided = true;
        GameplayData.SetLevelFinished();
        if (!Kind.Counts(GameplayData)) return;
        BattleJournal.Leave();
        if (IsOnline) return;
        var state = CalculateResultState(result.WinnerPlayerId);
        if (state == GameResultState.Win) BattleJournal.Keep(SumUp(state, result.StarCount));
    }

    private async Task ExecuteFinishGameTask(PlayerId winner, int starCount)
    {
        if (GameplayFinished) return;
        RestoreGameplaySpeed();
        try
        {
            // Nobody misses it over a page that he has opened meanwhile.
            if (UIController.IsCovered) await NavigationController.Instance.NavigateBackToViewAsync(UIViewName.GameplayScreen);
            // Whoever fell last shall be seen before anybody says something.
            await Clock.Game.Delay(LastLook - NumbersGo, Lifetime);
            foreach (var fighter in Characters) fighter.Hud.Hush(NumbersGo, isOver: true);
            await Clock.Game.Delay(NumbersGo, Lifetime);
            // The last words would cover half of them.
            UIController.SlideOut();
            foreach (var fighter in Characters) fighter.Celebrate(fighter.Slot.IsPlayerSlot == (CalculateResultState(winner) == GameResultState.Win));
            if (GameplayData.IsHistoryReplay) return;
            var state = CalculateResultState(winner);
            await PlayChange(new DialogChange(state == GameResultState.Win ? LevelDialogTrigger.FinishBattleWin : LevelDialogTrigger.FinishBattleLose));
            if (!Dead && state == GameResultState.Lose && Kind.HasLessons && Kind.Counts(GameplayData)) await ShowFirstBattleLossDialog();
        }
        finally
        {
            // Whatever happened to the last words, the battle ends.
            if (!Dead) UIController.SetGameFinished(winner, starCount);
        }
    }

    /// <summary>Whoever loses for the first time hears a kind word, once in his life.</summary>
    private async Task ShowFirstBattleLossDialog()
    {
        if (UserProfile.Instance.IsTutorialViewed(TutorialType.FirstBattleLossDialog)) return;
        await DialogController.Instance.TellAsync("Boss", DynamicTexts.GetText("FirstBattleLossDialog"), Lifetime);
        Tutorial.TutorialController.Instance.SetViewed(TutorialType.FirstBattleLossDialog);
    }

    // A side that plays by itself and has stopped answering gets another who plays, and is moved on if that doesn't help. Only time counts in which nothing keeps it from moving.
    protected override void Update()
    {
        StandStillBehindPopUps();
        PlayOnlineAutoCard();
        if (!IsDecided && !GameplayFinished && Kind.IsOverdue(GameplayData)) UIController.SetGameFinished(GameResultState.Lose, 0);
        var waits = CanRunBots && !UnderAnim && TutorialController.IsReady && !UIController.IsCovered && ActionNo > 0;
        _idle = waits ? _idle + Stage.FrameTime.Step : 0;
        if (_idle < LongestIdle) return;
        _idle = 0;
        // A person may think for as long as he likes. Whose turn it is costs the rules some work, so it is asked last.
        var idle = Bots.FindIndex(bot => bot.CanExecute && GetBotTurn(bot.ControlledPlayerId) != null);
        if (idle < 0) return;
        // He chooses by the same rule, as does a server that fights the battle again to know who has won.
        if (_replacedAt != ActionNo)
        {
            LogManager.LogError("The battle has stood still for ten seconds: somebody else plays for the side that should by itself.");
            _replacedAt = ActionNo;
            (Bots[idle] = Bots[idle].Replace()).StartExecution();
            return;
        }
        LogManager.LogError("The battle still stands still: the side that plays by itself is passed over.");
        ShowPass(_casterId, _levelController.EndStalledBotTurn()).Go();
    }
}
