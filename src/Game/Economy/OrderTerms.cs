using Cowbell.Game.Net;
using Cowbell.Rules.Economy;

namespace Cowbell.Game.Economy;

/// <summary>What is particular to an order: <c>new() { Price = [food, coins] }</c>.</summary>
public sealed record OrderTerms
{
    /// <summary>What it costs: the player reads what of it is missing.</summary>
    public IReadOnlyList<BankItem> Price { get; init; } = [];

    /// <summary>How a failure is told, and whether the player is asked to try again. A refusal is never asked about twice.</summary>
    public CallType OnFailure { get; init; } = CallType.ForceCancel;

    /// <summary>True for refusals that whoever orders explains to the player himself.</summary>
    public Func<ApiResponse, bool> Explains { get; init; } = static _ => false;

    /// <summary>It follows from something else than a tap: it waits for its turn, where a second tap is refused.</summary>
    public bool IsAutomatic { get; init; }
}
