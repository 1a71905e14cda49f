using System.Numerics;
using Cowbell.Game.BattleView.Board;

namespace Cowbell.Game.BattleAnimation;

/// <summary>
/// The effects of a battle, used again and again: a blow on seven fighters makes nothing new,
/// and the first one finds its pictures painted.
/// </summary>
public sealed class ParticleController : Component
{
    // Effects are drawn for somebody who stands nearer than fighters do.
    private const float EffectScale = 0.8f;

    private readonly List<Effect> _all = [];

    /// <summary>Keeps so many of an effect ready.</summary>
    public void Prepare(string name, int count = 1)
    {
        for (var known = _all.Count(effect => effect.Name == name); known < count; known++) Make(name);
    }

    /// <summary>Plays an effect, all in the units of the store's object.</summary>
    public Effect PlayParticle(string name, Vector2 place, Vector2 feet, int layer, bool fromRight, Vector2? target)
    {
        var effect = Find(name) ?? Make(name);
        var turn = new Vector2(fromRight ? -1 : 1, 1);
        (effect.Object.Position, effect.Object.Scale) = (place, EffectScale * turn);
        effect.Object.PutOn(BattleLayer.Fighters, layer);
        effect.Feet = (feet - place) / EffectScale * turn;
        effect.Target = ((target ?? place) - place) / EffectScale * turn;
        effect.Object.Shown = true;
        return effect;
    }

    /// <summary>Whatever still flies or smokes goes, as soon as it has been seen.</summary>
    public void FadeOut(double seconds)
    {
        foreach (var effect in _all)
            if (effect.Object.Shown) FadeOut(effect, seconds).Go();
    }

    private async Task FadeOut(Effect effect, double seconds)
    {
        var since = effect.Since;
        var left = Spectacle.LeastSeen - Clock.Seconds(Clock.Game.Now - since);
        if (left > 0) await Clock.Game.Delay(left, Lifetime);
        if (effect.Object.Shown && effect.Since == since) effect.FadeOut(seconds);
    }

    protected override void LateUpdate()
    {
        for (var i = 0; i < _all.Count; i++)
            if (_all[i] is { Over: true, Active: true } effect) effect.Object.Shown = false;
    }

    private Effect? Find(string name)
    {
        for (var i = 0; i < _all.Count; i++)
            if (_all[i].Name == name && !_all[i].Object.Shown) return _all[i];
        return null;
    }

    private Effect Make(string name)
    {
        var effect = new SceneObject(name, Object) { Shown = false }.Add(new Effect { Name = name });
        _all.Add(effect);
        return effect;
    }
}
