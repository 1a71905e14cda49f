using Cowbell.Game.App.Hud;
using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Tower;
using Newtonsoft.Json;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>From a victory to the page of whoever may eat its prize.</summary>
public sealed class Step3WinTutorial : WinStep
{
    private const string Eater = "Onagar";

    protected override string Words => DynamicTexts.GetText("Tutorial_Step3_WinPage");

    protected override bool IsDue => UpgradeTutorial.IsHungry(Eater);

    protected override string Goal => DynamicTexts.GetText("Victory_ToMeal");

    protected override Task<bool> GoOn() => Navigation.NavigateToViewAsync(UIViewName.UpgradePage,
        new UpgradePageData(CharacterCollection.Instance.GetCharacter(Eater)!, UserCharacterCollection.Instance.GetUserCharacterData(Eater)), clearStack: true);
}

/// <summary>From an animal's page to its training. Whoever has fought on hears at home who is hungry.</summary>
public sealed class UpgradeTutorial : TutorialBase
{
    [JsonProperty] private readonly string _characterId = "Onagar";

    /// <summary>Whether an animal hasn't eaten yet, and there is food for it.</summary>
    internal static bool IsHungry(string id) => UserCharacterCollection.Instance.GetUserCharacterData(id) is { XPLevel: 0 } owned && Growth.CanReachNextLevel(owned, UserWallet.Instance);

    protected override async Task ShowTutorialTask()
    {
        if (!IsHungry(_characterId)) return;
        await Lead(static () => IsReached(UIViewName.TrainingPage),
            AtHome(static page => page.RoosterButton, DynamicTexts.GetText("Tutorial_Step3_WinPage"), "Boss"),
            At<HomePageOld>(static page => page.RoosterButton, dims: false),
            AtHero(_characterId),
            At<UpgradePage>(page => page.CharacterId == _characterId ? page.TrainingButton : null, DynamicTexts.GetText("Tutorial_Step3_Upgrade"), dims: false, mouth: new(-520, -290), taps: true) with { IsFree = true });
    }
}

/// <summary>The first meal: it is chosen, eaten, and has done somebody good.</summary>
public sealed class TrainingTutorial : TutorialBase
{
    [JsonProperty] private readonly string _characterId = "Onagar";

    private string Thanks => _characterId switch
    {
        "Dog" => DynamicTexts.GetText("Tutorial_AfterUpgradeCharacterDialog"),
        "Goat" => DynamicTexts.GetText("Tutorial_GoatFed"),
        _ => DynamicTexts.GetText("Tutorial_Step3_TrainingTip"),
    };

    protected override async Task ShowTutorialTask()
    {
        if (!UpgradeTutorial.IsHungry(_characterId)) return;
        await Lead(static () => IsReached(UIViewName.UpgradePopUp),
            At<TrainingPage>(static page => page.ApplyButton.Usable ? page.ApplyButton : null, DynamicTexts.GetText("Tutorial_Step3_ApplyTraining"), dims: false, mouth: new(-812, -14)),
            At<TrainingPage>(static page => page.ApplyButton.Usable ? null : page.FirstTrainingModule?.SelectButton, DynamicTexts.GetText("Tutorial_Step3_Training"), dims: false, mouth: new(-812, -14)),
            At<UpgradePage>(static page => page.TrainingButton, dims: false));
        await Lead(static () => UpgradePopUp.Instance is null, At<UpgradePopUp>(static popUp => popUp.ContinueButton, Thanks, dims: false, mouth: new(-600, -234)));
        if (HomePageOld.Instance is not null)
        {
            // There the tower's next lesson begins.
            if (!IsReached(UIViewName.CharactersPage)) await Navigation.NavigateToViewAsync(UIViewName.HomePage, clearStack: true);
            return;
        }
        // He stays with his animal for as long as he likes.
        using var arrow = HandController.Instance.ShowArrow(HudController.Instance.BackButton);
        await Wait(static () => !IsReached(UIViewName.UpgradePage));
    }
}
