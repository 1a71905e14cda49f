using System.Numerics;
using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleAnimation.Cards;

/// <summary>
/// One playing of a card: follows its owner's motion, and lets the card's steps happen at their moments.
/// It ends when the next turn may begin; whatever it hasn't shown by then is shown after it.
/// </summary>
internal sealed partial class CardPlay
{
    /// <summary>Seconds, however fast the battle runs, after which somebody must be stuck.</summary>
    private const double Longest = 6;

    // Ways of the next turn, other cards and new fighters are no effects of a card on people: they come after it.
    private static readonly TypeQuery _toPeople =
        TypeQuery.With(ChangeType.Message, ChangeType.Damage, ChangeType.Heal, ChangeType.Status, ChangeType.Resurrect, ChangeType.LockCard);

    private readonly GameplayView _view;
    private readonly GameplayCharacter _caster;
    private readonly AnimationType _type;
    private readonly CardMotion _motion;
    private readonly Change _change;
    private readonly DamageChange[] _hits;
    private readonly DamageChange?[] _blows;
    private readonly List<Task> _flights = [];
    private readonly TaskCompletionSource _ended = new();
    private CancellationToken _playing;
    private Handful _hand = null!;

    public CardPlay(GameplayView view, GameplayCharacter caster, AnimationType type, CardMotion motion, Change change)
    {
        (_view, _caster, _type, _change) = (view, caster, type, change);
        _hits = [.. change.GetSubChangesOfType<DamageChange>(recursive: false)];
        _motion = motion.Alone is { } alone && _hits.Length < 2 ? alone : motion;
        _blows = DealBlows();
    }

    /// <summary>Everybody whom changes do something to, each once.</summary>
    public static IEnumerable<CharacterId> TouchedBy(IEnumerable<Change> changes) =>
        changes.Select(TargetOf).OfType<CharacterId>().Distinct();

    public async Task Run()
    {
        using var playing = CancellationTokenSource.CreateLinkedTokenSource(_view.Lifetime);
        _playing = playing.Token;
        _caster.AnimationController.SetAnimation(_type, new CharacterAnimation(_motion.Motion));
        _hand = new Handful(_caster.Figure.Actor, _motion.Holds);
        try
        {
            foreach (var step in _motion.Steps)
                if (step.At == CardStep.Pass) HitPassed(step).Go();
                else if (step.Flight is null) RaiseArm(step);
            if (_hits.Length > 0 && Skeleton.Find(_motion.Aims ?? "") is { } bone) Aim(bone).Go();
            MakeRoom(_caster, Body(FeetOf(_caster), _caster));
            var limit = Limit();
            var body = _caster.PlayAnimation(_type, FindGoal(), Follow);
            await Task.WhenAny(_ended.Task, body, limit);
            // One that comes late may only now send something off.
            while (!limit.IsCompleted && _flights.Exists(static flight => !flight.IsCompleted)) await Task.WhenAny(Task.WhenAll(_flights), limit);
            if (limit.IsCompletedSuccessfully) throw new TimeoutException($"{_caster.Data.Id}: '{_motion.Motion}' for {_type} didn't end within {Longest} seconds.");
        }
        finally
        {
            playing.Cancel();
            _hand.PutAway();
            Release();
            StepBack();
        }
        if (_motion.Keeps is { } status) KeepPose(status);
    }

    // A battle that the player has stopped may stand still for as long as he likes.
    private async Task Limit()
    {
        for (var left = Longest; left > 0; left -= _view.IsPaused ? 0 : Clock.Frame.Step) await Frames.Next(_playing);
    }

    private void KeepPose(StatusType status)
    {
        var has = _change.GetSubChangesOfType<StatusChange>(recursive: false).Any(change => change.TargetId == _caster.CharacterId && change.StatusType == status && !change.RemoveStatus);
        if (has) Pose.Keep(_caster, _motion.Motion, status);
        else _caster.PlayAnimation(AnimationType.Idle).Go();
    }

    private static CharacterId? TargetOf(Change change) => change switch
    {
        DamageChange hit => hit.TargetId,
        HealChange heal => heal.TargetId,
        StatusChange status => status.TargetId,
        ResurrectChange back => back.TargetId,
        _ => null,
    };

