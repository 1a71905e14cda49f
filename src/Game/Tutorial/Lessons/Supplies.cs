using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Shop;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Game.Tutorial.Highlight;
using Newtonsoft.Json;
using SkiaSharp;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>
/// What the shop has, and how shards are bought there, with an offer for beginners and the money for it. The butcher says all of it on her slate,
/// and a hand shows the way; whoever would rather have something else takes that.
/// </summary>
public sealed class SupplyTutorial : TutorialBase
{
    /// <summary>So often the server may refuse; a player's own no is one.</summary>
    private const int MostTries = 2;

    /// <summary>The slate, and her head over it.</summary>
    private static readonly SKRect _place = new(-242, -450, 242, 112);

    [JsonProperty] private readonly string _itemsTabId = "Main";

    private static SupplyTutorialData Goods => SupplyDefinition.Instance.Tutorial ?? throw new InvalidDataException("The shop has no first offer.");

    private static SupplyItem? Card => SupplyPage.Instance?.FindItem($"{Goods.CharacterId}_Shard", Goods.Slot);

    private static int Sold => SupplyController.Instance.Tabs.Sum(static tab => tab.SubTabs?.Sum(static shelf => shelf.Offers?.Count(static offer => offer.Purchased) ?? 0) ?? 0);

    private static bool IsPurchased => SupplyController.Instance.TutorialPurchased || UserCharacterCollection.Instance.GetUserCharacterData(Goods.CharacterId) is not null;

    private int _soldBefore;
    private string _said = "";

    /// <summary>He has bought something of his own choice, or is among the orbs.</summary>
    private bool HasOwnWay => Sold > _soldBefore || SupplyPage.Instance is not { IsSuppliesOpen: true };

    protected override Task WaitBeforeShowTask() => Wait(static () => SupplyPage.Instance is { IsSuppliesOpen: true } page && IsViewReady(page));

    protected override async Task ShowTutorialTask()
    {
        if (IsPurchased) return;
        try { await Show(); }
        // However it ends, her slate doesn't go on teaching.
        finally { SupplyPage.Instance?.Shopkeeper.Forget(_said); }
    }

    private async Task Show()
    {
        CheckPurse();
        _soldBefore = Sold;
        if (SupplyPage.Instance!.HasGivenVouchers) await Speak(DynamicTexts.GetText("Tutorial_Supply_Intro"));
        await Point(page => page.SelectedTabId == _itemsTabId, page => page.FindTabButton(_itemsTabId), DynamicTexts.GetText("Tutorial_Supply_ItemsHint"));
        await Point(static page => page.SelectedTabId == Goods.TabId, static page => page.FindTabButton(Goods.TabId), DynamicTexts.GetText("Tutorial_Supply_Items"), DynamicTexts.GetText("Tutorial_Supply_HeroesHint"));
        var group = DynamicTexts.GetText<SupplySubTabData>(Goods.SubTabId, "Supply_SubTab_$");
        await Point(static page => page.SelectedSubTabId == Goods.SubTabId, static page => page.FindSubTabButton(Goods.SubTabId),
            DynamicTexts.GetText("Tutorial_Supply_GroupHint").WithParam(group));
        await Sell();
    }

    private async Task Sell()
    {
        var name = CharacterCollection.Instance.GetCharacter(Goods.CharacterId)?.Name ?? Goods.CharacterId;
        var refused = Orders.Instance.Refused;
        for (var tries = 0; !IsPurchased && !HasOwnWay && tries < MostTries; tries++)
        {
            CheckPurse();
            await Point(static _ => IsPurchased || SupplyPage.Instance is { IsPurchasePending: true }, static _ => Card?.PurchaseButton,
                DynamicTexts.GetText("Tutorial_Supply_Heroes"), DynamicTexts.GetText("Tutorial_Supply_Purchase").WithParam(name));
            await Frames.Until(static () => SupplyPage.Instance is not { IsPurchasePending: true }, Running);
            if (Orders.Instance.Refused == refused) break;
        }
        if (!IsPurchased && Orders.Instance.Refused > refused) throw new OperationCanceledException("The server doesn't sell the first offer.");
    }

    /// <summary>Without money for it there is nothing to show. He has spent what he was given, and may have more another time.</summary>
    private static void CheckPurse()
    {
        if (Goods.Price is { } price && UserWallet.Instance[price.Id] < price.Value) throw new LessonLeftException("The player can't pay for the first offer.");
    }

    /// <summary>Shows the way to something, and leaves everything else to him. Where that is open already, there is nothing to say.</summary>
    /// <param name="words">What she says meanwhile, one after the other.</param>
    private async Task Point(Predicate<SupplyPage> isReached, Func<SupplyPage, Button?> control, params string[] words)
    {
        var (said, next) = (0, 0d);
        while (!IsOver())
        {
            if (said < words.Length && Clock.Real.Time >= next)
            {
                SupplyPage.Instance!.Shopkeeper.Say("Talk", _said = words[said]);
                next = Clock.Real.Time + DialogController.TimeToRead(words[said++]);
            }
            var button = Find();
            using var hand = button is null ? default : HandController.Instance.ShowHand(button);
            await Wait(() => IsOver() || Find() != button || said < words.Length && Clock.Real.Time >= next);
        }

        bool IsOver() => HasOwnWay || SupplyPage.Instance is { } page && isReached(page);

        Button? Find() => SupplyPage.Instance is { } page && IsViewReady(page) && control(page) is { Active: true, Usable: true } button ? button : null;
    }

    /// <summary>What he has to hear, until he taps.</summary>
    private async Task Speak(string words)
    {
        using var guide = Guide();
        var keeper = SupplyPage.Instance!.Shopkeeper;
        keeper.Say("Talk", _said = words, asksForTap: true);
        using var light = HighlightController.Instance.UnmaskView(keeper.Slate, _place);
        await HighlightController.Instance.WaitForTap(Running);
        Pause.Instance.Listen();
    }
}
