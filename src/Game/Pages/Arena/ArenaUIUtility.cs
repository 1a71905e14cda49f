using System.Globalization;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Services;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Arena;

/// <summary>What the pages of the arena have in common.</summary>
internal static class ArenaUIUtility
{
    private const string None = "—";

    /// <summary>A rank, or a dash for whoever has none.</summary>
    public static string Rank(int? rank) => rank >= 1 ? Number(rank.Value) : None;

    public static string Number(long number) => number.ToString("N0", CultureInfo.InvariantCulture);

    /// <summary>How many tickets are left of those of a day.</summary>
    public static string Charges(ArenaStateResponse? state) => string.Create(CultureInfo.InvariantCulture, $"{state?.Charges ?? 0}/{ArenaDefinition.Instance.DailyCharges}");

    /// <summary>Hours, minutes and seconds until the server's clock is there; a dash for no time.</summary>
    public static string Remaining(long? end) =>
        end >= 1 ? TimeSpan.FromSeconds(Math.Max(0, end.Value - ArenaService.Instance.ServerTime)).ToString("hh\\:mm\\:ss", CultureInfo.InvariantCulture) : None;

    /// <param name="tone">The colour of its side.</param>
    public static void ShowTeam(Row places, IEnumerable<CharacterDynamicData>? team, string tone = "red") =>
        places.Fill<ArenaFace, CharacterDynamicData>((team ?? []).Where(static animal => animal.GetCharacterData() is not null), (face, animal) => face.SetItemData(animal, tone));

    /// <summary>Where teams are chosen: on the page of all battles, unless `game_configs.json` says otherwise.</summary>
    private static bool HasOwnTeamPage => GameConfigs.Instance.ChosenPages.GetValueOrDefault("ArenaTeam") == nameof(ArenaTeamPage);

    /// <summary>To the choice of those who hold the player's place.</summary>
    public static void NavigateToDefenseSelection()
    {
        if (HasOwnTeamPage) NavigationController.Instance.NavigateToView(UIViewName.ArenaTeamPage, new ArenaTeamPageData(ArenaService.Defense));
        else NavigationController.Instance.NavigateToView(UIViewName.SelectTeamPage, CreateDefenseSelectionData(ArenaService.Instance.State?.DefenseTeam));
    }

    public static SelectTeamPageData CreateDefenseSelectionData(IEnumerable<CharacterPointerId>? team) => new()
    {
        LevelType = LevelType.Arena,
        SelectedCharacters = Shift(team, 1),
        RequiredCharacterCount = ArenaService.TeamSize,
        OnReadyAsync = static async (chosen, token) => (await ArenaService.Instance.SaveTeamAsync(ArenaService.Defense, Shift(chosen, -1), token)).IsSuccessful,
    };

    /// <summary>To the choice of those who attack.</summary>
    /// <param name="opponent">Whom they attack at once; null where the player only chooses them.</param>
    /// <param name="selectionVersion">The offer in which he was.</param>
    public static void NavigateToAttackSelection(string? opponent = null, string? selectionVersion = null)
    {
        if (HasOwnTeamPage) NavigationController.Instance.NavigateToView(UIViewName.ArenaTeamPage, new ArenaTeamPageData(ArenaService.Attack, opponent, selectionVersion));
        else NavigationController.Instance.NavigateToView(UIViewName.SelectTeamPage, new ArenaAttackSelection(opponent, selectionVersion).CreateData(ArenaService.Instance.State?.AttackTeam));
    }

    /// <summary>Places count from 0 in the arena, and from 1 on the team page.</summary>
    public static List<CharacterPointerId> Shift(IEnumerable<CharacterPointerId>? team, int places) =>
        [.. (team ?? []).Select(member => new CharacterPointerId { CharacterId = member.CharacterId, SlotId = member.SlotId + places })];

    /// <summary>Opens the page for a victory or a defeat, once the server has settled the battle.</summary>
    public static Task ShowResultAsync(ArenaFinishPageData result) => result.Match is not { Settled: true }
        ? Task.CompletedTask
        : NavigationController.Instance.NavigateToViewAsync(result.Match.Won ? UIViewName.ArenaWinPage : UIViewName.ArenaLosePage, result);
}
