/*
 * Checks what happens when the game and its server hold different content: a newer server, an
 * older one, a friend with other rules, and a friend with another build. The tests write altered
 * content into the temporary folder, start a server on it, and let a ConnectedGame join. Invite
 * makes content with a new animal out of the goat's files, while CopyContent copies only
 * definitions and texts for tests that change or remove something. Content must be complete before
 * the server opens it. Several tests join twice from one folder, to see what the game keeps from
 * the first visit.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using Cowbell.Game.App;
using Cowbell.Game.BattleAnimation.Cards;
using Cowbell.Game.Data;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Services;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Content;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Json;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Workshop.Trials;

namespace Cowbell.Journeys.Tests;

/// <summary>A game and its server are of different ages. Two animals who aren't out yet show themselves at home: their pictures come from a newer one.</summary>
public sealed partial class GuestTests : IDisposable
{
    /// <summary>
    /// The label stands both in the preview definition and in the catalog that Invite writes, and
    /// ties the two together. The guest's name becomes part of file names, ids and picture paths,
    /// so it must not occur in the ordinary content.
    /// </summary>
    private const string Label = "FutureCharacters", Guest = "Newcomer";

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-guests-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>An installed game meets a server with an animal of which it has never heard. It fetches him once.</summary>
    [Fact]
    public async Task A_newer_server_brings_its_guests_along()
    {
        var content = Path.Combine(_folder.FullName, "newer");
        // Must be finished before the server starts, which gets this folder as its content.
        Invite(content);
        using var server = await ServerProcess.Start(ConnectedGame.ServerOf(_folder.FullName), "--content", Path.Combine(content, "written"));
        // The second round opens the same folder with a new game, so it finds on disk what the
        // first has fetched.
        foreach (var isFirst in (bool[])[true, false])
        {
            using var game = new ConnectedGame(_folder.FullName, server.Port);
            var fetched = 0L;
            // Listens before Start, so that no download is missed, and keeps the highest number
            // seen. The lambda returns true only because Ask wants a value.
            game.Ask(() => { CharacterPreviewController.Instance.Changed += () => fetched = Math.Max(fetched, CharacterPreviewController.Instance.DownloadedBytes); return true; });
            game.Start();
            // "guest" is the name of the box in the view that Invite writes, so finding it means
            // that the fetched preview has really been built.
            game.Until(() => HomePage.Instance is { } home && home.Object.All<CharacterPreviewSlot>().Any(slot => slot.Object.Find("guest") is not null));
            // Bytes must flow in the first round and none in the second.
            Assert.Equal(isFirst, fetched > 0);
            // The list is copied on the game's side and searched afterwards. Only problems that
            // name the guest count here.
            Assert.DoesNotContain(game.Ask(() => Bestiary.Default.Problems.ToList()), problem => $"{problem}".Contains(Guest, StringComparison.Ordinal));
            Assert.True(PictureIndex.Default.Has($"characters/{Guest}/head"));
        }
    }

    /// <summary>A friend's newer game has an animal of which the guest's has never heard. He comes along with his looks, his cards and their motions, and is fetched once.</summary>
    [Fact]
    public async Task Whoever_joins_meets_the_animals_that_only_his_friend_has()
    {
        var content = Path.Combine(_folder.FullName, "newer");
        Invite(content);
        // The friend's server has a folder of its own, apart from what the joining game keeps,
        // though both lie within the temporary folder.
        var friend = _folder.CreateSubdirectory("friend").FullName;
        using var server = await ServerProcess.Start(ConnectedGame.ServerOf(friend), "--network", "--content", Path.Combine(content, "written"));
        // The invitation is kept as it is except for its host, which is turned to this machine.
        // The date is only a start value: it is first compared in the second round, after the
        // first has set it.
        var (invitation, fetched) = ($"{GameServer.Invite(ConnectedGame.ServerOf(friend)) with { Host = "127.0.0.1" }}", DateTime.MinValue);
        foreach (var isFirst in (bool[])[true, false])
        {
            using var game = new ConnectedGame(_folder.FullName, invitation: invitation);
            // Before the game starts it doesn't know the animal, and that holds in the second
            // round as well, when his files already lie on disk.
            Assert.Null(game.Ask(static () => CharacterCollection.Instance.GetCharacter(Guest)));
            game.Start();
            game.Until(static () => HomePage.Instance is not null);
            // If the animal is missing, the result is null and not 3, so this checks both that he
            // is there and that his cards came along.
            Assert.Equal(3, game.Ask(static () => CharacterCollection.Instance.GetCharacter(Guest))?.Cards.Length);
            // The goat's ids were rewritten by Invite, so a motion under the new name can only
            // come from the friend's content.
            Assert.Contains($"{Guest}-1", game.Ask(static () => CardMotions.Default.All.Keys));
            Assert.True(PictureIndex.Default.Has($"characters/{Guest}/head"));
            Assert.DoesNotContain(game.Ask(() => Bestiary.Default.Problems.ToList()), problem => $"{problem}".Contains(Guest, StringComparison.Ordinal));
            // Exactly one body may lie below a path with "packs" in it. The file that Invite wrote
            // for the server has no such path and isn't counted.
            var written = Assert.Single(_folder.EnumerateFiles($"{Guest}.body", SearchOption.AllDirectories), file => file.FullName.Contains("packs", StringComparison.Ordinal)).LastWriteTimeUtc;
            // An unchanged time of writing shows that the file of the first round was used again
            // and not fetched anew.
            if (!isFirst) Assert.Equal(fetched, written);
            fetched = written;
        }
    }

    /// <summary>A friend has an older game, in which one of the animals isn't there yet.</summary>
    [Fact]
    public void An_older_server_keeps_nobody_out()
    {
        var content = Path.Combine(_folder.FullName, "older");
        CopyContent(content);
        // The copy is complete before one definition is taken out, so this animal is the only
        // difference from the game's own definitions.
        File.Delete(Path.Combine(content, "written/definitions/characters/Ibis.json"));
        using var game = new ConnectedGame(_folder.FullName, content: Path.Combine(content, "written"));
        game.Start();
        // Reaching home is the whole check: the game must get past the server although an animal
        // is missing there.
        game.Until(() => HomePage.Instance is not null);
    }

    /// <summary>A friend's game has animals that this one can't read. Whoever would fight them in the arena is told so before he pays.</summary>
    [Fact]
    public void Unknown_animals_cost_no_ticket()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Start();
        game.Until(static () => HomePage.Instance is not null);
        // Sets up through the server's records what the arena needs, which is why the menu state
        // is refreshed right after it.
        BlitzRoad.Befriend(game, new ServerPurse(_folder.FullName, game.Ask(static () => GameServerManager.Instance.User!.UserId)));
        Assert.True(game.Play(static () => ArenaService.Instance.RefreshMenuStateAsync(default)).IsSuccessful);
        Assert.True(game.Play(static () => NavigationController.Instance.NavigateToViewAsync(UIViewName.ArenaOpponentsPage)));
        game.Until(() => game.Seen("_battle") is not null);
        game.Advance(0.8);
        // Forgets every animal the player doesn't own, and only after the opponents are on the
        // page, so the offer still names animals that can't be looked up any more.
        game.Ask(static () => CharacterCollection.Instance.Characters.RemoveAll(static animal => UserCharacterCollection.Instance.GetUserCharacterData(animal.Id) is null));
        game.Tap("_battle");
        game.Advance(1);
        // Still on the page of opponents, so the tap has led into no battle.
        Assert.Equal(UIViewName.ArenaOpponentsPage, game.Ask(static () => NavigationController.Instance.CurrentView!.ViewName));
    }

    /// <summary>
    /// A friend has weighed all animals anew, made feeding dearer and written a word otherwise. Whoever plays there plays by that, so the server sees
    /// every battle as he does; and when it is taken back, he has his own again.
    /// </summary>
    [Fact]
    public async Task Whoever_joins_plays_by_what_is_defined_there()
    {
        // Only victories count toward this number. Many are played so that a difference between
        // the two sides' rules has many chances to show.
        const int victories = 50;
        var content = Path.Combine(_folder.FullName, "friends");
        CopyContent(content);
        // Health and damage grow by 7/5 in whole numbers: 12 becomes 84 / 5 = 16. Values below 3
        // stay as they are, so each file must hold at least one larger number, or Change fails.
        foreach (var file in Directory.EnumerateFiles(Path.Combine(content, "written/definitions/characters"))) Change(file, static text => HealthOrDamage().Replace(text, static found => $"{found.Groups[1]}{int.Parse(found.Groups[2].ValueSpan, CultureInfo.InvariantCulture) * 7 / 5}"));
        // The new price differs from the usual 25, so one look at it tells whose definitions are
        // in force.
        Change(Path.Combine(content, "written/definitions/arena_definition.json"), static text => text.Replace("\"PaidCost\": 25", "\"PaidCost\": 31", StringComparison.Ordinal));
        // One place at a time, so that there are enough of them.
        Change(Path.Combine(content, "written/definitions/arena_definition.json"), static text => text.Replace("\"TopAdjacentLimit\": 12", "\"TopAdjacentLimit\": 100", StringComparison.Ordinal));
        Change(Path.Combine(content, "written/texts/dynamic.csv"), static text => text.Replace("\nYes,بله,", "\nYes,آری,", StringComparison.Ordinal));

        // The braces end this server before the next one is started on the same folder.
        await using (var server = await Serve(Path.Combine(content, "written")))
        {
            using var game = Begin(server);
            Assert.Equal(("آری", 31), Read(game));
            var purse = new ServerPurse(_folder.FullName, game.Ask(static () => GameServerManager.Instance.User!.UserId));
            BlitzRoad.Befriend(game, purse);
            var strength = 100;
            // Each match costs a charge, and lost ones come on top of the victories, so the store
            // is filled far beyond their number.
            purse.Write(new Dictionary<string, long> { [BankItemId.ArenaCharge] = 1000 });
            Assert.True(game.Play(static () => ArenaService.Instance.RefreshMenuStateAsync(default)).IsSuccessful);
            // Has no step of its own: a lost match is played and checked too, but brings the end
            // no nearer.
            for (var won = 0; won < victories;)
            {
                game.Advance(0.5);
                var offer = game.Play(static () => ArenaService.Instance.RefreshOpponentsAsync(refresh: false, default)).Result!;
                // The version from the offer goes back with the choice, so offer and start belong
                // together in each round. The opponent with the highest Rank number is taken.
                var start = new ArenaStartRequest { SelectionVersion = offer.SelectionVersion, OpponentID = offer.Opponents.MaxBy(static rival => rival.Rank)!.User!.Id };
                var started = game.Play(() => ArenaService.Instance.StartMatchAsync(start, ArenaService.Instance.EntryPrice));
                Assert.True(started is { IsSuccessful: true }, $"After {won} victories: {started?.ErrorMessage} {started?.RichMessage?.Key}");
                var match = started!.Result!.Match!;
                // Fights the match on the game's side from the line-ups and the seed that the
                // server has sent, and gives the result with the moves that led to it.
                var (isWon, moves) = game.Ask(() => Champion.Fight(new Duel(Duel.Line(match.AttackCharacters!), Duel.Line(match.DefenseCharacters!), match.Seed)));
                // The heart of the test: the server judges the same moves by its own definitions.
                // If the game still used its old numbers, the two would sooner or later disagree.
                Assert.Equal(isWon, game.Play(() => ArenaService.Instance.CompleteBattleAsync(match.ID, isWon, moves))!.Won);
                if (isWon) won++;
                else
                {
                    // So it is never won by much.
                    strength += 50;
                    // After a defeat all of the player's animals get a higher boost, in the
                    // server's record: 150 after the first, 200 after the second. Without it the
                    // loop might lose forever.
                    game.Ask(() => purse.ChangeRecord(record =>
                    {
                        foreach (var animal in record.Characters.Characters!) animal.Boost = new() { Health = strength, Damage = strength };
                        return true;
                    }));
                }
            }

            // Without a ticket the button says what it takes there instead.
            purse.Write(new Dictionary<string, long> { [BankItemId.ArenaCharge] = 0, [BankItemId.PowerCore] = 100 });
            Assert.True(game.Play(static () => StorageObjectController.Instance.ReSyncStorageObjects([.. Account.Instance.Records])).IsSuccessful);
            Assert.True(game.Play(static () => NavigationController.Instance.NavigateToViewAsync(UIViewName.ArenaOpponentsPage)));
            ArenaRoad.Challenge(game);
            Assert.Equal("31", game.Ask(() => game.Seen("_price")!.Find("_amount")!.Get<Label>()!.Text));
            game.Tap("_btnFight");
            // 69 cores must remain. A game that charged by its own definition would leave 75.
            game.Until(static () => UserWallet.Instance[BankItemId.PowerCore] == 100 - 31);
        }
        // Same folder and same player, but the usual content, so the word and the price from the
        // friend's server must be gone.
        await using var own = await Serve(ContentFolder.Written);
        using var later = Begin(own);
        Assert.Equal(("بله", 25), Read(later));

        // Port 0 lets the system pick a free one, which Begin then reads from the server. Each
        // call opens the content anew from the given folder.
        Task<GameServer> Serve(string written) => GameServer.Start(ConnectedGame.ServerOf(_folder.FullName), 0, TimeProvider.System, Task.Run(() => GameContent.Open(written)), new ServerOptions(Flushes: false));

        // Waits until home is there, because the server's definitions have to be in force before
        // Read is asked. The caller disposes the game.
        ConnectedGame Begin(GameServer server)
        {
            var game = new ConnectedGame(_folder.FullName, server.Port);
            game.Start();
            game.Until(static () => HomePage.Instance is not null);
            return game;
        }

        static (string, long) Read(ConnectedGame game) => game.Ask(static () => (DynamicTexts.GetText("Yes"), ArenaDefinition.Instance.PaidCost));

        // The change is computed more than once, so it must give the same result each time. The
        // check catches a search text that no longer occurs in the file, as Replace would then
        // silently change nothing and the test would prove nothing.
        static void Change(string file, Func<string, string> change)
        {
            var text = File.ReadAllText(file);
            Assert.NotEqual(text, change(text));
            File.WriteAllText(file, change(text));
        }
    }

    /// <summary>He is at home when a friend with another build comes to the door.</summary>
    [Fact]
    public async Task A_host_hears_that_his_friend_has_another_build()
    {
        using var server = await ServerProcess.Start(ConnectedGame.ServerOf(_folder.FullName), "--network");
        using var game = new ConnectedGame(_folder.FullName, server.Port);
        game.Start();
        // The host must already be home, since the news has to reach him there while he does
        // nothing.
        game.Until(static () => HomePage.Instance is { IsFullyVisible: true });
        var door = GameServer.Invite(ConnectedGame.ServerOf(_folder.FullName));
        // Accepts the server by comparing its certificate with the invitation, as a friend who
        // holds that invitation would.
        using var disguise = new HttpClientHandler { ServerCertificateCustomValidationCallback = (_, certificate, _, _) => door.IsOf(certificate) };
        using var friend = new HttpClient(disguise);
        // Plays the friend with a bare request whose rules differ from the host's, so no second
        // game is needed.
        using var answer = await friend.PostAsync(new Uri($"https://127.0.0.1:{door.Port}/{Routes.Status}"), new StringContent(Serialization.Serialize(new GameStatusRequest { Rules = "others" })));
        // The answer must carry the host's own fingerprint, so that the friend's side can see the
        // difference too.
        Assert.Equal(Fingerprint.OfRules, Serialization.Deserialize<GameStatusResolution>(await answer.Content.ReadAsStringAsync())!.Rules);
        // Only a line that is active counts, because a label with this text might also lie hidden
        // in the page.
        game.Until(static () => NavigationController.Instance.CurrentView!.Object.All<Label>().Any(static line => line.Object.Active && line.Text == DynamicTexts.GetText("OtherBuild_Host")));
    }

    /// <summary>
    /// Group 1 keeps the name with its colon and space, group 2 holds the digits, so the
    /// replacement can write the name back untouched and change only the number.
    /// </summary>
    [GeneratedRegex("""("(?:Health|Damage)": )(\d+)""")] private static partial Regex HealthOrDamage();

    /// <summary>Content like ours, with a goat who calls himself otherwise.</summary>
    private static void Invite(string folder)
    {
        // Lays the usual definitions and texts down first. The preview definition is then
        // overwritten, and the guest's files are added beside the rest.
        CopyContent(folder);
        var definition = Path.Combine(folder, "written/definitions/character_preview_definition.json");
        // Only the left place gets a guest. Its address has to match the view written below, which
        // lies under previews with the guest's name.
        File.WriteAllText(definition, $$"""{"IsEnabled": true, "PackLabel": "{{Label}}", "LeftPrefabAddress": "previews/{{Guest}}", "RightPrefabAddress": "", "LeftCharacterId": "{{Guest}}"}""");

        var goat = Path.Combine(ContentFolder.Baked, "pictures/characters/Goat");
        Write($"characters/{Guest}.body", File.ReadAllBytes(Path.Combine(ContentFolder.Baked, "characters/Goat.body")));
        Write($"pictures/characters/{Guest}.pack", File.ReadAllBytes(goat + ".pack"));
        // The picture pack is copied byte for byte, and only its list of entries is renamed, so
        // the guest's pictures are the goat's under new names.
        Write($"pictures/characters/{Guest}.entries", System.Text.Encoding.UTF8.GetBytes(File.ReadAllText(goat + ".entries").Replace("Goat", Guest, StringComparison.Ordinal)));
        Write($"written/views/previews/{Guest}.xml", System.Text.Encoding.UTF8.GetBytes($"""<Box size="220 260"><Box name="guest" with="Figure" Figure.Character="{Guest}"/></Box>"""));
        // Replaces the name only at the start of a quoted text: "Goat-1" becomes "Newcomer-1", the
        // id that the joining test looks for, while a goat in the middle of a sentence stays.
        foreach (var name in (string[])["cards", "definitions/characters"])
            Write($"written/{name}/{Guest}.json", System.Text.Encoding.UTF8.GetBytes(File.ReadAllText(Path.Combine(ContentFolder.Written, name, "Goat.json")).Replace("\"Goat", $"\"{Guest}", StringComparison.Ordinal)));
        string[] pack = [$"characters/{Guest}.body", $"pictures/characters/{Guest}.pack", $"pictures/characters/{Guest}.entries"];
        // One line for each file: path, a zero, and its labels with a space between them. Body and
        // pictures carry both labels, the view only that of the preview, and the two definitions
        // only Animals.
        File.WriteAllLines(Path.Combine(folder, "catalog.txt"),
            [.. pack.Select(static file => $"{file}\t0\t{Label} Animals"), $"written/views/previews/{Guest}.xml\t0\t{Label}", .. ((string[])["cards", "definitions/characters"]).Select(static name => $"written/{name}/{Guest}.json\t0\tAnimals")]);

        // Hides the static method of the same name, which therefore has to be called through the
        // class.
        void Write(string name, byte[] bytes) => GuestTests.Write(folder, name, bytes);
    }

    /// <summary>
    /// Takes only definitions and texts and keeps their paths below "written". What else a test
    /// needs, such as cards or views, it must write itself.
    /// </summary>
    private static void CopyContent(string folder)
    {
        foreach (var part in (string[])["definitions", "texts"])
            foreach (var file in Directory.EnumerateFiles(Path.Combine(ContentFolder.Written, part), "*", SearchOption.AllDirectories))
                Write(folder, $"written/{Path.GetRelativePath(ContentFolder.Written, file)}", File.ReadAllBytes(file));
    }

    private static void Write(string folder, string name, byte[] bytes)
    {
        var path = Path.Combine(folder, name);
        // WriteAllBytes creates no folders, and most names here have several in them. An existing
        // file is replaced.
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path, bytes);
    }
}
