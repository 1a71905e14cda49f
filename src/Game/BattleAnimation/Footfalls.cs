/*
 * Listens to the markers of a fighter's motion while enabled; four of them put an effect at his
 * feet, one step below his own layer.
 */
using System.Numerics;
using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.BattleAnimation;

/// <summary>Raises dust wherever a fighter takes off, lands, or hits the ground.</summary>
public sealed class Footfalls(GameplayCharacter character) : Component
{
    protected override void Enabled() => character.Figure.Actor.Marked += Follow;

    protected override void Disabled() => character.Figure.Actor.Marked -= Follow;

    private void Follow(string marker)
    {
        if (marker is not ("Depart" or "Return" or "Land" or "Destroy")) return;
        var view = character.View;
        var figure = character.Figure;
        // By way of the screen: the feet are in the figure's units, but ShowEffect takes those of
        // the slot controller's object.
        var feet = view.SlotController.Object.FromScreen(Vector2.Transform(figure.Actor.Here.Feet, figure.Object.ToScreen));
        view.ShowEffect(marker == "Destroy" ? "knock-out" : "dust", feet, feet, character.Layer - 1);
    }
}