    private void Follow(string marker)
    {
        if (marker == "Depart") StepForward();
        else if (marker == "Return") StepBack();
        foreach (var step in _motion.Steps)
            if (step.At == marker)
                if (step.After > 0) _flights.Add(BeginLater(step));
                else Begin(step);
        if (marker == "End") _ended.TrySetResult();
    }

    private async Task BeginLater(CardStep step)
    {
        await Clock.Game.Delay(step.After, _playing);
        Begin(step);
    }

    private void Begin(CardStep step)
    {
        var changes = ChangesOf(step);
        if (step.Flight is { } flight)
        {
            Send(step, flight, changes);
            return;
        }
        if (step.Burst != null) Burst(step.Burst, step);
        if (step.BurstSound is { } sound) Spectacle.PlaySound(sound, _caster.AimTrans);
        if (step.Forces is { } motion)
        {
            Force(motion);
            return;
        }
        Land(step, changes);
        if (step.Hit > 0) GoOnToNext(step).Go();
    }

    // Whatever burns on his head goes where he goes.
    private async Task Carry(Effect burst, string on)
    {
        while (burst is { Over: false, Active: true })
        {
            burst.Object.Position = _caster.PlaceOf(on);
            await Frames.After(FrameStage.Motions, _playing);
        }
    }

    private void Burst(string effect, CardStep step)
    {
        if (step.On is { } place)
        {
            Carry(_view.ShowEffect(effect, _caster.PlaceOf(place), FeetOf(_caster), _caster.Layer + 2, FromRight), place).Go();
            return;
        }
        if (step.BurstAt == BurstPlace.Self)
        {
            _caster.Show(effect, fromRight: FromRight);
            return;
        }
        var crowd = _view.Characters.FindAll(one => !one.IsDead && one.OwnerId == _caster.OwnerId == (step.BurstAt == BurstPlace.Team));
        if (crowd.Count == 0) return;
        var middle = crowd.Aggregate(Vector2.Zero, (sum, one) => sum + one.Slot.Object.Position) / crowd.Count;
        _view.ShowEffect(effect, middle, middle, crowd.Max(static one => one.Layer) + 2, FromRight);
    }

    /// <summary>The blow lands: it is seen, heard and felt, and what it does begins.</summary>
    private void Land(CardStep step, IEnumerable<Change> changes)
    {
        var now = changes.Where(static change => change.Status == PlayStatus.NotPlayed).ToArray();
        var hits = now.OfType<DamageChange>().Where(static hit => !hit.IsDodged).ToArray();
        if (hits.Length > 0)
        {
            foreach (var victim in _forced) victim.BarsInTheWay = false;
            if (_motion.Goes == Course.ToTarget && _opponent is { } opponent) LightUp(opponent);
            if (step.Effect is { } effect && (step.Flight != null || step.At == CardStep.Pass || EarlyOf(effect) == 0))
                ShowOn(hits, effect);
            if (step.Sound is { } sound) Spectacle.PlaySound(sound, (_view.GetCharacter(hits[0].TargetId) ?? _caster).AimTrans);
            var kills = Array.Exists(hits, static hit => hit.GetSubChangesOfType<DestroyChange>(recursive: false).Any());
            Impact(step, step.Weight + (kills ? 1 : 0));
        }
        AnimationHandler.PlayInParallel(_view, now).Go();
    }

    // The two stand out from everybody behind them.
    private void LightUp(GameplayCharacter opponent)
    {
        var place = _view.PlaceOf(opponent.AimTrans) - new Vector2(Reach / 2 * opponent.Slot.Object.Scale.Y * Direction, 0);
        _glow = _view.ShowEffect("flash", place, place, opponent.Slot.CharacterLayer - 1);
    }

    // Whoever strikes stands still for a moment, as if the air were thick.
    private void Impact(CardStep step, int weight)
    {
        if (_motion.Goes != Course.ThroughRow && step.Flight is null) Hold(0.02 + 0.025 * weight).Go();
        if (weight < 2) return;
        _view.GameCamera.Jolt(4 + 3 * weight, 0.12 + 0.06 * weight);
        if (weight > 2) VibrationController.TryGetInstance?.PlayHeavyVibrate();
    }

