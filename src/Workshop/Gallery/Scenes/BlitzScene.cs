/*
 * Builds one sample state of the tournament pages for the variant asked for, on top of the page
 * that HudScene lays first. A case of the switch readies the team where it needs one, makes up
 * page data and server answers with Event, State, Usage or Board, and hands them to Open, which
 * installs the connection and then navigates. Team and missions live in shared singletons, so they
 * are set before Open. Times are counted from the present moment, so countdowns look alike
 * whenever the scene is built.
 */
using Cowbell.Game.BattleView;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Blitz;
using Cowbell.Game.Services;

namespace Cowbell.Workshop.Gallery;

/// <summary>The tournaments of the week, from their list to the prizes.</summary>
internal sealed class BlitzScene : GalleryScene
{
    private const long Day = 24 * 60 * 60;

    /// <summary>
    /// The order matters: SetTeam seats the first few of them, and Usage derives costs and
    /// cooldowns from the position.
    /// </summary>
    private static readonly string[] _friends = ["Onagar", "Dog", "Goat", "Fox", "Kuala", "Monkey", "Pig", "Cow"];

    public override string Name => "blitz";

    public override IReadOnlyList<string> Variants => ["events", "events-none", "lobby", "lobby-paid", "lobby-rest", "lobby-waiting", "team", "team-new",
        "won", "won-far", "won-wanted", "lost", "info", "info-coming", "info-over", "ranking", "over", "over-empty", "rules", "reward"];

