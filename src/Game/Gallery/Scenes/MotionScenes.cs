/*
 * Lays out animal motions as one sheet that fills the window, cut in two ways: one scene fixes the
 * motion and walks through the animals, the other fixes the animal and walks through the motions.
 * Both hand their pairs, animal first, to the same view, which draws the sheet at the screen's
 * size and disposes of it when it is destroyed itself.
 */
namespace Cowbell.Game.Gallery;

/// <summary>One motion of all animals.</summary>
internal sealed class MotionScene : GalleryScene
{
    public override string Name => "motions";

    public override IReadOnlyList<string> Variants => [.. Bestiary.Default.Motions.Names];

    public override void Build(SceneObject place, string variant) =>
        MotionSheetView.Show(place, Bestiary.Default.Names.Select(animal => (animal, variant)));
}

/// <summary>All motions of one animal.</summary>
internal sealed class AnimalScene : GalleryScene
{
    public override string Name => "animals";

    public override IReadOnlyList<string> Variants => [.. Bestiary.Default.Names];

    public override void Build(SceneObject place, string variant) =>
        MotionSheetView.Show(place, Bestiary.Default.Motions.Names.Select(motion => (variant, motion)));
}

/// <summary>A sheet in the whole window.</summary>
internal sealed class MotionSheetView(MotionSheet motions) : Component
{
    /// <summary>
    /// The spread runs the lazy query here, once, so the pairs are settled before the first
    /// drawing.
    /// </summary>
    public static void Show(SceneObject place, IEnumerable<(string Animal, string Motion)> strips) =>
        place.Add(new MotionSheetView(new MotionSheet([.. strips]) { Held = Pictures.Instance.Get("icons/elixirs/Healer-full") }));

    protected override void Draw(Sheet sheet) => motions.Draw(sheet.Canvas, Stage.Screen.Width, Stage.Screen.Height);

    protected override void Destroyed() => motions.Dispose();
}
