using System.Numerics;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Campaign;
using Cowbell.Game.Pages.Campaign.Chapter;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Orbs;
using Cowbell.Game.Pages.Team;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>From the first victory to the orb that it has brought.</summary>
public sealed class Step2WinTutorial : WinStep
{
    protected override string Words => DynamicTexts.GetText("Tutorial_Step2_WinPage");

    protected override string Goal => DynamicTexts.GetText("Victory_ToOrb");

    protected override bool IsOnlyWay => true;

    protected override bool IsDue => UserWallet.Instance[HighlightItemId] > 0 && Dog.IsAsleep;

    protected override Task<bool> GoOn() => Navigation.NavigateToViewAsync(UIViewName.OrbChamberPage, HighlightItemId, clearStack: true);
}

/// <summary>The first orb is opened. What was in it he takes with a look: there is nothing to decide.</summary>
public sealed class OrbPageTutorial : TutorialBase
{
    private static OrbChamberPage? Page => NavigationController.FindOpen<OrbChamberPage>();

    private static bool IsTaken => !Dog.IsAsleep && Page is not { HasResult: true };

    protected override async Task ShowTutorialTask()
    {
        if (!Dog.IsAsleep) return;
        await Come(static () => IsViewReady(Page), static () => false);
        Page!.GivesByItself = true;
        // What an earlier start has left there waits for a tap.
        await Lead(static () => IsTaken,
            At<OrbChamberPage>(static page => page.HasResult ? null : page.OpenButton, DynamicTexts.GetText("Tutorial_Step2_OrbPage"), dims: false, beside: true),
            At<OrbChamberPage>(static page => page.HasResult ? page.CollectButton : null, dims: false),
            At<OrbRewardPopUp>(static popUp => popUp.CloseButton, dims: false));
    }
}

/// <summary>The dog joins, and is asked about it.</summary>
public sealed class CharacterUnlockedTutorial : TutorialBase
{
    protected override async Task ShowTutorialTask()
    {
        if (Dog.IsHere || !Growth.CanJoin(Dog.Data, UserWallet.Instance).IsOpen) return;
        using (Guide())
            if (await Orders.Send(RemoteCalls.UnlockCharacter, new CharacterRequest(Dog.Data.Id), new OrderTerms { Price = Growth.CanJoin(Dog.Data, UserWallet.Instance).Price, IsAutomatic = true, OnFailure = CallType.ForceRetryCancel }) is not { IsSuccessful: true }) return;
        await Navigation.NavigateToViewAsync(UIViewName.CharacterUnlockedPage, Dog.Data, clearStack: true);
        await ComeTo<CharacterUnlockedPage>(static page => page.CloseButton.Usable);
        await Lead(static () => CharacterUnlockedPage.Instance is null,
            At<CharacterUnlockedPage>(static page => page.CloseButton, DynamicTexts.GetText("Tutorial_Step2_CharacterUnlockedPage"), dims: false, speaker: "Boss", inPassing: true, taps: true, others: static page => page.Cards));
        await ComeHome();
        await Remark(Dog.Data.Id, DynamicTexts.GetText("Tutorial_Step2_DogTalk"));
    }
}

/// <summary>Into the first battle of the first tale. Whoever goes through the gate instead comes by the banners and the map.</summary>
public sealed class CampaignTutorial : TutorialBase
{
    /// <summary>Above the owl before the banners, from the page's middle.</summary>
    private static readonly Vector2 _storyteller = new(-800, 80);

    protected override Task WaitBeforeShowTask() => Come(static () => IsHome || IsReached(UIViewName.CampaignPage), static () => false);

    protected override async Task ShowTutorialTask()
    {
        await Lead(static () => IsReached(UIViewName.GameplayScreen),
            AtHome(static page => page.NextBattleButton, DynamicTexts.GetText("Tutorial_Step4_DailyTask1"), "Boss"),
            At<CampaignPage>(static page => page.FirstCampaignItem?.StartButton, DynamicTexts.GetText("Tutorial_Step4_Campaign"), dims: false, mouth: _storyteller, taps: true) with { IsFree = true },
            At<ChapterPage>(static page => page.IsReady ? page.FightButton : null, DynamicTexts.GetText("Tutorial_Step4_Chapter"), dims: false, beside: true) with { IsFree = true },
            AtTeam());
    }
}

/// <summary>The first who joins.</summary>
internal static class Dog
{
    public static CharacterData Data => CharacterCollection.Instance.GetCharacter("Dog") ?? throw new InvalidDataException("The lessons need the dog.");

    /// <summary>Whether he is still in his orb.</summary>
    public static bool IsAsleep => !IsHere && !Growth.CanJoin(Data, UserWallet.Instance).IsOpen;

    public static bool IsHere => UserCharacterCollection.Instance.GetUserCharacterData("Dog") is not null;
}
