/*
 * Checks what the shop tells a player about goods and about the ways to get something he lacks.
 * The first test builds a single shelf card and reads its text. The others open the shortcut page
 * for an item from the daily rewards and read the names of its doors from top to bottom. TakeGift
 * writes how far the calendar has come, and LookForGift builds on it to open the page.
 */
using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Pages.Shop;
using Cowbell.Game.Pages.Shop.Shortcut;
using Cowbell.Game.Services;
using Cowbell.Game.Tests.App;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Tests.Pages;

public sealed class GoodsTests : IDisposable
{
    private readonly Shell _game = new();

    public void Dispose() => _game.Dispose();

    /// <summary>The shelf said "level 3" to somebody whose bag was full of food.</summary>
    [Theory]
    [InlineData(0, "2")]
    [InlineData(2, "4")]
    public void Food_is_praised_for_the_level_that_it_makes_with_what_lies_in_the_bag(int owned, string level)
    {
        var words = _game.Ask(() =>
        {
            // Leaves Dog as the one animal that the food can be meant for.
            UserCharacterCollection.Instance.Characters = [];
            UserCharacterCollection.Instance.AddCharacter("Dog", userInteracted: true);
            (UserWallet.Instance[BankItemId.XP], UserWallet.Instance[BankItemId.Coin], UserWallet.Instance["TrainingModule1"]) = (1000, 1000, owned);
            var card = Stage.Current.Views.Make<SupplyItem>(new SceneObject("shelf", Stage.Current.Root).Add<Canvas>().Object);
            card.SetItemData(new SupplyOffer { Item = new BankItem("TrainingModule1", 1), Price = new BankItem(BankItemId.Coin, 50) }, isTall: true, columns: 4, gain: 0, static _ => { });
            return card.Object.Find("_txtUse")!.Get<Label>()!.Text;
        });
        // The offered piece is counted together with those in the bag: 0 + 1 makes level 2, and 2
        // + 1 makes level 4.
        Assert.Equal(_game.Ask(() => DynamicTexts.GetText("Supply_Use_FoodLevel").WithParams(CharacterCollection.Instance.GetCharacter("Dog")!.Name, level)), words);
    }

    /// <summary>Whoever looks for something isn't sent to a gift that he has in his pocket.</summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(0, false)]
    public void Todays_gift_is_a_way_until_it_is_taken(int daysAgo, bool isNamed)
    {
        _game.Do(() => LookForGift(daysAgo));
        Assert.Equal(isNamed, Doors().Contains(TitleOf(UIViewName.DailyRewardsPopUp)));
    }

    /// <summary>A task that had yet to be done stood before the gift, and the gift was still offered when it had been taken.</summary>
    [Fact]
    public void What_only_has_to_be_taken_stands_first_until_it_is_taken_in_its_popup()
    {
        _game.Do(static () =>
        {
            UserWallet.Instance[BankItemId.XP] = 1000;
            // The same reward that LookForGift searches for, so the mission and the calendar both
            // offer it and their order can be compared.
            var gift = UserProfile.Instance.GetActiveDailyRewards()[0].Rewards![1];
            DailyMissionController.ApplySnapshot(new DailyMissionSnapshot { Missions = [new DailyMissionItemState { Task = new DailyTask { Rewards = [gift] } }] });
            LookForGift(daysAgo: 1);
        });
        Assert.Equal([TitleOf(UIViewName.DailyRewardsPopUp), TitleOf(UIViewName.DailyTaskPage)], Doors().Take(2));

        _game.Do(static () => NavigationController.Instance.NavigateToView(UIViewName.DailyRewardsPopUp, false));
        _game.Do(static () =>
        {
            // Taken while the popup lies over the page, so the page has to notice on the way back
            // that the gift is gone.
            TakeGift(daysAgo: 0);
            NavigationController.Instance.NavigateBack().Go();
        });
        Assert.Equal(TitleOf(UIViewName.DailyTaskPage), Doors()[0]);
    }

    private static void LookForGift(int daysAgo)
    {
        UserWallet.Instance[BankItemId.XP] = 1000;
        // Asks for 100 of the item in the calendar's second reward, the one that is due after step
        // 0.
        NavigationController.Instance.NavigateToView(UIViewName.ShortcutPage, new BankItem(TakeGift(daysAgo).Rewards![1].Id, 100));
    }

    /// <summary>
    /// Sets the calendar as if the last gift was taken that many days ago. With 1 the step is 0 and
    /// the stamp is yesterday's, so the second gift is waiting; with 0 the step is 1 and the stamp
    /// is today's, so it has been taken. The end lies 30 days after the stamp, which keeps the
    /// calendar running.
    /// </summary>
    private static DailyReward TakeGift(int daysAgo)
    {
        var calendar = UserProfile.Instance.GetActiveDailyRewards()[0];
        var last = DateTimePro.UtcNowOffset.AddDays(-daysAgo);
        UserProfile.Instance.UpdateDailyReward(calendar.Id, new UserDailyReward { Step = 1 - daysAgo, LastStepTS = last.ToUnixTimeSeconds(), EndTS = last.AddDays(30).ToUnixTimeSeconds() });
        return calendar;
    }

    /// <summary>
    /// Takes the title from the door itself, so the checks don't depend on the wording.
    /// </summary>
    private string TitleOf(int view) => _game.Ask(() => Door.To(view).Title);

    private List<string> Doors() => _game.Ask(() => _game.Navigation.CurrentView!.Object.All<DoorShortcutItem>().Select(static way => way.Object.Find("_txtName")!.Get<Label>()!.Text).ToList());
}
