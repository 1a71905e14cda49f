using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Requests;

namespace Cowbell.Rules.Battle;

// The potion that a side carries. Whoever has the turn throws it, and plays his card all the same.
public sealed partial class BattleLogic
{
    /// <summary>Uses the side's potion. Then the turn goes on, as far as somebody is left to act and to be aimed at.</summary>
    public LogicResult UseElixir(UseElixirDTO input)
    {
        using var scope = Enter();
        if (Battle.ActiveCharacter is not { } active || active.Owner.Id != input.CasterId || IsBattleFinished()) return Refuse(input.CasterId, "NotYourTurnError");
        var side = active.Owner;
        if (side.Elixir is not { } elixir || !side.CanUseElixir) return Refuse(side.Id, "NotEnoughManaError");

        Battle.SetActionTime();
        side.UseElixir();
        var root = new PlayElixirChange
        {
            ElixirId = elixir.Id,
            CasterId = side.Id,
            TargetId = (elixir.Scope == ElixirScope.Player ? side : Battle.GetNextPlayer(side)).Id,
            RemainingMana = side.ElixirMana,
        };
        PlayAbilities(active, null, elixir.Abilities, root);
        Battle.UpdateMoveNumber(isValidAction: true);
        ResolveDrains(root);

        var result = new LogicResult(root, Battle.ActionNo);
        CheckIsGameFinished(result);
        if (!result.IsFinished) GoOn(active, result);
        return result;
    }

    /// <summary>Whether a side that plays by itself uses its potion now: one that heals waits until half of somebody's health is gone.</summary>
    public static bool IsTimeForElixir(BattlePlayer side) => side is { CanUseElixir: true, Elixir.Type: var type }
        && (type != ElixirType.Healer || side.Characters.Exists(static one => !one.IsDead() && one.HP * 2 < one.Stats.Health));

    private void GoOn(BattleCharacter active, LogicResult result)
    {
        var turn = new SwitchTurnChange();
        var aim = ChooseTarget(turn, active, null);
        if (!HasMove(turn, active))
        {
            Battle.UseTurn(active);
            SwitchTurn(result);
            return;
        }
        Battle.PrepareTurnCharacters(TurnRandom, TurnsPreviewCount - 1, active);
        result.Root!.Add(aim is null ? null : new SelectTargetChange { CasterId = aim.CasterId, TargetId = aim.TargetId, RequiresTargetUpdate = aim.RequiresTargetUpdate, PlayableCards = aim.PlayableCards });
        result.Root.Add(Battle.GenerateTurnsChange(TurnsPreviewCount));
    }
}
