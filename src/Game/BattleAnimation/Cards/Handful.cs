namespace Cowbell.Game.BattleAnimation.Cards;

/// <summary>Something that he takes into his hand for one card, and puts away after it.</summary>
internal sealed class Handful
{
    private const string Weapon = "weapon";

    private readonly Actor _actor;
    private Action? _putAway;

    /// <param name="thing">Another drawing of his weapon, a slot that is hidden otherwise, or the address of a picture; nothing leaves his hand as it is.</param>
    public Handful(Actor actor, string? thing)
    {
        _actor = actor;
        if (thing is null) return;
        if (thing.Contains('/'))
        {
            Picture = thing;
            var picture = Pictures.Instance.Get(thing);
            actor.Replace(Weapon, picture);
            _putAway = () => { _actor.Replace(Weapon, null); picture.Dispose(); };
        }
        else if (actor.Species.SlotNames.Contains(thing))
        {
            actor.Show(thing, true);
            _putAway = () => _actor.Show(thing, false);
        }
        else
        {
            actor.Choose(Weapon, thing);
            _putAway = () => _actor.Choose(Weapon, null);
        }
    }

    /// <summary>The address of what he holds, if it is no drawing of his own.</summary>
    public string? Picture { get; }

    /// <summary>His weapon is gone until he puts away what he has.</summary>
    public void Spend()
    {
        var putAway = _putAway;
        _actor.Show(Weapon, false);
        _putAway = () =>
        {
            putAway?.Invoke();
            _actor.Show(Weapon, true);
        };
    }

    /// <summary>Puts it away; whoever throws it does that himself.</summary>
    public void PutAway()
    {
        _putAway?.Invoke();
        _putAway = null;
    }
}
