/*
 * Turns drag events on a team's buttons into one request to swap two places. Serve hangs a handler
 * on the buttons; a drag that begins on somebody who may be lifted makes Lift remember the button,
 * and later steps move the figure and mark the place below. The end hides the figure and calls
 * swap, while Disabled clears what was marked. Serve takes no handler off again, so call it once
 * for a set of buttons.
 */
using System.Numerics;

namespace Cowbell.Game.Pages.Team;

/// <summary>Carries somebody from one place of a team to another. Whoever stands there changes places with him.</summary>
public sealed class TeamHand : Component
{
    private const float Lifted = .35f, Welcoming = 1.08f;

    private Figure _figure = null!;
    private Button? _from, _below;

    /// <param name="find">Who stands on a place and may be lifted now.</param>
    /// <param name="isOpen">Whether somebody may be let down there.</param>
    public void Serve(IReadOnlyList<Button> places, Func<int, CharacterData?> find, Func<int, bool> isOpen, Action<int, int> swap)
    {
        for (var i = 0; i < places.Count; i++)
        {
            var (place, button) = (i, places[i]);
            button.Dragged += drag =>
            {
                if (drag.Step == DragStep.Begin && find(place) is { } animal) Lift(button, animal);
                // Steps of a drag that lifted nobody end here, because _from was not set to this
                // button.
                if (_from != button) return;
                var pixel = Vector2.Transform(drag.Place, button.Object.ToScreen);
                Object.Position = Object.Parent!.FromScreen(pixel);
                // Of the open places under the pointer the nearest centre wins. The cast to int?
                // matters: without it, finding none would give 0, which is a real place.
                var below = Enumerable.Range(0, places.Count).Where(other => other != place && isOpen(other) && Holds(places[other], pixel))
                    .OrderBy(other => places[other].Object.FromScreen(pixel).Length()).Select(static other => (int?)other).FirstOrDefault();
                Welcome(below is { } near ? places[near] : null);
                if (drag.Step != DragStep.End) return;
                Object.Shown = false;
                Sounds.Instance.Play(below is null ? "back" : "equip");
                // The target is held in a local, so it outlives the clearing of _below.
                if (below is { } target) swap(place, target);
            };
        }
    }

    /// <summary>However it ends, also with the page.</summary>
    protected override void Disabled()
    {
        base.Disabled();
        Welcome(null);
        _from?.Object.Opacity = 1;
        _from = null;
    }

    private void Lift(Button from, CharacterData animal)
    {
        _from = from;
        from.Object.Opacity = Lifted;
        Object.Shown = true;
        _figure.SetCharacter(animal);
        _figure.Begin("Idle");
        Sounds.Instance.Play("card-draw");
    }

    private void Welcome(Button? below)
    {
        _below?.Object.Scale = Vector2.One;
        _below = below;
        below?.Object.Scale = new(Welcoming);
    }

    private static bool Holds(Button place, Vector2 pixel)
    {
        var (there, half) = (place.Object.FromScreen(pixel), place.Size / 2);
        return MathF.Abs(there.X) <= half.X && MathF.Abs(there.Y) <= half.Y;
    }
}
