using System.Numerics;
using Cowbell.Desktop;
using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Net;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Highlight;
using Cowbell.Rules.Definitions;
using Cowbell.Server.Players;
using Cowbell.Workshop;

namespace Cowbell.Journeys.Tests;

/// <summary>A <see cref="Pupil"/> whom tests let begin and stop wherever they like.</summary>
internal static class Learner
{
    /// <summary>A player who has won so many levels of the first tale, and has learnt whatever comes before the lessons of the last one.</summary>
    /// <param name="lessons">What he has seen of the last level's lessons.</param>
    /// <param name="amounts">What he has besides.</param>
    /// <param name="change">Whatever else the server knows of him.</param>
    /// <param name="content">What the server plays by, where that isn't the written content.</param>
    /// <param name="stars">How well he has won the last of these levels.</param>
    public static ConnectedGame Return(string folder, int level, int[] lessons, Dictionary<string, long> amounts, Action<PlayerRecord>? change = null, string? content = null, int stars = 3)
    {
        using (var first = new ConnectedGame(folder, learns: true, content: content))
        {
            first.Enter();
            var purse = new ServerPurse(folder, first.Ask(static () => GameServerManager.Instance.User!.UserId));
            purse.Write(new Dictionary<string, long>(amounts) { ["Level"] = level });
            first.Ask(() => purse.ChangeRecord(record =>
            {
                foreach (var lesson in TutorialCollection.Instance.Tutorials.Where(lesson => !lesson.StartOnFeatureOpen && lesson.Level < level || lessons.Contains(lesson.Id))) record.Profile.SetViewedTutorial(lesson.Id);
                for (var won = -1; won < level; won++) record.Profile.SetLevelStarCount("Campaign1", won, won == level - 1 ? stars : 3);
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
            if (Pupil.Obey(game)) continue;
            if (game.Ask(static () => IsAt(UIViewName.EggChestPopUp)) && ((string[])["_btnEgg", "_btnSkip"]).FirstOrDefault(name => game.Seen(name) is not null) is { } button) game.Tap(button);
            else if (game.Ask(static () => IsAt(UIViewName.LevelUpPopUp)) && game.Seen("_btnClaim") is not null) game.Tap("_btnClaim");
        }
    }

    public static Vector2? Next() => Pupil.Next();

    public static bool IsAt(int view) => NavigationController.Instance.CurrentViewName == view;

    /// <summary>Whether a notice with these words is on the screen.</summary>
    public static bool IsTold(string words) => NoticePopUp.Instance.Object.All<Label>().Any(line => line.Object.Active && line.Text == words);

    public static SkipPanel? FindSkipPanel() => Pupil.FindSkipPanel();

    public static TutorialPointer? FindPointer() => Pupil.FindPointer();
}
