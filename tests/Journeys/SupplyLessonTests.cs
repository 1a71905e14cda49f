/*
 * Plays the lesson about buying shards on a real server and checks that it can be finished,
 * refused or left. Come prepares a player and brings him into the shop, Follow obeys the lesson
 * until a condition holds, and Ask stops at the question before the purchase, which the test then
 * answers. Whether lesson 10 counts as viewed, and how many shards and vouchers he has, tells how
 * it ended. The player is kept in the test's folder, so a second game on it goes on where the
 * first one stopped.
 */
using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Shop;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;
using Cowbell.Rules.Wire;
using static Cowbell.Journeys.Tests.Learner;

namespace Cowbell.Journeys.Tests;

/// <summary>The butcher shows a player who comes to her for the first time how he buys shards.</summary>
public sealed class SupplyLessonTests : IDisposable
{
    private const string Agree = "Buttons.1", Decline = "Buttons.0";

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-supplies-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>He leaves in the middle and closes the game; the next visit leads him to the end.</summary>
    [Fact]
    public void The_first_shards_are_bought_with_her_own_vouchers()
    {
        using (var game = Come())
        {
            Follow(game, static () => SupplyPage.Instance is { SelectedTabId: "Heroes" } && FindPointer() is not null);
            // The vouchers are there before anything is bought; the sums at the end of the tests
            // start from these 90.
            Assert.Equal(90, game.Ask(static () => UserWallet.Instance[BankItemId.ShopCredit]));
        }
        // The first game is disposed of by now. Come isn't used again, because it would prepare a
        // player instead of going on with the one in the folder.
        using var again = new ConnectedGame(_folder.FullName, learns: true);
        again.Start();
        Enter(again);
        Ask(again);
        again.Tap(Agree);
        again.Until(static () => UserProfile.Instance.IsTutorialViewed(10));
        // One purchase: 90 vouchers less 50 leaves 40, and brings 20 shards.
        Assert.Equal((20, 40), again.Ask(static () => (UserWallet.Instance["Cow_Shard"], UserWallet.Instance[BankItemId.ShopCredit])));
    }

    public enum Trouble { ChangesHisMind, IsRefused, HasNoMoney }

    /// <summary>Afterwards he can use the whole shop. Only who has decided against it isn't asked again.</summary>
    [Theory, InlineData(Trouble.ChangesHisMind), InlineData(Trouble.IsRefused), InlineData(Trouble.HasNoMoney)]
    public void Nobody_has_to_buy(Trouble trouble)
    {
        using var game = Come(isPoor: trouble == Trouble.HasNoMoney);
        // Wraps the connection in use, so that two purchases are refused, as many as the loop
        // below tries.
        if (trouble == Trouble.IsRefused) using (game.Stage.Enter()) GameContext.Instance.Put<IConnection>(new Refusing(IConnection.Instance, RemoteCalls.PurchaseSupply.Name, times: 2));
        // Two tries when the server refuses, one when he declines, and none without money, where
        // no question is awaited.
        for (var tries = trouble switch { Trouble.IsRefused => 2, Trouble.ChangesHisMind => 1, _ => 0 }; tries > 0; tries--)
        {
            Ask(game);
            game.Tap(trouble == Trouble.IsRefused ? Agree : Decline);
            // The old popup must be gone before the next round, or Ask would take it for the new
            // question.
            game.Until(static () => SupplyPage.Instance is { IsPurchasePending: false } && !NoticePopUp.Instance.IsActive);
        }
        game.Until(static () => SupplyPage.Instance is { IsSuppliesOpen: true } && !TutorialController.Instance.IsBusy);
        game.Advance(1);
        // Declining marks the lesson as viewed. A refusal or an empty purse leaves it unviewed.
        Assert.Equal(trouble == Trouble.ChangesHisMind, game.Ask(static () => UserProfile.Instance.IsTutorialViewed(10)));
        Assert.False(game.Ask(static () => SupplyController.Instance.TutorialPurchased));
        game.Press(Key.Escape);
        game.Until(static () => IsAt(UIViewName.HomePage));
    }

