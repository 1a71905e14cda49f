using Cowbell.Game.Net.Transport;
using Cowbell.Rules.Content;
using Cowbell.Rules.Json;

namespace Cowbell.Game.Net.Entry;

/// <summary>Asks whether the game may be played now, and on which server.</summary>
public static class GameStatusService
{
    private static readonly TimeSpan _limit = TimeSpan.FromSeconds(7);

    public static bool IsEnabled => GameStatusConfig.Instance is { IsEnabled: true };

    /// <summary>The resolver's answer; an error where none came, or one that the game can't follow.</summary>
    public static async Task<GameStatusResolution> ResolveAsync(CancellationToken token)
    {
        if (!Uri.TryCreate(GameStatusConfig.Instance?.ResolverUrl, UriKind.Absolute, out var resolver) || !GameConnection.IsSafe(resolver))
            throw new InvalidOperationException("Invalid resolver URL.");
        var environment = GameConnection.Resolution?.Environment ?? GameConnection.ConfiguredEnvironment;
        var connection = GameConnection.Current;
        var request = new GameStatusRequest
        {
            Build = GameVersion.Instance.Version,
            Store = GameVersion.Instance.Store,
            DeviceId = LocalPlayIdentity.DeviceId,
            Locale = LocalizationConfig.Instance.Language.GetMetadata().Name,
            Environment = environment,
            Rules = Fingerprint.OfRules,
        };

        var address = new Uri($"{resolver.AbsoluteUri.TrimEnd('/')}/{Routes.Status}");
        var answer = await Web.Send(HttpMethod.Post, address, [], Serialization.Serialize(request), _limit, token);
        if (!answer.IsSuccess) throw new HttpRequestException($"{address} answered {answer.Status}.");
        return Serialization.Deserialize<GameStatusResolution>(answer.Text)
            is { Status: GameStatusResolution.Normal or GameStatusResolution.Review or GameStatusResolution.Maintenance } resolution
            ? PreserveConfiguredConnection(resolution, environment, connection)
            : throw new InvalidDataException("Invalid status response.");
    }

    /// <summary>
    /// The game stays with its own server and learns the realm alone. Only a build that a store looks at
    /// is sent to the server for such visits.
    /// </summary>
    public static GameStatusResolution PreserveConfiguredConnection(GameStatusResolution resolution, GameEnvironment environment, GameStatusConnectionData connection)
    {
        if (environment == GameEnvironment.Production && resolution is { Environment: GameEnvironment.Staging, Status: GameStatusResolution.Review or GameStatusResolution.Maintenance })
            return resolution;
        if (environment != resolution.Environment) throw new InvalidDataException("Resolver attempted an unsupported environment change.");
        return !resolution.CanConnect ? resolution : resolution with
        {
            Connection = connection with { Realm = connection.Realm.Length > 0 ? connection.Realm : resolution.Connection!.Realm },
        };
    }
}
