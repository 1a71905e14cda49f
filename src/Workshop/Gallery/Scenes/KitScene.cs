namespace Cowbell.Workshop.Gallery;

/// <summary>Every control in each of its states, and two that are hard to get right: a dimming with holes, a long list.</summary>
internal sealed class KitScene : GalleryScene
{
    public override string Name => "kit";

    public override IReadOnlyList<string> Variants { get; } = ["controls", "tint", "list"];

    public override void Build(SceneObject place, string variant) =>
        place.Stage.Views.Make(variant switch { "tint" => "TintTrial", "list" => "ManyRows", _ => "Kit" }, new SceneObject("page", place).Add<Canvas>().Object);
}