    /// <summary>She points at her own shards; he buys what he likes better, and is left in peace.</summary>
    [Fact]
    public void Her_arrow_keeps_nobody_from_other_goods()
    {
        using var game = Come();
        Follow(game, static () => SupplyPage.Instance is { SelectedTabId: "Heroes" } && FindPointer() is not null);
        // Hidden cards can't be tapped, so they are left out. The card must cost vouchers, too, so
        // that he spends hers on something else.
        game.Tap(game.Ask(static () => SupplyPage.Instance!.Object.All<SupplyItem>(inactiveToo: false).First(static card => card.Offer is { Price.Id: BankItemId.ShopCredit, Item.Id: not "Cow_Shard" }).PurchaseButton.Object.ScreenPlace));
        game.Until(static () => NoticePopUp.Instance.IsActive);
        game.Advance(1);
        game.Tap(Agree);
        game.Until(static () => UserProfile.Instance.IsTutorialViewed(10));
        // No shards of hers, and 40 of the 90 vouchers spent on the other goods. The lesson is
        // over all the same.
        Assert.Equal((0, 50), game.Ask(static () => (UserWallet.Instance["Cow_Shard"], UserWallet.Instance[BankItemId.ShopCredit])));
    }

    /// <summary>He looks at her orbs instead. Back at the shelves nothing reminds him of what she wanted to show.</summary>
    [Fact]
    public void Her_slate_forgets_a_lesson_that_is_over()
    {
        using var game = Come();
        Follow(game, static () => Slate() == DynamicTexts.GetText("Tutorial_Supply_Items"));
        // Waits for the second text, so that he leaves in the middle of the lesson and a leftover
        // hint could be noticed.
        game.Until(static () => Slate() == DynamicTexts.GetText("Tutorial_Supply_HeroesHint"));
        game.Tap(Tab("Orbs"));
        game.Until(static () => SupplyPage.Instance is { IsSuppliesOpen: false } && !TutorialController.Instance.IsBusy);
        game.Tap(Tab("Main"));
        game.Until(static () => SupplyPage.Instance is { IsSuppliesOpen: true });
        // Any of the three greetings is right, so the test doesn't depend on which one she
        // chooses.
        Assert.Contains(game.Ask(Slate), game.Ask(static () => new[] { DynamicTexts.GetText("Shop_Hello1"), DynamicTexts.GetText("Shop_Hello2"), DynamicTexts.GetText("Shop_Hello3") }));

        System.Numerics.Vector2 Tab(string id) => game.Ask(() => SupplyPage.Instance!.FindTabButton(id)!.Object.ScreenPlace);

        static string Slate() => SupplyPage.Instance?.Shopkeeper.Slate.Object.All<Label>().First().Text ?? "";
    }

    /// <summary>
    /// The isPoor flag goes into TutorialPrepared of the saved record before the game opens; the
    /// case without money rests on it.
    /// </summary>
    private ConnectedGame Come(bool isPoor = false)
    {
        var game = Return(_folder.FullName, level: 5, [9], new() { [BankItemId.XP] = 300, ["ViewedProfileLevel"] = 20 }, record => record.Shop.TutorialPrepared = isPoor);
        Enter(game);
        return game;
    }

    private static void Enter(ConnectedGame game)
    {
        // Looks through the stack and not at the current view, so a popup above home doesn't hold
        // up the wait.
        game.Until(static () => NavigationController.Instance.FindViewInStack(UIViewName.HomePage) is { IsFullyVisible: true });
        game.Advance(1);
        using (game.Stage.Enter()) Door.To(UIViewName.SupplyPage).Enter();
        game.Until(static () => SupplyPage.Instance is { IsSuppliesOpen: true, IsFullyVisible: true });
    }

    /// <summary>He does what she says until she wants to know whether he really wants it.</summary>
    private static void Ask(ConnectedGame game)
    {
        Follow(game, static () => NoticePopUp.Instance.IsActive);
        game.Advance(1);
    }
}
