using System.Numerics;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.DeathLine;
using Cowbell.Game.Pages.Tower;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>A step on the way into the day's train. Who belongs to the second group of the trial finds it alone.</summary>
public abstract class TrainStep : TowerStep
{
    /// <summary>The headman looks out of the locomotive.</summary>
    protected static readonly Vector2 Driver = new(-390, 255);

    /// <summary>Whether today's train hasn't left, and the player may get on.</summary>
    protected static bool IsTrainHere => UserDeathLine.Instance.IsUnlocked() && UserDeathLine.Instance.CanGoOn()
        && !(ABTestCollection.Instance.IsTestActive("DeathLineTest") && GameServerManager.Instance.UserMetadata is { ABTestGroup: ABTestGroup.B });
}

/// <summary>From the floors back home: a whistle is heard.</summary>
public sealed class BackToMapTutorial : TrainStep
{
    protected override async Task ShowTutorialTask()
    {
        if (!IsTrainHere || IsAt(UIViewName.HomePage)) return;
        await ComeTo<SelectLevelPage>();
        await TellOnFloor(DynamicTexts.GetText("Tutorial_BackToMap"));
        await Lead(static () => IsAt(UIViewName.HomePage), Back<SelectLevelPage>());
    }
}

/// <summary>From home to the train.</summary>
public sealed class NavigateToDeathLineTutorial : TrainStep
{
    protected override async Task ShowTutorialTask()
    {
        if (IsTrainHere) await Lead(static () => IsAt(UIViewName.DeathLinePage), AtLoom(static page => page.DeathLineButton, DynamicTexts.GetText("Tutorial_DeathLine_Open")));
    }
}

/// <summary>To the line-up that gets on. There he does what he has learnt.</summary>
public sealed class NavigateToDeathLineDeckTutorial : TrainStep
{
    protected override async Task ShowTutorialTask()
    {
        if (!IsTrainHere || UserDeathLine.Instance.IsTodayDataReady()) return;
        await Lead(static () => IsAt(UIViewName.SelectCharacterPage), At<DeathLinePage>(static page => page.SelectTeamButton, DynamicTexts.GetText("Tutorial_DeathLine_Team"), mouth: Driver));
    }
}

/// <summary>The team gets on, the headman explains his train, and it leaves.</summary>
public sealed class DeathLineUITutorial : TrainStep
{
    protected override async Task ShowTutorialTask()
    {
        if (!IsTrainHere) return;
        await Lead(static () => UserDeathLine.Instance.IsTodayDataReady(), At<DeathLinePage>(static page => page.ContinueButton.Usable ? page.ContinueButton : page.SelectTeamButton, dims: false));
        await ComeTo<DeathLinePage>();
        await TellFrom(Driver, DynamicTexts.GetText("Tutorial_DeathLine_Rules"));
        await Lead(static () => IsAt(UIViewName.GameplayScreen), At<DeathLinePage>(static page => page.StartButton, DynamicTexts.GetText("Tutorial_DeathLine_Start"), mouth: Driver));
    }
}
