using Cowbell.Game.Matches;

namespace Cowbell.Game.Net.Entry;

/// <summary>The two ways in which a player leaves his account. The first page then waits until he comes in again, or somebody else does. The server knows him by a secret of this installation: he has the same account, or a new one.</summary>
public static class SignOut
{
    public static async Task LogOut()
    {
        // Battles that the server hasn't heard of are still his when he comes back.
        await LogOut(EventSettlement.IsUnsettled, GameServerManager.Instance.User?.DisplayName ?? "");
    }

    /// <summary>Deletes everything that the server has of him. A failure leaves him where he is, and he is told.</summary>
    public static async Task DeleteAccount()
    {
        var order = new RequestDTO();
        if ((await NetworkCaller.Invoke(() => RemoteCalls.DeleteAccount.Ask(order), CallType.ForceRetryCancel)).IsSuccessful) await LogOut(static _ => false, "");
    }

    /// <param name="stays">What of the preferences is kept.</param>
    private static async Task LogOut(Func<string, bool> stays, string name)
    {
        var line = SocketManager.Instance;
        line.IsIgnored = true;
        try
        {
            await GameServerManager.Instance.Logout();
            Preferences.Instance.DeleteAll(stays);
            UserUtility.LeftAs = name;
            GameSettingsUtility.ApplySounds();
        }
        finally
        {
            line.IsIgnored = false;
        }
        await Neighbour.Screen!.OpenLogin(anew: false);
        // His pages are gone, so nobody misses what was his.
        GameServerManager.Instance.ResetUser();
    }
}
