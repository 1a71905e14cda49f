using Cowbell.Game.Matches;

namespace Cowbell.Game.BattleView;

/// <summary>The page on which battles are fought; it is opened with the <see cref="GameplayData"/> of one. Every battle gets a new one.</summary>
public sealed partial class GameplayScreen : UIView<GameplayData>
{
    private const double LongestCurtain = 5;

    private GameplayView _gameplayView = null!;

    private bool _isCurtainUp;

    public GameplayView View => _gameplayView;

    public override bool KeepsSplash => !_isCurtainUp;

    public override void Init()
    {
        var data = Data;
        // Nobody can foresee it, unless a trial has put dice of its own into the game.
        if (data is { RandomSeed: 0, IsHistoryReplay: false }) data.RandomSeed = (Current.Find<Rules.Core.Random>() ?? new()).Next(int.MaxValue);
        var kind = MatchKind.Of(data.LevelType);
        if (kind.Counts(data)) kind.Begun(data);
        Begin(data).Go();
    }

    public override void Enable()
    {
        base.Enable();
        _gameplayView.ResumeGameplaySpeed();
    }

    public override void Disable()
    {
        _gameplayView.CloseGameplaySpeed();
        base.Disable();
    }

    /// <summary>Nobody leaves a battle by accident: the key for back asks first.</summary>
    public override void RequestNavigateBack() => _gameplayView.UIController.ShowPauseMenu();

    // The battle begins when the page is there: a fighter that nobody sees can't move.
    private async Task Begin(GameplayData data)
    {
        await Frames.Until(() => Active, Lifetime);
        LiftCurtain(OverlayScreen.TryGetInstance?.ShowLoading(Showing)).Go();
        try
        {
            await _gameplayView.Initialize(data);
        }
        catch (Exception error) when (!Dead && error is not OperationCanceledException)
        {
            // On an empty board there is nothing that the player could do.
            Stage.Report(error);
            OverlayScreen.TryGetInstance?.ShowError(DynamicTexts.GetText("BattleCantBegin"));
            await NavigationController.Instance.NavigateBackFrom(this);
        }
    }

    // Whatever happens to the board, the player sees what there is: a story that is told first, for one.
    private async Task LiftCurtain(IDisposable? curtain)
    {
        using var _ = curtain;
        var limit = Clock.Real.Now + Clock.Ticks(LongestCurtain);
        await Frames.Until(() => _gameplayView.IsPainted || NavigationController.Instance.CurrentView != this || Clock.Real.Now > limit, Lifetime);
        _isCurtainUp = true;
        // What loading left behind goes now, where nobody sees a pause, and not in the middle of a blow.
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
    }
}
