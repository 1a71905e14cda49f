using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Game.BattleView.Hud;

// The way out of a battle that has ended.
public sealed partial class GameplayUIController
{
    private bool _resultShown;

    public void SetGameFinished(PlayerId winner, int starCount) => SetGameFinished(View.CalculateResultState(winner), starCount);

    /// <summary>The first outcome stands; whoever comes later with another is too late.</summary>
    public void SetGameFinished(GameResultState state, int starCount)
    {
        if (_resultShown) return;
        _resultShown = true;
        DialogController.TryGetInstance?.DisposeAllDialogs();
        View.RestoreGameplaySpeed();
        ConfigureGameplaySpeedButton();
        if (View.Kind.Counts(Data)) View.Kind.Ended(Data, state, starCount);
        OpenResult(View.SumUp(state, starCount) with { BackAction = NavigateBack }).Go();
    }

    /// <summary>Leaves the battle.</summary>
    public void NavigateBack() => NavigationController.Instance.NavigateBack().Go();

    private async Task OpenResult(FinishGamePopUpData result)
    {
        // A popup that lies over the battle would keep the player in it, also one that he has opened since the last blow.
        if (IsCovered) await NavigationController.Instance.NavigateBackToViewAsync(UIViewName.GameplayScreen);
        if (DialogController.TryGetInstance is { } words) await words.Silence(Lifetime);
        Hide();
        foreach (var character in View.Characters) character.Celebrate(character.Slot.IsPlayerSlot == (result.State == GameResultState.Win));
        await View.GameCamera.Travel(View.SlotController.Location.Rest, ZoomDuration);
        // Without the page there is still a way out.
        if (!await View.Kind.ShowResult(result)) NavigateBack();
    }
}
