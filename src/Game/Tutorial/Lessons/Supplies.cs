using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Shop;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Game.Tutorial.Highlight;
using Newtonsoft.Json;
using SkiaSharp;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>
/// What the shop has, and how shards are bought there, with an offer for beginners and the money for it. The butcher says all of it on her slate.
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

    private static bool IsPurchased => SupplyController.Instance.TutorialPurchased || UserCharacterCollection.Instance.GetUserCharacterData(Goods.CharacterId) is not null;

    protected override Task WaitBeforeShowTask() => Wait(static () => SupplyPage.Instance is { IsSuppliesOpen: true } page && IsViewReady(page));

    protected override async Task ShowTutorialTask()
    {
        if (IsPurchased) return;
        CheckPurse();
        await Speak(DynamicTexts.GetText("Tutorial_Supply_Intro"));
        await LeadTo(page => page.SelectedTabId == _itemsTabId, page => page.FindTabButton(_itemsTabId), DynamicTexts.GetText("Tutorial_Supply_ItemsHint"));
        await Speak(DynamicTexts.GetText("Tutorial_Supply_Items"), static page => page.Timer);
        await LeadTo(static page => page.SelectedTabId == Goods.TabId, static page => page.FindTabButton(Goods.TabId), DynamicTexts.GetText("Tutorial_Supply_HeroesHint"));
        await Speak(DynamicTexts.GetText("Tutorial_Supply_Heroes"), static page => page.Goods);
        var group = DynamicTexts.GetText<SupplySubTabData>(Goods.SubTabId, "Supply_SubTab_$");
        await LeadTo(static page => page.SelectedSubTabId == Goods.SubTabId, static page => page.FindSubTabButton(Goods.SubTabId),
            DynamicTexts.GetText("Tutorial_Supply_GroupHint").WithParam(group));
        await Sell();
    }

    private async Task Sell()
    {
        var name = CharacterCollection.Instance.GetCharacter(Goods.CharacterId)?.Name ?? Goods.CharacterId;
        var refused = Orders.Instance.Refused;
        for (var tries = 0; !IsPurchased && tries < MostTries; tries++)
        {
            CheckPurse();
            using (Listen(DynamicTexts.GetText("Tutorial_Supply_Purchase").WithParam(name)))
            using (Card is { } card ? HighlightController.Instance.UnmaskView(Element.Of(card.Object)!) : default)
                await Lead(static () => IsPurchased || SupplyPage.Instance is { IsPurchasePending: true }, At<SupplyPage>(static _ => Card?.PurchaseButton));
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

    /// <summary>Where that is open already, there is nothing to say.</summary>
    private async Task LeadTo(Predicate<SupplyPage> isOpen, Func<SupplyPage, Button?> button, string words)
    {
        if (IsOpen()) return;
        using (Listen(words)) await Lead(IsOpen, At(button));

        bool IsOpen() => SupplyPage.Instance is { } page && isOpen(page);
    }

    /// <param name="subject">What she speaks of.</param>
    private async Task Speak(string words, Func<SupplyPage, Element>? subject = null)
    {
        using var guide = Guide();
        var goesOn = Pause.Instance.HasListened;
        using var keeper = Listen(words, asksForTap: !goesOn);
        using var light = subject is null ? default : HighlightController.Instance.UnmaskView(subject(SupplyPage.Instance!));
        await HighlightController.Instance.WaitForTap(Running, goesOn ? DialogController.TimeToRead(words) : double.PositiveInfinity);
        Pause.Instance.Listen();
    }

    /// <summary>She says something, and is seen.</summary>
    private static HighlightHandle Listen(string words, bool asksForTap = false)
    {
        var keeper = SupplyPage.Instance!.Shopkeeper;
        keeper.Say("Talk", words, asksForTap);
        return HighlightController.Instance.UnmaskView(keeper.Slate, _place);
    }
}
