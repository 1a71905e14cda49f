/*
 * Handles changes that need little show: each handler takes one kind of change and turns it into
 * calls on a fighter, a card or the display. Changes to health go through TakeDamage with the sign
 * turned, so healing and rising share one path with blows. The potion and the card preview also
 * lead other changes: they decide when, or in which order, the changes beneath them are played.
 * The handlers keep no state of their own; what they set stays on the view's characters, cards and
 * controllers.
 */
using Cowbell.Game.BattleAnimation.Cards;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleAnimation.Changes;

// Changes that one look at a fighter or a display tells.

public sealed class HealAnimation : AnimationHandler<HealChange>
{
    public override ChangeType Type => ChangeType.Heal;

    protected override async Task Show(GameplayView view, HealChange change)
    {
        var character = await FindCharacter(view, change.TargetId, change);
        // Healing is negative damage: a heal of 12 arrives as -12. It counts as explained only
        // when a turn begins, because the next line then names the regeneration behind it.
        character.TakeDamage(-change.Heal, isExplained: change.Parent is SwitchTurnChange);
        if (change.Parent is SwitchTurnChange) view.UIController.TellCause(character, character.Hud.TellCause(view.Stage.Views.Style.HueOf("leaf.light"), StatusType.Regeneration, StatusType.MinorRegeneration));
        character.Show("healing", "heal");
    }
}

public sealed class ResurrectAnimation : AnimationHandler<ResurrectChange>
{
    public override ChangeType Type => ChangeType.Resurrect;

    protected override async Task Show(GameplayView view, ResurrectChange change)
    {
        var character = await FindCharacter(view, change.TargetId, change);
        // Takes back the dead state that DestroyAnimation sets, before he gets health and enters.
        character.SetDeadState(false);
        character.TakeDamage(-change.HP);
        character.ShowToast(DynamicTexts.GetText("RisenToast"), view.Stage.Views.Style.HueOf("leaf.light"));
        character.Show("healing", "revive");
        // Not awaited: the change is over while he is still entering.
        character.PlayAnimation(AnimationType.Enter, character.Slot.Object, null).Go();
    }
}

public sealed class LockCardAnimation : AnimationHandler<LockCardChange>
{
    public override ChangeType Type => ChangeType.LockCard;

    protected override Task Show(GameplayView view, LockCardChange change)
    {
        // A card that the view doesn't find is passed over.
        view.GetCard(change.CardId)?.SetLocked(change.Locked);
        return Task.CompletedTask;
    }
}

public sealed class AngerAnimation : AnimationHandler<AngerChange>
{
    public override ChangeType Type => ChangeType.Anger;

    protected override Task Show(GameplayView view, AngerChange change)
    {
        view.UIController.SetAnger(change);
        return Task.CompletedTask;
    }
}

/// <summary>A potion falls over the side for which it is meant. What it does there is seen once it has broken.</summary>
public sealed class PlayElixirAnimation : AnimationHandler<PlayElixirChange>
{
    private const double Reading = 0.8, NumbersGo = 0.12;

    public override ChangeType Type => ChangeType.PlayElixir;

    // As with a card: until it is there one sees for whom it is.
    protected override async Task Play(GameplayView view, PlayElixirChange change)
    {
        // Ids without a character drop out. The list is made once, so the same fighters are
        // marked, unmarked and hushed.
        var reached = CardPlay.TouchedBy(change.SubChanges).Select(view.GetCharacter).OfType<GameplayCharacter>().ToList();
        foreach (var one in reached)
        {
            // Friend or foe is seen from the thrower: an opponent's potion on the player's fighter
            // marks him as in danger.
            var isFoe = one.OwnerId != change.CasterId;
            (one.IsAside, one.IsInDanger, one.IsHelped) = (false, isFoe, !isFoe);
            if (!isFoe) one.SetSign(CardPlay.GiftFor(one, change));
        }
        // The marks go even when the show fails or is cancelled. Only after that do the potion's
        // effects play.
        try { using (change.MarkPlaying()) await Show(view, change); }
        finally { foreach (var one in reached) one.IsInDanger = one.IsHelped = false; }
        await PlayInParallel(view, change.SubChanges);
        // A player who chooses for himself isn't held up, and his numbers aren't hushed here.
        if (view.IsCurrentPlayerTurn && !view.IsAutoPlay(view.PlayerId)) return;
        // Who has thrown it plays a card at once, and that hasn't done all this.
        await Clock.Game.Delay(Reading, view.Lifetime);
        foreach (var one in reached) one.Hud.Hush(NumbersGo);
    }

    protected override Task Show(GameplayView view, PlayElixirChange change)
    {
        var elixirs = view.UIController.Elixirs;
        // Only the player's own potion updates the mana, and it does so before the fall.
        if (change.CasterId != view.PlayerId) return elixirs.PlayDroppingElixirItem(change.ElixirId, change.TargetId);
        elixirs.SetMana(change.RemainingMana);
        return elixirs.PlayUserDroppingElixirItem(change.TargetId);
    }
}

/// <summary>Somebody would get something from the card that the player holds.</summary>
public sealed class PreviewAnimation : AnimationHandler<PreviewChange>
{
    public override ChangeType Type => ChangeType.Preview;

    /// <summary>
    /// The effect stays until SelectCardAnimation clears it with null.
    /// </summary>
    protected override async Task Show(GameplayView view, PreviewChange change) => (await FindCharacter(view, change.Target, change)).SetPreviewEffect(change);
}

public sealed class PreviewCardAnimation : AnimationHandler<PreviewCardChange>
{
    public override ChangeType Type => ChangeType.PreviewCard;

    /// <summary>One after the other, the certain ones first.</summary>
    protected override async Task Show(GameplayView view, PreviewCardChange change)
    {
        foreach (var character in view.Characters) character.HideAim();
        // False sorts before true and equals keep their order: random A, certain B, certain C play
        // as B, C, A.
        foreach (var preview in change.GetSubChangesOfType<PreviewChange>(recursive: false).OrderBy(static preview => preview.IsRandom).ToArray())
            await view.PlayChange(preview);
    }
}

/// <summary>The hand shows by itself what can be played.</summary>
public sealed class SelectableCardAnimation : AnimationHandler<SelectableCardChange>
{
    public override ChangeType Type => ChangeType.SelectableCard;
}

public sealed class TurnsAnimation : AnimationHandler<TurnsChange>
{
    public override ChangeType Type => ChangeType.Turns;

    protected override async Task Show(GameplayView view, TurnsChange change)
    {
        // The new order is shown only after this wait; without turns the list is empty.
        await WaitForCharactersToBeReady(view, change, [.. (change.Turns ?? []).Select(static turn => turn.CharacterId)]);
        view.UIController.SetTurns(change);
    }
}
