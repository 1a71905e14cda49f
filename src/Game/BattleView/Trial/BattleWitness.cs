using Cowbell.Game.BattleAnimation.Cards;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleView.Trial;

/// <summary>Watches a battle that plays itself: after each turn the screen has to say what the rules say, and nothing may be left lying.</summary>
public sealed class BattleWitness(GameplayView view)
{
    /// <summary>Turns after which whatever a card has brought is gone.</summary>
    private const int Longest = 4;

    private readonly Dictionary<SceneObject, int> _things = view.SlotController.Object.Children.ToDictionary(static thing => thing, static _ => int.MaxValue);
    private int _seen = -1;

    /// <summary>How many it has looked at.</summary>
    public int Turns { get; private set; }

    /// <summary>What was wrong, each thing once.</summary>
    public HashSet<string> Faults { get; } = [];

    /// <summary>To be called every moment; it looks when a turn is over.</summary>
    public void Look()
    {
        if (view.UnderAnim || view.ActionNo == _seen) return;
        (_seen, Turns) = (view.ActionNo, Turns + 1);
        if ((view.GetBotTurn(view.PlayerId) ?? view.GetBotTurn(view.OpponentId)) is { } turn && turn.RemainingEnemies != view.UIController.RemainingEnemies)
            Faults.Add($"{view.UIController.RemainingEnemies} enemies are counted instead of {turn.RemainingEnemies}");
        foreach (var character in view.Characters) Compare(character);
        foreach (var thing in view.SlotController.Object.Children)
        {
            if (!_things.TryAdd(thing, Turns) && IsTrap(thing)) _things[thing] = Turns;
            if (Turns - _things[thing] > Longest && thing.Active) Faults.Add($"{thing.Name} is left lying");
        }
    }

    private void Compare(GameplayCharacter character)
    {
        var (who, hud, health) = ($"{character.Data.Id} {character.CharacterId}", character.Hud, Math.Max(0, view.GetCharacterStats(character.CharacterId)!.CurrentStats.Health));
        if (Math.Max(0, hud.HP) != health) Faults.Add($"{who} shows {hud.HP} health instead of {health}");
        if (character.IsDead != hud.HP <= 0) Faults.Add($"{who} {(character.IsDead ? "has fallen" : "stands")} with {hud.HP} health");
        if (character.IsDead) return;
        var (real, shown) = (Names(view.GetCharacterStatusEffects(character.CharacterId).Select(static status => status.Type)), Names(hud.Status.Shown.Select(static status => status.Type)));
        if (real != shown) Faults.Add($"{who} shows the statuses '{shown}' instead of '{real}'");
        if (character.Figure.Actor.Speed == 0) Faults.Add($"{who} stands still");

        // A shield is a bar, not a sign.
        static string Names(IEnumerable<StatusType> types) => string.Join(' ', types.Where(static type => type != StatusType.Shield).Distinct().Order());
    }

    private bool IsTrap(SceneObject thing) => view.Characters.Exists(owner => owner.Object.Get<Traps>()?.Has(thing) == true);
}
