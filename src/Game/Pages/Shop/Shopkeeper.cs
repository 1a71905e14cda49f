namespace Cowbell.Game.Pages.Shop;

/// <summary>What she has to say; some things in several ways.</summary>
public enum ShopLine { Welcome, Hello1, Hello2, Hello3, Sold1, Sold2, Sold3, SoldOut, Refilled, Fresh, Short, Locked }

/// <summary>The butcher behind her counter: she greets, wraps, and gives no credit. What she says stands on the slate before her.</summary>
public sealed class Shopkeeper : Component
{
    private const double PopTime = 0.25;

    private readonly Random _dice = new();
    private Figure _figure = null!;
    private SceneObject _slate = null!;
    private Label _txtLine = null!;

    public void Greet() => Say("Nod", ShopLine.Hello1, ShopLine.Hello2, ShopLine.Hello3);

    public void Thank() => Say("Cheer", ShopLine.Sold1, ShopLine.Sold2, ShopLine.Sold3);

    public void Say(string motion, params ReadOnlySpan<ShopLine> lines)
    {
        _txtLine.Text = DynamicTexts.GetText<ShopLine>(lines[_dice.Next(lines.Length)], "Shop_$");
        _slate.Tween(static (slate, scale) => slate.Scale = new(scale), 0.9f, 1, PopTime, Ease.BackOut);
        _figure.Begin(motion);
    }
}
