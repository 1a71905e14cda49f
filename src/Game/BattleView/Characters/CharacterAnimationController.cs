using System.Numerics;
using Cowbell.Game.BattleView.Board;

namespace Cowbell.Game.BattleView.Characters;

/// <summary>
/// Decides what a fighter's body does: a new motion takes over from the running one, but whoever is hit is hit to the end
/// before he goes back to rest.
/// </summary>
public sealed class CharacterAnimationController : Component
{
    private static readonly AnimationType[] _still = [];

    private readonly Dictionary<AnimationType, CharacterAnimation> _characterAnimations = new()
    {
        // Yawns, looks and blinks belong to the resting figure itself.
        [AnimationType.Idle] = new("Idle") { NextStates = _still },
        [AnimationType.Idle1] = new("Idle1"),
        [AnimationType.Idle2] = new("Idle2"),
        [AnimationType.Idle3] = new("Idle3"),
        [AnimationType.Enter] = new("Enter"),
        [AnimationType.Ready] = new("Ready"),
        [AnimationType.Damage] = new("Damage"),
        [AnimationType.Dodge] = new("Dodge"),
        [AnimationType.Block] = new("Block"),
        [AnimationType.Destroy] = new("Destroy") { NextStates = _still },
        [AnimationType.Talk] = new("Talk") { DurationRange = (1.4f, 2.9f) },
        [AnimationType.CounterAttack] = new("Counter"),
        [AnimationType.Launch1] = new("Strike"),
        [AnimationType.Launch2] = new("HeavyStrike"),
        [AnimationType.Launch3] = new("Cheer"),
    };

    // What he does instead while he keeps a pose.
    private readonly Dictionary<AnimationType, CharacterAnimation> _characterAnimationsOverride = [];
    private readonly List<(object Reason, string Motion)> _rests = [];

    private Figure? _figure;
    private bool _overrideMode;
    private Turn? _currentAnimation;
    private Request? _pendingIdleOrReady;

    private sealed record Request(AnimationType Type, SceneObject? Target, Action<string>? Callback, CancellationToken Token);

    /// <summary>One playing; the latest owns the body.</summary>
    private sealed record Turn(Request Request, CharacterAnimation Animation);

    /// <summary>What was started last, also when it is over.</summary>
    public AnimationType CurrentState { get; private set; }

    /// <summary>Whether the body reacts to a hit right now.</summary>
    public bool IsPlayingHitReaction { get; private set; }

    private Figure Body => _figure ?? throw new InvalidOperationException($"The fighter '{Object.Name}' has no body yet.");

    /// <summary>Takes over a body, whose markers are told to whoever plays the motion.</summary>
    public void SetFigure(Figure figure)
    {
        _figure = figure;
        figure.Actor.Marked += OnDirectorCallback;
    }

    /// <summary>Gives a kind of thing a motion of its own, as cards do.</summary>
    public void SetAnimation(AnimationType type, CharacterAnimation animation) => _characterAnimations[type] = animation;

    /// <summary>Lets the motions of his pose count before the usual ones, or no longer.</summary>
    public void SetOverrideMode(bool overrideMode) => _overrideMode = overrideMode;

    /// <summary>Gives him a pose to rest in for as long as there is a reason; the latest counts. Whoever rests changes over at once.</summary>
    /// <param name="motion">Nothing when the reason is gone.</param>
    public void SetRest(object reason, string? motion)
    {
        _rests.RemoveAll(known => known.Reason == reason);
        if (motion != null) _rests.Add((reason, motion));
        ChangeRest();
    }

    /// <summary>Lets him rest as usual, whatever the reasons were.</summary>
    public void ClearRests()
    {
        _rests.Clear();
        ChangeRest();
    }

    public Task Play(AnimationType type, CancellationToken token = default) => Play(type, null, null, token);

    /// <inheritdoc cref="Play(AnimationType, SceneObject, Action{string}, CancellationToken)"/>
    public Task Play(AnimationType type, Action<string>? callback, CancellationToken token = default) => Play(type, null, callback, token);

