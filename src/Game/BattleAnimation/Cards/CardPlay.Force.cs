using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.BattleAnimation.Cards;

// What he does to the bodies of others before the blow itself lands.
internal sealed partial class CardPlay
{
    private readonly List<GameplayCharacter> _forced = [];

    /// <summary>Whoever doesn't get out of the way goes along with him, at his pace.</summary>
    private void Force(string motion)
    {
        foreach (var victim in TouchedBy(_hits.Where(static hit => !hit.IsDodged)).Select(_view.GetCharacter).OfType<GameplayCharacter>())
        {
            if (!Begin(victim, motion)) continue;
            var actor = victim.Figure.Actor;
            actor.Speed = _caster.Figure.Actor.Species.Speed / actor.Species.Speed;
            (victim.BarsInTheWay, victim.IsInDanger) = (true, false);
            _forced.Add(victim);
        }
    }

    // Whoever plays the card has his hands full.
    private bool Begin(GameplayCharacter character, string motion)
    {
        if (character.IsDead || character == _caster) return false;
        character.AnimationController.SetAnimation(AnimationType.Start, new CharacterAnimation(motion));
        character.PlayAnimation(AnimationType.Start).Go();
        return true;
    }

    // The fallen lie still by themselves.
    private void Release()
    {
        foreach (var victim in _forced)
            if (victim.Alive() && !victim.IsDead) victim.Figure.Actor.Speed = 1;
    }
}
