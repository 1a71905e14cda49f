using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Authentication;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;

namespace Cowbell.Server.Web;

/// <summary>
/// With which a friend on another machine plays on this server: where it is, its key, and by what it is recognised.
/// It is a password, so it stands in no log.
/// </summary>
/// <param name="Fingerprint">The SHA-256 of the server's certificate.</param>
public sealed record Invitation(string Host, int Port, string Key, string Fingerprint) : IParsable<Invitation>
{
    private const int Parts = 4, HexOf32Bytes = 64;

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Host}/{Port}/{Key}/{Fingerprint}");

    public static Invitation Parse(string s, IFormatProvider? provider = null) =>
        TryParse(s, provider, out var invitation) ? invitation : throw new FormatException("That isn't an invitation: expected address/port/key/fingerprint.");

    public static bool TryParse([NotNullWhen(true)] string? s, IFormatProvider? provider, [MaybeNullWhen(false)] out Invitation result)
    {
        result = s?.Trim().Split('/') is [{ Length: > 0 } host, var number, { Length: HexOf32Bytes } key, { Length: HexOf32Bytes } fingerprint] parts && parts.Length == Parts
            && Uri.CheckHostName(host) != UriHostNameType.Unknown && ushort.TryParse(number, NumberStyles.None, CultureInfo.InvariantCulture, out var port)
            && (key + fingerprint).All(char.IsAsciiHexDigitLower) ? new Invitation(host, port, key, fingerprint) : null;
        return result is not null;
    }

    public bool IsOf(X509Certificate? certificate) => certificate is not null && Print(certificate) == Fingerprint;

    /// <summary>Calls that server in disguise. Nobody vouches for it: it is the one whose certificate stands in the invitation, or it is another.</summary>
    /// <exception cref="AuthenticationException">Another one answers.</exception>
    internal async Task<SslStream> Call(TcpClient line, CancellationToken token)
    {
        await line.ConnectAsync(Host, Port, token);
        var disguise = new SslStream(line.GetStream(), false, (_, certificate, _, _) => IsOf(certificate));
        try
        {
            await disguise.AuthenticateAsClientAsync(new SslClientAuthenticationOptions { TargetHost = Host, CertificateRevocationCheckMode = X509RevocationMode.NoCheck }, token);
            return disguise;
        }
        catch
        {
            await disguise.DisposeAsync();
            throw;
        }
    }

    internal static string Print(X509Certificate certificate) => Convert.ToHexStringLower(SHA256.HashData(certificate.GetRawCertData()));

    /// <summary>Under which other machines in the house find this one.</summary>
    internal static string FindOwnAddress() => NetworkInterface.GetAllNetworkInterfaces()
        .Where(static card => card.OperationalStatus == OperationalStatus.Up && card.NetworkInterfaceType != NetworkInterfaceType.Loopback)
        .OrderByDescending(static card => card.GetIPProperties().GatewayAddresses.Count)
        .SelectMany(static card => card.GetIPProperties().UnicastAddresses)
        .Select(static entry => entry.Address).FirstOrDefault(static address => address.AddressFamily == AddressFamily.InterNetwork)?.ToString() ?? IPAddress.Loopback.ToString();
}
