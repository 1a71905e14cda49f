namespace Cowbell.Game.Pages.Shop;

/// <summary>What she has to say; some things in several ways.</summary>
public enum ShopLine { Hello1, Hello2, Hello3, Sold1, Sold2, Sold3, SoldOut, Refilled, Fresh, Short, Locked }

/// <summary>The butcher behind her counter: she greets, wraps, and gives no credit. What she says stands on the slate before her.</summary>
public sealed class Shopkeeper : Component
{
    private const double PopTime = 0.25;
    private const float UsualHeight = 150, HeightForMore = 186, HeightForButton = 258;

    private readonly Random _dice = new();
    private Figure _figure = null!;
    private Element _slate = null!;
    private SceneObject _txtGoOn = null!, _room = null!;
    private Button _btnNext = null!;
    private NextStep? _next;
    private Label _txtLine = null!;

    /// <summary>Where her words stand.</summary>
    public Element Slate => _slate;

    public void Greet() => Say("Talk", ShopLine.Hello1, ShopLine.Hello2, ShopLine.Hello3);

    public void Thank() => Say("Cheer", ShopLine.Sold1, ShopLine.Sold2, ShopLine.Sold3);

    public void Say(string motion, params ReadOnlySpan<ShopLine> lines) => Say(motion, DynamicTexts.GetText<ShopLine>(lines[_dice.Next(lines.Length)], "Shop_$"));

    /// <param name="asksForTap">It says, too, that a tap anywhere goes on.</param>
    public void Say(string motion, string line, bool asksForTap = false)
    {
        _next = null;
        (_txtLine.Text, _txtGoOn.Shown, _slate.Height) = (line, asksForTap, asksForTap ? HeightForMore : UsualHeight);
        _room.Shown = _btnNext.Object.Shown = false;
        _slate.Tween(static (slate, scale) => slate.Object.Scale = new(scale), 0.9f, 1, PopTime, Ease.BackOut);
        _figure.Begin(motion);
    }

    /// <summary>What she has said no longer holds: if it still stands there, she has something else to say.</summary>
    public void Forget(string line)
    {
        if (_txtLine.Text == line) Greet();
    }

    /// <summary>She says what he can do with what he has bought, and shows the way.</summary>
    internal void Say(string motion, NextStep next)
    {
        Say(motion, next.Words);
        (_next, _slate.Height) = (next, HeightForButton);
        _room.Shown = _btnNext.Object.Shown = true;
    }

    protected override void Created() => _btnNext.Tapped += () => _next?.Go();
}
