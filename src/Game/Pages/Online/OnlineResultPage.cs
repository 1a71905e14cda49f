/*
 * Turns the outcome in Data into the page's words, banners, figures and art, and offers the ways
 * onward. Init first sorts players and team results into own and other by the session's user id,
 * then reduces the outcome to won and lost, on which nearly everything after it depends. Both may
 * be false, for a draw or a lost connection, but they are never both true. Back, home and the two
 * buttons go through Leave, which reports a failure.
 */
using Cowbell.Game.BattleView;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Pages.Results;

namespace Cowbell.Game.Pages.Online;

/// <summary>How a live match has ended: both teams with what is left of them, and the way to the next match.</summary>
public sealed class OnlineResultPage : ResultPage<OnlineResultPageData>
{
    private Image _ground = null!, _accents = null!, _victoryBanner = null!, _defeatBanner = null!;
    private Label _title = null!, _note = null!, _playerOutcome = null!, _opponentOutcome = null!;
    private OnlineTeamPanel _playerTeam = null!, _opponentTeam = null!;
    private FigureGroup _heroes = null!, _rivals = null!;
    private Button _continue = null!, _newMatch = null!;

    public override void Init()
    {
        var (players, results, own) = (Data.Players, Data.TeamResults, GameServerManager.Instance.Session?.UserId);
        var (self, other) = (players.Find(player => player.UserId == own), players.Find(player => player.UserId != own));
        // Find gives null when the server sent no result for that side; the panel then hides its
        // damage instead of showing a zero.
        _playerTeam.SetData(self, results.Find(result => result.UserId == own));
        _opponentTeam.SetData(other, results.Find(result => result.UserId != own));

        // A disconnected match is undecided whatever State says.
        var isDecided = !Data.IsDisconnected && Data.State != GameResultState.Draw;
        var (won, lost) = (isDecided && Data.State == GameResultState.Win, isDecided && Data.State == GameResultState.Lose);
        Put(_heroes, self, won, lost);
        // The flags are swapped for the other side: when the player has won, his figures get
        // "Victory" and the rivals "Mourn"; undecided, both get "Idle".
        Put(_rivals, other, lost, won);
        // Each side is told whether it has lost, so after a draw neither is greyed.
        _playerTeam.SetResultOutcome(lost);
        _opponentTeam.SetResultOutcome(won);

        var (victory, defeat) = (DynamicTexts.GetText("OnlineVictory"), DynamicTexts.GetText("OnlineDefeat"));
        (_playerOutcome.Text, _opponentOutcome.Text) = won ? (victory, defeat) : (defeat, victory);
        // The words set above read as a defeat whenever the player hasn't won, also after a draw,
        // so they must stay hidden unless the match is decided.
        _playerOutcome.Object.Shown = _opponentOutcome.Object.Shown = isDecided;
        (_victoryBanner.Object.Shown, _defeatBanner.Object.Shown) = (won, lost);
        _title.Text = won ? victory : lost ? defeat : Data.IsDisconnected ? DynamicTexts.GetText("OnlineDisconnected") : DynamicTexts.GetText("OnlineDraw");
        // Has to follow the assignment of both outcomes, as it replaces the opponent's word when
        // he left and the player won by it.
        if (won && results.Exists(result => result.UserId != own && result.HasLeft)) _opponentOutcome.Text = DynamicTexts.GetText("OnlineOpponentLeft");
        // Nobody shall look for a prize that there isn't.
        _note.Text = Data.IsDisconnected ? OnlineBattleFlow.Words(Data.Reason ?? ErrorKeys.OnlineBattleUnavailable)
            : results.Exists(result => result.UserId == own && result.HasLeft) ? DynamicTexts.GetText("OnlineStakes")
            : Data.Streak > 1 ? DynamicTexts.GetText("OnlineStreak").WithParam(Data.Streak) : DynamicTexts.GetText("OnlineCounts");
        var sheet = won ? "online-result" : lost ? "online-result.lose" : "online-result.draw";
        (_ground.Art, _accents.Art) = (new ArtName($"{sheet}/halves"), new ArtName($"{sheet}/_accents"));

        // Null stands for neither victory nor defeat.
        Announce(isDecided ? won : null);
    }

    public override void RequestNavigateBack() => Actions.Run(() => Leave(OnlineBattleFlow.ReturnToTeamSelectionAsync)).Go();

    public override void RequestNavigateHome() => RequestNavigateBack();

    protected override void Created()
    {
        base.Created();
        _continue.Tapped += RequestNavigateBack;
        _newMatch.Runs(() => Leave(OnlineBattleFlow.NewMatchAsync), Actions);
    }

    /// <summary>
    /// A missing player or team gives an empty group, and characters without data are dropped.
    /// </summary>
    private static void Put(FigureGroup place, OnlinePlayerPreview? player, bool isGlad, bool isSad) =>
        place.Show(player?.Characters?.Select(static character => character.GetCharacterData()).OfType<CharacterData>() ?? [], isGlad ? "Victory" : isSad ? "Mourn" : "Idle");

    /// <summary>
    /// A failed way out is logged and told to the player, and the exception ends here. A
    /// cancellation isn't an error and passes through to the caller.
    /// </summary>
    private static async Task Leave(Func<Task> go)
    {
        try
        {
            await go();
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            LogManager.LogError($"Online result: {error.Message}");
            OnlineBattleFlow.ShowError(ErrorKeys.OnlineBattleUnavailable);
        }
    }
}
