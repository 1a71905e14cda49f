/*
 * Circles stars round a fighter's head and has him rest in the "Dizzy" motion for as long as they
 * are shown. Object.Shown is itself the on/off state, and LateUpdate works out each star's place
 * anew from the game clock. SetCharacter comes before SetActive, which otherwise shows stars but
 * sets no pose.
 */
using System.Numerics;
using Cowbell.Game.BattleView.Board;

namespace Cowbell.Game.BattleView.Characters;

/// <summary>Stars go round somebody's head while he can't think straight, and he sways.</summary>
public sealed class Dizziness : Component
{
    private const int Stars = 3;
    private const float Width = 74, Height = 17, Below = 34, Size = 0.24f, Round = 4, Aside = 0.4f;

    private readonly SceneObject[] _stars = new SceneObject[Stars];
    private GameplayCharacter? _character;

    public void SetCharacter(GameplayCharacter character)
    {
        _character = character;
        foreach (var star in _stars) star.PutOn(BattleLayer.Fighters, character.Slot.CharacterLayer + 1);
    }

    public void SetActive(bool dizzy)
    {
        // Setting the rest again would move it behind later reasons in the controller's list, and
        // so override their poses.
        if (Object.Shown == dizzy) return;
        Object.Shown = dizzy;
        _character?.AnimationController.SetRest(this, dizzy ? "Dizzy" : null);
    }

    protected override void Created()
    {
        for (var i = 0; i < Stars; i++)
        {
            _stars[i] = new SceneObject("star", Object);
            _stars[i].Add(new Prop { Art = "places/effects/spark" });
        }
        Object.Shown = false;
    }

    protected override void LateUpdate()
    {
        // Where others act, nobody shall look for a blow here.
        Object.Opacity = (_character?.Figure.Object.Opacity ?? 1) * (_character?.IsAside == true ? Aside : 1);
        // Four radians a second, so a round takes about 1.57 seconds; the remainder is taken in
        // double, before the cast could cost precision.
        var time = (float)(Clock.Seconds(Clock.Game.Now) * Round % MathF.Tau);
        for (var i = 0; i < Stars; i++)
        {
            var (sin, cos) = MathF.SinCos(time + i * MathF.Tau / Stars);
            _stars[i].Position = new Vector2(Width * cos, Below + Height * sin);
            // Larger when lower, as if nearer: 0.3 at y 51, 0.18 at y 17.
            _stars[i].Scale = new Vector2(Size * (1 + 0.25f * sin));
        }
    }
}
