using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.LineUp;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Pages.Tower;
using Newtonsoft.Json;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>From a victory or from home to the tower's floors.</summary>
public sealed class NavigateToTowerTutorial : TowerStep
{
    protected override Task ShowTutorialTask() => Lead(static () => IsAt(UIViewName.SelectLevelPage),
        AtVictory(),
        AtLoom(static page => page.PlayButton, TowerTrack.Level == 0 ? DynamicTexts.GetText("Tutorial_NavigateToTower") : null));
}

/// <summary>The headman has something to say about the tower, until the first friend has come along.</summary>
public sealed class TowerDialogTutorial : TowerStep
{
    protected override async Task ShowTutorialTask()
    {
        if (StandsInBasket(CharacterId)) return;
        await ComeTo<SelectLevelPage>();
        await TellOnFloor(DynamicTexts.GetText("Tutorial_Tower_Story"));
    }
}

/// <summary>To the theatre where the line-up is put together: somebody isn't in it yet, or is hungry.</summary>
public sealed class NavigateToDeckTutorial : TowerStep
{
    [JsonProperty] private readonly bool _isAboutFood;

    protected override async Task ShowTutorialTask()
    {
        if (_isAboutFood ? Owned(CharacterId) is not { XPLevel: 0 } : StandsInBasket(CharacterId)) return;
        await Lead(static () => IsAt(UIViewName.SelectCharacterPage),
            OnFloor(static page => page.EditTeamButton, DynamicTexts.GetText("Tutorial_NavigateToDeck")),
            AtLoom(static page => page.PlayButton),
            AtVictory());
    }
}

/// <summary>From the line-up back to the floors, which hear of it then.</summary>
public sealed class BackToTowerTutorial : TowerStep
{
    protected override Task ShowTutorialTask() => Lead(static () => IsAt(UIViewName.SelectLevelPage),
        Back<CharacterInfoPage>(), Back<SelectCharacterPage>(), AtLoom(static page => page.PlayButton));
}

/// <summary>Into the battle that is next.</summary>
public sealed class NavigateToBattleTutorial : TowerStep
{
    protected override Task ShowTutorialTask() => Lead(static () => IsAt(UIViewName.GameplayScreen),
        OnFloor(static page => page.StartLevelButton), AtLoom(static page => page.PlayButton));
}

/// <summary>After the last floor grandmother has to weave on.</summary>
public sealed class UnlockNextTowerTutorial : TowerStep
{
    protected override async Task ShowTutorialTask()
    {
        await ComeHome();
        await TellAtLoom(DynamicTexts.GetText("Tutorial_UnlockNextTower"));
    }
}
