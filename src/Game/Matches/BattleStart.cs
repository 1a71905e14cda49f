using System.Diagnostics.CodeAnalysis;
using Cowbell.Game.Pages.Team;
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

    /// <summary>Has the server open the battle for which a team is kept, and goes there.</summary>
    /// <inheritdoc cref="Open" path="/param"/>
    public static async Task Begin(SelectTeamPageData choice, UIView? instead = null)
    {
        // The server would take its price first, so whatever can't be fought is found before it is asked.
        if (!IsPossible(choice.Kind.BuildInput(choice)) || await choice.Kind.Start(choice) is not { } started) return;
        // Its word counts, also about who fights.
        if (started.Team is { } team) UserProfile.Instance.SetCharacters(choice.GetMatchId(), team);
        var input = choice.Kind.BuildInput(choice);
        if (!IsPossible(input)) return;
        input.BattleId = started.BattleId;
        await Open(input, instead);
    }

    /// <param name="instead">The page that has done its work: the way back from the battle doesn't lead there.</param>
    public static async Task Open(GameplayData input, UIView? instead = null)
    {
        var navigation = NavigationController.Instance;
        if (MatchKind.Of(input.LevelType).TakesElixir && input.PlayerData is { } player) player.ElixirId = ChosenElixir.Current?.Id;
        BattleJournal.Begin(input);
        using var curtain = OverlayScreen.Instance.ShowLoading(CancellationToken.None);
        VibrationController.Instance.PlayHeavyVibrate();
        if (instead is not null) await navigation.NavigateBackFrom(instead);
        if (await navigation.NavigateToViewAsync(UIViewName.GameplayScreen, input)) await navigation.CurrentView!.WaitUntilStartAnimCompleted();
    }
}
