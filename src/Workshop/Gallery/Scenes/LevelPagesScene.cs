/*
 * Shows the campaign list, the chapter map, the win and lose pages and the comics at chosen points
 * of progress. Build lays down the HUD scene, sets defaults for the profile level and the friends,
 * and then runs the variant's action, which may overwrite them. Progress lives in shared state:
 * the wallet holds the number of levels won under a campaign's LevelId, and UserProfile holds the
 * stars. The actions write that state, or the sample server's answer, before they open the page
 * that shows it. A few go on afterwards, to change the page while it is open.
 */
using Cowbell.Game.BattleView;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Campaign;
using Cowbell.Game.Pages.Campaign.Chapter;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial.Dialogs;

namespace Cowbell.Workshop.Gallery;

/// <summary>The way through the tales, with little and with much behind one.</summary>
internal sealed class LevelPagesScene : GalleryScene
{
    /// <summary>
    /// Variants is made from these keys, so adding an entry is enough to add a variant.
    /// </summary>
    private static readonly Dictionary<string, Action> _scenes = new()
    {
        ["campaigns"] = static () => NavigationController.Instance.NavigateToView(UIViewName.CampaignPage),
        ["campaigns-won"] = static () =>
        {
            // Each campaign counts as fully won except the last in the list, which stands at 3
            // levels.
            foreach (var campaign in LevelCollection.Instance.Campaigns!) UserWallet.Instance[campaign.LevelId] = campaign == LevelCollection.Instance.Campaigns[^1] ? 3 : campaign.Levels!.Count;
            NavigationController.Instance.NavigateToView(UIViewName.CampaignPage);
        },
        ["campaigns-over"] = static () =>
        {
            foreach (var campaign in LevelCollection.Instance.Campaigns!) UserWallet.Instance[campaign.LevelId] = campaign.Levels!.Count;
            UserWallet.Instance[BankItemId.XP] = 30_000;
            // The inbox gets a single letter, already read, with the title of the first tale and
            // an expiry that never comes.
            GameContext.Instance.Put<IConnection>(new SampleConnection(new InboxListResponse { Messages = [new InboxMessageData { Id = "tale", Title = new RichString(InboxConfig.Instance.Tale[0].Title), ReadAt = 1, ExpiresAt = long.MaxValue }], ServerTime = DateTimePro.UnixNow }));
            InboxController.Instance.OnLoggedIn();
            GoThere().Go();

            static async Task GoThere()
            {
                // The login loads the inbox in its own time, so the page is held back until the
                // letter has arrived. Opened at once, it could be built without it.
                await Frames.Until(static () => InboxController.Instance.IsLoaded, GameContext.Instance.Lifetime);
                NavigationController.Instance.NavigateToView(UIViewName.CampaignPage);
            }
        },
        ["campaigns-panels"] = static () =>
        {
            NavigationController.Instance.NavigateToView(UIViewName.CampaignPage);
            // The cards exist once the page is open. Two different panels are opened, on the first
            // and the second card, so at least two campaigns are needed.
            var cards = CampaignPage.Instance!.Object.All<CampaignItem>().ToArray();
            cards[0].ShowHeroPanel();
            cards[1].ShowInfoPanel();
        },
        ["chapter"] = static () => Chapter(4),
        ["chapter-first"] = static () => Chapter(0),
        ["chapter-remark"] = static () =>
        {
            // The remark below is bound to the page's Showing, so the chapter has to be open
            // before it starts.
            Chapter(4);
            DialogController.Instance.RemarkAsync("Boss", DynamicTexts.GetText("HardFight_Feed").WithParam(CharacterCollection.Instance.GetCharacter("Kuala")!.Name), ChapterPage.Instance!.Showing, fromRight: true).Go();
        },
        ["chapter-told"] = static () =>
        {
            Chapter(4);
            OverlayScreen.Instance.ShowError(DynamicTexts.GetText("AutoWinLockedError"));
        },
        ["chapter-chief"] = static () => Chapter(8),
        ["chapter-second"] = static () => Chapter(12),
        ["chapter-wreck"] = static () => { UserWallet.Instance[BankItemId.XP] = 20_000; Chapter(8, "Campaign3"); },
        ["chapter-finished"] = static () => Chapter(18),
        ["chapter-over"] = static () => TaleOver().Go(),
        ["chapter-locked"] = static () => Chapter(0, "Campaign2"),
        ["chapter-young"] = static () =>
        {
            // Chapter writes the count for the campaign it opens and no other, so these two are
            // written here.
            foreach (var tale in (string[])["Level", "Campaign2_Level"]) UserWallet.Instance[tale] = 18;
            Chapter(0, "Campaign3");
        },
        ["chapter-energy"] = static () => ChapterWithEnergy(remaining: 10, level: 10),
        ["chapter-poor"] = static () => ChapterWithEnergy(remaining: 3, level: 11),
        ["chapter-spent"] = static () => ChapterWithEnergy(remaining: 0, level: 10),
        ["win"] = static () => Win(3, ["Onagar", "Dog", "Goat"], new("Coin", 350), new("XP", 80), new("TrainingModule1", 4), new("Fox_Shard", 25)),
        ["win-wanted"] = static () =>
        {
            // The shortcut page is opened first with the wanted item, 30 Fox_Shard. The win that
            // follows brings 5 of the same shard, so the wish is met in part.
            NavigationController.Instance.NavigateToView(UIViewName.ShortcutPage, new BankItem("Fox_Shard", 30));
            Win(3, ["Onagar", "Dog", "Goat"], new("Coin", 350), new("XP", 80), new("TrainingModule1", 4), new("Fox_Shard", 5));
        },
        ["win-missed"] = static () =>
        {
            // Here the wanted item is Pig_Shard, which isn't among the prizes, unlike in
            // "win-wanted".
            NavigationController.Instance.NavigateToView(UIViewName.ShortcutPage, new BankItem("Pig_Shard", 30));
            Win(3, ["Onagar", "Dog", "Goat"], new("Coin", 350), new("XP", 80), new("TrainingModule1", 4), new("Fox_Shard", 25));
        },
        ["win-chest"] = static () => Win(2, ["Cow", "Fox", "Sheep", "Goat", "Onagar"], new("Coin", 1_250_000), new("XP", 80), new("TrainingModule1", 4), new("Fox_Shard", 25), new("bell-2_Gear", 1), new("PowerCore", 50)),
        ["win-many"] = static () => Win(2, ["Cow", "Calf", "Fox", "Dog", "Kuala"], new("Coin", 1660), new("XP", 178), new("TrainingModule1", 5), new("TrainingModule2", 2), new("TrainingModule4", 1), new("Fox_Shard", 83), new("bell-1_Gear", 1), new("belt-1_Gear", 1)),
        ["win-level"] = static () =>
        {
            (UserWallet.Instance[BankItemId.XP], UserWallet.Instance[BankItemId.ViewedProfileLevel]) = (UpgradeDefinition.Instance.GetProfileXP(6), 4);
            // XP now stands at the amount for profile level 6 while the viewed level is 4. That
            // undoes the 99 from Build and leaves a rise in level for the win page to show.
            Win(2, ["Onagar", "Dog", "Goat"], new("Coin", 350), new("XP", 80), new("TrainingModule1", 4), new("Fox_Shard", 5));
        },
        ["win-task"] = static () =>
        {
            DailyMissionController.ApplySnapshot(new DailyMissionSnapshot { ClaimableCount = 1 });
            Win(3, ["Cow", "Calf", "Fox", "Dog", "Kuala", "Onagar"], new("Coin", 350), new("XP", 80));
        },
        ["win-nothing"] = static () => Win(1, ["Dog"]),
        ["lose"] = static () => Lose("Campaign1"),
        ["lose-desert"] = static () => Lose("Campaign3"),
        ["lose-train"] = static () =>
        {
            // The current level is set before the page opens, because Lose passes its own fixed
            // LevelId of 3 and knows nothing of this 4.
            UserDeathLine.Instance.SetCurrentLevel(4, setLoseTime: true);
            Lose("", LevelType.DeathLine);
        },
        ["comic"] = static () => Comic(0),
        ["comic-hat"] = static () => Comic(8),
        ["comic-bazaar"] = static () => Comic(0, "Campaign2"),
        ["comic-desert"] = static () => Comic(0, "Campaign3"),
        ["comic-last"] = static () => Comic(8, "Campaign3", ComicShowType.LevelEnd),
        ["comic-end"] = static () =>
        {
            Comic(0);
            // CurrentView is the comic just opened. It is asked to go back after a second, and the
            // wait is bound to the comic's own lifetime.
            GoOn(NavigationController.Instance.CurrentView!).Go();

            static async Task GoOn(UIView comic)
            {
                await Clock.Frame.Delay(1, comic.Lifetime);
                comic.RequestNavigateBack();
            }
        },
        ["comic-known"] = static () =>
        {
            // The key carries the same show type and level as Comic(0) asks for, so the comic
            // counts as read before it opens.
            Preferences.Instance.Set("ComicRead_LevelStart_0", true);
            Comic(0);
        },
    };

