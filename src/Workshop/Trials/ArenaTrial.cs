/*
 * Runs a server on rules that are open to beginners, fills its ladder straight in the database,
 * and lets fighters battle on it. Run signs them in, adds the crowd, has honest battles and lies
 * fought at full speed, and then goes on at one step a second per fighter while times are taken.
 * The base class drives the battles through Prepare, Look, Begin and Finish. At the end the ladder
 * itself is checked.
 */
using Cowbell.Rules.Battle;
using Cowbell.Server;
using Cowbell.Server.Players;
using Cowbell.Server.Storage;

namespace Cowbell.Workshop.Trials;

/// <summary>What an <see cref="ArenaTrial"/> found.</summary>
/// <param name="Misplaced">Ranks that aren't held by exactly one.</param>
public sealed record ArenaResult(DuelResult Duels, int Misplaced);

/// <summary>Fills the arena's ladder and has many fight on it.</summary>
/// <param name="fighters">How many of those on the ladder fight.</param>
public sealed class ArenaTrial(string folder, string content, int fighters) : DuelTrial(folder, fighters)
{
    public async Task<ArenaResult> Run(int players, int seconds, int battles, int lies)
    {
        var rules = OpenToAll(content);
        // A million tickets from the start, so that the fighters don't run out of them. It is set
        // before the server gets the rules.
        var ticket = rules.Catalogue.BankDef.Currencies[BankItemId.ArenaCharge];
        (ticket.IsAutoSource, ticket.HasMax, ticket.InitialCount) = (false, false, 1_000_000);

        await using var server = await Start(rules, TimeProvider.System);
        var team = await Join(server, rules.Catalogue);
        // Only after Join, since the crowd is copied from the first fighter and each fighter needs
        // a seat to swap.
        using (var books = Database.OpenForWriting(File)) Fill(books, players, team);

        // The first battles also wake the server up.
        await Rush(team, battles, lies);
        await EachSecond(team, seconds, Play);
        team.ForEach(static fighter => fighter.Guest.Dispose());

        using var ladder = Database.OpenForReading(File);
        // Zero when the ranks run from 1 without a gap and each has a holder. Ranks 1, 2 and 4
        // with one empty seat give 4 - 3 + 1 = 2.
        return new ArenaResult(Result, (int)ladder.Number("select max(rank) - count(*) + sum(holder = 0) from seat"));
    }

    private protected override async Task Prepare(Fighter fighter)
    {
        foreach (var role in (string[])[ArenaRole.Attack, ArenaRole.Defense])
            await fighter.Guest.Ask(RemoteCalls.SaveArenaTeam, new ArenaTeamRequest { Role = role, Characters = [.. fighter.Team.Select(static (animal, slot) => new CharacterPointerId { CharacterId = animal.Id, SlotId = slot })] });
    }

    private protected override Task Look(Fighter fighter) => Times.Take("leaderboard", fighter.Guest.Ask(RemoteCalls.GetArenaLeaderboard, new RequestDTO()));

    /// <summary>An opponent may be fighting somebody, or have moved: then there are others. Only for whoever has come to the top there is nobody.</summary>
    private protected override async Task<(string Id, Duel Duel)?> Begin(Fighter fighter, bool isTimed)
    {
        // When each start of an offer is refused, a new offer is fetched; only a match or an empty
        // offer ends this.
        while (true)
        {
            var asked = fighter.Guest.Ask(RemoteCalls.GetArenaOpponents, new ArenaOpponentsRequest());
            var offer = (isTimed ? await Times.Take("opponents", asked) : await asked).Payload!;
            if (offer.Opponents.Count == 0) return null;
            foreach (var opponent in offer.Opponents.AsEnumerable().Reverse())
            {
                var start = new ArenaStartRequest { RequestID = Guid.NewGuid().ToString(), SelectionVersion = offer.SelectionVersion, OpponentID = opponent.User!.Id };
                if ((await fighter.Guest.Ask(RemoteCalls.StartArenaMatch, start.AtAnyPrice(BankItemId.ArenaCharge))).Payload?.Match is { } match)
                    return (match.ID!, new Duel(Duel.Line(match.AttackCharacters!), Duel.Line(match.DefenseCharacters!), match.Seed));
            }
        }
    }

    /// <summary>
    /// Claims a victory whatever the battle gave; the answer is the server's own verdict, which the
    /// base class compares.
    /// </summary>
    private protected override async Task<bool> Finish(Fighter fighter, string match, string moves) =>
        (await fighter.Guest.Ask(RemoteCalls.FinishArenaMatch, new ArenaFinishRequest { MatchID = match, Won = true, Moves = moves })).Payload!.Match!.Won;

    /// <summary>The fighters stand all over the ladder.</summary>
    private static void Fill(Database books, int players, List<Fighter> team)
    {
        books.Run("begin immediate");
        Fill(books, players, team[0]);
        books.Run("insert into seat select rank + i, i from crowd, (select max(rank) rank from seat)");
        for (var i = 0; i < team.Count; i++)
        {
            // Spreads the fighters evenly, the last one at the bottom: with 1000 seats and 4
            // fighters the ranks are 250, 500, 750 and 1000.
            var (fighter, rank) = (PlayerStore.Key(team[i].Guest.UserId), books.Number("select max(rank) from seat") * (i + 1) / team.Count);
            var (from, holder) = (books.Number("select rank from seat where holder = ?1", fighter), books.Number("select holder from seat where rank = ?1", rank));
            // Both seats were read before this. His old one is emptied first, so that he never
            // holds two at once between the updates.
            books.Run("update seat set holder = 0 where rank = ?1", from);
            books.Run("update seat set holder = ?2 where rank = ?1", rank, fighter);
            books.Run("update seat set holder = ?2 where rank = ?1", from, holder == fighter ? fighter : holder);
        }
        books.Run("commit");
    }
}
