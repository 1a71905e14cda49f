using Cowbell.Workshop.Battles;

namespace Cowbell.Workshop.Gallery;

/// <summary>Every card of an animal in turn, as a battle shows it.</summary>
internal sealed class CardScene : GalleryScene
{
    public override string Name => "cards";

    public override IReadOnlyList<string> Variants => [.. GalleryStage.Content.Catalogue.Characters.Characters.Select(static animal => animal.Id)];

    public override void Build(SceneObject place, string variant)
    {
        Play(new CardTrial(GalleryStage.Content, place, variant, fromRight: false)).Go();
    }

    private static async Task Play(CardTrial trial)
    {
        for (var card = 0; ; card = (card + 1) % 3)
        {
            await Clock.Game.Delay(0.5, trial.View.Lifetime);
            await trial.Play(card);
        }
    }
}
