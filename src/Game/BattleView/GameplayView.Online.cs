using Cowbell.Game.Services.Online;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Game.BattleView;

// A live match: the server plays it, and what it has played is shown here, one step after the other.
public sealed partial class GameplayView
{
    private const double ShortestThought = 0.5, LongestThought = 1;

    private readonly Queue<LogicResult> _onlineResults = [];
    private bool _isProcessingOnlineResults, _onlineStopped;
    private int _onlineAutoPlayAction = -1;

    private static OnlineBattleService Online => OnlineBattleService.Instance;

    /// <summary>A match that runs already is put on the board: everybody stands where he is, without any entrance.</summary>
    public bool IsRestoringOnlineSnapshot { get; private set; }

    /// <summary>The line is lost. What is shown now ends by itself, and nothing new is, until a new board takes this one's place.</summary>
    public void SuspendOnlineBattle()
    {
        _onlineStopped = true;
        _onlineResults.Clear();
    }

    /// <summary>The player wants his team to play by itself, or no longer. In a live match the server decides that.</summary>
    public async Task WishAutoPlay(bool isAutoPlay)
    {
        var isSet = false;
        try { isSet = await Online.SetAutoPlayAsync(isAutoPlay); }
        catch (TimeoutException) { }
        if (!isSet && !Dead) UIController.ShowError(DynamicTexts.GetText("Gameplay_AutoPlayError"));
    }

    private async Task InitializeOnline(GameplayData data)
    {
        var board = Online.Bootstrap ?? throw new InvalidOperationException("There is no live match to show.");
        data.LocationId ??= board.LocationId;
        (_autoPlayEnabled, IsRestoringOnlineSnapshot, _isProcessingOnlineResults) = (Online.IsAutoPlayEnabled, board.Started, true);
        _levelController.SetLogic(new OnlineBattleLogic(Online, TakeOnlineResult));
        SlotController.SetLocation(data.LocationId);
        GameCamera.Stand(SlotController.Location.Rest);
        UIController.Initialize(data);
        Online.AutoPlayStateChanged += SetAutoPlay;
        try
        {
            await Show(_levelController.InitializeLevel());
        }
        finally
        {
            (IsRestoringOnlineSnapshot, _isProcessingOnlineResults) = (false, false);
        }
        if (Dead || _onlineStopped) return;
        if (!board.Started && Online.Latest?.Sequence == board.Sequence) await Online.ReadyAsync();
        Online.CompleteResync();
        await ShowOnlineResults();
    }

    private void TakeOnlineResult(LogicResult result)
    {
        if (_onlineStopped) return;
        _onlineResults.Enqueue(result);
        ShowOnlineResults().Go();
    }

    private async Task ShowOnlineResults()
    {
        if (_isProcessingOnlineResults) return;
        _isProcessingOnlineResults = true;
        try
        {
            while (!Dead && !_onlineStopped && _onlineResults.TryDequeue(out var result)) await Show(result);
        }
        finally
        {
            _isProcessingOnlineResults = false;
        }
    }

    // The server plays on only for those who are away; for whoever is here his screen asks for each card, when it has shown the last one.
    private void PlayOnlineAutoCard()
    {
        if (!IsOnline || !IsWanted() || _onlineAutoPlayAction == ActionNo) return;
        _onlineAutoPlayAction = ActionNo;
        Play(ActionNo).Go();

        bool IsWanted() => _autoPlayEnabled && IsCurrentPlayerTurn && !UnderAnim && !_onlineStopped && !GameplayFinished && ActionNo > 0;

        async Task Play(int action)
        {
            await Clock.Real.Delay(ShortestThought + (LongestThought - ShortestThought) * Stage.Dice.NextDouble(), Lifetime);
            if (!IsWanted() || ActionNo != action || Online.Latest?.Result?.ActionNo != action) return;
            if (_selectedOpponentTarget is { } target) Online.SetLocalTarget(target);
            Online.SelectCard(_casterId, new CardId(-1));
        }
    }

    // The server doesn't know at whom the player aims until he plays a card: his choice stays, as long as it can be hit.
    private CharacterId? KeepOnlineAim(SelectTargetChange change) =>
        IsOnline && change.CasterId == PlayerId && change.Parent is SwitchTurnChange turn && _selectedOpponentTarget is { } chosen && turn.SelectableTargetIds?.Contains(chosen) == true ? chosen : null;

    private int CountOnlineEnemies() => Online.Latest?.Characters?.Count(one => one.OwnerId != PlayerId && one.Stats is { CurrentStats.Health: > 0 }) ?? 0;
}
