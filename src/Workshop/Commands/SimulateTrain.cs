/*
 * Rides the stored player's animals down the death line on many days at once and prints, stop by
 * stop, how far they came. Run reads the animals from the server's database, keeps the grown ones
 * and sorts them by power; each day then draws a team, is dealt its stops and plays them until one
 * is not won. Every day writes only its own slot of the shared array, so the parallel loop needs
 * no lock, and the report starts once all days are done.
 */
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Rules.Content;
using Cowbell.Rules.Levels;
using Cowbell.Server.Storage;
using Cowbell.Workshop.Simulation;

namespace Cowbell.Workshop.Commands;

/// <summary>Has the five best of a grown player ride the train on many days, each as far as they come.</summary>
internal sealed class SimulateTrain : Simulate
{
    /// <summary>Whoever is so many levels behind the first stays at home.</summary>
    private const int Behind = 5;

    public override string Name => "simulate train";
    public override string About => "[--profile default] [--runs 500] [--player sensible]: a player's five best ride the death line on so many days, each until they lose: on how many they reach and win every stop, and how its battles go";

    protected override int Run(Options options, GameContent content)
    {
        using var players = Database.OpenForReading(Path.Combine(ProfileFolder.ServerOf(options.Get("profile", ProfileFolder.Usual)), "players.db"));
        // The player of the newest ledger row is taken, so the profile needs at least one entry
        // there.
        var id = PlayerStore.Id(players.Number("select player from ledger order by rowid desc limit 1"));
        var animals = new PlayerStore(players, content, new GameClock(TimeProvider.System)).FindAnimals(id)!.Characters!;
        // Being exactly that far behind still counts as grown: with a best level of 40, a 35 rides
        // along and a 34 does not.
        var grown = animals.Max(static one => one.XPLevel) - Behind;
        var strongest = animals.Where(one => one.XPLevel >= grown).OrderByDescending(PowerOf).ToArray();

        var (catalogue, policy, days) = (Catalogue.Instance, GetPolicy(options), new List<Ride>[options.Get("runs", 500)]);
        Parallel.For(0, days.Length, day =>
        {
            using var entered = Current.Enter(catalogue);
            days[day] = [];
            // The day's number seeds team, stops and battles, so a change in the rules can be
            // compared on the same days.
            var team = ChooseTeam(strongest, new Rules.Core.Random(-day));
            foreach (var (stop, level) in DeathLineDay.Deal(catalogue.DeathLineDefinition, animals, team.Characters!.Select(static one => one.Character!), new Rules.Core.Random(day)).Index())
            {
                // Seeds stay distinct as long as a day has fewer than 100 stops: day 3, stop 2
                // plays with 302.
                days[day].Add(Play(Beginner.CreateInput(level, team), day * 100 + stop, policy()));
                // The battle that was not won stays in the list, so its length tells how many
                // stops were reached, not how many were won.
                if (days[day][^1].Battle.Outcome != LevelSimulationOutcome.Win) break;
            }
        });

        // A day counts for a stop only if its list is long enough; the loop ends at the first stop
        // that no day reached. Of 500 days, 400 that reach a stop and 300 that win it give 80 %
        // reached, 60 % won and 75 % of its battles.
        for (var stop = 0; days.Where(day => day.Count > stop).Select(day => day[stop]).ToList() is { Count: > 0 } rides; stop++)
        {
            var report = new LevelSimulationReport(rides.ConvertAll(static ride => ride.Battle));
            Console.WriteLine(FormattableString.Invariant(
                $"stop {stop + 1}: reached on {Percent(rides.Count, days.Length):0} % of the days, won on {Percent(report.Wins, days.Length):0} %: {Percent(report.Wins, rides.Count):0} % of its battles, {report.Runs.Average(static run => run.Turns):0.0} turns, {report.Unfair:0} % unfair, {report.LastStand:0.0} rounds against the last one, {rides.Average(static ride => ride.Idle):0.0} opponents fell before they acted"));
        }
        return 0;
    }

    private static int PowerOf(CharacterDynamicData one) => CharacterUtility.CalculatePower(one.GetCharacterData()!, one);

    /// <summary>Somebody who stands in front, one who helps, two who strike and a trickster: his best of each kind, differently from day to day.</summary>
    private static CharacterStageData ChooseTeam(CharacterDynamicData[] strongest, Rules.Core.Random dice)
    {
        var team = Draw(1, "Protector").Concat(Draw(1, "Healer", "Supporter")).Concat(Draw(2, "Striker")).Concat(Draw(1, "Trickster"));
        return new CharacterStageData([.. Beginner.LineUp(team).Select(static (one, place) => new CharacterPointerData { SlotId = place + 1, Character = one })]);

        IEnumerable<CharacterDynamicData> Draw(int count, params string[] roles)
        {
            // One more than needed is taken from the top, then chance leaves one out: two strikers
            // come from the best three. With fewer of a kind at hand the team just gets smaller.
            // This relies on the list being sorted by power already.
            var best = strongest.Where(one => roles.Any(role => one.GetCharacterData()!.HasTag(new RoleTag { Tag = role }))).Take(count + 1).ToArray();
            dice.Shuffle(best);
            return best.Take(count);
        }
    }

    /// <param name="Idle">So many opponents never came to act.</param>
    private sealed record Ride(LevelSimulationRunResult Battle, int Idle);

    /// <summary>
    /// Plays one battle and counts the opponents who fell without a turn, by watching who is active
    /// while it runs.
    /// </summary>
    private static Ride Play(GameplayData input, int seed, IMovePolicy policy)
    {
        var acted = new HashSet<CharacterId>();
        var idle = 0;
        var result = LevelSimulationRunner.RunOnce(input, seed, MaxActions, policy, new BotPolicy(), (battle, _) =>
        {
            if (battle.ActiveCharacter is { } actor && !actor.IsDead()) acted.Add(actor.Id);
            // Counted afresh at each call, so the value from the last one stands when the battle
            // is over.
            idle = battle.Players[1].Characters.Count(one => one.IsDead() && !acted.Contains(one.Id));
        });
        return new Ride(result, idle);
    }
}
