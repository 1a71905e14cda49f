using System.Buffers;
using System.Text.RegularExpressions;

namespace Cowbell.Game.Net.Entry;

/// <summary>The server that the game speaks to now: the configured one, until the resolver has named a realm on it.</summary>
public sealed partial class GameConnection : SceneSingleton<GameConnection>
{
    private const string Migrated = "GameStatus.LegacySessionMigrated.";

    private static readonly SearchValues<char> _noHost = SearchValues.Create("/\\?#@ ");

    private GameStatusResolution? _resolution;

    public static GameStatusResolution? Resolution => Instance._resolution;

    public static GameStatusConnectionData Current => Resolution?.Connection ?? Authored;

    public static GameStatusConnectionData Authored
    {
        get
        {
            const int https = 443;
            var config = ServerConfig.Instance;
            return new GameStatusConnectionData
            {
                Scheme = config.ConnectionScheme,
                Host = config.ServerAddress,
                Port = config.ConnectionScheme == Uri.UriSchemeHttps ? https : config.ServerPort,
                ServerKey = config.ServerKey,
            };
        }
    }

    /// <summary>The part of the server's accounts in which this game plays; empty until the resolver has named it.</summary>
    public static string Realm => Resolution?.Connection?.Realm ?? "";

    /// <summary>Names what is kept on the device for one realm.</summary>
    public static string CacheRealm => Realm.Length == 0 ? "legacy" : Realm;

    public static GameEnvironment ConfiguredEnvironment =>
        ServerConfig.Instance.ServerType == ServerType.Staging ? GameEnvironment.Staging : GameEnvironment.Production;

    /// <summary>From now on the game speaks to the server that the resolver has named; an error, and nothing changed, where that can't be.</summary>
    public static void Apply(GameStatusResolution? resolution)
    {
        if (resolution is not { CanConnect: true, Connection: { } connection }) throw new InvalidOperationException("Connection is not allowed.");
        if (string.IsNullOrWhiteSpace(connection.Host) || connection.Host.AsSpan().ContainsAny(_noHost)) throw new InvalidOperationException("Invalid resolved host.");
        if (connection.Port is < 1 or > 65_535 || string.IsNullOrWhiteSpace(connection.ServerKey) || !RealmName().IsMatch(connection.Realm))
            throw new InvalidOperationException("Invalid resolved connection.");
        if (!Uri.TryCreate($"{connection.Scheme}://{connection.Host}:{connection.Port}/", UriKind.Absolute, out var address)
            || address is not { UserInfo: "", AbsolutePath: "/" })
            throw new InvalidOperationException("Invalid resolved address.");
        if (!IsSafe(address)) throw new InvalidOperationException("Unsupported game transport.");

        var migrates = Resolution is null && resolution.Environment == GameEnvironment.Production
            && ServerConfig.Instance is { ConnectionType: ConnectionType.Remote, ServerType: ServerType.Main }
            && connection with { Realm = "" } == Authored;
        Instance._resolution = resolution;
        if (migrates) MigrateLegacySession();
    }

    public static void Reset() => Instance._resolution = null;

    /// <summary>What players send is for the server alone: encrypted, or not leaving the machine.</summary>
    internal static bool IsSafe(Uri address) =>
        address.Scheme == Uri.UriSchemeHttps || address.Scheme == Uri.UriSchemeHttp && address.IsLoopback;

    /// <summary>Whoever signed in before there were realms stays signed in.</summary>
    private static void MigrateLegacySession()
    {
        var preferences = Preferences.Instance;
        if (preferences.Has(Migrated + Realm)) return;
        if (!preferences.Has(LocalPlayIdentity.SessionKey(UserUtility.AuthTokenKey)))
            foreach (var key in UserUtility.Keys)
                if (preferences.Has(key)) preferences.Set(LocalPlayIdentity.SessionKey(key), preferences.GetString(key));
        preferences.Set(Migrated + Realm, 1);
    }

    [GeneratedRegex(@"^[A-Za-z0-9][A-Za-z0-9._-]{0,63}\z")] private static partial Regex RealmName();
}
