/*
 * Walks the steps of all the fighter's cards once at creation to load their sounds, effects and
 * pictures, and holds on to the pictures alone until the component is destroyed.
 */
using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.BattleAnimation.Cards;

/// <summary>Gets ready what a fighter's cards are heard and seen with: his first blow must not wait for a sound or picture.</summary>
public sealed class CharacterSFXPreloader(GameplayCharacter character, CardMotions motions) : Component
{
    private readonly List<Picture> _things = [];

    protected override void Created()
    {
        // A card without a motion of its own yields an empty list and is passed over.
        foreach (var card in character.Data.Cards)
            foreach (var step in motions.All.GetValueOrDefault(card.Id)?.Steps ?? [])
            {
                foreach (var sound in (string?[])[step.Sound, step.BurstSound])
                    if (sound != null) Sounds.Instance.Get(sound);
                foreach (var effect in (string?[])[step.Effect, step.Burst])
                    if (effect != null && EffectData.All.ContainsKey(effect)) character.View.ParticleController.Prepare(effect);
                // A flight's thing may be `weapon`, what he holds, so only names the index knows
                // are fetched.
                foreach (var thing in (string?[])[step.Flight?.Thing, step.Leaves?.Thing])
                    if (thing != null && PictureIndex.Default.Has(thing))
                    {
                        // A picture that two steps share is listed twice: each Get has its own
                        // Dispose.
                        _things.Add(Pictures.Instance.Get(thing));
                        _things[^1].Prepare();
                    }
            }
    }
    protected override void Destroyed() => _things.ForEach(static thing => thing.Dispose());
}
