using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Simulation;

namespace Cowbell.Workshop.Simulation;

/// <summary>Counts hit points by the changes alone, as a screen does, to prove that they tell all that happens.</summary>
public sealed class BattleLedger
{
    private readonly Dictionary<CharacterId, int> _hitPoints = [];

    /// <summary>So far everybody has as many hit points as he was seen to have.</summary>
    public bool Balances { get; private set; } = true;

    public void Watch(Battle battle, LogicResult result)
    {
        Read(result.Root);
        foreach (var character in battle.Characters)
            if (_hitPoints.GetValueOrDefault(character.Id, int.MinValue) != character.HP) Balances = false;
    }

    private void Read(Change? change)
    {
        switch (change)
        {
            case null: return;
            case CreateBattleChange create:
                foreach (var player in create.PlayersData!) Enter(player.CharactersData);
                break;
            case CreateCharacterChange create:
                Enter(create.Characters);
                break;
            case DamageChange hit:
                _hitPoints[hit.TargetId] -= hit.Damage;
                break;
            case HealChange heal:
                _hitPoints[heal.TargetId] += heal.Heal;
                break;
            case ResurrectChange back:
                _hitPoints[back.TargetId] += back.HP;
                break;
        }

        foreach (var child in change.SubChanges) Read(child);
    }

    private void Enter(List<CreateCharacterData>? characters)
    {
        foreach (var character in characters ?? []) _hitPoints[character.CharacterId] = character.HP;
    }
}
