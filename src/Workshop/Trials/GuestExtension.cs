namespace Cowbell.Workshop.Trials;

public static class GuestExtension
{
    /// <summary>Whoever has no pages sees no price, and agrees to any.</summary>
    /// <param name="currencies">In which it may be taken.</param>
    public static T AtAnyPrice<T>(this T order, params IEnumerable<string> currencies) where T : RequestDTO
    {
        order.Price = [.. currencies.Select(static currency => new BankItem(currency, long.MaxValue))];
        return order;
    }
}
