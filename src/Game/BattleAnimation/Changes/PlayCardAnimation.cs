using Cowbell.Game.BattleAnimation.Cards;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.BattleAnimation.Changes;

/// <summary>
/// A card is played. First its owner shows it, and brings down what the card does at his blows; then comes what he left, then helpers
/// who join the attack, and at last the next turn.
/// </summary>
public sealed class PlayCardAnimation : AnimationHandler<PlayCardChange>
{
    private const double LongestEffects = 15, DeedGoes = 0.15;

    /// <summary>So long one sees whom something will hit that nobody does just now.</summary>
    internal const double BeforeBlow = 0.45;

    private static readonly TypeQuery
        _displays = TypeQuery.With(ChangeType.SelectableCard, ChangeType.SelectCard, ChangeType.Anger),
        _effects = TypeQuery.WithNo(ChangeType.PlayCard, ChangeType.SwitchTurn);

    public override ChangeType Type => ChangeType.PlayCard;

    protected override async Task Play(GameplayView view, PlayCardChange change)
    {
        using (change.MarkPlaying()) await Show(view, change);
        await PlayInParallel(view, change.SubChanges.Where(static one => !Traps.IsSprung(one)), _effects);
        await WaitForEffects(view, change);
        if (change.SubChanges.FirstOrDefault(Traps.IsSprung) is StatusChange trap) await SpringTrap(view, change, trap);
        await PlayInParallel(view, change.SubChanges);
    }

    // First everybody has seen what the card did, and who fell by it. Then the light stays on whoever has stepped on a trap, and it goes off: its owner does nothing now, and may have fallen long ago.
    private static async Task SpringTrap(GameplayView view, PlayCardChange change, StatusChange trap)
    {
        await SwitchTurnAnimation.EndLastTurn(view);
        await Frames.Until(() => !view.Characters.Exists(static one => one.Hud.IsToldOf), view.Lifetime);
        if (view.GetCharacter(trap.TargetId) is { } owner && view.GetCharacter(change.CasterId) is { } struck)
        {
            foreach (var one in view.Characters) one.IsAside = one != struck;
            struck.SetActing(true);
            view.UIController.ShowActor(struck);
            view.UIController.HideTarget(struck.OwnerId);
            if (Traps.Of(owner).FindCard(struck) is { } card) view.UIController.TellCard(owner, card, caught: struck);
            await Clock.Game.Delay(BeforeBlow, view.Lifetime);
        }
        view.LingerOver(trap);
        await view.PlayChange(trap);
        await WaitForEffects(view, change);
    }

    protected override async Task Show(GameplayView view, PlayCardChange change)
    {
        var chosen = view.GetCard(change.CardId);
        var counts = view.Kind.Counts(view.GameplayData);
        if (chosen is { NeedsAnger: true } && counts && !UserProfile.Instance.IsTutorialViewed(TutorialType.BellCard)) TutorialController.Instance.SetViewed(TutorialType.BellCard);
        var isOwnTurn = IsOwnTurn(change);
        if (isOwnTurn) view.UIController.PlayCard(change.CardId);
        else EndDeed(view);
        // After that: cards that go needn't hear of a fuller bell.
        PlayInParallel(view, change.SubChanges, _displays).Go();

        var caster = await FindCharacter(view, change.CasterId, change);
        var card = caster.FindCard(change.CardId);
        if (card is not null && Array.Exists(card.TriggerConditions, static condition => condition is ConditionAnger)) view.UIController.RingBell();
        caster.Say(CharacterDialogTrigger.PlayCard, card?.Id, () => CardPlay.MeantBy(view, caster, change));
        Tell(view, caster, change, isOwnTurn, chosen is null ? card : null).Go();
        caster.SetPlayedCardId(change.CardId);
        caster.UpdateSpeedBar(change.CasterSpeed, immediate: false);
        if (caster.OwnerId == view.PlayerId && counts) AnalyticsManager.SendCharacterUse(caster.Data.Id, 0, caster.FindCardStringId(change.CardId) ?? "");

        if (caster.GetAnimationHandler(change.CardId) is { } handler) await Perform(view, handler, change);
    }

    // The frame in which a card begins has enough to do. Whoever hasn't chosen the card himself reads what it is.
    private static async Task Tell(GameplayView view, GameplayCharacter caster, PlayCardChange change, bool isOwnTurn, CardData? card)
    {
        await Frames.Next(view.Lifetime);
        if (!isOwnTurn) view.UIController.ShowActor(caster);
        var meant = CardPlay.MeantBy(view, caster, change);
        view.UIController.ShowMeant(caster, meant);
        if (card is null) return;
        await Frames.Next(view.Lifetime);
        view.UIController.TellCard(caster, card, meant, change.Parent is CounterAttackChange ? view.GetCharacter(change.TargetId) : null);
    }

    /// <summary>Whatever goes wrong in a show, the card has been played.</summary>
    internal static async Task Perform(GameplayView view, CharacterAnimationHandler handler, Change change)
    {
        try
        {
            await handler.Play(view, change);
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            LogManager.LogError($"Error while playing card: {error.Message}");
            view.Stage.Report(error);
        }
    }

    // No turn lies between an answer, or a helper's card, and the one before: what is still said of that, flies or smokes would look like a part of this one.
    private static void EndDeed(GameplayView view)
    {
        DialogController.TryGetInstance?.Hush();
        view.ParticleController.FadeOut(DeedGoes);
    }

    // An answer or a helper's card leaves the player his hand.
    private static bool IsOwnTurn(PlayCardChange change)
    {
        for (var above = change.Parent; above != null; above = above.Parent)
            if (above is PlayCardChange or CounterAttackChange) return false;
        return true;
    }

    // What his blows have begun goes on by itself: answers to them, helpers, deaths. The next turn waits for the end of it.
    internal static async Task WaitForEffects(GameplayView view, Change change)
    {
        var effects = change.SubChanges.Where(static effect => _effects.IsTargetType(effect) && (effect.Status != PlayStatus.NotPlayed || !Traps.IsSprung(effect))).ToArray();
        var limit = Clock.Game.Now + Clock.Ticks(LongestEffects);
        await Frames.Until(() => change.IsTreeCancelled || Clock.Game.Now > limit || Array.TrueForAll(effects, static effect => effect.IsCompletedRecursive(out _)), view.Lifetime);
        if (Clock.Game.Now > limit) LogManager.LogError($"The effects of a card didn't end within {LongestEffects} seconds:\n{change.PrettyPrint()}");
    }
}

/// <summary>A part of a card that was meant for later happens now.</summary>
public sealed class DelayedPlayCardAnimation : AnimationHandler<DelayedPlayCardChange>
{
    public override ChangeType Type => ChangeType.DelayedPlayCard;

    protected override async Task Play(GameplayView view, DelayedPlayCardChange change)
    {
        await base.Play(view, change);
        await PlayCardAnimation.WaitForEffects(view, change);
    }

    protected override async Task Show(GameplayView view, DelayedPlayCardChange change)
    {
        var caster = await FindCharacter(view, change.CasterId, change);
        // It comes between two turns, and looks like one.
        CardPlay.Point(view, caster, change);
        if (caster.FindCard(change.CardId) is { } played) view.UIController.TellCard(caster, played);
        if (!caster.IsDead && caster.GetDelayedAnimationHandler(change.CardId) is { } handler) await PlayCardAnimation.Perform(view, handler, change);
        else await Clock.Game.Delay(PlayCardAnimation.BeforeBlow, view.Lifetime);
    }
}