    private async Task Hold(double seconds)
    {
        var actor = _caster.Figure.Actor;
        actor.Speed = 0;
        try { await Clock.Game.Delay(seconds, _playing); }
        finally { actor.Speed = 1; }
    }

    // Some things are seen before the blow lands: the weapon's trace, and whoever gets out of its way.
    private void RaiseArm(CardStep step)
    {
        if (_caster.Figure.Actor.Species[_motion.Motion].Markers.All(known => known.Name != step.At)) return;
        Forestall(ChangesOf(step), lead => Approach(step, lead)).Go();
        if (step.Effect is { } effect && EarlyOf(effect) is var early and > 0) Swing(step, effect, early).Go();
    }

    private async Task Swing(CardStep step, string effect, double early)
    {
        await Approach(step, early);
        ShowOn(ChangesOf(step).Where(static change => change is DamageChange { IsDodged: false }), effect);
    }

    private void ShowOn(IEnumerable<Change> hits, string effect)
    {
        // What is taken from somebody flies to where he will stand again.
        var home = FeetOf(_caster) - new Vector2(0, 130);
        foreach (var victim in TouchedBy(hits).Select(_view.GetCharacter).OfType<GameplayCharacter>())
            _view.ShowEffect(effect, _view.PlaceOf(victim.AimTrans), FeetOf(victim), victim.Layer + 2, FromRight, home);
    }

    /// <summary>Whoever gets out of the way begins before the blow comes, and whoever covers himself too.</summary>
    /// <param name="until">Waits until so many seconds before the blow.</param>
    private async Task Forestall(IReadOnlyList<Change> changes, Func<double, Task> until)
    {
        foreach (var (lead, early) in ((double, Func<DamageChange, bool>)[])[(0.08, static hit => hit.IsDodged), (0.05, static hit => hit.IsBlocked)])
        {
            var mine = changes.OfType<DamageChange>().Where(early).ToArray();
            if (mine.Length == 0) continue;
            await until(lead);
            AnimationHandler.PlayInParallel(_view, mine).Go();
        }
    }

    /// <summary>Waits until his motion is so many seconds before a step.</summary>
    private async Task Approach(CardStep step, double lead)
    {
        var actor = _caster.Figure.Actor;
        var moment = actor.Species[_motion.Motion].Markers.First(known => known.Name == step.At).Time + (step.After - lead) * actor.Species.Speed;
        while (actor.Playing != _motion.Motion || actor.Time < moment) await Frames.After(FrameStage.Motions, _playing);
    }

    private static double EarlyOf(string effect) => EffectData.Find(effect).Early / 1000;

    private Change[] ChangesOf(CardStep step)
    {
        if (step.Hit is { } number) return HitOf(number) is { } hit ? [hit] : [];
        var query = step.Shows.Count > 0 ? TypeQuery.With([.. step.Shows]) : _toPeople;
        return [.. _change.SubChanges.Where(change => change.Status == PlayStatus.NotPlayed && query.IsTargetType(change))];
    }

    /// <summary>Which damage each numbered blow brings: one that falls on a slot that of whoever stands there, the others in turn.</summary>
    private DamageChange?[] DealBlows()
    {
        var blows = new DamageChange?[_motion.Steps.Max(static step => step.Hit ?? 0)];
        var left = _hits.ToList();
        foreach (var step in _motion.Steps)
            if (step is { Hit: > 0 and var number, Flight.Slot: { } slot } && left.Find(hit => StandsOn(hit.TargetId, slot)) is { } own)
            {
                blows[number - 1] = own;
                left.Remove(own);
            }
        var free = Enumerable.Range(0, blows.Length).Where(i => blows[i] is null).ToArray();
        // With fewer hits than blows the last blow still hits, and one before it goes wide.
        for (var i = 0; i < Math.Min(left.Count, free.Length); i++) blows[free[i == left.Count - 1 ? ^1 : i]] = left[i];
        return blows;
    }

    private bool StandsOn(CharacterId id, int slot) => _view.GetCharacter(id) is { } one && one.Slot.Id == slot && one.OwnerId != _caster.OwnerId;

    private DamageChange? HitOf(int number) => number > 0 ? _blows[number - 1] : null;

    private Vector2 FeetOf(GameplayCharacter character) => _view.PlaceOf(character.Slot.Object);
}
