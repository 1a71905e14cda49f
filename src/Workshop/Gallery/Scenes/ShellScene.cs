/*
 * Shows what can lie over a page: confirmations, notices, errors, warnings, messages and the marks
 * of waiting and loading. Build lays a HUD page and then makes the one call that belongs to the
 * variant. Only "no-start" stands alone, without a HUD.
 */
namespace Cowbell.Workshop.Gallery;

/// <summary>What the game lays over its pages: questions, messages, marks of waiting.</summary>
internal sealed class ShellScene : GalleryScene
{
    private const string Long = "این پیام خیلی دراز است و چیزهای زیادی می‌گوید که هیچ‌کس نمی‌خواند، ولی باز هم باید توی صفحه جا شود و کسی نباید دنبال آخرش بگردد.";

    public override string Name => "shell";

    public override IReadOnlyList<string> Variants => ["question", "question-long", "choice", "error", "error-long", "warning", "message", "waiting", "loading", "popup", "no-start"];

    public override void Build(SceneObject place, string variant)
    {
        if (variant == "no-start")
        {
            // The function handed over throws as soon as it is called, which leads the start into
            // its failure. The HUD is left out because a game that did not start has none.
            place.Add(new MainSceneManager("", static () => throw new FileNotFoundException("Expected the texts, found no such file.")));
            return;
        }
        new HudScene().Build(place, "page");
        // Both instances are read only after the HUD scene has been built.
        var (overlay, notices) = (OverlayScreen.Instance, NoticePopUp.Instance);
        // There is no default case, so a name added to Variants without a case here shows just the
        // bare page.
        switch (variant)
        {
            case "question": NavigationController.AskToLeave(); break;
            case "question-long": notices.ImportantConfirmation("یک عنوان خیلی خیلی دراز برای یک پرسش کوتاه", Long + " " + Long, null); break;
            case "error-long": overlay.ShowError(Long); break;
            case "choice":
                notices.NewPopUp().WithTitle("زنگوله").WithContent("نسخهٔ تازه‌ای از بازی آمده است. حالا بگیریم، یا بعد از این نبرد؟")
                    .WithButton("حالا", null, NoticePopUpButtonType.Confirm).WithButton("بعداً", null, NoticePopUpButtonType.Later).WithButton("چه تازه؟", null, NoticePopUpButtonType.Blue);
                break;
            // Null gives no text, so this shows the error without a message of its own.
            case "error": overlay.ShowError(null); break;
            case "warning": overlay.ShowWarning("کمی آهسته‌تر. چند لحظهٔ دیگر دوباره بزن."); break;
            case "message": overlay.ShowMessage("برداشته شد"); break;
            // Waiting and loading are given the lifetime of the place, since nothing else here
            // would end them.
            case "waiting": overlay.ShowWaiting(place.Lifetime); break;
            case "loading": overlay.ShowLoading(place.Lifetime); break;
            case "popup": NavigationController.Instance.NavigateToView(TrialViews.Question, "این را می‌خری؟"); break;
        }
    }
}
