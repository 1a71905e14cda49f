using System.Numerics;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.BattleAnimation;

/// <summary>Effects and sounds of a battle, each where it belongs.</summary>
public static class Spectacle
{
    /// <summary>Seconds for which everything is seen, even what comes at the very end of a turn.</summary>
    public const double LeastSeen = 0.5;

    /// <summary>Something happens to a fighter: seen on him, heard from him.</summary>
    public static void Show(this GameplayCharacter character, string? effect, string? sound = null, bool fromRight = false)
    {
        if (sound != null) PlaySound(sound, character.AimTrans);
        if (effect == null) return;
        var view = character.View;
        view.LastSight = Clock.Game.Now;
        character.IsAside = false;
        view.ShowEffect(effect, view.PlaceOf(character.AimTrans), view.PlaceOf(character.Slot.Object), character.Layer + Effect.AboveBody, fromRight);
    }

    /// <summary>Plays an effect in the place where the battle is fought.</summary>
    /// <param name="feet">Where the ground lies below it.</param>
    /// <param name="layer">Among the fighters; see <see cref="CharacterSlot.CharacterLayer"/>.</param>
    /// <param name="fromRight">Turned round, for a blow that comes from the other side.</param>
    /// <param name="target">How far it reaches, for lightning and the like.</param>
    public static Effect ShowEffect(this GameplayView view, string name, Vector2 place, Vector2 feet, int layer, bool fromRight = false, Vector2? target = null) =>
        view.ParticleController.PlayParticle(name, place, feet, layer, fromRight, target);

    /// <summary>Where something is, in the units of the place where the battle is fought.</summary>
    public static Vector2 PlaceOf(this GameplayView view, SceneObject thing) => view.SlotController.Object.FromScreen(thing.ScreenPlace);

    /// <summary>Where a bone or a named place of a fighter's drawing is, in the same units.</summary>
    public static Vector2 PlaceOf(this GameplayCharacter character, string part) => character.View.SlotController.Object.FromScreen(
        Skeleton.Find(part) is { } bone ? character.Figure.ScreenPlaceOf(bone) : character.Figure.ScreenPlaceOf(part));

    /// <summary>A sound of the battle's displays. Whoever has switched the battle's sounds off hears none of them either.</summary>
    public static PlayingSound PlaySound(string name) => Sounds.Instance.Play(name, new SoundOptions { Bus = "Battle" });

    /// <summary>A sound of the battle, from wherever its maker stands.</summary>
    public static PlayingSound PlaySound(string name, SceneObject from) => Sounds.Instance.Play(name, new SoundOptions { Bus = "Battle", Follow = from });
}
