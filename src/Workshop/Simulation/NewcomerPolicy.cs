using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Simulation;

namespace Cowbell.Workshop.Simulation;

/// <summary>
/// Plays as people do in their first hours, by their records: he taps the card that says it fells somebody, of several the one at the right, and where none does the first one.
/// He leaves the aim where the screen puts it. Every fourth time that nobody would fall he plays any card.
/// </summary>
public sealed class NewcomerPolicy : IMovePolicy
{
    private const int Thoughts = 4;

    private readonly List<BattleCharacter> _targets = [];
    private BattleLogic? _battle;
    private FirstAim _aim = new();

    public CardId? Choose(SimulatedTurn turn)
    {
        var (logic, side) = (turn.Logic, turn.Actor.Owner);
        if (_battle != logic) (_battle, _aim) = (logic, new FirstAim());
        var suggested = logic.GetBotTurn(side.Id)?.GetSubChangesOfType<SelectTargetChange>(recursive: false).FirstOrDefault();
        IReadOnlyList<CardId> cards = suggested?.PlayableCards ?? [];
        logic.Battle.GetNextPlayer(side).GetSelectableTargetCharacters(_targets);
        if (cards.Count > 0)
        {
            var aim = _aim.Choose(suggested!.TargetId, _targets.Select(static one => one.Id), cards, logic.Foretell, logic.GetCharacterStats);
            if (aim != suggested.TargetId) cards = turn.Aim(logic.Battle.FindCharacter(aim)!);
        }
        foreach (var target in _targets.ToArray())
            if (cards.Count == 0) cards = turn.Aim(target);
        if (cards.Count == 0) return null;

        foreach (var card in cards)
            if (Fells(card)) return card;
        return cards[turn.Choice.Next(Thoughts) == 0 ? turn.Choice.Next(cards.Count) : 0];

        bool Fells(CardId card) => side.TargetedCharacter is { } aim && logic.Foretell(card, aim.Id) is { } blow
            && (blow.Damage >= aim.HP || blow.Beside?.Any(one => one.Falls > 0) == true);
    }
}
