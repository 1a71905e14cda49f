using System.Net.WebSockets;
using Cowbell.Server.Storage;
using Cowbell.Server.Web;

namespace Cowbell.Server;

/// <summary>Plays a player's first minutes before anybody comes: what runs for the first time is slow, and the first player would wait for it.</summary>
internal static class Rehearsal
{
    /// <summary>No installation can sign in with so short a secret.</summary>
    private const string Secret = "rehearsal";

    public static async Task Play(Vault vault, Sessions sessions, int port, string key)
    {
        var id = await vault.Write(store =>
        {
            // One may be left of a server that was killed meanwhile.
            if (store.FindByDevice(Secret) is { } left) store.Delete(left);
            return store.Create(Secret, build: 1).Id;
        });
        try
        {
            using var guest = new Guest(port, key);
            guest.Use(sessions.Issue(id, build: 1, StoreType.General));
            await guest.Get<AccountResponse>(Routes.Account);
            await guest.Call(RemoteCalls.Fetch(new UserProfile()), new GetStorageRequest(0, ""));
            await guest.Call(RemoteCalls.Fetch(new GameConfigs()), new GetStorageRequest(0, ""));
            await guest.Connect();
            await guest.Ask(RemoteCalls.GetProfile, new ProfileRequest(null));
            await guest.Ask(RemoteCalls.GetSupply, new GetSupplyRequest());
            await guest.Ask(RemoteCalls.SetCharacters, new SetCharacterDTO("Campaign1", [new CharacterPointerId { CharacterId = "Dog" }]));
            await guest.Ask(RemoteCalls.SetLevelStarted, new LevelStartRequest("Campaign1", 0));
        }
        catch (Exception error) when (error is HttpRequestException or WebSocketException or OperationCanceledException)
        {
            // The server stops already, or pauses, or the machine is too busy. There is no first player to wait.
        }
        await vault.Write(store =>
        {
            store.Delete(id);
            return true;
        });
    }
}
