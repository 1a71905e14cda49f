using Cowbell.Rules.Wire;

namespace Cowbell.Rules.Economy;

/// <summary>
/// What a player wants to have: what it costs, and why he can't have it now. The rules make it for the wallet that is handed in,
/// so the server, the pages, their badges and the simulation can't differ. A class with such questions is <see cref="Player.Growth"/>.
/// </summary>
public sealed class Deal
{
    /// <param name="price">Amounts of the same thing count together; those of nothing are left out.</param>
    /// <param name="obstacle">What keeps him from it, however rich he is.</param>
    public Deal(IWallet wallet, IEnumerable<BankItem> price, RichString? obstacle = null)
    {
        Price = Aggregator.Aggregate(price.Where(static item => item.Value > 0));
        Missing = [.. from item in Price where wallet[item.Id] < item.Value select new BankItem(item.Id, item.Value - wallet[item.Id])];
        Obstacle = obstacle;
    }

    public IReadOnlyList<BankItem> Price { get; }

    /// <summary>How much of the price he lacks.</summary>
    public IReadOnlyList<BankItem> Missing { get; }

    public RichString? Obstacle { get; }

    /// <summary>He can have it now.</summary>
    public bool IsOpen => Reason is null;

    /// <summary>Why not, in words for the player.</summary>
    public RichString? Reason => Obstacle ?? (Missing.Count > 0 ? new RichString(ErrorKeys.NotEnoughCurrency) : null);
}
