using Cowbell.Game.BattleView;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;

namespace Cowbell.Game.Matches;

/// <summary>
/// What a closed game must not lose of battles. Each end that the server shall hear is written down, a victory with its last blow, and forgotten when the server
/// has made up its mind: the next start tells of it, or the one after that. And whoever has paid for a battle over which the game was closed hears that it is gone.
/// </summary>
public static class BattleJournal
{
    private static readonly Journal<FinishGamePopUpData> _ended = new("ended-battles"), _paid = new("paid-battles");

    /// <summary>Another battle begins. One without a name of its own takes the place of the last.</summary>
    public static void Begin(GameplayData battle)
    {
        _ended.Forget(NameOf(battle.LevelType, battle.BattleId));
        if (MatchKind.Of(battle.LevelType).IsPaidFor(battle)) KeepPaid(new()
        {
            LevelType = battle.LevelType, MatchId = battle.MatchId, BlitzMatchId = battle.BlitzMatchId, LevelId = battle.LevelId, BattleId = battle.BattleId, State = GameResultState.Lose,
        });
        else Leave();
    }

    /// <summary>It is decided, or the player has left it himself.</summary>
    public static void Leave() => _paid.Forget();

    public static void Keep(FinishGamePopUpData end) => _ended.Write(end with { Team = [], Opponents = [], Fighters = [], BackAction = null }, NameOf(end.LevelType, end.BattleId));

    /// <param name="answer">Null when the player has left: then it stays on his list.</param>
    public static void Forget(LevelType kind, string? battle, ApiResponse? answer)
    {
        if (answer is not null && MatchKind.Of(kind).IsSettledBy(answer)) _ended.Forget(NameOf(kind, battle));
    }

    /// <summary>At the start, without a word to the player. An answer that gets lost is asked for once more; what fails then waits for the next start.</summary>
    public static async Task Recover()
    {
        for (var tries = 0; tries < 2 && _ended.All.Count > 0; tries++) await Settle(OrderTerms.LateReport);
        // One that broke off is lost: wherever points or a place hang on it, they are right from now on.
        await Settle(_paid.All.Where(static battle => MatchKind.Of(battle.LevelType).SettlesDefeats), OrderTerms.LateReport);
    }

    /// <summary>Tells the server of the ends that it hasn't heard. One that can't be settled keeps the player neither from the others nor from his game.</summary>
    /// <param name="terms">How he hears of a failure.</param>
    /// <param name="kind">Only those of one kind.</param>
    public static Task Settle(OrderTerms terms, LevelType? kind = null) => Settle(_ended.All.Where(end => kind is null || end.LevelType == kind), terms);

    private static async Task Settle(IEnumerable<FinishGamePopUpData> ends, OrderTerms terms)
    {
        var player = Orders.Instance.Player;
        foreach (var end in ends)
            try
            {
                if (!player.IsCancellationRequested) await MatchKind.Of(end.LevelType).SettleLate(end, terms);
            }
            catch (Exception error) when (error is not OperationCanceledException)
            {
                LogManager.LogError($"A battle of the last game can't be settled: {error}");
            }
    }

    /// <summary>Says at home that a battle broke off, until the player has confirmed it, before anybody else speaks to him.</summary>
    public static async Task TellOfBroken()
    {
        if (_paid.All is not [var battle, ..]) return;
        await OverlayScreen.ShowConfirmationAsync(MatchKind.Of(battle.LevelType).BrokenOff, Orders.Instance.Player);
        // Only now: who closes the game over this notice, too, hasn't read it.
        Leave();
    }

    internal static void KeepPaid(FinishGamePopUpData battle) => _paid.Write(battle);

    private static string NameOf(LevelType kind, string? battle) => $"{kind}-{battle}";
}
