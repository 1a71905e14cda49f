using Cowbell.Game.BattleAnimation;
using Cowbell.Game.BattleAnimation.Cards;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Definitions.Statuses;
using SkiaSharp;

namespace Cowbell.Workshop.Battles;

/// <summary>Watches a battle that plays itself: after each turn the screen has to say what the rules say, and nothing may be left lying.</summary>
public sealed class BattleWitness(GameplayView view)
{
    /// <summary>Turns after which whatever a card has brought is gone.</summary>
    private const int Longest = 4;

    /// <summary>Pixels by which the rim of a bubble may reach over something.</summary>
    private const float Touching = 5;

    /// <summary>Such a share of somebody may be hidden.</summary>
    private const float Bearable = 0.15f;

    private readonly Dictionary<SceneObject, int> _things = view.SlotController.Object.Children.ToDictionary(static thing => thing, static _ => int.MaxValue);
    private int _seen = -1;
    private HashSet<string> _hidden = [];

    /// <summary>How many it has looked at.</summary>
    public int Turns { get; private set; }

    /// <summary>What was wrong, each thing once.</summary>
    public HashSet<string> Faults { get; } = [];

    /// <summary>To be called every moment; it looks at words all the time, and at the rest when a turn is over.</summary>
    public void Look()
    {
        FindHiddenWords();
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

    /// <summary>A restless hand: it aims at anybody, plays what comes, and lets the team play by itself and takes it back.</summary>
    public void Meddle(Rules.Core.Random dice)
    {
        if (dice.Next(20) == 0) view.SetAutoPlay(!view.IsAutoPlay(view.PlayerId));
        if (dice.Next(5) == 0) view.SelectTarget(view.Characters[dice.Next(view.Characters.Count)].CharacterId);
        if (dice.Next(5) == 0 && view.Cards.Count > 0) view.Cards[dice.Next(view.Cards.Count)].SelectCard();
    }

    /// <summary>Has the battle, which is over, fought again by the player's moves alone.</summary>
    /// <param name="battle">As it began.</param>
    public bool Decide(GameplayData battle)
    {
        // Where the last blow fells both sides, nobody has won.
        var (decided, seen) = (Referee.IsWon(battle, view.Moves), view.UIController.RemainingEnemies == 0 && view.Characters.Exists(one => one.OwnerId == view.PlayerId && !one.IsDead));
        if (decided != seen) Faults.Add($"the referee finds it {(decided ? "won" : "lost")}, on the screen it was {(seen ? "won" : "lost")}: {view.Moves}");
        return decided;
    }

    // What has to be read of a blow isn't hidden by what somebody says, nor anybody who has a part in it. His bubble gives way when it sees such words, which is a moment after they have come.
    private void FindHiddenWords()
    {
        HashSet<string> hidden = [];
        foreach (var bubble in DialogController.Instance.Object.All<CharacterDialogPanel>().Where(static panel => !panel.Leaving))
        {
            var place = SKRect.Inflate(BattleWords.FrameOf(bubble.Bubble), -Touching, -Touching);
            foreach (var text in view.Said.Where(static text => text is { IsOwed: true, Stays: true }))
                if (place.IntersectsWith(text.PlaceAt(text.Lift))) hidden.Add($"'{bubble.Data.Message}' hides '{text.Text}'");
            foreach (var one in view.Characters.Where(one => one is { IsAside: false, Object.Shown: true } && one.DialogTrans != bubble.Data.Target))
                if (one.BodyOnScreen() is var body && SKRect.Intersect(body, place) is { IsEmpty: false } cover && cover.Width * cover.Height > Bearable * body.Width * body.Height) hidden.Add($"'{bubble.Data.Message}' hides {one.Data.Id}");
        }
        Faults.UnionWith(hidden.Intersect(_hidden));
        _hidden = hidden;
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

    private bool IsTrap(SceneObject thing) => view.SlotController.Object.All<Traps>().Any(traps => traps.Has(thing));
}
