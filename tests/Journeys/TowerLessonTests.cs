using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Game.Pages.Tower;
using Cowbell.Rules.Content;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Newtonsoft.Json.Linq;
using static Cowbell.Journeys.Tests.Learner;

namespace Cowbell.Journeys.Tests;

/// <summary>A new player whose server has chosen the game's earlier home.</summary>
public sealed class TowerLessonTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-tower-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>He closes the game at each of these moments, and the next start leads him on.</summary>
    [Fact]
    public void From_the_first_battle_he_is_led_through_the_line_up_into_the_tower()
    {
        var content = ChooseTower();
        Stop(static () => IsAt(UIViewName.SelectLevelPage));
        Stop(static () => IsAt(UIViewName.SelectCharacterPage));
        Stop(static () => UserProfile.Instance.IsTutorialViewed(102));

        void Stop(Func<bool> moment)
        {
            using var game = new ConnectedGame(_folder.FullName, learns: true, content: content);
            game.Start();
            Follow(game, moment);
            if (game.Ask(static () => !UserProfile.Instance.IsTutorialViewed(102))) return;
            Follow(game, IsAtRest);
            Assert.Equal(["Dog 1", "Onagar 2"], game.Ask(static () => SelectTeam().Select(static one => $"{one.CharacterId} {one.SlotId}")));
        }
    }

    /// <summary>What comes after each of his victories: a friend for the line-up, meals, a potion, the day's train.</summary>
    [Theory, InlineData(2, 104), InlineData(3, 105), InlineData(4, 106), InlineData(4, 107), InlineData(6, 108)]
    public void Each_floor_teaches_him_something(int level, int lesson)
    {
        using var game = Return(_folder.FullName, level, lesson == 107 ? [106] : [], new() { ["Goat_Shard"] = 10, ["TrainingModule1"] = 6, ["XP"] = 68 * level, ["ViewedProfileLevel"] = 30, ["Coin"] = 500 }, player =>
        {
            player.Characters.AddCharacter("Dog", userInteracted: true);
            if (level > 2) player.Characters.AddCharacter("Goat", userInteracted: true);
            player.Profile.SetCharacters("Campaign1", [.. player.Characters.Characters!.Select(static (one, place) => new CharacterPointerId { SlotId = place + 1, CharacterId = one.Id })]);
            // Whoever falls early never throws a potion.
            if (lesson == 107) foreach (var animal in player.Characters.Characters!) animal.XP = 3000;
        }, ChooseTower());
        if (lesson == 108)
        {
            // There nobody leads him: his team stands already.
            Follow(game, static () => IsAt(UIViewName.SelectCharacterPage));
            game.Advance(1);
            game.Press(Key.Escape);
        }
        if (lesson == 107)
        {
            // The potions come with his fifth victory.
            foreach (var (page, button) in ((int, string)[])[(UIViewName.HomePage, "_btnPlay"), (UIViewName.SelectLevelPage, "_btnStartLevel")])
            {
                game.Until(() => IsAt(page) && NavigationController.Instance.CurrentView is { IsFullyVisible: true, IsOpenToLessons: true });
                game.Tap(button);
            }
        }
        if (lesson == 105)
        {
            // Others are hungry too, but the lesson leads home.
            Follow(game, static () => IsAt(UIViewName.UpgradePopUp) && NavigationController.Instance.CurrentView is { IsFullyVisible: true });
            Assert.Null(game.Seen("_btnNext"));
        }
        Follow(game, () => UserProfile.Instance.IsTutorialViewed(lesson));
        if (lesson == 106)
        {
            // He has found his animals, and stays with them for as long as he likes.
            game.Advance(1);
            game.Tap("_btnHome");
        }
        Follow(game, IsAtRest);
        game.Until(() => lesson switch
        {
            104 => SelectTeam().Any(static one => one.CharacterId == "Goat"),
            105 => Find("Dog") is { XPLevel: 1 },
            106 => Find("Goat") is { XPLevel: 1 },
            107 => (UserWallet.Instance["Damager_Elixir"], UserWallet.Instance["Healer_Elixir"]) == (0, 1),
            _ => UserDeathLine.Instance.IsTodayDataReady() && GameplayView.TryGetInstance is not null,
        });
    }

    /// <summary>Whoever leaves the battle on the first hard floor has lost it, and hears where his team is made stronger.</summary>
    [Fact]
    public void Fleeing_from_the_hard_floor_brings_the_advice_of_a_defeat()
    {
        using var game = Return(_folder.FullName, 5, [107], new() { ["XP"] = 340, ["ViewedProfileLevel"] = 30, ["CampaignEnergy"] = 100 }, static player => player.Characters.AddCharacter("Dog", userInteracted: true), ChooseTower());
        foreach (var (page, button) in ((int, string)[])[(UIViewName.HomePage, "_btnPlay"), (UIViewName.SelectLevelPage, "_btnStartLevel")])
        {
            game.Until(() => IsAt(page) && NavigationController.Instance.CurrentView is { IsFullyVisible: true, IsOpenToLessons: true });
            game.Tap(button);
        }
        Follow(game, static () => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });
        game.Press(Key.Escape);
        game.Until(static () => IsAt(UIViewName.PauseGamePopUp) && NavigationController.Instance.CurrentView is { IsFullyVisible: true });
        game.Tap("_btnExit");
        game.Until(static () => IsAt(UIViewName.SelectLevelPage) && UserProfile.Instance.IsTutorialViewed(TutorialType.TowerMiniHint));
    }

    /// <summary>At home again, or in the battle to which he was led.</summary>
    private static bool IsAtRest() => GameplayView.TryGetInstance is { TutorialController.IsReady: true } || IsAt(UIViewName.HomePage);

    private static CharacterDynamicData? Find(string id) => UserCharacterCollection.Instance.GetUserCharacterData(id);

    private static IEnumerable<CharacterPointerId> SelectTeam() => UserProfile.Instance.GetGroupCharacters(TowerTrack.Campaign.Id)!.OrderBy(static one => one.SlotId);

    /// <summary>The written content, but for the page that players come home to.</summary>
    private string ChooseTower() => ChangedContent.Write(_folder, ("game_configs.json", static configs => configs["ChosenPages"]!["HomePage"] = nameof(HomePageOld)));
}
