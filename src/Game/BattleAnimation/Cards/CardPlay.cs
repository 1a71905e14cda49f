using System.Numerics;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleAnimation.Cards;

/// <summary>
/// One playing of a card: follows its owner's motion, and lets the card's steps happen at their moments.
/// It ends when the next turn may begin; whatever it hasn't shown by then is shown after it.
/// </summary>
internal sealed partial class CardPlay
{
    /// <summary>Seconds, however fast the battle runs, after which somebody must be stuck.</summary>
    private const double MaxDuration = 6;

    // Ways of the next turn, other cards and new fighters are no effects of a card on people: they come after it.
    private static readonly TypeQuery _toPeople =
        TypeQuery.With(ChangeType.Message, ChangeType.Damage, ChangeType.Heal, ChangeType.Status, ChangeType.Resurrect, ChangeType.LockCard);

    private readonly GameplayView _view;
    private readonly GameplayCharacter _caster;
    private readonly AnimationType _type;
    private readonly CardMotion _motion;
    private readonly Change _change;
    private readonly DamageChange[] _hits;
    private readonly List<GameplayCharacter> _meant;
    private readonly List<Task> _flights = [];
    private readonly TaskCompletionSource _tcs = new();
    private CancellationToken _playing;
    private Handful _hand = null!;
    private bool _isComingBack;

    public CardPlay(GameplayView view, GameplayCharacter caster, AnimationType type, CardMotion motion, Change change)
    {
        (_view, _caster, _type, _change) = (view, caster, type, change);
        _meant = MeantBy(view, caster, change);
        _hits = [.. change.GetSubChangesOfType<DamageChange>(recursive: false)];
        _motion = motion.Alone is { } alone && _hits.Length < 2 ? alone : motion;
        _blows = DealBlows();
    }

    /// <summary>Everybody whom changes do something to, each once.</summary>
    public static List<CharacterId> TouchedBy(IEnumerable<Change> changes)
    {
        // Asked with every blow.
        var touched = new List<CharacterId>();
        foreach (var change in changes)
            if (TargetOf(change) is { } id && !touched.Contains(id)) touched.Add(id);
        return touched;
    }

    /// <summary>Whom a card is for: everybody it does something to, and its owner only where it hits nobody. What merely ends with it doesn't count.</summary>
    public static List<GameplayCharacter> MeantBy(GameplayView view, GameplayCharacter caster, Change change)
    {
        var meant = TouchedBy(change.SubChanges.Where(static one => one is not StatusChange { RemoveStatus: true })).Select(view.GetCharacter).OfType<GameplayCharacter>().ToList();
        // Who strikes the air has aimed at somebody, also if he has helped a friend before.
        if (!meant.Exists(one => one.OwnerId != caster.OwnerId) && change is PlayCardChange play && change.SubChanges.Any(static one => one is MessageChange { Message: "MissToast" }) && view.GetCharacter(play.TargetId) is { IsDead: false } missed)
            meant.Add(missed);
        if (meant.Exists(one => one.OwnerId != caster.OwnerId)) meant.Remove(caster);
        return meant;
    }

