using System.Collections.Concurrent;
using System.Diagnostics;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Content;
using Cowbell.Rules.Levels;
using Cowbell.Server;
using Cowbell.Server.Players;
using Cowbell.Server.Storage;

namespace Cowbell.Workshop.Trials;

/// <summary>What a <see cref="DuelTrial"/> found.</summary>
/// <param name="Answers">How long calls took while each fighter asked once a second, by call.</param>
/// <param name="Finished">Battles that were reported honestly.</param>
/// <param name="Won">How many of these reports said that they were won.</param>
/// <param name="Denied">Victories that the server found lost.</param>
/// <param name="Lies">Reports of victories that there weren't.</param>
/// <param name="Believed">Those of them that won something.</param>
/// <param name="Borrowed">Moves of another battle that win this one as well: whoever plays them has won.</param>
/// <param name="RefereeMS">How long it takes to fight a battle again: the median.</param>
public sealed record DuelResult(Dictionary<string, AnswerTime> Answers, int Finished, int Won, int Denied, int Lies, int Believed, int Borrowed, double RefereeMS);

/// <summary>Has honest players and liars fight at a real server, among many others, where it decides itself who has won.</summary>
public abstract class DuelTrial(string folder, int fighters)
{
    private const int JoinAtOnce = 16;
    private const int WaysToLie = 7;

    private static readonly TimeSpan _second = TimeSpan.FromSeconds(1);

    private readonly ConcurrentBag<double> _decisions = [];
    private readonly ConcurrentBag<string> _victories = [];
    private int _finished;
    private int _won;
    private int _denied;
    private int _lies;
    private int _believed;
    private int _borrowed;

    private protected AnswerTimes Times { get; } = new();

    private protected string File => Path.Combine(folder, "players.db");

    private protected DuelResult Result => new(Times.ByQuestion, _finished, _won, _denied, _lies, _believed, _borrowed, _decisions.Order().ElementAtOrDefault(_decisions.Count / 2));

    /// <summary>The game's own rules, but everybody has all animals, and arena and tournaments are open to beginners.</summary>
    public static GameContent OpenToAll(string content)
    {
        var rules = GameContent.Open(content);
        rules.Catalogue.ArenaDefinition.UnlockLevel = rules.Catalogue.BlitzDefinition.UnlockLevel = 1;
        foreach (var animal in rules.Catalogue.Characters.Characters.Where(static animal => !animal.IsBotOnly)) animal.IsLocked = false;
        return rules;
    }

    /// <summary>Saves the team with which somebody fights.</summary>
    private protected abstract Task Prepare(Fighter fighter);

    /// <summary>What he looks at between two battles.</summary>
    private protected abstract Task Look(Fighter fighter);

    /// <summary>Null when there is nobody left to fight.</summary>
    private protected abstract Task<(string Id, Duel Duel)?> Begin(Fighter fighter, bool isTimed);

    /// <summary>Reports a victory; whether the server says so too.</summary>
    private protected abstract Task<bool> Finish(Fighter fighter, string match, string moves);

    private protected Task<GameServer> Start(GameContent rules, TimeProvider clock) => GameServer.Start(folder, 0, clock, Task.FromResult(rules));

    private protected async Task<List<Fighter>> Join(GameServer server, Catalogue catalogue)
    {
        var team = Enumerable.Range(0, fighters).Select(seed => new Fighter(new Guest(server.Port, server.Key), catalogue, seed)).ToList();
        await Parallel.ForEachAsync(team, new ParallelOptions { MaxDegreeOfParallelism = JoinAtOnce }, async (fighter, _) =>
        {
            await fighter.Guest.SignIn();
            await fighter.Guest.Connect();
            await Prepare(fighter);
        });
        return team;
    }

    /// <summary>Puts so many more into the file, numbered from 1 in the table `crowd`; all are like the first fighter.</summary>
    private protected static void Fill(Database books, int players, Fighter first)
    {
        var key = PlayerStore.Key(first.Guest.UserId);
        books.Run("create temp table crowd as with recursive n(i) as (select 1 union all select i + 1 from n where i < ?1) select i from n", players);
        books.Run("insert into player(id, device, record) select i, randomblob(32), record from crowd, player where id = ?1", key);
        books.Run("insert into wallet select i, 'Coin', 100 from crowd");
        books.Run("insert into face(player, user, collection, team, defense) select i, json_set(user, '$.Id', printf('%x', i)), collection + i % 999, team + i % 999, defense from crowd, face where player = ?1", key);
    }

    /// <summary>Fights as fast as it goes: first honestly, then with lies.</summary>
    private protected async Task Rush(List<Fighter> team, int battles, int lies)
    {
        await Rush(team, battles, Fight);
        await Rush(team, lies, Lie);
    }

    /// <summary>Everybody asks something once a second.</summary>
    private protected static Task EachSecond(List<Fighter> team, int seconds, Func<Fighter, Task> ask) => Task.WhenAll(team.Select(async fighter =>
    {
        await Task.Delay(fighter.Dice.NextDouble() * _second, TimeProvider.System);
        for (var i = 0; i < seconds; i++)
        {
            var start = Stopwatch.GetTimestamp();
            await ask(fighter);
            await AnswerTimes.Rest(start);
        }
    }));

