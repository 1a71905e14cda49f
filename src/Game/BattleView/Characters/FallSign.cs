using System.Numerics;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Hud;
using SkiaSharp;

namespace Cowbell.Game.BattleView.Characters;

/// <summary>Where one of the player's own has fallen stands who struck him, until the player has had his turn again.</summary>
public sealed class FallSign : Component
{
    /// <summary>By the clock: so long a look takes.</summary>
    private const double Look = 1.5;

    private const double Comes = 0.18, Goes = 0.2, MakesWay = 0.1;

    /// <summary>Above the ground, before his feet.</summary>
    private const float Height = 46;

    private const float HalfWidth = 75, HalfHeight = 36;

    /// <summary>From this share of his way on somebody isn't at his place any more.</summary>
    private const float Away = 0.02f;

    private HeadItem _fallen = null!, _culprit = null!;
    private Box _wound = null!;
    private GameplayView? _view;

    /// <summary>Leaves one where somebody falls just now. Nobody waits for it.</summary>
    /// <param name="culprit">Null for an old wound.</param>
    public static async Task Leave(GameplayCharacter fallen, GameplayCharacter? culprit)
    {
        var (view, slot) = (fallen.View, fallen.Slot);
        var turns = view.OwnTurns;
        // First it is said in words.
        await Frames.Until(() => fallen.IsDead && !fallen.Hud.IsToldOf, view.Lifetime);
        if (IsOver()) return;
        var sign = view.Stage.Views.Make<FallSign>(slot.Object, made => made.Show(fallen, culprit));
        try
        {
            await Frames.Until(() => IsOver() || view.OwnTurns > turns, view.Lifetime);
            var read = Clock.Real.Now + Clock.Ticks(Look);
            // As long as he chooses his card he may wonder where his friend is.
            await Frames.Until(() => IsOver() || (Clock.Real.Now > read && !view.WaitsForPlayer), view.Lifetime);
            await sign.Tween(static (one, size) => one.Object.Scale = new Vector2(size), sign.Object.Scale.X, 0, Goes, Ease.BackIn);
        }
        finally { sign.Object.Destroy(); }

        // Somebody stands there again, or nobody will look any more.
        bool IsOver() => !fallen.IsDead || slot.IsWanted || view.GameplayFinished || view.GetCharacterAtSlot(slot) != fallen;
    }

    // While others act nobody looks for him. Under words neither could be read, and at the feet of whoever comes to strike it would look like his.
    protected override void LateUpdate()
    {
        var step = (float)(Stage.FrameTime.Step / MakesWay);
        Object.Opacity = Math.Clamp(_view!.WaitsForPlayer && IsFree() ? 1 : 0, Object.Opacity - step, Object.Opacity + step);
    }

    private bool IsFree()
    {
        var place = Object.ScreenPlace;
        foreach (var one in _view!.Characters)
            if (one.Figure.Actor.Way > Away && one.Covers(place)) return false;
        foreach (var text in _view.Said)
            if (text.Flies && SKRect.Inflate(text.PlaceAt(text.Lift), HalfWidth * text.Scale, HalfHeight * text.Scale).Contains(place.X, place.Y)) return false;
        return true;
    }

    private void Show(GameplayCharacter fallen, GameplayCharacter? culprit)
    {
        (_view, Object.Opacity) = (fallen.View, 0);
        Object.PutOn(BattleLayer.Bars, fallen.Slot.CharacterLayer);
        var size = 1 / fallen.Slot.FighterScale;
        Object.Position = new Vector2(0, -Height * size);
        _fallen.SetData(fallen);
        // As he lies there.
        _fallen.Object.Angle = -90;
        _culprit.Object.Shown = culprit is not null;
        _wound.Object.Shown = culprit is null;
        if (culprit is not null) _culprit.SetData(culprit);
        this.Tween((sign, grown) => sign.Object.Scale = new Vector2(size * grown), 0, 1, Comes, Ease.BackOut);
    }
}
