namespace Cowbell.Game.Net.Transport;

/// <summary>Who is signed in, as far as his token tells.</summary>
public sealed class GameSession
{
    private readonly SessionToken _token;

    private GameSession(string authToken, SessionToken token)
    {
        AuthToken = authToken;
        _token = token;
    }

    public string AuthToken { get; }
    public string UserId => _token.UserId;

    public bool HasExpired(DateTimeOffset now) => _token.IsExpired(now);

    public string? Variable(string name) => _token.Variables.GetValueOrDefault(name);

    /// <summary>Reads a token; an error where the text is none.</summary>
    public static GameSession Restore(string authToken) =>
        new(authToken, SessionToken.Read(authToken) ?? throw new FormatException("Expected a session's token, came something else."));
}
