namespace Cowbell.Game.App;

/// <summary>Lets a view come and go as its kind does: pages slide over, the other way round on the way back; popups grow; screens fade.</summary>
public sealed class AnimatedUIView : AnimatedPopUp
{
    private const float PageTime = 0.28f;

    private ViewType Kind => Object.Get<UIView>()?.ViewType ?? ViewType.Popup;

    protected override UIAnimationBehaviour UsualEnable => Kind switch
    {
        ViewType.Page => Way,
        ViewType.Screen => UIAnimationBehaviour.Fade,
        _ => base.UsualEnable,
    };

    protected override UIAnimationBehaviour UsualDisable => Kind switch
    {
        ViewType.Page => Way,
        ViewType.Screen => UIAnimationBehaviour.Fade,
        _ => base.UsualDisable,
    };

    private static UIAnimationBehaviour Way => NavigationController.TryGetInstance switch
    {
        // The first page has nothing to slide over, and behind the game's first picture nobody sees it.
        null or { CurrentView: null or { KeepsSplash: true } } => UIAnimationBehaviour.None,
        { IsNavigatingBack: true } => UIAnimationBehaviour.SlideLeft,
        _ => UIAnimationBehaviour.SlideRight,
    };

    protected override void Created()
    {
        base.Created();
        if (Kind == ViewType.Popup) return;
        // Both pages travel together, so both take the same time.
        (EnableTime, DisableTime) = (PageTime, PageTime);
        (EnableEase, DisableEase) = (Ease.QuadInOut, Ease.QuadInOut);
    }

    // A covered battle goes on; it is only not seen.
    protected override void Gone()
    {
        if (Kind != ViewType.Screen) base.Gone();
    }
}