    public async Task Play()
    {
        using var playing = CancellationTokenSource.CreateLinkedTokenSource(_view.Lifetime);
        _playing = playing.Token;
        _caster.AnimationController.SetAnimation(_type, new CharacterAnimation(_motion.Motion));
        _hand = new Handful(_caster.Figure.Actor, _motion.Holds);
        _caster.Acts = true;
        // Whoever vanishes is gone at once: a shimmer that comes slowly would give away where he went.
        var look = GetsStatus(StatusType.Stealth) ? _caster.Object.Get<CharacterStealthVisual>() : null;
        if (look != null) look.InstantReveal = true;
        try
        {
            foreach (var step in _motion.Steps)
            {
                if (step.At == CardStep.Pass) DamageAll(step).Go();
                else if (step.Flight is null) RaiseArm(step);
            }
            if (_hits.Length > 0 && Skeleton.Find(_motion.Aims ?? "") is { } bone) Aim(bone).Go();
            TakeLight();
            MakeRoom(_caster, Body(FeetOf(_caster), _caster));
            Uncover();
            foreach (var one in _meant)
            {
                var isFoe = one.OwnerId != _caster.OwnerId;
                (one.IsInDanger, one.IsHelped) = (isFoe, !isFoe);
                if (!isFoe) one.SetSign(GiftFor(one, _change));
                if (!isFoe) one.Appear();
            }
            _view.LingerOver(_change);
            _view.Hurry();
            var limit = ExecuteSafetyCheck();
            var body = _caster.PlayAnimation(_type, FindGoal(), OnAnimationCallback);
            await Task.WhenAny(_tcs.Task, body, limit);
            // One that comes late may only now send something off.
            while (!limit.IsCompleted && _flights.Exists(static flight => !flight.IsCompleted)) await Task.WhenAny(Task.WhenAll(_flights), limit);
            if (_flights.Find(static flight => flight.IsFaulted) is { } broken) await broken;
            if (limit.IsCompletedSuccessfully) throw new TimeoutException($"{_caster.Data.Id}: '{_motion.Motion}' for {_type} didn't end within {MaxDuration} seconds.");
        }
        finally
        {
            playing.Cancel();
            _caster.Acts = false;
            if (look != null) look.InstantReveal = false;
            _hand.PutAway();
            _view.HurryNoMore();
            Release();
            StepBack();
        }
        if (_motion.Keeps is { } status) KeepPose(status);
    }

    /// <summary>Something happens that nobody does just now: a trap goes off, or a card comes late whose owner has fallen. One sees whose it was, and whom it hits, as with any card.</summary>
    public static void Point(GameplayView view, GameplayCharacter owner, Change change)
    {
        var play = new CardPlay(view, owner, AnimationType.None, new CardMotion(), change);
        play.TakeLight();
        play.MakeRoom(owner, Body(play.FeetOf(owner), owner));
        play.Uncover();
        foreach (var one in play._meant) one.IsInDanger = Array.Exists(play._hits, hit => hit.TargetId == one.CharacterId);
        view.UIController.ShowActor(owner);
        view.UIController.ShowMeant(owner, play._meant);
    }

    // Everybody stands as what he is in this card: in its owner's light, on a ring, or in the shade.
    private void TakeLight()
    {
        foreach (var one in _view.Characters)
        {
            var (isMeant, isOwn) = (_meant.Contains(one), one.OwnerId == _caster.OwnerId);
            one.IsAside = one != _caster && !isMeant;
            one.IsGiven = one != _caster && isMeant && isOwn;
            one.IsStruck = isMeant && !isOwn;
            // Whoever waits for a blow of somebody else's isn't meant as long as one strikes back.
            (one.IsInDanger, one.IsHelped) = (false, false);
            one.IsFound = one == _caster ? !GetsStatus(StatusType.Stealth) : isMeant && !isOwn;
            // Whoever strikes back has the light for so long.
            one.SetActing(one == _caster);
            // Whoever does good to himself alone stands in his own light on a ring of theirs.
            one.Slot.SetMeant(!isMeant || (one == _caster && _meant.Count > 1) ? null : isOwn ? CharacterSlot.Helped : "marker-target");
        }
        ClearStage();
    }

    // A battle that the player has stopped may stand still for as long as he likes, and an answer has its own time.
    private async Task ExecuteSafetyCheck()
    {
        for (var left = MaxDuration; left > 0; left -= _view.IsPaused || _isAnswered ? 0 : Clock.Frame.Step) await Frames.Next(_playing);
    }

    private void KeepPose(StatusType status)
    {
        if (GetsStatus(status)) Pose.Keep(_caster, _motion.Motion, status);
        else _caster.PlayAnimation(AnimationType.Idle).Go();
    }