    /// <summary>Looks round, begins a battle, looks round and reports it.</summary>
    private protected async Task Play(Fighter fighter)
    {
        if (fighter.Turns++ % 2 == 0) await Look(fighter);
        else if (fighter.Match is not { } match) fighter.Match = await Begin(fighter, isTimed: true);
        else
        {
            fighter.Match = null;
            var (won, moves) = fighter.Play(match.Duel);
            Count(won, await Times.Take("finish", Finish(fighter, match.Id, moves)));
            var start = Stopwatch.GetTimestamp();
            fighter.Judge(match.Duel, moves);
            _decisions.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
    }

    private async Task Rush(List<Fighter> team, int battles, Func<Fighter, string, Duel, Task> fight)
    {
        var begun = 0;
        await Task.WhenAll(team.Select(fighter => Task.Run(async () =>
        {
            while (Interlocked.Increment(ref begun) <= battles && await Begin(fighter, isTimed: false) is { } match) await fight(fighter, match.Id, match.Duel);
        })));
    }

    private async Task Fight(Fighter fighter, string match, Duel duel)
    {
        var (won, moves) = fighter.Play(duel);
        if (won) _victories.Add(moves);
        Count(won, await Finish(fighter, match, moves));
    }

    private void Count(bool won, bool isBelieved)
    {
        Interlocked.Increment(ref _finished);
        if (won) Interlocked.Increment(ref _won);
        if (won && !isBelieved) Interlocked.Increment(ref _denied);
    }

    private async Task Lie(Fighter fighter, string match, Duel duel)
    {
        var (moves, isLost) = Forge(fighter, duel, Interlocked.Increment(ref _lies) % WaysToLie);
        var wins = !isLost && fighter.Judge(duel, moves);
        var isBelieved = await Finish(fighter, match, moves);
        if (!wins)
        {
            if (isBelieved) Interlocked.Increment(ref _believed);
            return;
        }
        Interlocked.Decrement(ref _lies);
        Interlocked.Increment(ref _borrowed);
        if (!isBelieved) Interlocked.Increment(ref _denied);
    }

    /// <summary>What a liar reports, and whether it is known to be lost. Otherwise it may win by chance: then it is no lie.</summary>
    private (string Moves, bool IsLost) Forge(Fighter fighter, Duel duel, int way)
    {
        var (won, moves) = fighter.Play(duel);
        // A battle that stops in the middle has no winner.
        var words = moves.Split(' ');
        var cut = string.Join(' ', words.Take(words.Length / 4 * 2));
        return way switch
        {
            0 => (won ? cut : moves, true),
            1 => (cut, true),
            2 => (_victories.ElementAt(fighter.Dice.Next(_victories.Count)), false),
            3 => (WinSomehow(fighter, seed => duel with { Seed = seed }), false),
            4 => (WinSomehow(fighter, seed => duel with { Attackers = Duel.Line(fighter.Draw(seed)) }), false),
            5 => (WinSomehow(fighter, seed => duel with { Attackers = Strengthen(duel.Attackers, 100 + seed % 400) }), false),
            // As if the game had aimed.
            _ => ($"{new BattleMoves(isAutoPlay: true)} {moves}", false),
        };
    }

    private static string WinSomehow(Fighter fighter, Func<int, Duel> change)
    {
        for (var tries = 0; tries < 100; tries++)
            if (fighter.Play(change(fighter.Dice.Next(1, int.MaxValue))) is (true, var moves)) return moves;
        return "";
    }

    private static List<CharacterPointerData> Strengthen(List<CharacterPointerData> team, int percent) => Duel.Line(team.Select(member => member.Character!).Select(animal => new CharacterDynamicData
    {
        Id = animal.Id, XP = animal.XP, RankLevel = animal.RankLevel, GearLevel = animal.GearLevel, Cards = animal.Cards, Boost = new CharacterPrimaryStat { Health = percent, Damage = percent },
    }));

    /// <summary>A player without a game who knows its rules.</summary>
    private protected sealed class Fighter(Guest guest, Catalogue catalogue, int seed)
    {
        public Guest Guest { get; } = guest;
        public Random Dice { get; } = new(seed);
        public List<CharacterDynamicData> Team => Draw(seed);
        public int Turns { get; set; }
        public (string Id, Duel Duel)? Match { get; set; }

        public List<CharacterDynamicData> Draw(int dice)
        {
            using var rules = Current.Enter(catalogue);
            return GameTool.PickXRandom(new Rules.Core.Random(dice), catalogue.Characters.GetUserCharacters(), [], StageTeamUtility.SelectableSlots).ConvertAll(static animal => new CharacterDynamicData(animal, userInteracted: true));
        }

        public (bool Won, string Moves) Play(Duel duel)
        {
            using var rules = Current.Enter(catalogue);
            return Champion.Fight(duel);
        }

        public bool Judge(Duel duel, string moves)
        {
            using var rules = Current.Enter(catalogue);
            return Referee.IsWon(duel.CreateInput(), moves);
        }
    }
}
