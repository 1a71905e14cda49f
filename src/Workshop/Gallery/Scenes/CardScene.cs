/*
 * Sets up a CardTrial for the chosen animal, lays its card drawings in a row along the bottom, and
 * leaves Play running unawaited, so Build returns at once while the cards go on in turn.
 */
using Cowbell.Workshop.Battles;

namespace Cowbell.Workshop.Gallery;

/// <summary>Every card of an animal in turn, as a battle shows it, and below them their drawings.</summary>
internal sealed class CardScene : GalleryScene
{
    private const float Size = 240;

    public override string Name => "cards";

    public override IReadOnlyList<string> Variants => [.. GalleryStage.Content.Catalogue.Characters.Characters.Select(static animal => animal.Id)];

    public override void Build(SceneObject place, string variant)
    {
        var trial = new CardTrial(GalleryStage.Content, place, variant, fromRight: false);
        ShowDrawings(place, trial.Caster.Data.Cards);
        Play(trial).Go();
    }

    private static void ShowDrawings(SceneObject place, CardData[] cards)
    {
        var canvas = new SceneObject("drawings", place).Add<Canvas>();
        var hand = new SceneObject("hand", canvas.Object).Add(new Row { Bottom = 20, Gap = 40 });
        foreach (var card in cards)
            new SceneObject(card.Id, hand.Object).Add(new Image { Art = card.CardArtLoader, Width = Size, Height = Size });
    }

    private static async Task Play(CardTrial trial)
    {
        // Goes 0, 1, 2 and back to 0, so the animal needs three cards. The loop has no exit of its
        // own; the delay, tied to the view's lifetime, ends it.
        for (var card = 0; ; card = (card + 1) % 3)
        {
            await Clock.Game.Delay(0.5, trial.View.Lifetime);
            await trial.Play(card);
        }
    }
}
