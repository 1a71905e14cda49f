/*
 * Fills the arena's pages with made-up answers, so that each variant shows one state of them.
 * Build sets up the HUD, a session for the sample player, his animals and charges, and then runs
 * the variant's action from _scenes. Most actions go through Visit, which installs a
 * SampleConnection before it refreshes the arena's state and navigates; Finish instead hands a
 * settled match straight to the result page. The helpers at the end make the answers and agree on
 * one player at rank 42.
 */
using System.Buffers.Text;
using System.Text;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Game.Pages.Arena;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Services;
using Newtonsoft.Json;

namespace Cowbell.Workshop.Gallery;

/// <summary>The arena: its menu, the posters of opponents, results, rankings and rules, with players and without.</summary>
internal sealed class ArenaScene : GalleryScene
{
    /// <summary>
    /// Ties the session made in Build to the row that Place makes for OwnPlace; the two ids must
    /// match for that row to be the player's own.
    /// </summary>
    private const string Me = "me";
    private const int OwnPlace = 42;

    private static readonly string[] _team = ["Onagar", "Dog", "Goat", "Fox", "Kuala"];
    private static readonly string[][] _others = [["Aligator", "Ibis", "Catayoon", "Pig", "Kuala"], ["Velmora", "Musashi", "Cow", "Ovis", "Calf"], ["Eskandar", "Quorvik", "Sumo", "WildGoat", "Feryooz"]];
    private static readonly string[] _names = ["ناخدا جعفر", "مرشد", "ژنرال بازنشستهٔ ده بالا", "بی‌بی گل", "سالار", "شب‌تاب", "حسن کبابی", "باد صبا"];

    private static readonly Dictionary<string, Action> _scenes = new()
    {
        ["menu"] = () => Open(UIViewName.ArenaHomePage, State()),
        ["menu-new"] = () => Open(UIViewName.ArenaHomePage, State() with { Rank = 0, Charges = 5 }),
        ["menu-waiting"] = () => Open(UIViewName.ArenaHomePage, null),
        ["menu-failed"] = () => Open(UIViewName.ArenaHomePage, SampleConnection.Refusal),
        ["opponents"] = () => Open(UIViewName.ArenaOpponentsPage, State(), Offer(3)),
        ["opponents-paid"] = () => Open(UIViewName.ArenaOpponentsPage, State() with { Charges = 0, Cost = new BankItem(BankItemId.PowerCore, 25) }, Offer(2)),
        ["opponents-none"] = () => Open(UIViewName.ArenaOpponentsPage, State() with { Rank = 1 }, Offer(0)),
        ["attack"] = () =>
        {
            Open(UIViewName.ArenaOpponentsPage, State(), Offer(3));
            Attack(NavigationController.Instance.CurrentView!).Go();
        },
        ["won"] = () => Finish(new ArenaMatchDTO { Settled = true, Won = true, AttackerRank = OwnPlace, RankAfter = 37 }),
        ["lost"] = () => Finish(new ArenaMatchDTO { Settled = true, AttackerRank = OwnPlace, RankAfter = OwnPlace }),
        ["lost-late"] = () => Finish(new ArenaMatchDTO { Settled = true, AttackerRank = OwnPlace, RankAfter = OwnPlace, Reason = "Timeout" }),
        ["lost-disputed"] = () => Finish(new ArenaMatchDTO { Settled = true, AttackerRank = 98765, RankAfter = 98765 }, isDisputed: true),
        ["ranking"] = () => Open(UIViewName.ArenaRankingPage, State(), Ladder()),
        ["ranking-around"] = () => Open(UIViewName.ArenaRankingPage, State(), Ladder()),
        ["ranking-rewards"] = () => Visit(UIViewName.ArenaRewardPage, new ArenaRewardPageData(OwnPlace, 11_900, _names[0]), State(), Ladder()),
        ["ranking-empty"] = () => Open(UIViewName.ArenaRankingPage, State() with { Rank = 0 }, new ArenaLeaderboardResponse()),
        ["rewards"] = () => Instead("ArenaRewardPage", nameof(ArenaRewardPage), () => Visit(UIViewName.ArenaRewardPage, new ArenaRewardPageData(OwnPlace, 11_900, _names[0]), State())),
        ["leaderboard"] = () => Instead("ArenaRankingPage", nameof(ArenaLeaderboardPage), () => Open(UIViewName.ArenaRankingPage, State(), Ladder())),
        ["menu-older"] = () => Instead("ArenaHomePage", nameof(ArenaHomePage), () => Open(UIViewName.ArenaHomePage, State())),
        ["team"] = () => Visit(UIViewName.ArenaTeamPage, new ArenaTeamPageData(ArenaService.Attack, "1", "1"), State() with { AttackTeam = State().AttackTeam![..4] }),
        ["missed"] = () => Open(UIViewName.ArenaHomePage, State() with { LastMatch = new ArenaMatchDTO { ID = "1", Settled = true, Reason = "Timeout", AttackerRank = OwnPlace, RankAfter = OwnPlace } }),
        ["break"] = () => Visit(UIViewName.PauseGamePopUp, new PauseGameData("1", 0, LevelType.Arena, null, 3), State() with { PendingMatch = new ArenaMatchDTO { ID = "1", Deadline = DateTimePro.UnixNow + 222 } }),
        ["rules"] = () =>
        {
            Open(UIViewName.ArenaHomePage, State());
            NavigationController.Instance.NavigateToView(UIViewName.ArenaInfoPopUp);
        },
    };

