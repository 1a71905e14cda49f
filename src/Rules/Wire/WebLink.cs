namespace Cowbell.Rules.Wire;

/// <summary>Links that come from a server.</summary>
public static class WebLink
{
    /// <summary>Whether it is a page in the net, and nothing else that a system might open.</summary>
    public static bool IsValid(string? url) => Uri.TryCreate(url, UriKind.Absolute, out var link)
        && (link.Scheme == Uri.UriSchemeHttps || link.Scheme == Uri.UriSchemeHttp) && link.Host.Length > 0 && link.UserInfo.Length == 0;
}
