using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Data;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.PreBattle;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Json;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;

namespace Cowbell.Journeys.Tests;

/// <summary>A beginner wins some battles and makes his first hero stronger, by what he sees and taps.</summary>
public sealed class GrowthTests : IDisposable
{
    private const string Hero = "Onagar";

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-growth-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void What_battles_give_makes_a_hero_stronger_for_good()
    {
        int before, after;
        using (var game = new ConnectedGame(_folder.FullName))
        {
            game.Enter();
            Win(game, battles: 9);
            before = Power(game);
            Home(game);
            Tap<HomePage>(game, page => page.RoosterButton);
            game.Until(() => NavigationController.Instance.CurrentView is CharactersPage { IsReady: true });
            Tap<CharactersPage>(game, page => page.GetCharacterItem(Hero)!.SelectButton);

            Tap<UpgradePage>(game, page => page.TrainingButton);
            for (var level = 0; level < 5; level++) Tap<TrainingPage>(game, page => page.AddButton);
            Tap<TrainingPage>(game, page => page.ApplyButton);
            Tap<UpgradePopUp>(game, popUp => popUp.ContinueButton);
            Tap<UpgradePage>(game, page => page.Object.Below<CardItem>()!.Object.Below<Button>()!);
            Tap<CardAbilityPopUp>(game, popUp => popUp.UpgradeButton);
            game.Until(() => Record(game).GetCardLevel("Onagar-1") == 1);
            game.Host.Press(Key.Escape);
            Tap<UpgradePage>(game, page => page.FindGearItem("bell-1_Gear")!.SelectButton);
            Tap<CraftPage>(game, page => page.EquipButton);
            game.Until(() => NavigationController.Instance.CurrentView is UpgradePage { Animator.IsUnderAnimation: false });
            Assert.True(game.Ask(() => UpgradePage.Instance!.FindGearItem("bell-1_Gear")!.IsEquipped));
            after = Power(game);
            Assert.True(after > before * 1.15, $"{before} → {after}");
        }

        using var again = new ConnectedGame(_folder.FullName);
        again.Enter();
        Assert.Equal((after, 1), (Power(again), Record(again).GetCardLevel("Onagar-1")));
        Assert.Equal([0], Record(again).CurrentGears!);
    }

    private static CharacterData Data(string id) => CharacterCollection.Instance.GetCharacter(id)!;

    private static CharacterDynamicData Record(ConnectedGame game) => game.Account.Characters.GetUserCharacterData(Hero)!;

    private static int Power(ConnectedGame game) => game.Ask(() => CharacterUtility.CalculatePower(Data(Hero), Record(game)));

    private static void Win(ConnectedGame game, int battles)
    {
        List<CharacterPointerId> team = [new() { CharacterId = Hero, SlotId = 1 }, new() { CharacterId = "Dog", SlotId = 2 }];
        Assert.True(game.Play(() => ServerRPC.SetCharacters(new SetCharacterDTO("Campaign1", team))).IsSuccessful);
        for (var level = 0; level < battles; level++)
        {
            var battle = game.Play(() => ServerRPC.SetLevelStarted(new LevelStartRequest("Campaign1", level)));
            Assert.True(battle.IsSuccessful, $"{battle.RichMessage}");
            var won = game.Play(() => ServerRPC.SetLevelFinished(new LevelFinishRequest("Campaign1", level, 3, 60, battle.Result!.BattleId)));
            using (game.Stage.Enter()) UserWallet.Instance.SyncWallet(won.Result!.FinalWallet);
        }
        // The prizes of new levels have a popup of their own.
        var claimed = game.Play(() => ServerRPC.ClaimLevelUpPrize(new RequestDTO()));
        using (game.Stage.Enter()) UserWallet.Instance.SyncWallet(claimed.Result!.FinalWallet);
    }

    private static void Home(ConnectedGame game) => Assert.True(game.Play(() =>
    {
        NavigationController.Instance.StartingViewName = UIViewName.HomePage;
        return NavigationController.Instance.NavigateToStart();
    }));

    /// <summary>Waits until a view is there and can be touched, and taps something on it.</summary>
    private static void Tap<T>(ConnectedGame game, Func<T, Button> find) where T : UIView
    {
        game.Until(() => NavigationController.Instance.CurrentView is T { Animator.IsUnderAnimation: false } && !OverlayScreen.Instance.IsBlockingActive);
        // The last popup and its dimming are still going.
        game.Stage.Advance(0.4);
        game.Host.Tap(game.Ask(() => find((T)NavigationController.Instance.CurrentView!).Object.ScreenPlace));
    }
}
