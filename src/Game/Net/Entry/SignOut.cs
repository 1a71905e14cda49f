using Cowbell.Game.Economy;

namespace Cowbell.Game.Net.Entry;

/// <summary>The two ways in which a player leaves his account. The first page then waits until he comes in again, or somebody else does. The server knows him by a secret of this installation: he has the same account, or a new one.</summary>
public static class SignOut
{
    public static Task LogOut() => LogOut(GameServerManager.Instance.User?.DisplayName ?? "");

    /// <summary>Deletes everything that the server has of him. A failure leaves him where he is, and he is told.</summary>
    public static async Task DeleteAccount()
    {
        var order = new RequestDTO();
        if (!(await NetworkCaller.Invoke(() => RemoteCalls.DeleteAccount.Ask(order), CallType.ForceRetryCancel)).IsSuccessful) return;
        Journal.DeleteAll();
        await LogOut("");
    }

    private static async Task LogOut(string name)
    {
        var line = SocketManager.Instance;
        line.IsIgnored = true;
        try
        {
            await GameServerManager.Instance.Logout();
            Preferences.Instance.DeleteAll(except: static key => EarlierJournals.IsOne(key) || GameSettingsUtility.IsOfComputer(key));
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
