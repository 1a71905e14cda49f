/*
 * Plays ten seeded battles for each potion between random teams, both sides holding the same one,
 * and tries to use it before each card. A use is checked against what was read from the battle
 * just before it: who is to be reached, what was foretold, which turn it was. Potions and cards
 * that were played go into a log, and a replay of that log must end the same way.
 */
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Logs;
using Cowbell.Rules.Battle.Requests;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Workshop.Simulation;
using Random = Cowbell.Rules.Core.Random;

namespace Cowbell.Rules.Tests.Battle;

/// <summary>Potions, as the game's own definitions have them, among real animals.</summary>
public sealed class ElixirTests
{
    private readonly Catalogue _catalogue = Game.NewAccount().Catalogue;

    /// <summary>Both sides use theirs as soon as they can pay it: each reaches its whole side and nobody else, the turn goes on, and the log tells the same battle.</summary>
    [Theory]
    [InlineData("Healer", true)]
    [InlineData("Buffer", true)]
    [InlineData("Damager", false)]
    [InlineData("Debuffer", false)]
    public void A_potion_reaches_its_side_once_and_is_seen_again(string id, bool isForOwnSide)
    {
        using var entered = Current.Enter(_catalogue);
        for (var seed = 0; seed < 10; seed++)
        {
            var input = RandomBattles.Create(new Random(seed), 5, 20);
            (input.PlayerData!.ElixirId, input.OpponentData!.ElixirId) = (id, id);
            var log = new GameLog(input);
            using var logic = new BattleLogic(input, TimeProvider.System);
            var (anything, turn, used) = (new RandomPolicy(), new SimulatedTurn(logic, log, new Random(seed)), 0);
            var result = logic.InitializeBattle();
            while (!result.IsFinished)
            {
                var (actor, before) = (logic.Battle.ActiveCharacter!, logic.Battle.TurnNo);
                // Listed before the potion is used, since a blow may kill some of them; the dead
                // are not reached.
                var reached = (isForOwnSide ? actor.Owner : logic.Battle.GetNextPlayer(actor.Owner)).Characters.FindAll(static one => !one.IsDead()).ConvertAll(static one => one.Id);
                var foretold = reached.ConvertAll(logic.ForetellElixir);
                // Any other answer means that the potion was not used now, and a card is played
                // instead.
                if (logic.UseElixir(new UseElixirDTO(actor.Owner.Id, actor.Owner.Id)) is { Root: PlayElixirChange played } answer)
                {
                    used++;
                    log.AddUseElixirAction(actor.Owner.Id, 0);
                    var effects = EffectsOf(played);
                    Assert.Equal(reached.Count, effects.Count);
                    // Only Damager has a forecast, and then one for each whom it reaches.
                    Assert.All(foretold, blow => Assert.Equal(id == "Damager", blow is not null));
                    // OfType drops the nulls of changes that name nobody; the count above still
                    // includes them.
                    Assert.All(effects.OfType<CharacterId>(), one => Assert.Contains(one, reached));
                    // The turn number must stay, unless the battle ended or the actor himself
                    // died.
                    Assert.True(answer.IsFinished || logic.Battle.TurnNo == before || actor.IsDead());
                    result = answer;
                    continue;
                }
                var card = anything.Choose(turn)!.Value;
                log.AddSelectCardAction(actor.Owner.Id, actor.Id, card, 0);
                result = logic.SelectCard(new SelectCardDTO(actor.Owner.Id, actor.Id, card));
            }
            // At most one use for each side; zero would mean that the battle proved nothing about
            // potions.
            Assert.InRange(used, 1, 2);
            var again = BattleReplay.Run(log.CreateInput(), TimeProvider.System).End;
            Assert.Equal((result.ActionNo, result.WinnerPlayerId, result.StarCount), (again.ActionNo, again.WinnerPlayerId, again.StarCount));
        }
    }

    /// <summary>One for each whom it reaches; null where a change names nobody.</summary>
    private static List<CharacterId?> EffectsOf(Change potion) => [.. potion.SubChanges
        .Where(static change => change is DamageChange or HealChange or StatusChange or UpdateSpeedChange or MessageChange { Message: not "TurnWaste" })
        .Select(static change => change switch { DamageChange hit => hit.TargetId, HealChange healed => healed.TargetId, StatusChange status => status.TargetId, _ => (CharacterId?)null })];
}
