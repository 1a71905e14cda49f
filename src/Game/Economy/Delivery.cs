using Cowbell.Game.Economy.Bank;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Services;

namespace Cowbell.Game.Economy;

/// <summary>Gives the player what a reply brings. A new kind of thing is an interface on the replies that bring it, and a line here.</summary>
internal static class Delivery
{
    /// <returns>False where the reply can't say all: then the player's records have to be fetched.</returns>
    public static bool Take(object? reply)
    {
        var prizes = (reply as IBringsPrizes)?.Prizes;
        // Who can join now is counted from what was in the wallet before.
        LevelUpController.SetReadyToUnlockCharacter(prizes, skipPopUp: true, walletAlreadyUpdated: false);
        if (reply is IBringsAnimal { Character: { } animal }) UserCharacterCollection.Instance.UpdateCharacterData(animal);
        foreach (var friend in (reply as IBringsFriends)?.Characters ?? []) UserCharacterCollection.Instance.AddCharacter(friend, userInteracted: false);
        if (reply is WalletResponse { FinalWallet: { } amounts })
        {
            UserWallet.Instance.SyncWallet(amounts);
            BankApi.Complete(amounts.Keys);
        }
        if (reply is IBringsEnergy energy) CampaignEnergyController.Instance.Take(energy);
        if (reply is IBringsTasks { MissionSnapshot: { } tasks }) DailyMissionController.ApplySnapshot(tasks);
        return !RewardBankUtility.RequiresBankRefresh(prizes);
    }
}