    public override string Name => "arena";

    /// <summary>
    /// Read from the table, so a new entry there is listed without another change.
    /// </summary>
    public override IReadOnlyList<string> Variants { get; } = [.. _scenes.Keys];

    public override double PictureAfter => 2.5;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        // The token is the session as Base64Url JSON, then a dot with nothing after it. It has to
        // be set before the session is restored, and the expiry of long.MaxValue keeps it from
        // running out.
        UserUtility.AuthToken = Base64Url.EncodeToString(Encoding.UTF8.GetBytes(JsonConvert.SerializeObject(new SessionToken { UserId = Me, ExpiresAt = long.MaxValue }))) + ".";
        GameServerManager.Instance.TryToRestoreSession();
        foreach (var animal in _team) UserCharacterCollection.Instance.AddCharacter(animal, userInteracted: true);
        UserWallet.Instance[BankItemId.ArenaCharge] = 3;
        if (variant == "won") DailyMissionController.ApplySnapshot(new DailyMissionSnapshot { ClaimableCount = 1 });
        _scenes[variant]();
        // The table's action is the same as for ranking; the difference is this toggle, pressed
        // after a short wait.
        if (variant == "ranking-around") Press("_find");
    }

    /// <summary>Shows the other one of two pages.</summary>
    private static void Instead(string usual, string chosen, Action open)
    {
        // The choice is swapped while open runs and put back right after, so open must pick its
        // page before it returns. For leaderboard, ArenaRankingPage leads to ArenaLeaderboardPage
        // during that one call.
        var pages = GameConfigs.Instance.ChosenPages;
        var before = pages[usual];
        pages[usual] = chosen;
        open();
        pages[usual] = before;
    }

    private static void Press(string toggle) => Press(toggle, NavigationController.Instance.CurrentView!).Go();

    private static async Task Press(string toggle, UIView page)
    {
        await Clock.Frame.Delay(0.8, page.Showing);
        page.Object.All<Toggle>().Single(found => found.Object.Name == toggle).IsOn = true;
    }

    /// <summary>To the team page, by the poster in the middle.</summary>
    private static async Task Attack(UIView page)
    {
        await Clock.Frame.Delay(0.8, page.Showing);
        // Offer(3) puts its posters at ranks 38, 35 and 32, so 35 is the middle one; the 1 is the
        // SelectionVersion that Offer sends.
        ArenaUIUtility.NavigateToAttackSelection("35", "1");
    }

    private static void Open(int view, params object?[]? answers) => Visit(view, null, answers);

    private static void Visit(int view, object? data, params object?[]? answers)
    {
        // A lone null argument arrives as a null array, not as an array holding null, and the
        // pattern rejects it as it does an empty one. Both end in a connection without an answer,
        // on which typed requests wait. The connection must be in place before the refresh and the
        // page ask for anything.
        GameContext.Instance.Put<IConnection>(answers is [{ } first, .. var others] ? new SampleConnection(first, others!) : new SampleConnection(null));
        ArenaService.Instance.RefreshStateAsync(default).Go();
        NavigationController.Instance.NavigateToView(view, data);
    }

    private static void Finish(ArenaMatchDTO match, bool isDisputed = false)
    {
        // Who has fallen follows from the match. Won: Dog at place 1, and the whole other side.
        // Lost by Timeout: places 3 and 4, Fox and Kuala. Lost otherwise: all five. In either
        // defeat places 0 and 3 of the others, Eskandar and WildGoat, are down too.
        List<Fighter> fighters = [.. _team.Select((animal, place) => Fighter(animal, isOwn: true, hasFallen: match.Won ? place == 1 : match.Reason != "Timeout" || place > 2)), .. _others[2].Select((animal, place) => Fighter(animal, isOwn: false, hasFallen: match.Won || place is 0 or 3))];
        ArenaUIUtility.ShowResultAsync(new ArenaFinishPageData(match, FromGameplay: true, isDisputed)
        {
            Fighters = fighters, Advice = match.Won ? null : Advice.For(new FinishGamePopUpData { LevelType = LevelType.Arena, Fighters = fighters }).Text,
        }).Go();
    }

    private static Fighter Fighter(string animal, bool isOwn, bool hasFallen)
    {
        // An own fallen fighter is put down to the first of the third team and his first card; the
        // rest get no Feller.
        var worst = CharacterCollection.Instance.GetCharacter(_others[2][0])!;
        return new Fighter(CharacterCollection.Instance.GetCharacter(animal)!, isOwn, hasFallen, isOwn && hasFallen ? new Feller(worst, worst.Cards[0]) : null);
    }

    /// <summary>
    /// Times are counted from now at each call, so countdowns start afresh: 20,538 seconds are
    /// 5:42:18 and 4329 are 1:12:09. The defence is the same five in reverse slots, Onagar in 4 and
    /// Kuala in 0.
    /// </summary>
    private static ArenaStateResponse State() => new()
    {
        ServerTime = DateTimePro.UnixNow, Rank = OwnPlace, AttackPower = 12_480, DefensePower = 11_900, Charges = 3, NextPayout = DateTimePro.UnixNow + 20_538, ResetTime = DateTimePro.UnixNow + 20_538, RechargeAt = DateTimePro.UnixNow + 4329,
        AttackTeam = [.. _team.Select(static (animal, slot) => new CharacterPointerId { CharacterId = animal, SlotId = slot })],
        DefenseTeam = [.. _team.Select(static (animal, slot) => new CharacterPointerId { CharacterId = animal, SlotId = 4 - slot })],
    };

    /// <summary>
    /// Ranks run 38, 35, 32, all better than the player's 42. There are three teams to take from,
    /// so a larger count gives no more, and 0 gives an empty offer.
    /// </summary>
    private static ArenaOpponentsResponse Offer(int count) => new()
    {
        ServerTime = DateTimePro.UnixNow, SelectionVersion = "1",
        Opponents = [.. _others.Take(count).Select(static (team, place) => Place(38 - 3 * place) with { Characters = [.. team.Select(static animal => new CharacterDynamicData(animal, userInteracted: true) { XP = 60_000 })] })],
    };

    /// <summary>
    /// AroundUser starts at 17 and has 51 entries, so it ends at 67 with rank 42 in the middle.
    /// Ranks that are also in Top look alike in both, because Place depends on the rank alone.
    /// </summary>
    private static ArenaLeaderboardResponse Ladder() => new()
    {
        ServerTime = DateTimePro.UnixNow, Rank = OwnPlace, Top = [.. Enumerable.Range(1, 100).Select(Place)], AroundUser = [.. Enumerable.Range(OwnPlace - 25, 51).Select(Place)],
    };

    /// <summary>
    /// For rank 42: power 20,000 - 7980 = 12,020, the player's own id, name 42 % 8 = 2, avatar
    /// _others[0][2], which is Catayoon, and the rug frame. Power stays positive up to rank 105,
    /// beyond the 100 that Ladder asks for.
    /// </summary>
    private static ArenaParticipantDTO Place(int rank) => new()
    {
        Rank = rank, TeamPower = 20_000 - 190 * rank,
        User = new User { Id = rank == OwnPlace ? Me : $"{rank}", DisplayName = _names[rank % _names.Length], Avatar = new UserAvatarData { CharacterId = _others[rank % 3][rank % 5], FrameId = rank % 2 == 0 ? "rug_frame" : "wood_frame" } },
    };
}
