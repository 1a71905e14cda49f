using System.Net.Sockets;
using System.Text;

namespace Cowbell.Game.Net.Transport;

/// <summary>What came back over HTTP.</summary>
internal sealed record WebAnswer(int Status, string Text, string? Date)
{
    public bool IsSuccess => Status is >= 200 and < 300;
}

/// <summary>The one place in which the game speaks HTTP with its servers.</summary>
internal static class Web
{
    private const int LongestAnswer = 16 << 20;

    /// <summary>A start asks for fifty records at once; that needs no fifty lines.</summary>
    private const int Lines = 16;

    /// <summary>Opens sockets too. No proxy lies on the way: the server mostly runs on this very machine.</summary>
    public static HttpMessageInvoker Opener { get; } = new(NewHandler());

    private static readonly HttpClient _http = new(NewHandler()) { Timeout = Timeout.InfiniteTimeSpan, MaxResponseContentBufferSize = LongestAnswer };

    /// <summary>Asks, and brings the answer to the stage, whatever its status. Errors: nothing came, it took too long, or the token has ended.</summary>
    public static Task<WebAnswer> Send(HttpMethod method, Uri address, IEnumerable<(string Name, string Value)> headers, string? body, TimeSpan limit, CancellationToken token) =>
        Outside.Run(async () =>
        {
            using var request = new HttpRequestMessage(method, address);
            if (body is not null) request.Content = new StringContent(body, Encoding.UTF8, "application/json");
            foreach (var (name, value) in headers) request.Headers.TryAddWithoutValidation(name, value);

            using var patience = CancellationTokenSource.CreateLinkedTokenSource(token);
            patience.CancelAfter(limit);
            try
            {
                using var response = await _http.SendAsync(request, patience.Token);
                var date = response.Headers.Date?.ToString("R");
                return new WebAnswer((int)response.StatusCode, await response.Content.ReadAsStringAsync(patience.Token), date);
            }
            catch (OperationCanceledException) when (!token.IsCancellationRequested)
            {
                throw new TimeoutException($"No answer within {limit.TotalSeconds} s.");
            }
            catch (SocketException error)
            {
                // The server went just as the line to it stood.
                throw new HttpRequestException(error.Message, error);
            }
        }, $"{method} {address.GetLeftPart(UriPartial.Path)}");

    /// <summary>By what a signed-in player is known.</summary>
    public static (string Name, string Value)[] Identity(GameStatusConnectionData server, GameSession session) =>
        [(Routes.ServerKeyHeader, server.ServerKey), (Routes.AuthorizationHeader, $"Bearer {session.AuthToken}")];

    private static SocketsHttpHandler NewHandler() => new()
    {
        UseProxy = false, UseCookies = false, AllowAutoRedirect = false, MaxConnectionsPerServer = Lines,
    };
}
