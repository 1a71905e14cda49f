using Cowbell.Game.BattleView;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Pages.Results;

namespace Cowbell.Game.Pages.Arena;

/// <param name="FromGameplay">Whether he has just fought; false where the server found the battle settled already.</param>
/// <param name="IsDisputed">The player saw a victory, and the server didn't.</param>
public sealed record ArenaFinishPageData(ArenaMatchDTO Match, bool FromGameplay, bool IsDisputed = false)
{
    /// <summary>Who has fought; none where nobody knows any more.</summary>
    public IReadOnlyList<Fighter> Fighters { get; init; } = [];

    /// <summary>What would help the next time; null after a victory, and where nobody knows how it went.</summary>
    public string? Advice { get; init; }
}

/// <summary>What became of a challenge: the player's place before and after it. Every way out leads back to the opponents.</summary>
public abstract class ArenaFinishPage : ResultPage<ArenaFinishPageData>
{
    private Label _rankAfter = null!;
    private Label? _rankBefore, _explanation;
    private Button _continue = null!;
    private FigureGroup _ownTeam = null!, _opponents = null!;

    protected abstract bool IsVictory { get; }

    public override void Init()
    {
        var match = Data.Match;
        ArenaResultPopUp.Note(match);
        Announce(IsVictory, isCheered: Data.FromGameplay);
        _rankAfter.Text = ArenaUIUtility.Rank(match.RankAfter);
        if (_rankBefore is not null) _rankBefore.Text = ArenaUIUtility.Rank(match.AttackerRank);
        if (_explanation is not null) _explanation.Text = Data.IsDisputed ? DynamicTexts.GetText("Arena_Disputed") : match.Reason == "Timeout" ? DynamicTexts.GetText("Arena_Timeout") : Data.Advice ?? "";
        Show(_ownTeam, Data.Fighters.Count > 0 ? Data.Fighters.Where(static fighter => fighter.IsOwn) : FigureGroup.Strongest.Take(1).Select(static animal => new Fighter(animal, IsOwn: true, HasFallen: false)), IsVictory);
        Show(_opponents, Data.Fighters.Where(static fighter => !fighter.IsOwn), !IsVictory);
    }

    /// <summary>Whoever stood at the end stands in the middle; the fallen at the sides.</summary>
    private static void Show(FigureGroup places, IEnumerable<Fighter> team, bool hasWon) =>
        places.Show(team.OrderBy(static fighter => fighter.HasFallen).Select(fighter => (fighter.Animal, fighter.HasFallen ? FigureGroup.Dazed : hasWon ? "Victory" : "Mourn")));

    public override void RequestNavigateBack() => Actions.Run(static () => NavigationController.Instance.NavigateBackToViewAsync(UIViewName.ArenaOpponentsPage)).Go();

    public override void RequestNavigateHome() => RequestNavigateBack();

    protected override void Created()
    {
        base.Created();
        _continue.Tapped += RequestNavigateBack;
    }
}

public sealed class ArenaWinPage : ArenaFinishPage
{
    protected override bool IsVictory => true;
}

public sealed class ArenaLosePage : ArenaFinishPage
{
    private Button _again = null!;

    protected override bool IsVictory => false;

    protected override void Created()
    {
        base.Created();
        _again.Runs(ChallengeAgain, Actions);
    }

    /// <summary>To the choice of a team against the same one, past the opponents: he may have moved meanwhile, then others stand there.</summary>
    private async Task ChallengeAgain()
    {
        var opponent = Data.Match.DefenderID;
        await NavigationController.Instance.NavigateBackToViewAsync(UIViewName.ArenaOpponentsPage);
        ArenaOpponentsPage.Instance?.ChallengeAgain(opponent);
    }
}
