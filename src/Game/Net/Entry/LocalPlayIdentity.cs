using System.Security.Cryptography;

namespace Cowbell.Game.Net.Entry;

/// <summary>What this installation is known by, and the names under which it keeps what belongs to one realm.</summary>
public static class LocalPlayIdentity
{
    private const string IdKey = "DeviceId";
    private const string SecretKey = "DeviceUniqueId";

    /// <summary>For everybody to see: it stands in every request, and a player may copy it.</summary>
    public static string DeviceId => Drawn.DeviceId;

    /// <summary>Signs the player in. Whoever knows it plays his account; lost, the account is.</summary>
    public static string Secret => Drawn.Secret;

    public static string SessionKey(string key) => GameConnection.Realm.Length == 0 ? key : $"{key}.realm.{GameConnection.Realm}";

    private static Identity Drawn => Current.Find<Identity>() ?? Read();

    // Apart from the settings, which change every minute and are thrown away now and then: this is written once, and twice,
    // because without it the player would be somebody new.
    private static Identity Read()
    {
        var folder = Path.Combine(Preferences.Instance.Folder, "identity");
        Preferences[] copies = [new(folder), new(Path.Combine(folder, "copy"))];
        var identity = Array.Find(copies, static copy => copy.Has(SecretKey)) is { } kept
            ? new Identity(kept.GetString(IdKey), kept.GetString(SecretKey))
            : new Identity(Draw(), Draw());
        foreach (var copy in copies) copy.Set((IdKey, identity.DeviceId), (SecretKey, identity.Secret));
        // Nobody begins a life that the next start can't find again.
        if (Array.TrueForAll(copies, static copy => copy.Trouble is not null)) throw copies[0].Trouble!;
        GameContext.Instance.Put(identity);
        return identity;
    }

    private static string Draw()
    {
        const int bytes = 32;
        return Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(bytes));
    }

    private sealed record Identity(string DeviceId, string Secret);
}
