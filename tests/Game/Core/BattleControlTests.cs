/*
 * Checks the recording and replaying of a battle, and the ending of one in which nobody can move.
 * The first test simulates a battle for reference, feeds its actions to GameHistoryController,
 * saves and reads the log, and replays it into Screen, which passes the choices to a BattleLogic
 * of its own. The second drives a LevelController directly. Both need an Account in the stage's
 * context before the battle starts, and all waiting is done by advancing the stage.
 */
using Cowbell.Game.Core;
using Cowbell.Game.Core.Battles;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Logs;
using Cowbell.Rules.Battle.Requests;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Rules.Content;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Json;
using Cowbell.Rules.Player;
using Cowbell.Workshop.Simulation;
using Random = Cowbell.Rules.Core.Random;

namespace Cowbell.Game.Tests.Core;

/// <summary>What stands between the battle's rules and its screen.</summary>
public sealed class BattleControlTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("cowbell").FullName;
    private readonly Stage _stage = new();

    public void Dispose()
    {
        _stage.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void A_saved_log_replays_to_the_same_end_at_the_players_own_pace()
    {
        using var entered = _stage.Enter();
        var content = GameContent.Open(ContentFolder.Written);
        GameContext.Instance.Put(new Account(content.Catalogue, new GameClock(TimeProvider.System)));
        GameContext.Instance.Put(new Preferences(_folder));
        var input = RandomBattles.Create(new Random(4), 3, 10);
        var history = GameHistoryController.Instance;
        history.Initialize(input);

        // Somebody thinks for half a minute before his first card, and for a second before every other.
        using var logic = new BattleLogic(input, TimeProvider.System);
        var screen = new Screen(logic);
        // The reference run uses the same input and seed as the logic behind the screen, so the
        // replay has to reach the same number of stars.
        var run = LevelSimulationRunner.RunOnce(input, input.RandomSeed, 1000);
        foreach (var action in run.History!.Actions!)
        {
            // The log has no list of actions until the first is added, which tells the first pause
            // from the later ones.
            _stage.Advance(history.Log!.Actions is null ? 30 : 1);
            if (action is SelectCardLogAction card) history.AddSelectCardAction(card.CasterId, card.CasterCharacterId, card.CardId);
            if (action is SelectTargetLogAction aim) history.AddSelectTargetAction(aim.CasterId, aim.CasterCharacterId, aim.TargetId);
        }

        // SaveLog returns the path of the file it wrote. The content is compressed, so it must be
        // read with decompress set.
        var log = Serialization.Deserialize<GameLog>(File.ReadAllText(history.SaveLog()), decompress: true)!;
        Assert.Equal(30, log.Actions![0].Delay, 0.1);

        history.View = screen;
        // The same controller is initialized again, now with the actions read from the file. View
        // is set before ReplayHistory, since the replay sends its choices there.
        history.Initialize(new GameplayData { IsHistoryReplay = true, HistoryActions = log.Actions });
        history.ReplayHistory().Go();
        var began = Clock.Game.Time;
        while (!screen.End!.IsFinished) _stage.Advance(0.5);
        Assert.Equal(run.Stars, screen.End.StarCount);
        // Recording N actions took about N + 29 seconds: thirty for the first and one for each
        // other. The replay has to end N + 1 to N + 4 seconds after it began, so the long pause is
        // cut short while the one-second pauses remain.
        Assert.InRange(Clock.Game.Time - began, log.Actions.Count + 1, log.Actions.Count + 4);
    }

    [Fact]
    public void A_battle_that_cannot_go_on_ends_as_a_draw()
    {
        using var entered = _stage.Enter();
        var content = GameContent.Open(ContentFolder.Written);
        GameContext.Instance.Put(new Account(content.Catalogue, new GameClock(TimeProvider.System)));
        var logic = new BattleLogic(RandomBattles.Create(new Random(4), 1, 1), TimeProvider.System);
        var controller = new SceneObject("battle", _stage.Root).Add<LevelController>();
        controller.SetLogic(logic);
        controller.InitializeLevel();
        // The lock lies on all characters of both sides and lasts a million turns, so passing the
        // turn on can't free anybody.
        foreach (var character in logic.Battle.Characters)
            character.AddStatus(logic, character, null, new StatusLockCard { TurnCount = 1_000_000 }, 0);
        var active = logic.Battle.ActiveCharacter!;
        // Auto play is switched on for the owner of the active character, the same pair that
        // EndUnplayableBotTurn is asked about below.
        controller.SetAutoPlay(active.Owner.Id, true);

        var end = controller.EndUnplayableBotTurn(active.Owner.Id, active.Id)!;

        // A draw is a finished battle with -1 as the winner's id and no stars.
        Assert.Equal((true, -1, 0), (end.IsFinished, end.WinnerPlayerId.Id, end.StarCount));
        Assert.NotNull(end.Root);
    }

    /// <summary>Sends the choices to a battle and shows nothing.</summary>
    private sealed class Screen(BattleLogic logic) : IBattleChoices
    {
        /// <summary>
        /// Making the screen already starts the battle, so End has a value before the first choice.
        /// Cards, passes and elixirs replace it; SelectTarget returns its result without storing
        /// it.
        /// </summary>
        public LogicResult? End { get; private set; } = logic.InitializeBattle();

        public Task<LogicResult?> SelectCard(PlayerId playerId, CharacterId casterCharacterId, CardId cardId) =>
            Task.FromResult<LogicResult?>(End = logic.SelectCard(new SelectCardDTO(playerId, casterCharacterId, cardId)));

        public Task<LogicResult?> SelectTarget(PlayerId casterPlayerId, CharacterId casterId, CharacterId targetId) =>
            Task.FromResult<LogicResult?>(logic.SelectTarget(new SelectTargetDTO(casterPlayerId, casterId, targetId)));

        public void SetAutoPlay(PlayerId playerId, bool isAutoPlay) => logic.SetAutoPlay(playerId, isAutoPlay);

        public Task PassTurn(CharacterId casterId) => Task.FromResult(End = logic.RepeatPass(casterId));

        public Task UseElixir(PlayerId playerId) => Task.FromResult(End = logic.UseElixir(new UseElixirDTO(playerId, playerId)));

        public void EndRecord() { }
    }
}
