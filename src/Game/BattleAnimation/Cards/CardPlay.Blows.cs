using System.Numerics;
using Cowbell.Game.BattleAnimation.Changes;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Game.BattleAnimation.Cards;

// Which blow brings what, and how it is seen, heard and felt.
internal sealed partial class CardPlay
{
    private const double LookTime = 0.6;

    /// <summary>So much longer a blow stands still that fells somebody.</summary>
    private const double FallTime = 0.06;

    private readonly DamageChange?[] _blows;
    private bool _isAnswered;

    /// <summary>The blow lands: it is seen, heard and felt, and what it does begins.</summary>
    private void PlayImpact(CardStep step, IEnumerable<Change> changes)
    {
        var now = changes.Where(static change => change.Status == PlayStatus.NotPlayed).ToArray();
        var hits = now.OfType<DamageChange>().Where(static hit => !hit.IsDodged).ToArray();
        if (hits.Length > 0)
        {
            _view.Savour();
            // A friend who has got his share before has no part in the blow.
            foreach (var friend in _meant) friend.IsAside |= friend is { IsGiven: true, IsHelped: false };
            foreach (var victim in _forced) victim.BarsInTheWay = false;
            if (_motion.Goes == Course.ToTarget && _opponent is { } opponent) LightUp(opponent);
            if (step.Effect is { } effect && (step.Flight != null || step.At == CardStep.Pass || EarlyOf(effect) == 0))
                ShowOn(hits, effect);
            if (step.Sound is { } sound) Spectacle.PlaySound(sound, (_view.GetCharacter(hits[0].TargetId) ?? _caster).AimTrans);
        }
        // It went wide: nothing is on its way to anybody any more.
        if (Array.Exists(now, static change => change is MessageChange { Message: "MissToast" })) foreach (var one in _meant) one.IsInDanger = false;
        Mark(step, now);
        var kills = Kills(hits);
        // What only strengthens is felt too, if it is heavy; what goes wide isn't.
        var isBlow = Array.Exists(now, static change => change is DamageChange or MessageChange { Message: "MissToast" });
        if (isBlow ? hits.Length > 0 : now.Length > 0 && step.Weight > 1) Impact(step, step.Weight + (kills ? 1 : 0), kills);
        AnimationHandler.PlayInParallel(_view, now).Go();
        if (_motion.Goes == Course.ToTarget && changes.OfType<DamageChange>().SelectMany(static hit => hit.SubChanges).OfType<CounterAttackChange>().FirstOrDefault(CounterAttackAnimation.IsBetweenBlows) is { } answer) Suffer(answer).Go();
    }

    /// <summary>Whoever is struck back at between two blows stands where he is until that is over: one of them acts, and then the other. Then the light is his again.</summary>
    private async Task Suffer(CounterAttackChange answer)
    {
        var actor = _caster.Figure.Actor;
        _isAnswered = true;
        try
        {
            do
            {
                actor.Speed = 0;
                // His blow has been seen. From now on he isn't the one who strikes.
                if (!actor.IsInterrupted && _caster.Hud.HP > 0 && answer.Status >= PlayStatus.Playing) actor.Interrupt();
                await Frames.Next(_playing);
            }
            while (_caster.Hud.HP > 0 && !answer.IsTreeCancelled && !answer.IsCompletedRecursive(out _));
        }
        finally
        {
            _isAnswered = false;
            actor.Speed = 1;
            actor.GoOn(isDone: IsDone());
        }
        if (_caster.Hud.HP < 1 || IsDone()) return;
        // What became of the answer is over, and nobody shall take it for the next blow's end.
        _caster.Hud.Hush(DashTime);
        TakeLight();
        foreach (var id in TouchedBy(_change.SubChanges.Where(static one => one.Status == PlayStatus.NotPlayed)))
            if (_view.GetCharacter(id) is { } next && next != _caster) (next.IsInDanger, next.IsHelped) = (next.OwnerId != _caster.OwnerId, next.OwnerId == _caster.OwnerId);
        StepForward();
        _view.UIController.ShowActor(_caster);
        _view.UIController.ShowMeant(_caster, _meant);
        if (_change is PlayCardChange play && _caster.FindCard(play.CardId) is { } card) _view.UIController.TellCard(_caster, card);

        bool IsDone() => Array.TrueForAll(_hits, static hit => hit.Status != PlayStatus.NotPlayed);
    }

    // What is seen on whoever it reaches, besides the blow. Who only gets a status has no pain that could show it; who got out of the way did so before.
    private void Mark(CardStep step, Change[] changes)
    {
        foreach (var id in TouchedBy(changes))
        {
            var hits = Array.FindAll(_hits, hit => hit.TargetId == id);
            if (_view.GetCharacter(id) is not { } touched || (hits.Length > 0 && Array.TrueForAll(hits, static hit => hit.IsDodged))) continue;
            (touched.Guard, touched.IsInDanger, touched.IsHelped) = (step.Guard, false, false);
            if (step.Marks is { } marked && !Array.Exists(changes, change => change is StatusChange got && got.TargetId == id && got.StatusType == marked)) continue;
            if (Array.Exists(changes, change => change is DamageChange hit && hit.TargetId == id)) touched.Reaction = step.Reacts;
            else if (hits.Length == 0 && step.Reacts is { } motion) Begin(touched, motion);
            if (step.Leaves is { } keepsake)
            {
                Worn.Show(touched, keepsake);
                if (keepsake.Spends) _hand.Spend();
            }
            if (Glaze.All.GetValueOrDefault(step.Looks ?? "") is { } look) touched.Object.Get<CharacterStealthVisual>()?.Show(look, LookTime);
        }
    }

