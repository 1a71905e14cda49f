using System.Globalization;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Text;
using Cowbell.Server.Web;

namespace Cowbell.Server;

/// <summary>The folder in which one server lives: its players, its key, its port. Only one process holds it at a time.</summary>
public sealed class ServerFolder : IDisposable
{
    private const int FirstPort = 20_000;
    private const int LastPort = 32_767;
    private const int KeyBytes = 32;

    /// <summary>How long to wait for what an ending server still holds.</summary>
    internal static readonly TimeSpan Patience = TimeSpan.FromSeconds(2);

    private readonly FileStream _lock;

    private ServerFolder(string path, FileStream held)
    {
        Path = path;
        _lock = held;
    }

    public string Path { get; }
    public string PlayersFile => System.IO.Path.Combine(Path, "players.db");
    public string StatusFile => System.IO.Path.Combine(Path, "status.json");
    public string LogFile => System.IO.Path.Combine(Path, "server.log");

    /// <summary>Takes the folder; a <see cref="ServerFaultException"/> when another server keeps it.</summary>
    public static ServerFolder Take(string path)
    {
        Make(path);

        try
        {
            // The server of a game that was killed outlives it a little.
            return new ServerFolder(path, SafeFile.Hold(System.IO.Path.Combine(path, "server.lock"), Patience));
        }
        catch (IOException error) when (error.IsHeldElsewhere())
        {
            throw new ServerFaultException(new ServerFault(ServerTrouble.OpenElsewhere, $"Another server already holds {path}.", path), error);
        }
    }

    /// <summary>What a game has to show to be served: drawn at the first start, readable for its owner only.</summary>
    public static string ReadKey(string path) => ReadOrDraw(path, "server.key",
        static text => text.Length == 2 * KeyBytes && text.All(char.IsAsciiHexDigitLower), static () => Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(KeyBytes)));

    /// <summary>
    /// Drawn at the first start and kept, so that a killed server comes back where it was. Below the range from which
    /// systems take the ports of outgoing connections: one of those could hold it meanwhile.
    /// </summary>
    /// <param name="anew">Another program has settled on the old one.</param>
    public static int ReadPort(string path, bool anew = false) => ReadPort(path, "server.port", anew);

    /// <summary>The port for friends on other machines.</summary>
    public static int ReadFriendsPort(string path) => ReadPort(path, "friends.port", anew: false);

    /// <summary>Whether friends have been invited to this server.</summary>
    public static bool HasFriends(string path) => File.Exists(System.IO.Path.Combine(path, "friends.pfx"));

    /// <summary>By which friends recognise this server: drawn once, readable for its owner only.</summary>
    public static X509Certificate2 ReadCertificate(string path)
    {
        var file = System.IO.Path.Combine(path, "friends.pfx");
        try
        {
            if (File.Exists(file)) return X509CertificateLoader.LoadPkcs12FromFile(file, null);
        }
        catch (CryptographicException)
        {
            // A damaged one is drawn anew, and friends need another invitation.
        }
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        using var drawn = new CertificateRequest("CN=Cowbell", key, HashAlgorithmName.SHA256).CreateSelfSigned(DateTimeOffset.UnixEpoch, new DateTimeOffset(2100, 1, 1, 0, 0, 0, TimeSpan.Zero));
        SafeFile.Replace(file, drawn.Export(X509ContentType.Pfx));
        return X509CertificateLoader.LoadPkcs12FromFile(file, null);
    }

    /// <summary>The friend on whose server this profile plays; null when it plays on its own.</summary>
    public static Invitation? ReadInvitation(string path) =>
        File.Exists(InvitationFile(path)) && Invitation.TryParse(File.ReadAllText(InvitationFile(path)), null, out var kept) ? kept : null;

    /// <summary>From now on this profile plays on a friend's server. One with players of its own, or with another friend, doesn't: two accounts would mix.</summary>
    public static void KeepInvitation(string path, Invitation friend)
    {
        if (File.Exists(System.IO.Path.Combine(path, "players.db")) || (ReadInvitation(path) is { } kept && kept.Fingerprint != friend.Fingerprint))
            throw new ServerFaultException(new ServerFault(ServerTrouble.Other, "This profile already plays on another server. Take a new one: --profile NAME", path));
        Make(path);
        SafeFile.Replace(InvitationFile(path), Encoding.ASCII.GetBytes($"{friend}"));
        SafeFile.Replace(System.IO.Path.Combine(path, "server.key"), Encoding.ASCII.GetBytes(friend.Key));
    }

    private static void Make(string path)
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(path);
        else Directory.CreateDirectory(path, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
    }

    private static string InvitationFile(string path) => System.IO.Path.Combine(path, "friend");

    private static int ReadPort(string path, string name, bool anew) => int.Parse(ReadOrDraw(path, name,
        text => !anew && int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var port) && port is >= FirstPort and <= LastPort,
        static () => RandomNumberGenerator.GetInt32(FirstPort, LastPort + 1).ToString(CultureInfo.InvariantCulture)), CultureInfo.InvariantCulture);

    public void Dispose() => _lock.Dispose();

    /// <summary>What the file says, as long as it can be true; else it is drawn anew.</summary>
    private static string ReadOrDraw(string path, string name, Func<string, bool> isTrue, Func<string> draw)
    {
        var file = System.IO.Path.Combine(path, name);
        if (File.Exists(file) && File.ReadAllText(file).Trim() is var kept && isTrue(kept)) return kept;

        var text = draw();
        SafeFile.Replace(file, Encoding.ASCII.GetBytes(text));
        return text;
    }
}
