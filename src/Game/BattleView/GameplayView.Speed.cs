using Cowbell.Game.BattleAnimation.Cards;
using Cowbell.Game.Tutorial.Highlight;
using Cowbell.Rules.Battle.Changes;

namespace Cowbell.Game.BattleView;

// How fast the battle runs. The player's speed holds from the first turn to the last, but not while somebody talks.
public sealed partial class GameplayView
{
    private const double Shortest = 0.01, SlowMotionTime = 0.9, BreathTime = 0.55, BlowTime = 0.2, BlowSpeed = 1.2;
    private const float SlowMotion = 0.25f;

    /// <summary>Nobody brakes at once: for so long a battle gets slower before something that has to be seen.</summary>
    private const double Brakes = 0.06;

    /// <summary>When one of the player's own falls: so long a fast battle gets slower, so long he is seen lying there, and so long it gets fast again.</summary>
    private const double Slows = 0.2, LiesInSight = 0.4, Quickens = 0.5;

    private readonly HashSet<object> _pauses = [];
    private readonly HashSet<DestroyChange> _falls = [];
    private int _gameplaySpeed = 1;
    private int _dialogueSpeedDepth;
    private bool _speedStarted, _gameplayClosed;
    private IDisposable? _behind;
    private Tween? _speedTween, _quickens;
    private long _brakesUntil;

    /// <summary>The battle has an outcome.</summary>
    public bool GameplayFinished { get; private set; }

    /// <summary>The player has stopped the battle, or looks at something above it: game time stands still until he goes on.</summary>
    public bool IsPaused => !GameplayFinished && _pauses.Count > 0;

    public bool CanRunBots => !GameplayFinished && !_gameplayClosed && !IsPaused;

    /// <summary>How much faster than the clock the battle runs, but for moments in which it holds its breath.</summary>
    public double Pace => Math.Max(Stage.Speed, AtChosenSpeed ? _gameplaySpeed : 1);

    /// <summary>Whether a death may shake the whole screen; at higher speeds they come too fast for that.</summary>
    public bool AllowDeathShake => !_speedStarted || (_gameplaySpeed == 1 && Stage.Speed <= 1.001);

    private bool HasChosenSpeed => _speedStarted && !_gameplayClosed && !GameplayFinished && !IsOnline;

    // The faster the battle, the more of it are blows.
    private double OnTheWay => 0.55 * _gameplaySpeed * _gameplaySpeed;

    private bool AtChosenSpeed => HasChosenSpeed && _dialogueSpeedDepth == 0;

    // Somebody who falls is worth more than any blow, and whoever gets faster again isn't interrupted.
    private bool KeepsItsPace => !AtChosenSpeed || IsPaused || IsDecided || _gameplaySpeed == 1 || _falls.Count > 0 || _quickens is { Running: true };

    // A moment in which it holds its breath is worth more than a blow.
    private bool HoldsBreath => Stage.Speed < 1 || Clock.Frame.Now < _brakesUntil;

    /// <summary>1 to 3, from now on.</summary>
    public void SetGameplaySpeed(int speed)
    {
        if (!IsOnline && !GameplayFinished) _gameplaySpeed = Math.Clamp(speed, 1, 3);
        _speedTween?.Stop();
        UpdateBackgroundSpeed();
        if (IsPaused) Stage.Speed = 0;
        else if (!AtChosenSpeed) Stage.Speed = 1;
        else
            _speedTween = this.Tween(static (view, rate) => view.Stage.Speed = rate, (float)Math.Max(1, Stage.Speed), _falls.Count > 0 ? 1 : _gameplaySpeed,
                Math.Max(Shortest, GameplayConfigs.Instance.SpeedTransitionSeconds), Ease.Line);
    }

    /// <summary>Shows the blow that decides the battle slowly, whatever speed the player has chosen.</summary>
    public void SlowDown()
    {
        if (IsOnline || IsPaused || GameplayFinished) return;
        Dip(SlowMotion, 1, SlowMotionTime, Ease.QuadIn);
    }

    /// <summary>One of the player's own will fall by what begins now: until he has been seen lying there, a fast battle runs as a usual one.</summary>
    public async Task Linger(DestroyChange fall)
    {
        if (!AtChosenSpeed || _gameplaySpeed == 1 || !_falls.Add(fall)) return;
        if (_falls.Count == 1) Glide(1, Slows);
        try
        {
            await Frames.Until(() => fall.Status == PlayStatus.Completed || fall.IsTreeCancelled, Lifetime);
            await Clock.Game.Delay(LiesInSight, Lifetime);
        }
        finally
        {
            _falls.Remove(fall);
        }
        // The last blow of a battle is followed by nothing that could be fast.
        if (_falls.Count > 0 || !AtChosenSpeed || IsDecided) return;
        Glide(_gameplaySpeed, Quickens);
        _quickens = _speedTween;

        void Glide(float speed, double seconds)
        {
            // After a break it is as fast as it has to be by then.
            if (IsPaused) return;
            _speedTween?.Stop();
            _speedTween = this.Tween(static (view, rate) => view.Stage.Speed = rate, (float)Stage.Speed, speed, seconds, Ease.SineInOut);
        }
    }

    /// <summary>Something happens that the player must not miss: a fast battle stands nearly still for a moment.</summary>
    public void HoldBreath()
    {
        if (!KeepsItsPace) Dip(SlowMotion, _gameplaySpeed, BreathTime, Ease.CubicIn);
    }

