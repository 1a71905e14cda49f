using System.Numerics;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Campaign;
using Cowbell.Game.Pages.Profile;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Highlight;

namespace Cowbell.Workshop;

/// <summary>A player who taps what he is shown, and plays his cards where nobody leads him.</summary>
public static class Pupil
{
    private const string Name = "گلی";

    private static Vector2 Middle => new Vector2(Stage.Current.Screen.Width, Stage.Current.Screen.Height) / 2;

    /// <summary>Does what the game wants of him now.</summary>
    /// <returns>False when it wants nothing.</returns>
    public static bool Obey(Headless game)
    {
        if (game.Ask(static () => FindSkipPanel() is null && FindPointer() is TutorialDrag { End: { } end } hand ? (hand.TargetPlace, end.ScreenPlace) : ((Vector2, Vector2)?)null) is { } way) game.Drag(way.Item1, way.Item2);
        else if (game.Ask(Next) is { } place) game.Tap(place);
        else if (game.Ask(FindEmptyName) is { } line)
        {
            game.Tap(line);
            game.Type(Name);
        }
        else return false;
        return true;
    }

    /// <summary>Where he taps next; null when nothing is wanted of him.</summary>
    public static Vector2? Next()
    {
        if (FindAnswer() is { } answer) return answer.Object.ScreenPlace;
        if (FindSkipPanel() is not null) return Middle;
        if (FindPointer() is { } pointer) return pointer.TargetPlace;
        if (NavigationController.Instance.CurrentView is PauseGamePopUp { IsFullyVisible: true } pause) return pause.Object.Find("_btnClose")!.ScreenPlace;
        if (NavigationController.Instance.CurrentView is ComicPage story)
            return story.Object.Find("_btnClose")!.ScreenPlace is var end && end.Y < Stage.Current.Screen.Height * 0.93f ? end : Middle;
        return GameplayView.TryGetInstance is { GameplayFinished: false, UnderAnim: false, TutorialController.IsReady: true, UIController.IsPlayerTurn: true } view
            ? view.Cards.Find(static card => card.CurrentMana >= card.RequiredMana)?.Object.ScreenPlace : null;
    }

    /// <summary>How he agrees to what he is told or asked.</summary>
    public static Button? FindAnswer() => NoticePopUp.Instance is { IsActive: true } notice ? notice.Buttons.LastOrDefault(static button => button.Object.Active) : null;

    /// <summary>Where he is asked for a name, as long as he has written none.</summary>
    private static Vector2? FindEmptyName() => NavigationController.Instance.CurrentView is ChangeDisplayNamePopUp popUp
        && popUp.Object.All<TextField>().First() is var line && line.Text.Length == 0 ? line.Object.ScreenPlace : null;

    public static SkipPanel? FindSkipPanel() => HighlightController.TryGetInstance?.Object.All<SkipPanel>().FirstOrDefault(static panel => panel is { Object.Active: true, IsNeeded: true });

    public static TutorialPointer? FindPointer() => HandController.TryGetInstance?.Object.All<TutorialPointer>().FirstOrDefault();

    /// <summary>Whether the game goes on by itself in a moment.</summary>
    public static bool IsHelped => HighlightController.TryGetInstance?.Object.All<SkipPanel>().Any(static panel => panel is { Object.Active: true, IsNeeded: false }) == true;
}
