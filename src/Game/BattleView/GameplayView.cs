using Cowbell.Game.BattleAnimation;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Hud;
using Cowbell.Game.Core.Battles;
using Cowbell.Game.Matches;
using Cowbell.Game.Services.Online;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Game.BattleView;

/// <summary>
/// The battle on the screen: brings every choice to the rules, and lets everything that they answer be shown.
/// Whoever takes part in showing it finds fighters, slots, cards and displays here.
/// </summary>
[Kept("A card that is played names its fighter.", nameof(GetCharacter))]
public sealed partial class GameplayView : SceneSingleton<GameplayView>, IBattleChoices
{
    private const double LongestPainting = 3;

    private LevelController _levelController = null!;
    private int _shows;
    private PlayerId _casterPlayerId;
    private CharacterId _casterId;

    /// <summary>Those who show what happens, one for each kind of change.</summary>
    public IReadOnlyList<AnimationHandler> AnimationHandlers { get; set; } = AnimationHandler.MakeAll();

    private static GameHistoryController History => GameHistoryController.Instance;

    public Camera GameCamera { get; private set; } = null!;
    public GameplaySlotController SlotController { get; private set; } = null!;
    public GameplayUIController UIController { get; private set; } = null!;
    public GameplayTutorialController TutorialController { get; private set; } = null!;

    /// <summary>Whatever flashes and bursts on the board.</summary>
    public ParticleController ParticleController { get; private set; } = null!;

    public GameplayData GameplayData { get; private set; } = new();

    /// <summary>The side that plays here.</summary>
    public PlayerId PlayerId { get; private set; } = PlayerId.Null();

    public PlayerId OpponentId { get; private set; } = PlayerId.Null();

    /// <summary>The number of the choice whose answer was shown last.</summary>
    public int ActionNo { get; private set; }

    /// <summary>The rules have found a winner; the last blow may still have to be seen.</summary>
    public bool IsDecided { get; private set; }

    /// <summary>Something is being shown: nobody but a person moves meanwhile.</summary>
    public bool UnderAnim => _shows > 0;

    /// <summary>The board can be seen whole.</summary>
    public bool IsPainted { get; private set; }

    public MatchKind Kind => MatchKind.Of(GameplayData.LevelType);

    /// <inheritdoc cref="MatchKind.IsLive"/>
    public bool IsOnline => Kind.IsLive;

    public bool IsCurrentPlayerTurn => _casterPlayerId == PlayerId;

    /// <summary>Nothing happens until the player has chosen a card.</summary>
    public bool WaitsForPlayer => IsCurrentPlayerTurn && !UnderAnim && !IsAutoPlay(PlayerId);

    /// <summary>Whose turn it is, as the screen shows it.</summary>
    public CharacterId TurnCharacterId => _casterId;

    /// <summary>How often the player's side has had its turn.</summary>
    public int OwnTurns { get; private set; }

    /// <summary>The moment, by the clock of the game, in which something was last seen to happen to a fighter.</summary>
    public long LastSight { get; set; }

    /// <summary>Told after each answer of the rules that has been shown.</summary>
    public event Action? OnBattleStateUpdated;

    /// <summary>Begins a battle and ends when its board stands and its first turn has been shown.</summary>
    public async Task Initialize(GameplayData data)
    {
        GameplayData = data;
        PrepareSpeed();
        if (IsOnline)
        {
            await InitializeOnline(data);
            return;
        }
        // Every battle begins by hand: a team that was left to itself would lose the next stage before the player has seen it.
        if (data is { IsHistoryReplay: false, IsSimulationReplay: false, PlayerData: { } player }) player.IsAutoPlay = false;
        _autoPlayEnabled = data.PlayerData?.IsAutoPlay == true;
        _levelController.SetLogic(new BattleLogic(data, TimeProvider.System));
        SlotController.SetLocation(data.LocationId);
        GameCamera.Stand(SlotController.Location.Rest);
        UIController.Initialize(data);
        // Some let their team play by itself before the first turn.
        History.View = this;
        History.Initialize(data);
        await Show(_levelController.InitializeLevel());
        if (!Dead && data.IsHistoryReplay) History.ReplayHistory().Go();
    }