    /// <summary>Something begins: should one of the player's own fall by it, all of it is seen as in a usual battle.</summary>
    public void LingerOver(Change cause)
    {
        foreach (var below in cause.SubChanges)
            if (below is DestroyChange fall && GetCharacter(fall.TargetId)?.OwnerId == PlayerId) Linger(fall).Go();
            else if (below is not (SwitchTurnChange or PlayCardChange) && !Traps.IsSprung(below)) LingerOver(below);
    }

    /// <summary>A card is played. In a fast battle the ways there and back are faster still: what they save belongs to the blows.</summary>
    public void Hurry()
    {
        // The way may begin at once, whatever has just rung.
        _brakesUntil = 0;
        Change(Stage.Speed, OnTheWay, Shortest);
    }

    /// <summary>A blow lands: however fast the battle runs, one sees it nearly at its usual speed.</summary>
    public void Savour() => Change(BlowSpeed, OnTheWay, BlowTime);

    /// <summary>The card is over.</summary>
    public void HurryNoMore() => Change(Stage.Speed, _gameplaySpeed, Shortest);

    private void Change(double from, double to, double seconds)
    {
        // A moment in which it holds its breath is worth more.
        if (KeepsItsPace || HoldsBreath) return;
        _speedTween?.Stop();
        _speedTween = this.Tween(static (view, rate) => view.Stage.Speed = rate, (float)from, (float)to, seconds, Ease.CubicIn);
    }

    // Slower within a few frames, and then faster again.
    private void Dip(float low, float to, double seconds, Ease ease)
    {
        _speedTween?.Stop();
        var (from, brakes) = ((float)Stage.Speed, (float)(Brakes / seconds));
        _speedTween = this.Tween((view, u) => view.Stage.Speed = u < brakes ? from + (low - from) * Ease.SineInOut.At(u / brakes) : low + (to - low) * ease.At((u - brakes) / (1 - brakes)), 0, 1, seconds, Ease.Line);
        _brakesUntil = Clock.Frame.Now + Clock.Ticks(Brakes);
    }

    /// <summary>Everybody has entered: the player's speed begins.</summary>
    public void BeginGameplaySpeed()
    {
        _speedStarted = true;
        SetGameplaySpeed(_gameplaySpeed);
    }

    /// <summary>A page covers the battle.</summary>
    public void CloseGameplaySpeed()
    {
        _gameplayClosed = true;
        SetGameplaySpeed(_gameplaySpeed);
    }

    /// <summary>The battle is over: everything that follows runs as usual.</summary>
    public void RestoreGameplaySpeed()
    {
        GameplayFinished = true;
        _gameplayClosed = false;
        SetGameplaySpeed(_gameplaySpeed);
    }

    /// <summary>The battle is seen again.</summary>
    public void ResumeGameplaySpeed()
    {
        if (!_gameplayClosed || GameplayFinished) return;
        _gameplayClosed = false;
        SetGameplaySpeed(_gameplaySpeed);
        foreach (var bot in Bots) bot.ResumeExecution();
    }

    /// <summary>Nothing in the battle moves until the answer is disposed. A live match can't be stopped.</summary>
    public IDisposable Pause()
    {
        var pause = new Hold(this, static (view, hold) => view._pauses.Remove(hold));
        if (!IsOnline) _pauses.Add(pause);
        SetGameplaySpeed(_gameplaySpeed);
        return pause;
    }

    /// <summary>Whatever opens above the battle, and by whatever way it goes again: behind it nothing moves.</summary>
    private void StandStillBehindPopUps()
    {
        if (UIController.IsBehindPopUp == _behind is not null) return;
        if (_behind is null) _behind = Pause();
        else
        {
            _behind.Dispose();
            _behind = null;
            // The button to go on lies over the cards, and some tap twice.
            HighlightController.Instance.TakeLateTaps(isTapped: true);
        }
    }

    /// <summary>Somebody talks: the battle runs at its usual speed until the answer is disposed.</summary>
    public IDisposable PauseSpeedForDialogue()
    {
        _dialogueSpeedDepth++;
        SetGameplaySpeed(_gameplaySpeed);
        return new Hold(this, static (view, _) => view._dialogueSpeedDepth--);
    }

    // In a fast battle things behind the fighters are livelier, but they don't race.
    private void UpdateBackgroundSpeed()
    {
        var speeds = GameplayConfigs.Instance.BackgroundSpeedMultipliers;
        var index = HasChosenSpeed ? _gameplaySpeed - 1 : 0;
        SlotController.SetBackgroundPace(IsPaused ? 0 : index < speeds.Length ? Math.Max(0, speeds[index]) : 1);
    }

    private void PrepareSpeed()
    {
        _gameplaySpeed = IsOnline ? 1 : GameSettingsUtility.GameplaySpeed;
        (_speedStarted, _gameplayClosed, GameplayFinished) = (false, false, false);
        SetGameplaySpeed(_gameplaySpeed);
    }

    private sealed class Hold(GameplayView view, Action<GameplayView, Hold> release) : IDisposable
    {
        private bool _released;

        public void Dispose()
        {
            if (_released || view.Dead) return;
            _released = true;
            release(view, this);
            view.SetGameplaySpeed(view._gameplaySpeed);
            if (view.CanRunBots)
                foreach (var bot in view.Bots) bot.ResumeExecution();
        }
    }
}
