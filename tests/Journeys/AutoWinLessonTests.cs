using Cowbell.Game.App;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Tutorial;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using static Cowbell.Journeys.Tests.Learner;

namespace Cowbell.Journeys.Tests;

/// <summary>Whoever has won the fox's level lets it win itself, and the fox joins.</summary>
public sealed class AutoWinLessonTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-auto-win-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>He closes the game at each of these moments, and the next start leads him on.</summary>
    [Fact]
    public void Five_wins_bring_the_fox()
    {
        using (var game = Return(_folder.FullName, level: 6, [], new() { ["Fox_Shard"] = 5, [BankItemId.CampaignEnergy] = 80 }))
        {
            ToMap(game);
            Follow(game, static () => IsAt(UIViewName.AutoWinPopUp));
        }
        Stop(static () => IsAt(UIViewName.AutoWinResultPopUp));
        Stop(static () => IsAt(UIViewName.CharacterUnlockedPopUp));
        Stop(static () => CharacterUnlockedPage.Instance is not null);
        Stop(static () => UserProfile.Instance.IsTutorialViewed(11));

        void Stop(Func<bool> moment)
        {
            using var game = new ConnectedGame(_folder.FullName, learns: true);
            game.Start();
            ToMap(game);
            Follow(game, moment);
        }
    }

    /// <summary>Nothing leads him there, and the day's gifts may come first. With all shards he has no more to do on the map.</summary>
    private static void ToMap(ConnectedGame game)
    {
        game.Until(static () => NavigationController.Instance.FindViewInStack(UIViewName.HomePage) is { IsFullyVisible: true });
        game.Advance(2);
        if (game.Ask(static () => UserWallet.Instance["Fox_Shard"] >= 30)) return;
        if (game.Ask(static () => IsAt(UIViewName.DailyRewardsPopUp))) game.Press(Key.Escape);
        game.Advance(1);
        game.Tap("CampaignDoor");
        game.Advance(1.5);
        game.Tap("_btnStart");
    }
}