    /// <summary>Counts as showing something until the answer is disposed, for what goes on beside its change.</summary>
    public IDisposable MarkUnderAnim() => new ShowScope(this);

    /// <summary>Shows an answer of the rules, and the end of the battle where it is one.</summary>
    public async Task Show(LogicResult? result)
    {
        if (result?.Root is not { } root) return;
        using var showing = MarkUnderAnim();
        ActionNo = result.ActionNo;
        ForgetForecasts();
        if (result.IsFinished) Decide(result);
        await PlayChange(root);
        if (Dead) return;
        OnBattleStateUpdated?.Invoke();
        if (result.IsFinished)
        {
            History.Keep();
            UIController.SetRemainingEnemies(_levelController.GetRemainingEnemies() ?? CountOnlineEnemies());
            await ExecuteFinishGameTask(result.WinnerPlayerId, result.StarCount);
            if (Dead) return;
        }
        History.SetActionDone();
    }

    /// <summary>Shows one change with everything below it. Whatever goes wrong there, the battle goes on.</summary>
    public async Task PlayChange(Change change)
    {
        if (AnimationHandler.GetHandler(AnimationHandlers, change.Type) is not { } handler)
        {
            LogManager.LogError($"Failed to find handler for change: {change.GetType().FullName}");
            using (change.MarkPlaying()) { }
            await AnimationHandler.PlayInParallel(this, change.SubChanges);
            return;
        }
        try
        {
            await handler.Play(this, change);
        }
        catch (Exception error) when (Dead || error is OperationCanceledException) { }
        catch (Exception error)
        {
            Stage.Report(error);
        }
    }

    /// <summary>Lets those who play by themselves see a change that has been shown.</summary>
    public void ExecuteBotTasks(Change change)
    {
        foreach (var bot in Bots) bot.ExecuteChangeTask(change);
    }

    /// <summary>Notes whose turn it is.</summary>
    public void SetCasterPlayer(PlayerId casterPlayerId, CharacterId casterId) => (_casterPlayerId, _casterId) = (casterPlayerId, casterId);

    /// <summary>The player may act again: what he had to know of the turns before he has read, or does so now.</summary>
    public void BeginOwnTurn()
    {
        OwnTurns++;
        foreach (var one in Characters) one.Hud.Forget();
    }

    public void SetPlayerId(PlayerId playerId) => PlayerId = playerId;

    public void SetOpponentId(PlayerId opponentId) => OpponentId = opponentId;

    /// <summary>Waits until everybody and everything on the board can be seen, as far as that comes soon.</summary>
    public async Task WaitUntilPainted()
    {
        // What is drawn for the first time asks for its picture then.
        for (var i = 0; i < 2; i++) await Frames.Next(Lifetime);
        var limit = Clock.Real.Now + Clock.Ticks(LongestPainting);
        await Frames.Until(() => (Pictures.Instance.Coming == 0 && Figures.Instance.Coming == 0) || Clock.Real.Now > limit, Lifetime);
        IsPainted = true;
    }

    // A new battle's screen is made before the old one goes, and what is asked for is the new one.
    protected override void Created()
    {
        ResetSingleton();
        SetInstance(this);
    }

    protected override void Destroyed()
    {
        Stage.Speed = 1;
        if (OnlineBattleService.TryGetInstance is { } online) online.AutoPlayStateChanged -= SetAutoPlay;
        if (GameHistoryController.TryGetInstance is { } history && history.View == this)
        {
            history.Keep();
            history.View = null;
        }
        base.Destroyed();
    }

    private sealed class ShowScope : IDisposable
    {
        private GameplayView? _view;

        public ShowScope(GameplayView view)
        {
            _view = view;
            view._shows++;
        }

        public void Dispose()
        {
            if (_view != null) _view._shows--;
            _view = null;
        }
    }
}
