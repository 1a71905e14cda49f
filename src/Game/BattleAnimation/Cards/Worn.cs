using System.Numerics;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Characters;
using Newtonsoft.Json;

namespace Cowbell.Game.BattleAnimation.Cards;

/// <summary>Something that a blow leaves on somebody for a moment: a drum over his head, ink in his eyes.</summary>
public sealed record Keepsake
{
    public string Thing { get; init; } = "";

    /// <summary>The bone that it goes along with.</summary>
    public string On { get; init; } = "head";

    /// <summary>Where its origin lies from that bone's joint, in units of his drawing.</summary>
    [JsonConverter(typeof(PairConverter))]
    public Vector2 Place { get; init; }

    public float Size { get; init; } = 1;

    /// <summary>Seconds.</summary>
    public float Time { get; init; } = 0.9f;

    /// <summary>It is what he has hit with: he has none until the card is over.</summary>
    public bool Spends { get; init; }
}

/// <summary>Shows a <see cref="Keepsake"/> on a fighter, and goes by itself.</summary>
internal sealed class Worn(GameplayCharacter wearer, Keepsake what) : Component
{
    private const double Appears = 0.12, Goes = 0.2;

    private readonly Bone _bone = Skeleton.Find(what.On)!.Value;
    private double _time;

    public static void Show(GameplayCharacter wearer, Keepsake what)
    {
        var thing = new SceneObject("worn", wearer.View.SlotController.Object);
        thing.Add(new Prop { Art = what.Thing });
        thing.Add(new Worn(wearer, what));
    }

    protected override void AfterPose()
    {
        _time += Stage.GameTime.Step;
        if (_time > what.Time || !wearer.Alive() || !wearer.Object.Shown)
        {
            Object.Destroy();
            return;
        }
        // Two points of the bone tell how it is turned, how large he is there, and whether he looks back.
        var (here, down, ahead) = (PlaceOf(Vector2.Zero), PlaceOf(Vector2.UnitY), PlaceOf(Vector2.UnitX));
        (down, ahead) = (down - here, ahead - here);
        var side = ahead.X * down.Y < ahead.Y * down.X ? -1 : 1;
        // It jumps onto him, a little too large at first.
        var size = down.Length() * what.Size * (1 + 0.5f * (float)Math.Max(0, 1 - _time / Appears));
        (Object.Position, Object.Angle, Object.Scale) = (here, MathF.Atan2(-down.X, down.Y) * 180 / MathF.PI, new Vector2(side, 1) * size);
        Object.Opacity = (float)Math.Clamp((what.Time - _time) / Goes, 0, 1) * wearer.Figure.Object.Opacity;
        Object.PutOn(BattleLayer.Fighters, wearer.Layer + 1);
    }

    private Vector2 PlaceOf(Vector2 more)
    {
        var figure = wearer.Figure;
        return wearer.View.SlotController.Object.FromScreen(Vector2.Transform(figure.Actor.PlaceOf(_bone, what.Place + more), figure.Object.ToScreen));
    }
}
