/*
 * Reports the player as online and then fetches his account, stopping at the first step that
 * fails. RuntimeObjects stays empty until Init has run; Init also clears User, so that the next
 * EnsureUserData asks the server again.
 */
using Cowbell.Game.Data;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Net;

/// <summary>Makes sure that the signed-in player's account is known, for whoever can't go on without it.</summary>
[Kept("For pages that open without the start before them.", nameof(Init), nameof(EnsureUserData), nameof(RuntimeObjects))]
public sealed class Middleware(params StorageObject[] requiredObjects)
{
    private const string Guest = "Guest_User";

    public AccountResponse? User { get; private set; }

    /// <summary>The required records as this game holds them.</summary>
    public IReadOnlyList<StorageObject> RuntimeObjects { get; private set; } = [];

    public void Init()
    {
        User = null;
        // Matched by ObjectName and kept in the order of requiredObjects; where DataInstaller has
        // no such record, the wanted object itself stands in.
        RuntimeObjects = [.. requiredObjects.Select(wanted => DataInstaller.Instance.StorageObjects.Find(record => record.ObjectName == wanted.ObjectName) ?? wanted)];
    }

    public async Task<bool> EnsureUserData(CancellationToken token)
    {
        if (User is not null) return true;
        if (token.IsCancellationRequested) return Fail("Token Cancelled");
        // SetStatus isn't given the token, so a cancellation during it can take effect only in the
        // account request that follows.
        if (!(await GameServerManager.Instance.SetStatus("Online")).IsSuccessful) return Fail("Status Error");
        var account = await GameServerManager.Instance.GetApiUser(token);
        if (!account.IsSuccessful) return Fail("GetUserError");
        User = account.Result;
        if (User?.Username != Guest) return true;
        GameServerManager.Instance.ForceLogout();
        return false;

        static bool Fail(string reason)
        {
            LogManager.Log(reason);
            return false;
        }
    }
}
