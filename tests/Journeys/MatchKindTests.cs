using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Game.Core;
using Cowbell.Game.Data;
using Cowbell.Game.Matches;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Pages.Team;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Player;

namespace Cowbell.Journeys.Tests;

/// <summary>Each kind of battle, from the team page through every way out of it to where the player came from.</summary>
public sealed class MatchKindTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-kinds-");

    public void Dispose() => _folder.Delete(recursive: true);

    public enum Way { Won, Lost, GivenUp }

    /// <param name="settlement">What the server hears at the end; null where it needn't know.</param>
    /// <param name="progress">How far the player is then.</param>
    [Theory]
    [InlineData(LevelType.Campaign, Way.GivenUp, null, 9)]
    [InlineData(LevelType.Challenge, Way.Won, "challenge/level_finished", 1)]
    [InlineData(LevelType.Challenge, Way.Lost, null, 0)]
    [InlineData(LevelType.Event, Way.Won, "event/finish", 1)]
    [InlineData(LevelType.Event, Way.Lost, "event/finish", 0)]
    [InlineData(LevelType.Event, Way.GivenUp, "event/finish", 0)]
    public void A_battle_is_settled_as_its_kind_wants_and_leads_back(LevelType kind, Way way, string? settlement, long progress)
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Start();
        game.Until(IsHome);
        var purse = new ServerPurse(_folder.FullName, game.Ask(() => GameServerManager.Instance.User!.UserId));
        purse.Write(new Dictionary<string, long> { [BankItemId.XP] = 5000, [BankItemId.ViewedProfileLevel] = 99, ["Level"] = 9 });
        Assert.True(game.Play(() => StorageObjectController.Instance.ReSyncStorageObjects(game.Account.Wallet)).IsSuccessful);
        var server = game.Ask(() => new Refusing(IConnection.Instance, "", times: 0));
        var (choice, level) = game.Ask(() =>
        {
            GameContext.Instance.Put<IConnection>(server);
            var (choice, level) = Choose(kind);
            // They are the game's own copy, so he wins or loses without long fights.
            foreach (var opponent in choice.GetLevel()!.GetAllEnemies()) opponent!.Boost = new CharacterPrimaryStat { Health = way == Way.Won ? -99 : 0, Damage = way == Way.Lost ? 5000 : 0 };
            return (choice, level);
        });
        game.Play(() => NavigationController.Instance.NavigateToViewAsync(UIViewName.SelectTeamPage, choice));
        game.Until(() => NavigationController.Instance.CurrentView is SelectTeamPage { IsReady: true, IsFullyVisible: true });
        game.Ask(() => { SelectTeamPage.Instance!.FillCharacterSlotsAutomatically(); return true; });
        game.Tap("_btnFight");
        game.Until(() => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });

        if (way == Way.GivenUp)
        {
            game.Press(Key.Escape);
            game.Until(() => NavigationController.Instance.CurrentView is { ViewName: UIViewName.PauseGamePopUp, IsFullyVisible: true });
            game.Tap("_btnExit");
        }
        else
        {
            // No kind word for a first defeat.
            game.Ask(() => { UserProfile.Instance.SetViewedTutorial(TutorialType.FirstBattleLossDialog); GameplayView.Instance.SetAutoPlay(true); return true; });
            game.Until(() => way == Way.Won ? WinPage.Instance is { AreRewardsShown: true } : LosePage.Instance is { IsFullyVisible: true, ContinueButton.Usable: true });
            game.Tap(way == Way.Won ? "_btnNext" : "_btnContinue");
        }
        game.Until(IsHome);
        Assert.Equal(settlement is null ? [] : [settlement], server.Asked.Where(static call => call.Contains("finish", StringComparison.Ordinal)));
        Assert.Equal(progress, purse.Read().GetValueOrDefault(level));
    }

    private static bool IsHome() => NavigationController.Instance.CurrentView is { ViewName: UIViewName.HomePage, IsFullyVisible: true };

    /// <returns>What the team page is opened with, and what counts the progress.</returns>
    private static (SelectTeamPageData Choice, string Level) Choose(LevelType kind)
    {
        switch (kind)
        {
            case LevelType.Challenge:
                var challenge = ChallengeCollection.Instance.Challenges!.First(static one => one.IsChallengeActive());
                return (ChallengeMatch.Choose(challenge, 0), challenge.LevelId);
            case LevelType.Event:
                var season = EventLevelCollection.Instance.Seasons[0];
                return (EventMatch.Choose(season, 0), season.LevelId);
            default:
                // A level without a story.
                var campaign = LevelCollection.Instance.GetCampaign("Campaign1")!;
                return (CampaignMatch.Choose(campaign, 3), campaign.LevelId);
        }
    }
}
