using Cowbell.Rules.Storage;

namespace Cowbell.Game.Net;

/// <summary>Signs in with an account of Google; only phones can do that.</summary>
[Kept("For servers that know such accounts; ours knows devices.", nameof(SignIn))]
public sealed class GoogleManager : SceneSingleton<GoogleManager>
{
    public Task<Response<GoogleUser>> SignIn() => Task.FromResult(Response<GoogleUser>.Error("This device has no sign-in with Google.", 400));
}

public sealed record GoogleUser(string IdToken, string Email)
{
    public override string ToString() => nameof(GoogleUser);
}
