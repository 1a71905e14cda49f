using System.Numerics;

namespace Cowbell.Game.Pages.Parts;

/// <summary>A thing that flies in an arc to where it belongs, when no counter above the page counts it.</summary>
public sealed class Parcel : Component
{
    private const double Time = 0.55;
    private const float Height = 260, FirstSize = 1.6f, LastSize = 0.8f;

    private GameItemView _item = null!;

    /// <param name="from">On the screen.</param>
    /// <param name="to">On the screen; without it, where it lies on the page.</param>
    public void Carry(BankItem item, Vector2 from, Vector2? to = null)
    {
        _item.SetItemData(item);
        var (begin, end) = (Object.FromScreen(from), to is { } aim ? Object.FromScreen(aim) : Vector2.Zero);
        this.Tween((parcel, time) =>
        {
            var flying = parcel._item.Object;
            flying.Position = Vector2.Lerp(begin, end, time) - new Vector2(0, 4 * Height * time * (1 - time));
            (flying.Scale, flying.Opacity, flying.Shown) = (new Vector2(FirstSize + (LastSize - FirstSize) * time), Math.Min(1, 5 * (1 - time)), time < 1);
        }, 0, 1, Time, Ease.QuadIn);
    }
}