    // The two stand out from everybody behind them.
    private void LightUp(GameplayCharacter opponent)
    {
        var place = _view.PlaceOf(opponent.AimTrans) - new Vector2(Reach / 2 * opponent.Slot.Object.Scale.Y * Direction, 0);
        Remember(_view.ShowEffect("flash", place, place, opponent.Slot.CharacterLayer - 1));
    }

    private void Remember(Effect effect) => _bursts.Add((effect, effect.Since));

    // Whoever strikes stands still for a moment, as if the air were thick.
    private void Impact(CardStep step, int weight, bool kills)
    {
        if (_motion.Goes != Course.ThroughRow && step.Flight is null) Hold(0.02 + 0.025 * weight + (kills ? FallTime : 0)).Go();
        if (weight < 2) return;
        _view.GameCamera.Shake(4 + 3 * weight, 0.12 + 0.06 * weight);
        if (weight > 2) VibrationController.TryGetInstance?.PlayHeavyVibrate();
    }

    private async Task Hold(double seconds)
    {
        var actor = _caster.Figure.Actor;
        actor.Speed = 0;
        try { await Clock.Game.Delay(seconds, _playing); }
        finally
        {
            if (!_isAnswered) actor.Speed = 1;
        }
    }

    // Some things are seen before the blow lands: the weapon's trace, and whoever gets out of its way.
    private void RaiseArm(CardStep step)
    {
        if (_caster.Figure.Actor.Species[_motion.Motion].Markers.All(known => known.Name != step.At)) return;
        var changes = ChangesOf(step);
        // As a rule nobody gets out of the way, and the frame in which a card begins has enough to do.
        if (Array.Exists(changes, static change => change is DamageChange { IsDodged: true } or DamageChange { IsBlocked: true })) Forestall(changes, lead => Approach(step, lead)).Go();
        if (step.Effect is { } effect && EarlyOf(effect) is var early and > 0) Swing(step, effect, early).Go();
    }

    private async Task Swing(CardStep step, string effect, double early)
    {
        await Approach(step, early);
        var hits = ChangesOf(step).Where(static change => change is DamageChange { IsDodged: false }).ToArray();
        if (step.Covers) foreach (var victim in TouchedBy(hits).Select(_view.GetCharacter).OfType<GameplayCharacter>()) (victim.BarsInTheWay, victim.IsInDanger) = (true, false);
        ShowOn(hits, effect);
    }

    private void ShowOn(IEnumerable<Change> hits, string effect)
    {
        // What is taken from somebody flies to where he will stand again.
        var home = FeetOf(_caster) - new Vector2(0, 130);
        foreach (var victim in TouchedBy(hits).Select(_view.GetCharacter).OfType<GameplayCharacter>())
            Remember(_view.ShowEffect(effect, _view.PlaceOf(victim.AimTrans), FeetOf(victim), victim.Layer + Effect.AboveBody, FromRight, home));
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
        if (step.Hit is { } number) return GetDamage(number) is { } hit ? [hit] : [];
        var query = GetTypeQuery(step);
        return [.. _change.SubChanges.Where(change => change.Status == PlayStatus.NotPlayed && query.IsTargetType(change) && !Traps.IsSprung(change))];
    }

    private static TypeQuery GetTypeQuery(CardStep step) => step.Shows.Count > 0 ? TypeQuery.With([.. step.Shows]) : _toPeople;

    /// <summary>Which damage each numbered blow brings: one that falls on a slot that of whoever stands there, the others in turn.</summary>
    private DamageChange?[] DealBlows()
    {
        var blows = new DamageChange?[_motion.Steps.Select(static step => step.Hit ?? 0).DefaultIfEmpty().Max()];
        var left = _hits.ToList();
        foreach (var step in _motion.Steps)
            if (step is { Hit: > 0 and var number, Flight.Slot: { } slot } && left.Find(hit => StandsOn(hit.TargetId, slot)) is { } own)
            {
                blows[number - 1] = own;
                left.Remove(own);
            }
        var free = Enumerable.Range(0, blows.Length).Where(i => blows[i] is null).ToArray();
        // With fewer hits than blows the last blow still hits, and one before it goes wide; of things thrown the last ones do.
        var isThrown = _motion.Steps.Any(static step => step is { Hit: > 1, Flight: not null });
        for (var i = 0; i < Math.Min(left.Count, free.Length); i++) blows[free[i == left.Count - 1 && !isThrown ? ^1 : i]] = left[i];
        return blows;
    }

    private bool StandsOn(CharacterId id, int slot) => _view.GetCharacter(id) is { } one && one.Slot.Id == slot && one.OwnerId != _caster.OwnerId;

    private DamageChange? GetDamage(int number) => number > 0 ? _blows[number - 1] : null;
}
