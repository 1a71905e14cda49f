/*
 * Plays battles between random teams and checks that they can be repeated, logged, cut short and
 * read back. LogBattle makes an input that carries its own choices, and BattleReplay.Run turns
 * such an input into steps and an end, which the tests compare as JSON text or by their results.
 * Other tests drive BattleLogic or LevelSimulationRunner themselves, to mix automatic play with
 * aiming, to compare policies and to balance losses. Tests that build or play a battle enter the
 * catalogue first.
 */
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Logs;
using Cowbell.Rules.Battle.Requests;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Json;
using Cowbell.Workshop.Simulation;
using Newtonsoft.Json;
using Random = Cowbell.Rules.Core.Random;

namespace Cowbell.Rules.Tests.Battle;

/// <summary>The same battle is the same everywhere, and what was logged can be seen again. Played with the game's real animals.</summary>
public sealed class ReplayTests
{
    /// <summary>
    /// xUnit builds the class anew for each test, so no test gets the catalogue object that another
    /// has used.
    /// </summary>
    private readonly Catalogue _catalogue = Game.NewAccount().Catalogue;

    [Fact]
    public void The_same_input_and_choices_give_the_same_changes_byte_for_byte()
    {
        using var entered = Current.Enter(_catalogue);
        var inputs = Enumerable.Range(0, 12).Select(LogBattle).ToList();
        var expected = inputs.ConvertAll(Play);

        // A second run over the same inputs also fails if the first one changed them in a way that
        // matters. The run over CloneJson fails if something the battle needs is lost in JSON.
        Assert.Equal(expected, inputs.ConvertAll(Play));
        Assert.Equal(expected, inputs.ConvertAll(input => Play(input.CloneJson())));
        Assert.All(Enumerable.Range(0, 8).AsParallel().WithDegreeOfParallelism(8).Select(_ =>
        {
            // Each worker enters the catalogue for itself instead of relying on the scope of the
            // test's own thread. The inputs are shared by all eight.
            using var there = Current.Enter(_catalogue);
            return inputs.ConvertAll(Play);
        }), trees => Assert.Equal(expected, trees));
    }

    [Fact]
    public void Changes_read_from_their_json_are_written_the_same()
    {
        using var entered = Current.Enter(_catalogue);
        foreach (var step in BattleReplay.Run(LogBattle(5), new HandClock("2024-03-26T12:00Z")).Steps)
        {
            var json = JsonConvert.SerializeObject(step, Serialization.Settings);
            // Comparing two texts needs no equality on the change types; a written value that gets
            // lost in reading shows up as a difference.
            Assert.Equal(json, JsonConvert.SerializeObject(Serialization.Deserialize<LogicResult>(json), Serialization.Settings));
        }
    }

