using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.BattleAnimation.Changes;

/// <summary>
/// A card is played. First its owner shows it, and brings down what the card does at his blows; then comes what he left, then helpers
/// who join the attack, and at last the next turn.
/// </summary>
public sealed class PlayCardAnimation : AnimationHandler<PlayCardChange>
{
    private static readonly TypeQuery
        _displays = TypeQuery.With(ChangeType.SelectableCard, ChangeType.SelectCard, ChangeType.Anger),
        _effects = TypeQuery.WithNo(ChangeType.PlayCard, ChangeType.SwitchTurn);

    public override ChangeType Type => ChangeType.PlayCard;

    protected override async Task Play(GameplayView view, PlayCardChange change)
    {
        using (change.MarkPlaying()) await Show(view, change);
        await PlayInParallel(view, change.SubChanges, _effects);
        await WaitForAssistCards(view, change);
        await PlayInParallel(view, change.SubChanges);
    }

    protected override async Task Show(GameplayView view, PlayCardChange change)
    {
        PlayInParallel(view, change.SubChanges, _displays).Go();
        if (IsOwnTurn(change)) view.UIController.SetUserCharacters(null, null, null);

        var caster = await FindCharacter(view, change.CasterId, change);
        caster.SetPlayedCardId(change.CardId);
        caster.UpdateSpeedBar(change.CasterSpeed, immediate: false);
        var card = caster.FindCardStringId(change.CardId);
        if (caster.OwnerId == view.PlayerId) Current.Find<IBattleReports>()?.SendCharacterUse(caster.Data.Id, 0, card ?? "");

        if (caster.GetAnimationHandler(change.CardId) is { } handler) await Perform(view, handler, change);
        caster.Say(CharacterDialogTrigger.PlayCard, card);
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

    // An answer or a helper's card leaves the player his hand.
    private static bool IsOwnTurn(PlayCardChange change)
    {
        for (var above = change.Parent; above != null; above = above.Parent)
            if (above is PlayCardChange or CounterAttackChange) return false;
        return true;
    }

    private static async Task WaitForAssistCards(GameplayView view, PlayCardChange change)
    {
        foreach (var assist in change.GetSubChangesOfType<StatusChange>(recursive: false).Where(static status => status.StatusType == StatusType.Assist))
            foreach (var card in assist.GetSubChangesOfType<PlayCardChange>(recursive: false))
                await Frames.Until(() => card.Status == PlayStatus.Completed || change.IsTreeCancelled, view.Lifetime);
    }
}

/// <summary>A part of a card that was meant for later happens now.</summary>
public sealed class DelayedPlayCardAnimation : AnimationHandler<DelayedPlayCardChange>
{
    public override ChangeType Type => ChangeType.DelayedPlayCard;

    protected override async Task Show(GameplayView view, DelayedPlayCardChange change)
    {
        var caster = await FindCharacter(view, change.CasterId, change);
        if (caster.GetDelayedAnimationHandler(change.CardId) is { } handler) await PlayCardAnimation.Perform(view, handler, change);
    }
}
