using System.Globalization;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Logs;
using Cowbell.Rules.Battle.Requests;
using Cowbell.Rules.Battle.Simulation;

namespace Cowbell.Rules.Battle;

/// <summary>
/// Fights a battle again to know who won it, where others lose by a lie. Of what the player reports he believes only his moves:
/// teams and dice are his own, and he plays the other side himself, as the game does.
/// </summary>
public static class Referee
{
    /// <summary>Ten times a long battle.</summary>
    private const int LongestReport = 4000;

    private static readonly BotPolicy _opponent = new();

    /// <param name="battle">It is used up by this.</param>
    /// <param name="report">The player's <see cref="BattleMoves"/>. One that leaves the battle open or holds an impossible move is that of a lost one.</param>
    public static bool IsWon(GameplayData battle, string? report)
    {
        if (report is null or { Length: > LongestReport }) return false;
        var moves = new Queue<string>(report.Split(' '));
        battle.PlayerData!.IsAutoPlay = moves.Peek() is [BattleMoves.Automatic];
        if (battle.PlayerData.IsAutoPlay) moves.Dequeue();
        return Judge(battle, moves);
    }

    /// <summary>Whether the first side wins where the computer plays both.</summary>
    /// <param name="battle">It is used up by this.</param>
    public static bool IsWon(GameplayData battle)
    {
        battle.PlayerData!.BehaviorType = PlayerBehaviorType.AI;
        return Judge(battle, moves: null);
    }

    /// <summary>Whether the first side wins with somebody who plays like that.</summary>
    /// <param name="battle">It is used up by this.</param>
    public static bool IsWon(GameplayData battle, IMovePolicy player) => Judge(battle, moves: null, player);

    private static bool Judge(GameplayData battle, Queue<string>? moves, IMovePolicy? standIn = null)
    {
        using var logic = new BattleLogic(battle, TimeProvider.System);
        try
        {
            var end = Fight(logic, moves, standIn ?? _opponent);
            return end is { IsFinished: true } && end.WinnerPlayerId == logic.Battle.Players[0].Id;
        }
        catch (BattleStalledException stalled)
        {
            return logic.Finish(stalled.Root).WinnerPlayerId == logic.Battle.Players[0].Id;
        }
    }

    /// <summary>The last answer of the rules; null after a move that no honest report holds.</summary>
    /// <param name="moves">Those of the first side; null where <paramref name="standIn"/> plays it.</param>
    private static LogicResult? Fight(BattleLogic logic, Queue<string>? moves, IMovePolicy standIn)
    {
        var (battle, player) = (logic.Battle, logic.Battle.Players[0]);
        var turn = new SimulatedTurn(logic, new GameLog(), new Random(0));
        LogicResult? result = logic.InitializeBattle();
        while (result is { IsFinished: false } && battle.ActiveCharacter is { } active)
        {
            while (moves is not null && moves.TryPeek(out var change) && change is [BattleMoves.Automatic or '-', .. var moment] && Number(moment) <= battle.ActionNo) player.SetAutoPlay(moves.Dequeue()[0] == BattleMoves.Automatic);
            if ((moves is null || active.Owner != player) && BattleLogic.IsTimeForElixir(active.Owner))
            {
                result = logic.UseElixir(new UseElixirDTO(active.Owner.Id, active.Owner.Id));
                continue;
            }
            CardId? card;
            if (active.Owner != player) card = _opponent.Choose(turn);
            else if (moves is null) card = standIn.Choose(turn);
            else
            {
                if (moves.Count < 2) return null;
                (card, var aim) = (new CardId(Number(moves.Dequeue())), new CharacterId(Number(moves.Dequeue())));
                if (card == new CardId(BattleMoves.Pass)) card = null;
                else logic.SelectTarget(new SelectTargetDTO(player.Id, active.Id, aim));
            }
            result = card is { } played ? logic.SelectCard(new SelectCardDTO(active.Owner.Id, active.Id, played)) : logic.EndUnplayableBotTurn(active.Owner.Id, active.Id) ?? logic.Wait(active.Id);
            if (result is { Root: MessageChange, IsFinished: false }) return null;
        }
        return result;
    }

    private static int Number(string text) => int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var number) ? number : int.MaxValue;
}
