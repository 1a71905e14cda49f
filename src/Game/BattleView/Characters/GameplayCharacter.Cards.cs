using Cowbell.Game.BattleAnimation;
using Cowbell.Game.BattleView.Hud;
using Cowbell.Game.Tutorial;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Game.BattleView.Characters;

// His cards and what belongs to them, and what a finger on him does.
public sealed partial class GameplayCharacter
{
    private bool IsReactionCard(CardId cardId) =>
        DataPack.CreateCharacterData.HasReactionCard && cardId == DataPack.CreateCharacterData.ReactionCardId;

    public bool HasCard(CardId cardId) => CardIds.Contains(cardId);

    /// <summary>The name that a card of this battle has in the definitions.</summary>
    public string? FindCardStringId(CardId cardId)
    {
        if (IsReactionCard(cardId)) return Data.ReactionCard?.Id;
        var index = IndexOf(cardId);
        if (index >= 0 && DynamicData?.Cards is { } cards && index < cards.Count) return cards[index].Id;
        LogManager.LogError($"cannot find card with id: {cardId}");
        return null;
    }

    public CardId FindCardId(string cardStringId)
    {
        var index = DynamicData?.Cards?.FindIndex(card => card.Id == cardStringId) ?? -1;
        if (index >= 0 && index < CardIds.Count) return CardIds[index];
        LogManager.LogError($"cannot find card with string id: {cardStringId}");
        return CardId.Null();
    }

    /// <summary>The definition of one of his cards, also of the one with which he answers. A level's own fighters have no cards that they could raise, but they play them.</summary>
    public CardData? FindCard(CardId cardId) => IsReactionCard(cardId) ? Data.ReactionCard : Data.Cards.ElementAtOrDefault(IndexOf(cardId));

    /// <summary>What the player sees of a card, if it is in his hand.</summary>
    public GameplayCard2? GetGameplayCard(string cardStringId) => View.GetCard(FindCardId(cardStringId));

    /// <summary>What his body does for a card: his answer looks like his first card.</summary>
    public AnimationType GetCardAnimationState(CardId cardId) => IsReactionCard(cardId) ? AnimationType.Launch1 : IndexOf(cardId) switch
    {
        0 => AnimationType.Launch1,
        1 => AnimationType.Launch2,
        2 => AnimationType.Launch3,
        _ => AnimationType.None,
    };

    public CharacterAnimationHandler? GetAnimationHandler(AnimationType type) => AnimationHandlers.GetValueOrDefault(type);

    public CharacterAnimationHandler? GetDelayedAnimationHandler(AnimationType type) => DelayedAnimationHandlers.GetValueOrDefault(type);

    public CharacterAnimationHandler? GetAnimationHandler(CardId cardId) => GetAnimationHandler(GetCardAnimationState(cardId));

    public CharacterAnimationHandler? GetDelayedAnimationHandler(CardId cardId) => GetDelayedAnimationHandler(GetCardAnimationState(cardId));

    /// <summary>Tells who he is, and aims at him if he is an enemy.</summary>
    public void OnPointerClick()
    {
        if (IsDead || !Ready || View.UIController.IsCovered) return;
        ShowToast(Data.Name);
        SelectCharacter();
    }

    /// <summary>Aims at him, if that is allowed.</summary>
    public void SelectCharacter()
    {
        if (CanBeSelected()) View.SelectTarget(CharacterId);
    }

    /// <summary>Only enemies can be aimed at, and nobody before the battle has begun or while something is explained.</summary>
    public bool CanBeSelected() =>
        !IsDead && OwnerId != View.PlayerId && (View.IsOnline || View.TutorialController is { IsReady: true, IsHighlightActive: false });

    /// <summary>Opens what there is to know about what lies on him.</summary>
    public void ShowEffects() => ShowInfo(asksForEffects: true);

    private void ShowInfo(bool asksForEffects)
    {
        if (View.TutorialController.IsReady && TutorialController.TryGetInstance is not { IsTutorialActive: true }) View.UIController.ShowCharacterInfo(this, asksForEffects);
    }

    private int IndexOf(CardId cardId)
    {
        for (var i = 0; i < CardIds.Count; i++)
            if (CardIds[i] == cardId) return i;
        return -1;
    }
}