    /// <summary>What comes to somebody; null where he only gets well, which needs no other sign.</summary>
    public static StatusType? GiftFor(GameplayCharacter friend, Change all) => all.SubChanges.Any(change => change is HealChange or ResurrectChange && TargetOf(change) == friend.CharacterId)
        ? null
        : all.SubChanges.OfType<StatusChange>().FirstOrDefault(change => change.TargetId == friend.CharacterId && !change.RemoveStatus && StatusCollection.GetMetadata(change.StatusType) is { Hidden: false })?.StatusType;

    private bool GetsStatus(StatusType status)
    {
        foreach (var change in _change.SubChanges)
            if (change is StatusChange { RemoveStatus: false } own && own.TargetId == _caster.CharacterId && own.StatusType == status) return true;
        return false;
    }

    private static CharacterId? TargetOf(Change change) => change switch
    {
        DamageChange hit => hit.TargetId,
        HealChange heal => heal.TargetId,
        // Whoever has laid traps has nothing of them, and nobody is hurt yet: one sees what lies there.
        StatusChange status => status.StatusType == StatusType.Trap ? null : status.TargetId,
        ResurrectChange back => back.TargetId,
        // It comes to him too, and does nothing there.
        MessageChange { Message: "FullHealthToast" or "HealBlockToast" or "ResistToast", TargetId: { } id } => id,
        _ => null,
    };

    private void OnAnimationCallback(string callbackName)
    {
        if (callbackName == "Depart") StepForward();
        else if (callbackName == "Return") StepBack();
        // For as long as something is out there.
        else if (callbackName == "Wait" && !_isComingBack && _flights.Exists(static flight => !flight.IsCompleted)) _caster.Figure.Actor.Speed = 0;
        foreach (var step in _motion.Steps.Where(step => step.At == callbackName))
        {
            if (step.After > 0) _flights.Add(DelayedFireFunction(step));
            else PlayFire(step);
        }
        if (callbackName == "End") _tcs.TrySetResult();
    }

    // Whoever has thrown something that visits many stands there until it is on its way to him: then he has as long as his motion takes from there.
    private async Task<float> AwaitCatch(string marker)
    {
        var actor = _caster.Figure.Actor;
        var markers = actor.Species[_motion.Motion].Markers;
        var (wait, caught) = (TimeOf("Wait"), TimeOf(marker));
        while (actor.Playing == _motion.Motion && actor.Time < wait) await Frames.After(FrameStage.Motions, _playing);
        GoOn();
        return Math.Max(0.1f, (caught - actor.Time) / actor.Species.Speed);

        float TimeOf(string name) => markers.First(known => known.Name == name).Time;
    }

    private void GoOn()
    {
        _isComingBack = true;
        if (_caster.Alive()) _caster.Figure.Actor.Speed = 1;
    }

    private async Task DelayedFireFunction(CardStep step)
    {
        await Clock.Game.Delay(step.After, _playing);
        PlayFire(step);
    }

    private void PlayFire(CardStep step)
    {
        var changes = ChangesOf(step);
        if (step.Flight is { } flight)
        {
            PlayThrow(step, flight, changes);
            return;
        }
        if (step.Burst != null) Burst(step.Burst, step);
        if (step.BurstSound is { } sound) Spectacle.PlaySound(sound, _caster.AimTrans);
        if (step.Forces is { } motion)
        {
            Force(motion);
            return;
        }
        PlayImpact(step, changes);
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
            Carry(_view.ShowEffect(effect, _caster.PlaceOf(place), FeetOf(_caster), _caster.Layer + Effect.AboveBody, FromRight), place).Go();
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
        // Above whoever is meant, if that is one.
        if (step.BurstAt == BurstPlace.Sky) middle = new Vector2(_hits.Length == 1 && FirstTarget is { } one ? FeetOf(one).X : middle.X, _view.SlotController.FightView.Top);
        _view.ShowEffect(effect, middle, middle, crowd.Max(static one => one.Layer) + Effect.AboveBody, FromRight);
    }

    private Vector2 FeetOf(GameplayCharacter character) => _view.PlaceOf(character.Slot.Object);
}
