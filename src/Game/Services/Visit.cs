using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Tower;
using Cowbell.Game.Tutorial;

namespace Cowbell.Game.Services;

/// <summary>
/// The player has come to rest at home or on a map, and here it is decided who turns to him by himself. It is always in this order: the prizes
/// of a new level, friends who can join, a lesson, and last the day's gifts or a tour, one of them until his next fight.
/// </summary>
public sealed class Visit
{
    private bool _isGreeted;

    /// <summary>Whether the player stands at home, whichever of the two that is, and nothing else wants him.</summary>
    public static bool IsCalmAtHome => HomePage.Instance is { IsReadyForAutomaticPopup: true } || HomePageOld.Instance is { IsReadyForAutomaticPopup: true };

    /// <summary>Whether he would read news now: he reads no other, and the day's gifts aren't about to come. At the earlier home they don't come by themselves.</summary>
    public static bool IsOpenToNews => IsCalmAtHome && TutorialController.TryGetInstance is not { IsAwaited: true } && !OverlayScreen.Instance.IsTelling && (HomePage.Instance is null || !HomePage.HasPendingAutomaticDailyRewards);

    /// <summary>Whether a lesson may speak now.</summary>
    public bool IsOpenToLessons => _isGreeted && !LevelUpController.IsTelling;

    /// <summary>Whether nobody more important wants him.</summary>
    public bool IsFree => IsOpenToLessons && TutorialController.TryGetInstance is not { IsBusy: true };

    /// <summary>The page stands still: it begins.</summary>
    public void Greet()
    {
        _isGreeted = true;
        LevelUpController.ShowLevelUpPopUp();
    }

    /// <summary>Asked by the day's gifts and by tours when they are about to begin.</summary>
    /// <returns>False where it isn't their turn, or another of them has had it.</returns>
    public bool TryTake(bool isTour = false) => IsFree && (isTour ? Pause.Instance.TryInvite() : Pause.Instance.TryShow());
}
