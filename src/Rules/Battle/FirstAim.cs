using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

/// <summary>At whom a player aims in one battle before he has thought about it.</summary>
public sealed class FirstAim
{
    /// <summary>What an aim is worth: somebody whom a card hurts, one who was struck before, and one whom it fells.</summary>
    private const float Hurt = 1, Struck = 2, Felled = 3;

    private CharacterId? _advised;

    /// <summary>
    /// He aims where he did before. Else it goes to somebody whom a card fells, then to the one who is nearest to falling of those who were struck already;
    /// from him only if nothing gets through to him any more.
    /// </summary>
    public CharacterId Choose(
        CharacterId aim, IEnumerable<CharacterId> others, IReadOnlyCollection<CardId> cards,
        Func<CardId, CharacterId, Forecast?> foretell, Func<CharacterId, CharacterBattleStatsSnapshot?> statsOf)
    {
        var best = (Aim: aim, Worth: WorthOf(aim));
        if (best.Worth >= Felled) return (_advised = aim).Value;
        // No better reason, no other aim; but where the rules have chosen because the last one fell, nobody has seen theirs yet.
        if (_advised == aim) best.Worth = (int)best.Worth + 1;
        foreach (var one in others)
            if (WorthOf(one) is var worth && worth > best.Worth)
                best = (one, worth);
        _advised = best.Aim;
        return best.Aim;

        // Of several who would fall the most dangerous one is worth most, of those who were struck who has the smallest part of his health left, of the others who loses the greatest.
        float WorthOf(CharacterId id)
        {
            if (statsOf(id) is not { CurrentStats: { Health: > 0 } stats, BaseStats.Health: var whole }) return 0;
            var most = 0f;
            foreach (var card in cards)
                if (foretell(card, id) is { Damage: > 0 } blow)
                    most = Math.Max(most, blow.Damage >= stats.Health ? Felled + 1 - 1f / (1 + stats.Damage) : blow.Hindrance != StatusType.None ? 0
                        : stats.Health < whole ? Struck + 1 - (float)stats.Health / whole : Hurt + (float)blow.Damage / stats.Health);
            return most;
        }
    }
}