    [Fact]
    public void A_log_is_played_to_the_same_end_and_a_torn_one_as_far_as_it_goes()
    {
        using var entered = Current.Enter(_catalogue);
        var input = LogBattle(3);
        var whole = BattleReplay.Run(input, TimeProvider.System);
        Assert.True(whole.End.IsFinished);
        Assert.Null(whole.Message);

        // The first 10 choices stay. The whole run has to come before this, as the same input is
        // cut in place.
        input.HistoryActions!.RemoveRange(10, input.HistoryActions.Count - 10);
        var torn = BattleReplay.Run(input, TimeProvider.System);
        Assert.False(torn.End.IsFinished);
        Assert.StartsWith("The log ends after 10 choices", torn.Message, StringComparison.Ordinal);
        Assert.Equal(11, torn.Steps.Count);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4)]
    public void A_file_that_was_cut_short_gives_the_choices_that_are_whole(int missing)
    {
        using var entered = Current.Enter(_catalogue);
        var input = LogBattle(2);
        input.IsHistoryReplay = true;
        var text = GameLogFile.Write(new GameLog(input));

        // For a text of 1000 characters the cuts fall from 850 down to 846, so five neighbouring
        // ends are tried.
        var log = GameLogFile.Read(text[..(text.Length * 85 / 100 - missing)], out var isTorn);

        Assert.True(isTorn);
        Assert.InRange(log.Actions!.Count, 5, input.HistoryActions!.Count - 1);
        Assert.False(BattleReplay.Run(log.CreateInput(), TimeProvider.System).End.IsFinished);
        Assert.Equal(input.HistoryActions.Count, GameLogFile.Read(text, out _).Actions!.Count);
        Assert.Throws<FormatException>(() => GameLogFile.Read(text[..20], out _));
    }

    /// <summary>Whoever lets his team play by itself still points at enemies, also while they are busy.</summary>
    [Fact]
    public void Aims_beside_automatic_play_are_made_again()
    {
        using var entered = Current.Enter(_catalogue);
        for (var seed = 0; seed < 20; seed++)
        {
            // Two generators start from one seed: the dice for the choices are not moved on by
            // whatever the building of the teams draws.
            var (dice, input) = (new Random(seed), RandomBattles.Create(new Random(seed), 5, 20));
            var log = new GameLog(input);
            using var logic = new BattleLogic(input, TimeProvider.System);
            var (we, anything, turn) = (logic.Battle.Players[0].Id, new RandomPolicy(), new SimulatedTurn(logic, log, dice));
            var result = logic.InitializeBattle();
            log.AddAutoPlayAction(we, true, 0);
            logic.SetAutoPlay(we, true);
            while (!result.IsFinished)
            {
                var (actor, enemies) = (logic.Battle.ActiveCharacter!, logic.Battle.Players[1].Characters);
                var wanted = enemies[dice.Next(enemies.Count)].Id;
                // Each choice is logged before it is made, so the log keeps the order in which the
                // logic gets them. This also runs on enemy turns, then with our player and the
                // enemy's character.
                log.AddSelectTargetAction(we, actor.Id, wanted, 0);
                logic.SelectTarget(new SelectTargetDTO(we, actor.Id, wanted));
                // On our turn the card is the last one the bot's aim lists as playable. On an
                // enemy turn, or when no aim or no card is listed, RandomPolicy chooses.
                var aimed = actor.Owner.Id == we ? logic.GetBotTurn(we)!.SubChanges.OfType<SelectTargetChange>().FirstOrDefault()?.PlayableCards : null;
                var card = aimed is { Length: > 0 } ? aimed[^1] : anything.Choose(turn)!.Value;
                log.AddSelectCardAction(actor.Owner.Id, actor.Id, card, 0);
                result = logic.SelectCard(new SelectCardDTO(actor.Owner.Id, actor.Id, card));
            }
            var again = BattleReplay.Run(log.CreateInput(), TimeProvider.System).End;
            Assert.Equal((result.ActionNo, result.WinnerPlayerId, result.StarCount), (again.ActionNo, again.WinnerPlayerId, again.StarCount));
        }
    }

    [Fact]
    public void Who_looks_ahead_wins_what_habit_loses()
    {
        using var entered = Current.Enter(_catalogue);
        int habit = 0, thought = 0;
        for (var seed = 0; seed < 16; seed++)
        {
            var input = RandomBattles.Create(new Random(seed), 3, 10);
            if (Wins(new SensiblePolicy())) habit++;
            if (Wins(new ThinkingPolicy())) thought++;

            // Both policies meet the same input, seed and BotPolicy, so that the way of choosing
            // makes the difference.
            bool Wins(IMovePolicy player) => LevelSimulationRunner.RunOnce(input, seed, 1000, player, new BotPolicy()).Outcome == LevelSimulationOutcome.Win;
        }
        // The lower bound moves with the other count: 6 wins by habit ask for at least 9 by
        // thought, and more than 13 would leave no number that passes.
        Assert.InRange(thought, habit + 3, 16);
    }

    [Fact]
    public void A_log_is_written_short()
    {
        var log = new GameLog { CampaignId = "Campaign1" };
        log.AddSelectTargetAction(new(1), new(2), new(3), 1.2345f);
        // The ids come out as bare numbers, 1.2345 is shortened to 1.23, and null fields are still
        // written.
        Assert.Equal(
            """{"a":null,"m":"Campaign1","b":0,"c":0,"d":null,"e":null,"f":0,"n":0,"o":false,"g":[{"a":1,"d":3,"b":1,"h":2,"c":1.23}]}""",
            JsonConvert.SerializeObject(log, Serialization.Settings));
        // The text holds no .NET type name, yet reading it must give back the same class of
        // action.
        Assert.IsType<SelectTargetLogAction>(log.CloneJson().Actions![0]);
    }

    [Fact]
    public void Any_battle_ends_and_all_that_is_lost_is_told()
    {
        using var entered = Current.Enter(_catalogue);
        for (var seed = 0; seed < 300; seed++)
        {
            var ledger = new BattleLedger();
            var run = LevelSimulationRunner.RunOnce(RandomBattles.Create(new Random(seed), 5, 20), seed, 1000, watch: ledger.Watch);
            // Any outcome besides these two fails, with the run's own error as the message.
            Assert.True(run.Outcome is LevelSimulationOutcome.Win or LevelSimulationOutcome.Loss, run.Error);
            Assert.True(ledger.Balances, $"Battle {seed} doesn't add up.");
        }
    }

    [Theory]
    [InlineData("nobody is in it", 0, 1)]
    [InlineData("slot 1 is taken twice", 2, 1)]
    [InlineData("slot 9, expected 1 to 7", 1, 9)]
    public void An_input_that_cannot_be_played_is_refused_with_its_reason(string reason, int fighters, int slot)
    {
        using var entered = Current.Enter(_catalogue);
        var input = RandomBattles.Create(new Random(1), 2, 1);
        var team = input.OpponentData!.CharacterStages![0].Characters!;
        // The team must have at least as many fighters as shall stay, or RemoveRange throws before
        // the battle is tried. With 0 left the loop below has nothing to set; with 2, both get
        // slot 1 and clash.
        team.RemoveRange(fighters, team.Count - fighters);
        foreach (var pointer in team) pointer.SlotId = slot;
        Assert.Contains(reason, Assert.Throws<BattleInputException>(() => new BattleLogic(input, TimeProvider.System)).Message, StringComparison.Ordinal);
    }

    /// <summary>A finished battle between random teams, with its log.</summary>
    private static GameplayData LogBattle(int seed)
    {
        var input = RandomBattles.Create(new Random(seed), 5, 20);
        // The run uses the input's own seed, so a replay starts from the same chance as the battle
        // in which the choices were made.
        input.HistoryActions = LevelSimulationRunner.RunOnce(input, input.RandomSeed, 1000).History!.Actions;
        return input;
    }

    /// <summary>
    /// The clock starts at a fixed time, as the system clock would give each run another one.
    /// </summary>
    private static string Play(GameplayData input) =>
        JsonConvert.SerializeObject(BattleReplay.Run(input, new HandClock("2024-03-26T12:00Z")).Steps, Serialization.Settings);
}
