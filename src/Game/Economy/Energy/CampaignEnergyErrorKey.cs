/*
 * Names the server's refusals and reads the key out of a reply, so that the controller can tell
 * which refusals a popup explains and the navigation can choose that popup.
 */
using Cowbell.Game.Net;

namespace Cowbell.Game.Economy.Energy;

/// <summary>Why the server refuses what has to do with energy and attempts.</summary>
[Kept("An order tells by itself whether it was refused.", nameof(IsServerError))]
public static class CampaignEnergyErrorKey
{
    /// <summary>
    /// These must stay constants: the controller's checks and the switch in HandleError use them as
    /// patterns.
    /// </summary>
    public const string EnergyInsufficient = ErrorKeys.EnergyInsufficient;
    public const string CampaignAttemptsExhausted = ErrorKeys.CampaignAttemptsExhausted;
    public const string EnergyPurchaseLimit = ErrorKeys.EnergyPurchaseLimit;
    public const string InsufficientCurrency = ErrorKeys.InsufficientCurrency;
    public const string AttemptRefreshNotNeeded = ErrorKeys.AttemptRefreshNotNeeded;
    public const string AttemptRefreshLimit = ErrorKeys.AttemptRefreshLimit;
    public const string AutoWinLocked = ErrorKeys.AutoWinLocked;
    public const string AutoWinBatchInvalid = ErrorKeys.AutoWinBatchInvalid;
    public const string BattleNotFound = ErrorKeys.BattleNotFound;
    public const string EnergyDisabled = ErrorKeys.EnergyDisabled;
    /// <summary>
    /// Spelled out here and in the next line, so a change in ErrorKeys doesn't reach these two.
    /// </summary>
    public const string EnergyConfigInvalid = "EnergyConfigInvalidError";
    public const string ConcurrentUpdate = "ConcurrentUpdateError";

    /// <summary>
    /// Null without a reply or a rich message; HandleError then opens nothing.
    /// </summary>
    public static string? Get(ApiResponse? response) => response?.RichMessage?.Key;

    /// <summary>The server has answered and said no; a lost connection has no key.</summary>
    public static bool IsServerError(ApiResponse? response) => !string.IsNullOrEmpty(Get(response));
}
