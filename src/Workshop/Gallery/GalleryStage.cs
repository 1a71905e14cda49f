using Cowbell.Rules.Content;

namespace Cowbell.Workshop.Gallery;

/// <summary>Prepares a stage for the gallery: pages, controls and texts as the game has them.</summary>
public static class GalleryStage
{
    private static readonly Lazy<GameContent> _content = new(() => GameContent.Open(ContentFolder.Written, Language));

    /// <summary>In which all scenes speak; chosen before the first of them.</summary>
    public static Language Language { get; set; } = Language.Persian;

    /// <summary>The texts and definitions that all scenes play by.</summary>
    public static GameContent Content => _content.Value;

    /// <summary>Reads and prepares what every start needs; any thread may do it while the window opens.</summary>
    public static void WarmUp()
    {
        _ = _content.Value;
        _ = PictureIndex.Default;
        new Typesetter().Set("زنگوله 12", new TextStyle());
    }

    /// <summary>The title picture: it needs nothing but itself, so it can be seen while all else is read.</summary>
    public static TitlePicture ShowTitle(Stage stage)
    {
        using var _ = stage.Enter();
        var canvas = new SceneObject("title", stage.Root).Add<Canvas>();
        return new SceneObject("picture", canvas.Object).Add<TitlePicture>();
    }

    public static GalleryPage Start(Stage stage)
    {
        using var _ = stage.Enter();
        if (stage.Root.Find("title") is null) ShowTitle(stage);
        stage.Views = PageTemplates.Open(_content.Value);
        WorkshopViews.AddTo(stage);
        // Errors are told above whatever a scene draws.
        var canvas = new SceneObject("gallery", stage.Root) { DrawOrder = new DrawOrder(int.MaxValue) }.Add<Canvas>();
        return stage.Views.Make<GalleryPage>(canvas.Object);
    }
}
