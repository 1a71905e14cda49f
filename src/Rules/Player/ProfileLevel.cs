namespace Cowbell.Rules.Player;

/// <summary>The player's own level. It counts from 0; what players read, and what opens features, is one more.</summary>
public static class ProfileLevel
{
    public static int Index => Of(UserWallet.Instance);

    public static int Of(IWallet wallet) => UpgradeDefinition.Instance.GetProfileLevel(wallet.GetXP()).Level;

    public static bool Reaches(int unlockLevel) => Index + 1 >= unlockLevel;
}
