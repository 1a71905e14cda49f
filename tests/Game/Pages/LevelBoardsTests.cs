using Cowbell.Game.App;
using Cowbell.Game.Pages.Challenges;
using Cowbell.Game.Pages.Events;
using Cowbell.Game.Tests.App;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Json;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;

namespace Cowbell.Game.Tests.Pages;

/// <summary>What the boards of challenges and events offer.</summary>
public sealed class LevelBoardsTests : IDisposable
{
    private readonly Shell _shell = new();

    public void Dispose() => _shell.Dispose();

    /// <param name="boards">Of the first levels, one letter each: to be fought, won and to be fought again, behind another level, not today, no tries left.</param>
    [Theory]
    [InlineData(2, 0, true, "AFFLL")]
    [InlineData(5, 2, true, "AFFFF")]
    [InlineData(2, 3, true, "TTTLL")]
    [InlineData(1, 3, false, "DDLLL")]
    public void A_challenge_says_what_can_be_fought_now(int won, int plays, bool isToday, string boards)
    {
        _shell.Ask(() =>
        {
            var challenge = ChallengeCollection.Instance.Challenges![0].CloneJson();
            challenge.ActiveDays = isToday ? [.. Enum.GetValues<DayOfWeek>()] : [];
            UserWallet.Instance[challenge.LevelId] = won;
            UserProfile.Instance.SetLevelStarCount(challenge.Id, 0, 3);
            UserProfile.Instance.SetViewedTutorial(TutorialType.ChallengeLevelTutorial);
            UserProfile.Instance.UpdateUserChallenge(challenge.Id, new UserChallenge { LastPlayTS = DateTimePro.UnixNow, PlayCount = plays });
            NavigationController.Instance.NavigateToView(UIViewName.ChallengeLevelPage, challenge);
            return true;
        });
        _shell.Advance(1);

        Assert.Equal(boards, _shell.Ask(() => string.Concat(_shell.Stage.Root.All<ChallengeLevelItem>().Take(boards.Length).Select(static board =>
        {
            var (fight, auto, status) = (board.Object.Find("_btnFight")!, board.Object.Find("_autoWinButton")!.Get<Button>()!, board.Object.Find("_txtStatus")!);
            // A closed one answers, too: it says what opens it.
            if (fight.Active) return auto.Tone == Stage.Current.Views.Style.Tones["ash"] ? 'F' : 'A';
            var text = status.Get<Label>()!.Text;
            return text == DynamicTexts.GetText("LevelIsLockedError") ? 'L' : text == DynamicTexts.GetText("NoChallengeAttemptsLeftError") ? 'T' : 'D';
        }))));
    }

    /// <param name="won">Null for all stages.</param>
    /// <param name="next">The first stage that isn't won: to be fought, or closed. Those behind it wait for it.</param>
    [Theory]
    [InlineData(2, 9, "F")]
    [InlineData(0, 0, "C")]
    [InlineData(null, 9, "")]
    public void An_event_says_which_stage_comes_next(int? won, int campaignLevel, string next)
    {
        var boards = _shell.Ask(() =>
        {
            var season = EventLevelCollection.Instance.Running.First();
            var stages = season.Levels!.Count;
            UserWallet.Instance[season.LevelId] = won ?? stages;
            UserWallet.Instance[LevelCollection.Instance.GetCampaign(0)!.LevelId] = campaignLevel;
            NavigationController.Instance.NavigateToView(UIViewName.EventStagePage, season);
            return $"{new string('W', won ?? stages)}{next}".PadRight(stages, 'S');
        });
        _shell.Advance(1);
        // Behind the last scene hang the boards.
        if (won is null) _shell.Tap("_btnStages");

        Assert.Equal(boards, _shell.Ask(() => string.Concat(_shell.Stage.Root.All<EventStageItem>().Select(static board =>
            board.Object.Find("_btnFight")!.Active ? 'F' : board.Object.Find("_btnRequirements")!.Active ? 'C' : board.Object.Find("_txtWon")!.Active ? 'W' : 'S'))));
        if (_shell.Seen("_btnRequirements") is null) return;
        _shell.Tap("_btnRequirements");
        Assert.Contains("9 فصل 1", _shell.Ask(() => _shell.Seen("_txtDesc")!.Get<Label>()!.Text));
    }
}
