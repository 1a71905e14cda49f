using Cowbell.Game.Net;

namespace Cowbell.Game.Economy;

/// <summary>What is particular to an order: <c>new() { Price = [food, coins] }</c>.</summary>
public sealed record OrderTerms
{
    /// <summary>Opens a battle. Ordered again after a lost reply, it goes on with the battle that was opened then.</summary>
    public static OrderTerms Battle { get; } = new() { IsBattle = true };

    /// <summary>Tells how something has ended: nobody has tapped for it, and the player is asked to try again until the server has heard it.</summary>
    public static OrderTerms Report { get; } = new() { IsAutomatic = true, OnFailure = CallType.ForceRetry };

    /// <summary>Tells of it at a later start. Nobody hears of a failure: the next start tries again.</summary>
    public static OrderTerms LateReport { get; } = Report with { OnFailure = CallType.NonForceCancel };

    /// <summary>What it costs: the player reads what of it is missing.</summary>
    public IReadOnlyList<BankItem> Price { get; init; } = [];

    /// <summary>How a failure is told, and whether the player may try again. After a refusal nobody asks him: the server has made up its mind.</summary>
    public CallType OnFailure { get; init; } = CallType.ForceCancel;

    /// <summary>True for refusals that whoever orders explains to the player himself.</summary>
    public Func<ApiResponse, bool>? Explains { get; init; }

    /// <summary>Ends with the page that has ordered: then nobody is asked to try again. What is on its way still comes.</summary>
    public CancellationToken Until { get; init; }

    /// <summary>It follows from something else than a tap: it waits for its turn, where a second tap is refused.</summary>
    public bool IsAutomatic { get; init; }

    internal bool IsBattle { get; private init; }
}
