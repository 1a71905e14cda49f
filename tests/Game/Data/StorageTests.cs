/*
 * Checks how records of the catalogue are brought up to date from the server and from copies on
 * the device. Start plays one whole run of the game, and runs share nothing but the folder, so a
 * second Start sees only what the first one stored. Answering takes the place of the connection
 * and gives every record the same members, or an offline error.
 */
using Cowbell.Game.Core;
using Cowbell.Game.Data;
using Cowbell.Game.Net;
using Cowbell.Game.Tests.Net;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Storage;
using Cowbell.Rules.Wire;
using Newtonsoft.Json.Linq;

namespace Cowbell.Game.Tests.Data;

public sealed class StorageTests : IDisposable
{
    /// <summary>
    /// The value that the game has without any server, to tell it from the 5 that the answers
    /// carry.
    /// </summary>
    private static readonly int _builtIn = new GameConfigs().ElixirUnlockLevel;

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-data-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>Plays one start of the game: reads the device's copies, then asks the server, if it answers.</summary>
    private Catalogue Start(string? answer, ulong builtIn = 1)
    {
        var catalogue = new Catalogue();
        // The built-in version decides later whether a stored copy is newer than what the game
        // brings itself.
        catalogue.GameConfigs.Version = catalogue.TipCollection.Version = builtIn;
        catalogue.Characters.Characters = [.. new[] { "Cow", "Goat" }.Select(id => new CharacterData { Id = id, Version = builtIn, RequiredShard = 1 })];
        using var game = new NetGame(_folder.FullName, port: 1, catalogue: catalogue);
        game.Play(async () =>
        {
            GameContext.Instance.Put<IConnection>(new Answering(answer));
            StorageApi.Install();
            // The copies are read before the server is asked, so a failed answer still leaves the
            // stored values in the records.
            await StorageObjectController.LoadAllStorageObjects();
            StorageObject[] wanted = [catalogue.GameConfigs, .. catalogue.Characters.Characters];
            return await StorageObjectController.Instance.ReSyncStorageObjects(wanted);
        });
        return catalogue;
    }

    [Fact]
    public void What_the_server_once_said_holds_until_the_game_itself_says_so()
    {
        var online = Start("""{"Version": 3, "ElixirUnlockLevel": 5, "RequiredShard": 8}""");
        Assert.Equal((5, StorageObjectState.Synced), (online.GameConfigs.ElixirUnlockLevel, online.GameConfigs.State));

        // The server is silent, so the state is Failed, but level and version come from the copy
        // of the run before.
        var offline = Start(answer: null);
        Assert.Equal((5, 3ul, StorageObjectState.Failed), (offline.GameConfigs.ElixirUnlockLevel, offline.GameConfigs.Version, offline.GameConfigs.State));
        // Characters share one name; each has its own copy.
        Assert.Equal([8, 8], offline.Characters.Characters.Select(character => character.RequiredShard));
        // Copy and game both have version 3 here. A copy wins only when it is newer, so the
        // built-in level counts again.
        Assert.Equal(_builtIn, Start(answer: null, builtIn: 3).GameConfigs.ElixirUnlockLevel);
        Assert.DoesNotContain(Directory.EnumerateFiles(_folder.FullName, "*", SearchOption.AllDirectories), file => File.ReadAllText(file).Contains("Elixir"));
    }

    [Fact]
    public void A_damaged_or_foreign_copy_is_put_aside_and_fetched_again()
    {
        Start("""{"Version": 3, "ElixirUnlockLevel": 5, "RequiredShard": 8}""");
        var files = Directory.GetFiles(Path.Combine(_folder.FullName, "object-cache", "legacy"));
        // One copy for the configs and one for each of the two characters.
        Assert.Equal(3, files.Length);
        var bytes = File.ReadAllBytes(files[0]);
        // One flipped bit is enough to damage the first copy. The line after next puts a sound
        // copy under the name of another record, which must be noticed as well.
        bytes[40] ^= 1;
        File.WriteAllBytes(files[0], bytes);
        File.Copy(files[1], files[2], overwrite: true);

        var offline = Start(answer: null);
        StorageObject[] all = [offline.GameConfigs, .. offline.Characters.Characters];
        // Two records fall back to the built-in version 1 and the untouched one keeps 3. They are
        // sorted because it is not known which file belongs to which record.
        Assert.Equal([1ul, 1, 3], all.Select(record => record.Version).Order().ToArray());
        Assert.Equal(2, Directory.GetFiles(Path.GetDirectoryName(files[0])!, "*.broken").Length);

        Start("""{"Version": 4}""");
        // Version 4 can only come from the disk, so the copies put aside were replaced by new
        // ones.
        Assert.Equal(4ul, Start(answer: null).GameConfigs.Version);
    }

    /// <summary>
    /// In the first answer the level is valid and another member is not; in the second the level
    /// itself is no number.
    /// </summary>
    [Theory]
    [InlineData("""{"Version": 9, "ElixirUnlockLevel": 5, "TimeZoneOffset": {}}""")]
    [InlineData("""{"Version": 9, "ElixirUnlockLevel": "many"}""")]
    public void Half_a_record_is_refused_whole(string half)
    {
        var configs = Start(half).GameConfigs;
        // Nothing of a bad answer is taken over, neither the readable level 5 nor version 9.
        Assert.Equal((_builtIn, 1ul, StorageObjectState.Failed), (configs.ElixirUnlockLevel, configs.Version, configs.State));
        // The refused answer was not stored either, or the next start would find version 9.
        Assert.Equal(1ul, Start(answer: null).GameConfigs.Version);
    }

    /// <summary>Answers every read with the same members, or with nothing at all.</summary>
    private sealed class Answering(string? members) : IConnection
    {
        public Task<ApiResponse> RPC(string name, object? payload, bool compress, bool encrypt) => throw new NotSupportedException();

        /// <summary>
        /// The cast goes through object because T is open here. It holds only for calls that expect
        /// a StorageObjectResponse; any other T would throw.
        /// </summary>
        public Task<ApiResponse<T>> RPC<T>(string name, object? payload, bool compress, bool encrypt, bool ignoreSocket) => Task.FromResult(members is null
            ? GameServerManager.GetOfflineError<T>()
            : ApiResponse.Success((T)(object)new StorageObjectResponse { Value = new JObject { ["Value"] = JObject.Parse(members) } }));

        public Task<bool> EnsureSocket() => Task.FromResult(false);
    }
}
