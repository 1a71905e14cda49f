using Cowbell.Rules.Player;

namespace Cowbell.Game.App.Hud;

/// <summary>Who is signed in, as the strip above the pages shows him.</summary>
public interface IPlayerCard
{
    string? UserId { get; }
    string? DisplayName { get; }
    UserAvatarData? Avatar { get; }
}

/// <summary>The energy that campaign levels cost.</summary>
public interface ICampaignEnergy
{
    bool IsEnabled { get; }
    bool IsFull { get; }
    long Energy { get; }
    long Cap { get; }
    void OpenPurchase();
}

/// <summary>What the player can fetch at home.</summary>
public interface IClaimableMissions
{
    int ClaimableCount { get; }
}