    public override string Name => "levels";

    public override IReadOnlyList<string> Variants { get; } = [.. _scenes.Keys];

    /// <summary>
    /// Long enough for the slow variants: "chapter-over" changes its page after 1.5 seconds and
    /// "comic-end" goes back after 1.
    /// </summary>
    public override double PictureAfter => 5;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        // Nothing else to celebrate.
        UserWallet.Instance[BankItemId.ViewedProfileLevel] = 99;
        foreach (var friend in (string[])["Onagar", "Dog"]) UserCharacterCollection.Instance.AddCharacter(friend, userInteracted: true);
        // Comes last so that an action can overwrite what was set above, as "win-level" does with
        // the viewed level.
        _scenes[variant]();
    }

    /// <param name="won">How many levels are behind the player.</param>
    private static void Chapter(int won, string id = "Campaign1")
    {
        var campaign = LevelCollection.Instance.GetCampaign(id)!;
        UserWallet.Instance[campaign.LevelId] = won;
        // Stars run 2, 3, 1 and over again: level 0 gets 1 + 1 % 3 = 2, level 1 gets 3, level 2
        // gets 1. With nothing won the loop doesn't run.
        for (var level = 0; level < won; level++) UserProfile.Instance.SetLevelStarCount(id, level, 1 + (level + 1) % 3);
        NavigationController.Instance.NavigateToView(UIViewName.ChapterPage, campaign);
    }

    /// <summary>The last chief has just been beaten.</summary>
    private static async Task TaleOver()
    {
        var tale = LevelCollection.Instance.GetCampaign("Campaign1")!;
        // Opens the map with one level still to win. After the wait the count goes up to the full
        // number, and a second Init makes the open page take in the change.
        Chapter(tale.Levels!.Count - 1);
        await Clock.Frame.Delay(1.5, CancellationToken.None);
        UserWallet.Instance[tale.LevelId] = tale.Levels.Count;
        NavigationController.Instance.CurrentView!.Init();
    }

    /// <summary>The map while energy is counted.</summary>
    /// <param name="remaining">Attempts left today.</param>
    private static void ChapterWithEnergy(int remaining, int level)
    {
        // With the 18 levels that Chapter marks below, index 10 has 1 + 11 % 3 = 3 stars and index
        // 11 has 1. Measured by that index, "chapter-poor" falls short of the 3 stars asked for an
        // automatic win, and the other two energy variants reach them.
        var node = new CampaignEnergyNodeStatus
        {
            Campaign = "Campaign1", Level = level, EnergyCost = 12, Remaining = remaining, MaxAttempts = 10, Refresh = new() { Currency = BankItemId.PowerCore, Price = 50 },
        };
        // Repeats the 47 of 60 from the HUD scene and adds the node and the star rule. It is
        // applied before the map opens, so the map finds them there.
        CampaignEnergyController.Instance.ApplyLevelFinish(new LevelFinishResponse { Energy = new() { Enabled = true, Energy = 47, Cap = 60, NextEnergyTS = 300, RegenIntervalSeconds = 300, AutoWinRequiredStars = 3, Nodes = [node] } });
        Chapter(18);
        Chosen(level).Go();

        static Task Chosen(int level) => ChapterPage.Instance!.ScrollToTutorialLevelAsync(level, ChapterPage.Instance.Showing);
    }

    private static void Win(int stars, string[] team, params BankItem[] prizes)
    {
        // The final coins are the present ones plus the value of the first prize, whatever that
        // prize is, so Coin has to be listed first: 12,450 + 350 = 12,800. Without prizes nothing
        // is added. A chest comes with more than four prizes, so "win-chest" with six and
        // "win-many" with eight have one.
        GameContext.Instance.Put<IConnection>(new SampleConnection(new LevelFinishResponse
        {
            Prizes = [.. prizes], FinalWallet = new() { [BankItemId.Coin] = UserWallet.Instance[BankItemId.Coin] + (prizes.FirstOrDefault()?.Value ?? 0) }, Chest = prizes.Length > 4 ? new UserChestData("sample", [ChestCollection.Instance.Chests![0].Id!]) : null,
        }, new LevelUpRewardResponse { FinalWallet = [] }));
        // The answers are already in place when the win page opens, so it can ask for its result
        // straight away.
        NavigationController.Instance.NavigateToView(UIViewName.WinPage, new FinishGamePopUpData { LevelType = LevelType.Campaign, MatchId = "Campaign1", LevelId = 3, StarCount = stars, BattleId = "sample", Team = [.. team.Select(id => CharacterCollection.Instance.GetCharacter(id)!)] });
    }

    /// <summary>
    /// The team, the level and the way of .77 are the same in each loss; only the tale and the
    /// level type differ.
    /// </summary>
    private static void Lose(string tale, LevelType type = LevelType.Campaign) => NavigationController.Instance.NavigateToView(UIViewName.LosePage, new FinishGamePopUpData
    {
        LevelType = type, MatchId = tale, LevelId = 3, State = GameResultState.Lose, Way = .77f, Team = [.. ((string[])["Onagar", "Goat", "Dog"]).Select(id => CharacterCollection.Instance.GetCharacter(id)!)],
    });

    /// <summary>
    /// Without a campaign, null goes on to GetComic, and the comic is one for the start of a level
    /// unless told otherwise.
    /// </summary>
    private static void Comic(int level, string? campaign = null, ComicShowType showType = ComicShowType.LevelStart) =>
        NavigationController.Instance.NavigateToView(UIViewName.ComicPage, ComicCollection.Instance.GetComic(level, showType, campaign));
}
