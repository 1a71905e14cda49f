using Cowbell.Game.BattleAnimation.Cards;

namespace Cowbell.Workshop.Gallery;

/// <summary>The course of a motion, and below it how it looks on every animal.</summary>
internal sealed class MotionScene : GalleryScene
{
    public override string Name => "motions";

    public override IReadOnlyList<string> Variants => [.. Bestiary.Default.Motions.Names];

    public override void Build(SceneObject place, string variant)
    {
        // Shown by whom it was made for: the first who plays a card with it.
        var player = CardMotions.Default.All.FirstOrDefault(card => card.Value.Motion == variant && card.Key.Contains('-', StringComparison.Ordinal)).Key?.Split('-')[0] ?? "Onagar";
        place.Add(new MotionSheet([.. MotionPicture.Course(player, variant, 7)], bottom: 0.3f));
        place.Add(new MotionSheet([.. Bestiary.Default.Names.Select(animal => MotionPicture.Strongest(animal, variant, animal))], top: 0.3f));
    }
}

/// <summary>All that an animal does.</summary>
internal sealed class AnimalScene : GalleryScene
{
    public override string Name => "animals";

    public override IReadOnlyList<string> Variants => [.. Bestiary.Default.Names];

    public override void Build(SceneObject place, string variant) =>
        place.Add(new MotionSheet([.. Bestiary.Default.Motions.Names.Select(motion => MotionPicture.Strongest(variant, motion, motion))]));
}
