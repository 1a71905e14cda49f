using System.Numerics;
using Cowbell.Game.BattleAnimation;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Characters;
using SkiaSharp;

namespace Cowbell.Game.Tutorial;

/// <summary>What must be seen of a battle while something in it is explained.</summary>
public static class BattleWords
{
    /// <summary>So far the drops on a card stick out above it.</summary>
    private const float Drops = 16;

    /// <summary>Where lives, names and prices stand: over the fighters, in the corners, on the cards. In pixels of the window.</summary>
    public static IEnumerable<SKRect> FindDisplays(GameplayView view) =>
    [
        .. view.Characters.Where(static one => !one.IsDead && one.Bars.Active).Select(FindBars),
        .. view.UIController.Panels.Where(static panel => panel.Active).Select(static panel => FrameOf(panel)),
        .. view.Cards.Select(static card => FrameOf(Element.Of(card.Object)!, Drops)),
    ];

    /// <summary>These, what hangs above the field, the faces of all who stand there, and the words and numbers over them.</summary>
    public static IEnumerable<SKRect> FindPlaces(GameplayView view) =>
    [
        .. FindDisplays(view),
        .. view.UIController.Signs.Where(static sign => sign.Active).Select(static sign => FrameOf(sign)),
        .. view.Characters.Where(static one => !one.IsDead).Select(static one => one.FaceOnScreen()),
        .. FindWords(view),
    ];

    /// <summary>The words and numbers that are read on the field, where they come to rest.</summary>
    public static IEnumerable<SKRect> FindWords(GameplayView view) => view.Said.Where(static text => text.Stays).Select(static text => text.PlaceAt(text.Lift));

    /// <summary>Somebody's bars with all signs above them.</summary>
    public static SKRect FindBars(GameplayCharacter character) =>
        character.Bars.Object.All<CharacterStatusItem>(inactiveToo: false).Aggregate(FrameOf(character.Bars), static (bars, sign) => SKRect.Union(bars, FrameOf(Element.Of(sign.Object)!)));

    /// <summary>Where it stands in the window, in pixels.</summary>
    /// <param name="above">How much of what lies above it belongs to it.</param>
    public static SKRect FrameOf(Element thing, float above = 0)
    {
        var (half, toScreen) = (thing.Size / 2, thing.Object.ToScreen);
        var (from, to) = (Vector2.Transform(-half - new Vector2(0, above), toScreen), Vector2.Transform(half, toScreen));
        return new SKRect(from.X, from.Y, to.X, to.Y).Standardized;
    }
}