    /// <summary>Plays, and waits until it is over or something else took its place.</summary>
    /// <param name="target">Where a strike goes, and whence somebody enters: any object in the world, with its scale.</param>
    /// <param name="callback">Told of every marker of the motion, in order: `Fire`, `End` and so on.</param>
    public Task Play(AnimationType type, SceneObject? target, Action<string>? callback, CancellationToken token = default) =>
        PlayInternal(new Request(type, target, callback, token));

    /// <summary>Names the object to which motions like `Strike` take him.</summary>
    public void SetTarget(SceneObject target)
    {
        // The figure wants the place in the units in which it stands itself.
        if (!Matrix3x2.Invert(Body.Object.Parent!.ToScreen, out var back)) return;
        var there = target.ToScreen * back;
        Body.GoTo(there.Translation, MathF.Sqrt(MathF.Abs(there.GetDeterminant())));
    }

    /// <summary>The ground shakes as he falls, where the battle isn't too fast for that.</summary>
    public void PlayDeathShake()
    {
        if (GameplayView.TryGetInstance is { AllowDeathShake: true } view) view.GameCamera.Shake(9, 0.3);
    }

    private async Task PlayInternal(Request request)
    {
        var type = request.Type;
        if (type == AnimationType.Idle && CurrentState == AnimationType.Idle)
        {
            LogManager.Log($"Skipping repetitive idle animation, already playing: {type}");
            return;
        }
        if (Dead || request.Token.IsCancellationRequested || Find(type) is not { } animation) return;
        if (IsPlayingHitReaction && IsIdleOrReady(type))
        {
            _pendingIdleOrReady = request;
            return;
        }

        var turn = _currentAnimation = new Turn(request, animation);
        CurrentState = type;
        IsPlayingHitReaction = type is AnimationType.Damage or AnimationType.Dodge or AnimationType.Block;
        _pendingIdleOrReady = null;
        if (request.Target.Alive()) SetTarget(request.Target);
        await PlayOut(turn);
        // The battle was left meanwhile, and nobody shall go on with it.
        if (Dead) throw new OperationCanceledException();
        if (_currentAnimation == turn) GoOn(turn);
    }

    private void ChangeRest()
    {
        var left = Find(AnimationType.Idle)!.Motion;
        if (_rests.Count > 0) _characterAnimationsOverride[AnimationType.Idle] = new CharacterAnimation(_rests[^1].Motion) { NextStates = _still };
        SetOverrideMode(_rests.Count > 0);
        var rest = Find(AnimationType.Idle)!.Motion;
        if (rest != left && Body.Actor.Playing == left) Body.Begin(rest);
    }

    private void OnDirectorCallback(string callbackName) => _currentAnimation?.Request.Callback?.Invoke(callbackName);

    private CharacterAnimation? Find(AnimationType type) =>
        _overrideMode && _characterAnimationsOverride.TryGetValue(type, out var posed) ? posed : _characterAnimations.GetValueOrDefault(type);

    private async Task PlayOut(Turn turn)
    {
        try
        {
            if (turn.Animation.DurationRange is not var (least, most))
            {
                await Body.Play(turn.Animation.Motion, turn.Request.Token);
                return;
            }
            Body.Begin(turn.Animation.Motion);
            await Clock.Game.Delay(least + (most - least) * Stage.Dice.NextSingle(), turn.Request.Token);
        }
        catch (OperationCanceledException) { }
    }

    // Whoever cut the motion short has the body now; only the latest turn chains on.
    private void GoOn(Turn turn)
    {
        IsPlayingHitReaction = false;
        var pending = _pendingIdleOrReady;
        _pendingIdleOrReady = null;
        if (turn.Request.Token.IsCancellationRequested) return;
        if (pending is { Token.IsCancellationRequested: false }) PlayInternal(pending).Go();
        else if (turn.Animation.NextType is not AnimationType.None and var next) PlayInternal(turn.Request with { Type = next, Target = null }).Go();
    }

    private static bool IsIdleOrReady(AnimationType type) =>
        type is AnimationType.Idle or AnimationType.Ready or AnimationType.Idle1 or AnimationType.Idle2 or AnimationType.Idle3;
}
