namespace Cowbell.Game.App.Kit;

/// <summary>Stands beside a list and shows how far down one is, and that there is more.</summary>
public sealed class ScrollBar : Component
{
    private Element _thumb = null!;
    private Scroll? _list;

    protected override void Created() =>
        _list = Object.Parent?.Below<Scroll>() ?? throw new InvalidOperationException($"'{Object.Name}' stands beside nothing that scrolls.");

    protected override void LateUpdate()
    {
        var room = Element.Of(Object)!.Size.Y;
        var seen = _list!.Size.Y / (_list.Size.Y + _list.Longest);
        Object.Opacity = _list.Longest > 1 ? 1 : 0;
        (_thumb.Height, _thumb.Top) = (room * seen, room * (1 - seen) * _list.Share);
    }
}
