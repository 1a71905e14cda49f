using System.Numerics;
using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Game.Core;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Campaign;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Highlight;
using Cowbell.Rules.Definitions;
using Cowbell.Server.Players;

namespace Cowbell.Journeys.Tests;

/// <summary>A player who taps what he is shown, and plays his cards where nobody leads him.</summary>
internal static class Learner
{
    /// <summary>A player who has won so many levels of the first tale, and has learnt whatever comes before the lessons of the last one.</summary>
    /// <param name="lessons">What he has seen of the last level's lessons.</param>
    /// <param name="amounts">What he has besides.</param>
    /// <param name="change">Whatever else the server knows of him.</param>
    /// <param name="content">What the server plays by, where that isn't the written content.</param>
    public static ConnectedGame Return(string folder, int level, int[] lessons, Dictionary<string, long> amounts, Action<PlayerRecord>? change = null, string? content = null)
    {
        using (var first = new ConnectedGame(folder, learns: true, content: content))
        {
            first.Enter();
            var purse = new ServerPurse(folder, first.Ask(static () => GameServerManager.Instance.User!.UserId));
            purse.Write(new Dictionary<string, long>(amounts) { ["Level"] = level });
            first.Ask(() => purse.ChangeRecord(record =>
            {
                foreach (var lesson in TutorialCollection.Instance.Tutorials.Where(lesson => !lesson.StartOnFeatureOpen && lesson.Level < level || lessons.Contains(lesson.Id))) record.Profile.SetViewedTutorial(lesson.Id);
                for (var won = -1; won < level; won++) record.Profile.SetLevelStarCount("Campaign1", won, 3);
                change?.Invoke(record);
                return true;
            }));
        }
        var game = new ConnectedGame(folder, learns: true, content: content);
        game.Start();
        return game;
    }

    /// <summary>Does what the game wants until something is so.</summary>
    public static void Follow(ConnectedGame game, Func<bool> isDone)
    {
        for (var end = game.Stage.FrameTime.Time + 200; !game.Ask(isDone); game.Advance(0.4))
        {
            Assert.True(game.Stage.FrameTime.Time < end, $"He doesn't know what to do at {game.Ask(() => NavigationController.Instance.CurrentView?.Object.Name)}.");
            if (game.Ask(static () => FindSkipPanel() is null && FindPointer() is TutorialDrag { End: { } end } hand ? (hand.TargetPlace, end.ScreenPlace) : ((Vector2, Vector2)?)null) is { } way) game.Drag(way.Item1, way.Item2);
            else if (game.Ask(Next) is { } place) game.Tap(place);
            else if (game.Ask(static () => IsAt(UIViewName.EggChestPopUp)) && ((string[])["_btnEgg", "_btnSkip"]).FirstOrDefault(name => game.Seen(name) is not null) is { } button) game.Tap(button);
            else if (game.Ask(static () => IsAt(UIViewName.LevelUpPopUp)) && game.Seen("_btnClaim") is not null) game.Tap("_btnClaim");
        }
    }

    public static Vector2? Next()
    {
        var middle = new Vector2(960, 500);
        if (FindSkipPanel() is not null) return middle;
        if (FindPointer() is { } pointer) return pointer.TargetPlace;
        if (NavigationController.Instance.CurrentView is ComicPage story)
            return story.Object.Find("_btnClose")!.ScreenPlace is { Y: < 1000 } end ? end : middle;
        return GameplayView.TryGetInstance is { GameplayFinished: false, UnderAnim: false, TutorialController.IsReady: true, UIController.IsPlayerTurn: true } view
            ? view.Cards.Find(static card => card.CurrentMana >= card.RequiredMana)?.Object.ScreenPlace : null;
    }

    public static bool IsAt(int view) => NavigationController.Instance.CurrentViewName == view;

    public static SkipPanel? FindSkipPanel() => HighlightController.TryGetInstance?.Object.All<SkipPanel>().FirstOrDefault(static panel => panel.Object.Active);

    public static TutorialPointer? FindPointer() => HandController.TryGetInstance?.Object.All<TutorialPointer>().FirstOrDefault();
}
