/*
 * Runs one battle by the rules alone, in a window or as text. Run sends --text and --replay to
 * Tell and everything else to BattleWindow. Tell enters the English content, which has to stay
 * entered while a battle is told, and then either replays a saved log or looks up a level for
 * Fight. Fight alternates between Ask, which reads the player's card and target from the console,
 * and the bot, and passes each result to a BattleTeller until the logic says that the battle is
 * finished.
 */
using System.Globalization;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Logs;
using Cowbell.Rules.Battle.Requests;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Rules.Content;
using Cowbell.Workshop.Battles;
using Cowbell.Workshop.Simulation;

namespace Cowbell.Workshop.Commands;

/// <summary>One battle without the rest of the game: in a window, or as text, to feel the rules without their looks.</summary>
internal sealed class PlayBattle : Command
{
    public override string Name => "battle";
    public override string About => "[CAMPAIGN LEVEL | crowd] [--team 7] [--place gorge] [--seed 1] [--size 1280x720]: plays a level; with --pictures FOLDER [--runs 1] [--every 2000] [--speed 1] [--whole] it plays itself, and a picture is taken every so many ms, or with --deeds whenever something has just happened to somebody, of the field or of the whole screen; with --watch [--runs 1] [--speed 1] [--restless] it plays itself unseen, perhaps with a hand that interferes, and whatever the screen says or leaves lying against the rules is named, also a winner who loses when it is fought again; with --text in words: answer with the card's number and, to aim elsewhere, the slot; --replay FILE tells a saved battle";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        // Input that can't make a battle ends in one line and exit code 1, for the window as well
        // as for text. Other exceptions pass through.
        try
        {
            return options.Has("text") || options.Has("replay") ? Tell(options) : BattleWindow.Show(options);
        }
        catch (BattleInputException fault)
        {
            Console.Error.WriteLine($"This battle can't begin. {fault.Message}");
            return 1;
        }
    }

    private static int Tell(Options options)
    {
        var content = OpenContent(language: Language.English);
        using var catalogue = Current.Enter(content.Catalogue);
        using var texts = Current.Enter(content.Texts);
        if (options.Get("replay", "") is { Length: > 0 } file) return Replay(File.ReadAllText(file));

        var (campaign, level) = (options.Word(0) ?? "Campaign1", int.Parse(options.Word(1) ?? "1", CultureInfo.InvariantCulture));
        // Levels are typed from 1 but counted from 0, so "Campaign1 3" looks for Level 2.
        if (Beginner.PlayCampaigns().FirstOrDefault(battle => battle.Campaign == campaign && battle.Level == level - 1) is not { } found)
        {
            Console.Error.WriteLine($"There is no level {level} in '{campaign}'.");
            return 2;
        }

        found.Input.RandomSeed = options.Get("seed", 1);
        Fight(new BattleLogic(found.Input, TimeProvider.System));
        return 0;
    }

    private static int Replay(string log)
    {
        var input = GameLogFile.Read(log, out var isTorn).CreateInput();
        // The callback tells each step while the replay runs, so the story is already printed when
        // the outcome comes back.
        var replay = BattleReplay.Run(input, TimeProvider.System, static (battle, step) => new BattleTeller(battle).Tell(step.Root));
        if (isTorn) Console.WriteLine("The file was cut short.");
        // A message from the replay takes the place of the result; End is read only when there is
        // none.
        Console.WriteLine(replay.Message ?? $"The end: side {replay.End.WinnerPlayerId} wins with {replay.End.StarCount} stars.");
        return 0;
    }

    private static void Fight(BattleLogic logic)
    {
        var (battle, teller, bot) = (logic.Battle, new BattleTeller(logic.Battle), new BotPolicy());
        var turn = new SimulatedTurn(logic, new(), new());
        LogicResult? result = logic.InitializeBattle();
        // Setting up the battle yields changes of its own, which are told before anybody is asked
        // for a card.
        teller.Tell(result.Root);
        while (!result.IsFinished)
        {
            var actor = battle.ActiveCharacter!;
            CardId? card;
            // Players[0] is the person at the console; the bot plays for everybody else.
            if (actor.Owner == battle.Players[0])
            {
                Console.WriteLine();
                teller.ShowField();
                teller.ShowHand(logic);
                // No answer means that the input has ended, so the battle is left without a result
                // line.
                if (Ask(logic, actor) is not { } chosen) return;
                card = chosen;
            }
            else card = bot.Choose(turn);

            result = logic.SelectCard(new SelectCardDTO(actor.Owner.Id, actor.Id, card!.Value));
            teller.Tell(result.Root);
        }

        var won = result.WinnerPlayerId == battle.Players[0].Id;
        Console.WriteLine(won ? $"You win with {(result.StarCount == 1 ? "1 star" : $"{result.StarCount} stars")}, in turn {battle.TurnNo}." : $"You lose, in turn {battle.TurnNo}.");
    }

    /// <summary>The card that the player chooses, after he has aimed; null when he leaves.</summary>
    private static CardId? Ask(BattleLogic logic, BattleCharacter actor)
    {
        // Asks until a card can be played. "2 4" aims at the living opponent in slot 4 and then
        // takes the second card; "2" alone leaves the target as it is. An answer without a valid
        // card number is passed over silently, before any aiming is done.
        while (true)
        {
            Console.Write("> ");
            if (Console.ReadLine() is not { } answer) return null;
            var words = answer.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0 || !int.TryParse(words[0], out var number) || number < 1 || number > actor.Cards.Length) continue;
            if (words.Length > 1 && int.TryParse(words[1], out var slot))
            {
                // An empty slot, or one whose character is dead, finds nobody, and the null
                // identifier is sent on for the logic to answer.
                var target = logic.Battle.Players[1].Characters.Find(character => character.SlotId == slot && !character.IsDead());
                var aim = logic.SelectTarget(new SelectTargetDTO(actor.Owner.Id, actor.Id, target?.Id ?? CharacterId.Null()));
                new BattleTeller(logic.Battle).Tell(aim.Root);
                // A message in place of a change of target asks again, so the card isn't played at
                // somebody whom the player didn't mean.
                if (aim.Root is MessageChange) continue;
            }

            var card = actor.Cards[number - 1];
            // Checked after aiming, since the answer depends on the target that is now set. A
            // refused card leaves that target standing for the next answer.
            if (card.IsPlayableOn(logic, actor.Owner.TargetedCharacter)) return card.Id;
            Console.WriteLine("That card can't be played there now.");
        }
    }
}
