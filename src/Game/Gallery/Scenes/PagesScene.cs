using Cowbell.Game.App;
using Cowbell.Game.Pages.Home;

namespace Cowbell.Game.Gallery;

/// <summary>Pages and popups over what lies behind them, each with sample data.</summary>
internal sealed class PagesScene : GalleryScene
{
    private static readonly Dictionary<string, (string Behind, Action<Stage, SceneObject> Make)> _pages = new()
    {
        ["settings"] = ("settings/home-behind", static (stage, place) => stage.Views.Make<SettingsPopUp>(place, static page =>
        {
            page.Show("reza1404", mayLeave: true);
            page.Show(music: true, effects: true, battle: true, vibration: false);
        })),
        ["notice"] = ("notice/home", static (stage, place) => stage.Views.Make<NoticePopUp>(place)
            .ImportantConfirmation("زنگوله", "از بازی بیرون می‌روی؟", null, confirmText: "بله", cancelText: "نه")),
    };

    public override string Name => "pages";

    public override IReadOnlyList<string> Variants { get; } = [.. _pages.Keys];

    public override double PictureAfter => 3;

    public override void Build(SceneObject place, string variant)
    {
        var canvas = new SceneObject("page", place).Add<Canvas>();
        var (behind, make) = _pages[variant];
        if (behind.Length > 0) new SceneObject("behind", canvas.Object).Add(new Image { Art = new ArtName(behind) });
        make(place.Stage, canvas.Object);
    }
}
