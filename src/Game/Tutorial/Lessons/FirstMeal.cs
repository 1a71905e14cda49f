using Cowbell.Game.Pages.Animals;
using Newtonsoft.Json;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>From a victory to the page of whoever may eat its prize.</summary>
public sealed class Step3WinTutorial : WinStep
{
    private const string Eater = "Onagar";

    protected override string Words => DynamicTexts.GetText("Tutorial_Step3_WinPage");

    protected override bool IsDue => UserWallet.Instance[HighlightItemId] > 0 && UserCharacterCollection.Instance.GetUserCharacterData(Eater) is { XPLevel: 0 };

    protected override Task<bool> GoOn() => Navigation.NavigateToViewAsync(UIViewName.UpgradePage,
        new UpgradePageData(CharacterCollection.Instance.GetCharacter(Eater)!, UserCharacterCollection.Instance.GetUserCharacterData(Eater)), clearStack: true);
}

/// <summary>From an animal's page to its training.</summary>
public sealed class UpgradeTutorial : TutorialBase
{
    [JsonProperty] private readonly string _characterId = "Onagar";

    /// <summary>Whether an animal hasn't eaten yet, and the player has come to its page for that.</summary>
    internal static bool IsHungry(string id) => UserCharacterCollection.Instance.GetUserCharacterData(id) is { XPLevel: 0 } && UpgradePage.Instance is not null;

    protected override async Task ShowTutorialTask()
    {
        if (!IsHungry(_characterId)) return;
        await Lead(static () => IsReached(UIViewName.TrainingPage),
            At<UpgradePage>(static page => page.TrainingButton, DynamicTexts.GetText("Tutorial_Step3_Upgrade"), dims: false, mouth: new(-520, -290), taps: true));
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
        await Navigation.NavigateToViewAsync(UIViewName.HomePage, clearStack: true);
    }
}
