using System.Diagnostics.CodeAnalysis;
using Cowbell.Rules.Battle;

namespace Cowbell.Game.Matches;

/// <summary>The last step into a battle, for whichever page begins one.</summary>
internal static class BattleStart
{
    /// <summary>Asked before the server is, which takes its price first. A level that somebody has written wrongly is told of, not fought.</summary>
    public static bool IsPossible([NotNullWhen(true)] GameplayData? input)
    {
        if (BattleInput.FindFault(input) is not { } fault) return true;
        LogManager.LogError($"{input?.MatchId} {input?.LevelId}: {fault}");
        OverlayScreen.Instance.ShowError(DynamicTexts.GetText("BattleCantBegin"));
        return false;
    }

    /// <param name="instead">The page that has done its work: the way back from the battle doesn't lead there.</param>
    public static async Task Open(GameplayData input, UIView? instead = null)
    {
        var navigation = NavigationController.Instance;
        using var curtain = OverlayScreen.Instance.ShowLoading(CancellationToken.None);
        VibrationController.Instance.PlayHeavyVibrate();
        if (instead is not null) await navigation.NavigateBackFrom(instead);
        if (await navigation.NavigateToViewAsync(UIViewName.GameplayScreen, input)) await navigation.CurrentView!.WaitUntilStartAnimCompleted();
    }
}
