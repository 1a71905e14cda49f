namespace Cowbell.Game.Net.Entry;

/// <summary>Which build this is, and where it is sold.</summary>
public sealed record GameVersion(int Version = 1, StoreType Store = StoreType.General)
{
    public static GameVersion Instance => Current.Get<GameVersion>();
}

public enum ConnectionType { Localhost = 0, Remote = 1 }

public enum ServerType { Staging = 0, Main = 1 }

/// <summary>The server that this build was made for.</summary>
public sealed record ServerConfig
{
    public static ServerConfig Instance => Current.Get<ServerConfig>();

    public ConnectionType ConnectionType { get; init; } = ConnectionType.Localhost;
    public ServerType ServerType { get; init; } = ServerType.Main;
    public string ConnectionScheme { get; init; } = "http";
    public string ServerAddress { get; init; } = "127.0.0.1";
    public int ServerPort { get; init; }
    public string ServerKey { get; init; } = "";

    public override string ToString() => $"{ConnectionScheme}://{ServerAddress}:{ServerPort}/";
}

/// <summary>Who tells whether the game may be played now.</summary>
public sealed record GameStatusConfig(bool IsEnabled, string ResolverUrl = "")
{
    public static GameStatusConfig? Instance => Current.Find<GameStatusConfig>();
}

/// <summary>The language in which the game speaks.</summary>
public sealed record LocalizationConfig(Language Language)
{
    private static readonly LocalizationConfig _usual = new(Language.Persian);

    public static LocalizationConfig Instance => Current.Find<LocalizationConfig>() ?? _usual;
}
