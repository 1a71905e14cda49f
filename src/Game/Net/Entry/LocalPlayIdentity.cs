using System.Security.Cryptography;
using Cowbell.Game.Core;

namespace Cowbell.Game.Net.Entry;

/// <summary>What this installation is known by, and the names under which it keeps what belongs to one realm.</summary>
public static class LocalPlayIdentity
{
    private const string IdKey = "DeviceId";
    private const string SecretKey = "DeviceUniqueId";

    /// <summary>For everybody to see: it stands in every request, and a player may copy it.</summary>
    public static string DeviceId => Drawn(IdKey);

    /// <summary>Signs the player in. Whoever knows it plays his account; lost, the account is.</summary>
    public static string Secret => Drawn(SecretKey);

    public static string SessionKey(string key) => GameConnection.Realm.Length == 0 ? key : $"{key}.realm.{GameConnection.Realm}";

    private static string Drawn(string key)
    {
        const int bytes = 32;
        if (Preferences.Instance.GetString(key) is { Length: > 0 } known) return known;
        var drawn = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(bytes));
        Preferences.Instance.Set(key, drawn);
        return drawn;
    }
}
