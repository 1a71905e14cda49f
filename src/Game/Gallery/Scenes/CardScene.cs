/*
 * Sets up a card trial for one animal on one side and plays its cards 0, 1 and 2 round and round,
 * half a second of game time before each.
 */
using Cowbell.Game.BattleView.Trial;

namespace Cowbell.Game.Gallery;

/// <summary>Every card of an animal in turn, as a battle shows it.</summary>
internal sealed class CardScene : GalleryScene
{
    public override string Name => "cards";

    public override IReadOnlyList<string> Variants => [.. GalleryStage.Content.Catalogue.Characters.Characters.SelectMany(static animal => (string[])[animal.Id, $"{animal.Id}-right"])];

    public override void Build(SceneObject place, string variant)
    {
        // "Dog-right" gives "Dog" and fromRight; an id with a dash of its own would be cut short.
        var trial = new CardTrial(GalleryStage.Content, place, variant.Split('-')[0], fromRight: variant.EndsWith("-right", StringComparison.Ordinal));
        Play(trial).Go();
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