    public override double PictureAfter => 2;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        switch (variant)
        {
            case "events":
                // Two Harvest entries can stand in one list because Event gives the ended one the
                // ID blitz_Harvest_1 and the running one blitz_Harvest_2.
                Open(UIViewName.BlitzHomePage, null, new BlitzEventsResponse { Events = [Event("Lightning", 1450, [0]), Event("Harvest", 120, []), Event("Harvest", 5400, [], isEnded: true)] });
                break;
            case "events-none":
                Open(UIViewName.BlitzHomePage, null, new BlitzEventsResponse());
                break;
            case "lobby" or "lobby-paid" or "lobby-rest" or "lobby-waiting":
                SetTeam(5);
                // Score 2450, milestone 0 and the ID blitz_Lightning_2 appear both in this event
                // and in State, so a change to one belongs in the other too.
                Open(UIViewName.BlitzBattlePage, new BlitzEventItemData(Event("Lightning", 2450, [0])), variant == "lobby-waiting" ? null : State(variant == "lobby-paid"), variant == "lobby-rest" ? Usage() : new BlitzCharacterUsageResponse());
                break;
            case "team" or "team-new":
                SetTeam(variant == "team" ? 4 : 5);
                Open(UIViewName.BlitzSelectTeamPage, variant == "team" ? null : new BlitzSelectTeamPageData { ShouldFillAutomatically = true }, Usage());
                break;
            case "won" or "won-far" or "won-wanted" or "lost":
                SetTeam(5);
                if (variant == "won-wanted") NavigationController.Instance.NavigateToView(UIViewName.ShortcutPage, new BankItem(BankItemId.PowerCore, 500));
                var isWon = variant != "lost";
                if (variant == "won") DailyMissionController.ApplySnapshot(new DailyMissionSnapshot { ClaimableCount = 1 });
                var total = variant == "won-far" ? 4900 : 1100;
                // A win leads from tier 1, level 4 to tier 2, level 0; a loss from level 3 to
                // level 2 within tier 1. The total moves by the points of the match: 1100 becomes
                // 1298 or 1051, and the 4900 of won-far becomes 5098.
                Open(isWon ? UIViewName.BlitzWinPage : UIViewName.BlitzLosePage, new FinishGamePopUpData { LevelType = LevelType.Blitz, MatchId = "blitz_Lightning_2", State = isWon ? GameResultState.Win : GameResultState.Lose }, new BlitzMatchFinishResponse
                {
                    EventID = "blitz_Lightning_2", Won = isWon, ScoreBefore = isWon ? 110 : -27, ScoreAfter = isWon ? 198 : -49, TotalScoreBefore = total, TotalScoreAfter = total + (isWon ? 198 : -49),
                    TierIndexBefore = 1, TierIndexAfter = isWon ? 2 : 1, LevelIndexBefore = isWon ? 4 : 3, LevelIndexAfter = isWon ? 0 : 2, ScoreMultiplierBefore = 1.9, ScoreMultiplierAfter = isWon ? 2 : 1.7,
                });
                break;
            case "info":
                Open(UIViewName.BlitzModeInfoPage, new BlitzInfoPageData(new(Event("Lightning", 1450, [0]))), State(isPaid: false) with { Score = 1450 });
                break;
            case "info-coming":
                // Only the start is moved, to a day from now. The end stays where Event puts it,
                // more than two days ahead, so start and end remain in order.
                Open(UIViewName.BlitzModeInfoPage, new BlitzInfoPageData(new(Event("Harvest", 0, []) with { StartTime = DateTimePro.UnixNow + Day })), null);
                break;
            case "info-over" or "ranking":
                Open(UIViewName.BlitzModeInfoPage, new BlitzInfoPageData(new(Event("Lightning", 1450, [0], isEnded: true)), variant == "ranking" ? BlitzInfoTab.Ranking : BlitzInfoTab.Leaderboard), Board());
                break;
            case "over" or "over-empty":
                // The winner is the first of the sorted board, which takes at least one bot.
                Open(UIViewName.BlitzFinishPage, new BlitzEventItemData(Event("Lightning", 1450, [0], isEnded: true) with { Winner = variant == "over" ? Board().Top[0] : null }), null);
                break;
            case "rules":
                Open(UIViewName.BlitzInfoPopUp, null, null);
                break;
            case "reward":
                Open(UIViewName.BlitzRewardPopUp, new BlitzRankingRewardNotification
                {
                    EventID = "blitz_Lightning_1", Rank = 3, Message = new RichString("Blitz_RankingReward_Message", [new StringInfoParam { Value = 3 }]), Rewards = [new(BankItemId.PowerCore, 100), new(BankItemId.Coin, 25_000)],
                }, null);
                break;
        }
    }

    /// <summary>
    /// Turns the bots into players whose score falls as their level rises: level 3 gives 5000 - 410
    /// = 4590, level 6 gives 4180. Top holds sorted copies ranked from 1, while AroundUser keeps
    /// the bots' own order and gets no ranks.
    /// </summary>
    private static BlitzLeaderboardResponse Board()
    {
        var entries = BotCollection.Instance.Bots.ConvertAll(static bot => new BlitzLeaderboardEntry { User = new User { Id = bot.ID, DisplayName = bot.Name, Avatar = bot.Profile.Avatar }, Score = 5000 - 410 * bot.Profile.ProfileLevel / 3 });
        return new BlitzLeaderboardResponse { EventID = "blitz_Lightning_1", Top = [.. entries.OrderByDescending(static entry => entry.Score).Select(static (entry, i) => entry with { Rank = i + 1 })], AroundUser = entries };
    }

    private static void SetTeam(int count)
    {
        foreach (var friend in _friends) UserCharacterCollection.Instance.AddCharacter(friend, userInteracted: true);
        // Runs over the whole collection, not just the friends, so that the cards differ: the
        // first has 900 XP and rank 1, the fourth 1680 and rank 4, the fifth 1940 and rank 1
        // again.
        foreach (var (animal, i) in UserCharacterCollection.Instance.Characters!.Select(static (animal, i) => (animal, i))) (animal.XP, animal.RankLevel) = (900 + 260 * i, 1 + i % 4);
        // Seats count from 1, hence the added one; a count of 4 fills seats 1 to 4 with Onagar,
        // Dog, Goat and Fox.
        UserProfile.Instance.SetCharacters(BlitzDefinition.TeamGroup, [.. _friends.Take(count).Select(static (friend, seat) => new CharacterPointerId { CharacterId = friend, SlotId = seat + 1 })]);
    }

    /// <summary>
    /// Takes the fifth to seventh bots as opponents, with team powers 11760, 13260 and 14760, so
    /// that the player's 12480 lies above the first and below the others. They bring 198, 220 and
    /// 242 points. Without a price, Cost is null rather than zero.
    /// </summary>
    private static BlitzStateResponse State(bool isPaid) => new()
    {
        EventID = "blitz_Lightning_2", EventName = "Lightning", EventEndTime = DateTimePro.UnixNow + 2 * Day, TierIndex = 2, LevelIndex = 2, Score = 2450, ClaimedMilestones = [0], TeamPower = 12_480,
        Opponents = [.. BotCollection.Instance.Bots.Skip(4).Take(3).Select(static (bot, i) => new BlitzOpponent { ID = bot.ID, Name = bot.Name, TeamPower = 11_760 + 1500 * i, WinPoints = 198 + 22 * i, Characters = bot.Characters })],
        Cost = isPaid ? new BankItem(BankItemId.BlitzCharge, 25) : null,
    };

    /// <summary>
    /// Costs go round as 0, 5 and 10. Only positions 1 and 5 are resting, Dog for 80 seconds and
    /// Monkey for 400; an end time of 0 stands for no rest.
    /// </summary>
    private static BlitzCharacterUsageResponse Usage() => new()
    {
        Characters = [.. _friends.Select(static (friend, i) => new BlitzCharacterUsage { CharacterID = friend, Cost = i % 3 * 5, CooldownEndTime = i % 4 == 1 ? DateTimePro.UnixNow + 80 * i : 0 })],
    };

    /// <summary>
    /// The connection goes in before the navigation, so that a page which asks the server while it
    /// opens already meets the sample answers.
    /// </summary>
    private static void Open(int view, object? data, object? answer, params IReadOnlyList<object> others)
    {
        GameContext.Instance.Put<IConnection>(new SampleConnection(answer, others));
        NavigationController.Instance.NavigateToView(view, data);
    }

    /// <summary>
    /// The last digit of the ID tells an ended event (1) from a running one (2). An ended one began
    /// a day ago and closed twelve hours ago; a running one has two days and 15000 seconds left.
    /// </summary>
    private static BlitzEventSummary Event(string name, long score, List<int> claimed, bool isEnded = false) => new()
    {
        ID = $"blitz_{name}_{(isEnded ? 1 : 2)}", Name = name, StartTime = DateTimePro.UnixNow - Day, EndTime = DateTimePro.UnixNow + (isEnded ? -Day / 2 : 2 * Day + 15_000), IsEnded = isEnded, Score = score, ClaimedMilestones = claimed,
    };
}
