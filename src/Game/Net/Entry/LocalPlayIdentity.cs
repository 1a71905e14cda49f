using System.Security.Cryptography;
using Cowbell.Rules.Json;

namespace Cowbell.Game.Net.Entry;

/// <summary>What this installation is known by, and the names under which it keeps what belongs to one realm.</summary>
public static class LocalPlayIdentity
{
    private const string IdKey = "DeviceId";
    private const string SecretKey = "DeviceUniqueId";
    private const string OthersKey = "Others";

    /// <summary>For everybody to see: it stands in every request, and a player may copy it.</summary>
    public static string DeviceId => Drawn.DeviceId;

    /// <summary>Signs the player in. Whoever knows it plays his account; lost, the account is.</summary>
    public static string Secret => Drawn.Secret;

    /// <summary>Who else has played on this installation, the last one first, each with the name by which he left.</summary>
    public static IReadOnlyList<string> Others => [.. Drawn.Others.Select(static other => other.Name)];

    /// <summary>Somebody else plays from now on. Whoever has left under a name can come back in the same way.</summary>
    /// <param name="other">One of the <see cref="Others"/>; null for somebody new.</param>
    public static void Change(string leftAs, int? other)
    {
        var before = Drawn;
        var next = other is { } place ? before.Others[place] : new Player("", Draw(), Draw());
        Player[] leaving = leftAs.Length > 0 ? [new Player(leftAs, before.DeviceId, before.Secret)] : [];
        Write(Open(), new Identity(next.DeviceId, next.Secret, [.. leaving, .. before.Others.Where(known => known != next)]));
    }

    public static string SessionKey(string key) => GameConnection.Realm.Length == 0 ? key : $"{key}.realm.{GameConnection.Realm}";

    private static Identity Drawn => Current.Find<Identity>() ?? Read();

    // Apart from the settings, which change every minute and are thrown away now and then: this is written once, and in several places,
    // because without it the player would be somebody new.
    private static Identity Read()
    {
        var copies = Open();
        return Write(copies, Array.Find(copies, static copy => copy.Has(SecretKey)) is { } kept
            ? new Identity(kept.GetString(IdKey), kept.GetString(SecretKey), Serialization.Deserialize<List<Player>>(kept.GetString(OthersKey)) ?? [])
            : new Identity(Draw(), Draw(), []));
    }

    private static Preferences[] Open()
    {
        var folder = Path.Combine(Preferences.Instance.Folder, "identity");
        // Where the game's own server keeps its players: as long as they are there, so is he.
        var players = Path.Combine(Preferences.Instance.Folder, "server");
        return [new(folder), new(Path.Combine(folder, "copy")), .. Directory.Exists(players) ? (Preferences[])[new(Path.Combine(players, "identity"))] : []];
    }

    private static Identity Write(Preferences[] copies, Identity identity)
    {
        foreach (var copy in copies) copy.Set((IdKey, identity.DeviceId), (SecretKey, identity.Secret), (OthersKey, Serialization.Serialize(identity.Others)));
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

    private sealed record Identity(string DeviceId, string Secret, List<Player> Others);

    private sealed record Player(string Name, string DeviceId, string Secret);
}
