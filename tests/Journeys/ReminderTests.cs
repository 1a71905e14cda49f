using Cowbell.Game.App;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Services;
using Cowbell.Rules.Definitions;

namespace Cowbell.Journeys.Tests;

/// <summary>How a player hears that the village waits for him.</summary>
public sealed class ReminderTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-reminders-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>On his desktop while he does something else; where that can't be, and after a pause, when he is at home next.</summary>
    [Fact]
    public void Reminders_find_him_where_he_is()
    {
        var heard = new List<string>();
        using (var game = new ConnectedGame(_folder.FullName))
        {
            ComeHome(game);
            // He reads what has come for him; its own reminder would come too late.
            game.Until(() => Message(game)?.StartsWith("انرژی رایگانت رسید", StringComparison.Ordinal) == true);
            game.Until(() => Message(game) is null);
            Remind(game, "CampaignEnergyLoginGift", 0);
            game.Stage.Advance(1);
            Assert.Null(Message(game));
            var isTaken = true;
            game.Ask(() => game.Stage.Notify = async (title, text) =>
            {
                heard.Add($"{title}: {text}");
                return isTaken;
            });
            game.Stage.Screen.Watched = false;
            Remind(game, "Comeback_72", 0);
            game.Until(() => heard.Count == 1);
            Assert.Contains("گرگ‌ها", heard[0], StringComparison.Ordinal);
            Assert.Null(Message(game));

            isTaken = false;
            Remind(game, "Comeback_168", 0);
            game.Until(() => Message(game)?.Contains("یک هفته", StringComparison.Ordinal) == true);
            Remind(game, "Comeback_24", 1);
        }

        // It comes due while nobody plays, however fast the next start is.
        Thread.Sleep(1100);
        using var next = new ConnectedGame(_folder.FullName);
        next.Start();
        next.Until(() => Message(next)?.Contains("جایت خالی", StringComparison.Ordinal) == true);
    }

    private static void ComeHome(ConnectedGame game)
    {
        game.Start();
        game.Until(() => HomePage.Instance is { IsReadyForAutomaticPopup: true });
    }

    private static void Remind(ConnectedGame game, string id, int seconds)
    {
        game.Ask(() => PushNotificationCollection.Instance.Notifications = [new NotificationDef { Ids = [id], DelaySeconds = seconds }]);
        using (game.Stage.Enter()) PushNotificationManager.Instance.SetLocalNotifications();
        game.Stage.Advance(0.1);
    }

    private static string? Message(ConnectedGame game) => game.Ask(() => OverlayScreen.Instance.Object.Below<OverlayText>(inactiveToo: false)?.Object.Below<Label>()?.Text);
}
