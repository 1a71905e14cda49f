/*
 * Fights a battle in memory, with the sensible policy for the first player and the bot's for the
 * other, and returns whether the first has won and his moves as text. Each pass lets the active
 * character's side choose a card and gives it to the logic, until there is a result.
 */
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Requests;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Server;
using Cowbell.Server.Players;
using Cowbell.Workshop.Simulation;

namespace Cowbell.Workshop.Trials;

/// <summary>Fights an arena battle to its end, as a game does, and keeps what it would report.</summary>
internal static class Champion
{
    public static (bool Won, string Moves) Fight(Duel duel)
    {
        using var logic = new BattleLogic(duel.CreateInput(), TimeProvider.System);
        var (moves, battle) = (new BattleMoves(isAutoPlay: false), logic.Battle);
        var (player, opponent) = (new SensiblePolicy(), new BotPolicy());
        var turn = new SimulatedTurn(logic, new(), new(0));
        try
        {
            LogicResult? result = logic.InitializeBattle();
            while (result is { IsFinished: false } && battle.ActiveCharacter is { } active)
            {
                var own = active.Owner == battle.Players[0];
                var card = (own ? (IMovePolicy)player : opponent).Choose(turn)!.Value;
                // Choose has just aimed, so the target is read now, before the card is played and
                // the battle moves on.
                if (own) moves.AddCard(card, active.Owner.TargetedCharacter!.Id);
                result = logic.SelectCard(new SelectCardDTO(active.Owner.Id, active.Id, card));
            }
            return (result?.WinnerPlayerId == battle.Players[0].Id, moves.ToString());
        }
        catch (BattleStalledException)
        {
            // A stalled battle counts as not won, but the moves up to there are still returned.
            return (false, moves.ToString());
        }
    }
}
