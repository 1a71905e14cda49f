using System.Numerics;
using Cowbell.Game.BattleAnimation;
using Cowbell.Game.BattleView.Board;

namespace Cowbell.Game.BattleView.Elixirs;

/// <summary>A potion on its way down.</summary>
public sealed class GameplayDroppingElixirItem : Component
{
    private const double DropTime = 0.5;
    private const float Height = 620, Turns = 320;

    private Image _elixirLoader = null!;

    /// <summary>Ends when it breaks on the ground; the splash goes on by itself.</summary>
    /// <param name="from">Where it was let go on the screen; without it, it comes from above.</param>
    public async Task PlayAnimation(GameplayView view, ElixirData elixir, CharacterSlot slot, Vector2? from)
    {
        var parent = Object.Parent!;
        var floor = parent.FromScreen(slot.Object.ScreenPlace) - Object.Origin;
        var start = from is { } hand ? parent.FromScreen(hand) - Object.Origin : floor with { Y = floor.Y - Height };
        _elixirLoader.Art = CurrencyCollection.GetCurrencyArt(elixir.BankItemId);
        Object.Shown = true;
        await this.Tween((item, u) =>
        {
            // Across it goes evenly, down ever faster.
            item.Object.Position = new Vector2(float.Lerp(start.X, floor.X, u), float.Lerp(start.Y, floor.Y, u * u));
            item.Object.Angle = Turns * u;
        }, 0, 1, DropTime, Ease.Line, Clock.Game);
        Object.Shown = false;
        var place = view.PlaceOf(slot.Object);
        view.ShowEffect(elixir.Type is ElixirType.Healer or ElixirType.Buffer ? "sparkle" : "splash", place, place, slot.CharacterLayer + Effect.AboveBody);
        Spectacle.PlaySound("hit-glass", slot.Object);
    }
}
