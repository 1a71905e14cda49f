/*
 * Measures how long a server takes to answer questions about the ranking while a hundred guests
 * ask side by side. Run starts the server and signs the guests in, then Fill writes players with
 * random animals straight into its database, the guests being the first of them. Read takes each
 * guest round four questions, first in a warm-up whose times are thrown away, then for the seconds
 * asked for. All readers share one AnswerTimes and one generator.
 */
using System.Diagnostics;
using System.Globalization;
using Cowbell.Rules.Content;
using Cowbell.Server;
using Cowbell.Server.Players;
using Cowbell.Server.Storage;

namespace Cowbell.Workshop.Trials;

/// <summary>Gives a server many players with animals of their own, and has some of them read the rankings.</summary>
public sealed class RankingTrial(string folder, string content)
{
    private const int Readers = 100;

    private static readonly string[] _pages = ["first page", "next page", "around me"];

    private static readonly TimeSpan _second = TimeSpan.FromSeconds(1);

    private readonly AnswerTimes _times = new();
    private readonly Random _dice = new(5);

    /// <summary>Everybody asks once a second.</summary>
    /// <returns>How long answers took, by question.</returns>
    public async Task<Dictionary<string, AnswerTime>> Run(int players, int seconds)
    {
        var rules = GameContent.Open(content);
        await using var server = await GameServer.Start(folder, 0, TimeProvider.System, Task.FromResult(rules));
        var readers = new List<Guest>();
        for (var i = 0; i < Readers; i++)
        {
            readers.Add(new Guest(server.Port, server.Key));
            await readers[i].SignIn();
            await readers[i].Connect();
        }
        // The readers must have signed in before this, because Fill looks up their stored records
        // by id.
        Fill(rules, players, readers.ConvertAll(static reader => reader.UserId));

        // The first answers also wake the server up.
        await Task.WhenAll(readers.Select(reader => Read(reader, 2)));
        // WhenAll has waited for every reader, so no answer of the warm-up can still come in after
        // the times are cleared.
        _times.Clear();
        await Task.WhenAll(readers.Select(reader => Read(reader, seconds)));
        readers.ForEach(static reader => reader.Dispose());
        return _times.ByQuestion;
    }

    /// <summary>
    /// Writes through a connection of its own while the server is running. With 10,000 players, the
    /// first 100 rounds change the readers and the other 9,900 create new players; with fewer
    /// players than readers, the last readers get no animals here.
    /// </summary>
    private void Fill(GameContent rules, int players, List<string> readers)
    {
        using var books = Database.OpenForWriting(Path.Combine(folder, "players.db"));
        var store = new PlayerStore(books, rules, new GameClock(TimeProvider.System));
        // SQLite takes the write lock at once instead of at the first write, and all players go
        // into one transaction rather than one for each.
        books.Run("begin immediate");
        for (var i = 0; i < players; i++)
        {
            var player = i < readers.Count ? store.Find(readers[i])! : store.Create(i.ToString(CultureInfo.InvariantCulture), build: 1);
            using (player.Account.Enter())
            {
                foreach (var animal in CharacterCollection.Instance.GetUserCharacters().Where(_ => _dice.Next(3) == 0)) player.Record.Characters.AddCharacter(animal.Id, userInteracted: true);
                foreach (var animal in player.Record.Characters.Characters!) animal.XP = _dice.Next(5000);
            }
            store.Save(player, "trial");
        }
        books.Run("commit");
    }

    private async Task Read(Guest reader, int seconds)
    {
        // Not everybody asks the same in the same second.
        var (phase, first) = (_dice.NextDouble(), _dice.Next(100));
        await Task.Delay(phase * _second, TimeProvider.System);
        // Isn't timed. It gives last a page to start from, because a reader may begin with the
        // next page or a player's page, and both build on the page before.
        var last = (await reader.Ask(RemoteCalls.GetProfileLeaderboard, new ProfileLeaderboardRequest())).Payload!;
        for (var i = first; i < first + seconds; i++)
        {
            var start = Stopwatch.GetTimestamp();
            // Steps 0 to 2 are the entries of _pages, and step 3 is a player's page. A reader with
            // first = 6 begins at "around me", then asks for a player's page, then for the first
            // page.
            var step = i % (_pages.Length + 1);
            if (step == _pages.Length) await Ask("a player's page", reader.Ask(RemoteCalls.GetProfile, new ProfileRequest(last.Entries[^1].User!.Id)));
            else
            {
                // Type changes after every four questions: 0 to 3 ask for type 0, 4 to 7 for type
                // 1, 8 to 11 for type 0 again. So in a full round the cursor comes from a first
                // page of the same type.
                var page = new ProfileLeaderboardRequest { Type = i / 4 % 2, Cursor = step == 1 ? last.NextCursor : null, AroundMe = step == 2 };
                last = await Ask(_pages[step], reader.Ask(RemoteCalls.GetProfileLeaderboard, page));
                // A page with fewer than 50 entries ends the trial, so Fill has to write enough
                // players for full pages.
                if (last.Entries.Count < 50) throw new InvalidOperationException($"A page of the ranking shows only {last.Entries.Count}.");
            }
            await AnswerTimes.Rest(start);
        }
    }

    /// <summary>
    /// Callers pass a task that is already running, so the request is on its way before Take sees
    /// it. An answer without a payload ends the trial with the server's error.
    /// </summary>
    private async Task<T> Ask<T>(string question, Task<ServerResponse<T>> answer)
    {
        var response = await _times.Take(question, answer);
        return response.Payload ?? throw new InvalidOperationException($"Asked for {question}, the server refused: {response.Error}");
    }
}
