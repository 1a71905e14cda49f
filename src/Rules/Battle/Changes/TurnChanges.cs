using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Rules.Battle.Changes;

/// <summary>The turn passes to a character.</summary>
public sealed class SwitchTurnChange : Change
{
    public override ChangeType Type => ChangeType.SwitchTurn;
    public PlayerId TurnPlayerId { get; set; }
    public CharacterId TurnCharacterId { get; set; }

    /// <summary>Unix seconds. Shown where turns have an end; offline nothing waits for it.</summary>
    public long TurnEndTs { get; set; }

    public int[]? CardsMana { get; set; }

    /// <summary>The same cards' mana before this turn charged them.</summary>
    public int[]? PreviousCardsMana { get; set; }

    /// <summary>What the side has for its potion.</summary>
    public int ElixirMana { get; set; }

    public CharacterId[]? SelectableTargetIds { get; set; }

    /// <summary>Opponents that stand, and those of waves still to come.</summary>
    public int RemainingEnemies { get; set; }
}

/// <summary>Who acts next, as far as one can tell now.</summary>
public sealed class TurnsChange : Change
{
    public override ChangeType Type => ChangeType.Turns;
    public TurnData[]? Turns { get; set; }
    public CharacterId TargetedCharacterId { get; set; }
}

/// <summary>One coming turn. Its number stays the same until the turn comes.</summary>
public record struct TurnData(long TurnId, CharacterId CharacterId, PlayerId PlayerId);

/// <summary>Everybody's speed bar.</summary>
[Kept("The rules always tell everybody's speed at once.", nameof(UpdateSpeedData))]
public sealed class UpdateSpeedChange : Change
{
    public override ChangeType Type => ChangeType.UpdateSpeed;
    public SpeedData[]? CharacterSpeeds { get; set; }

    public void UpdateSpeedData(CharacterId characterId, int speed)
    {
        var others = (CharacterSpeeds ?? []).Where(entry => entry.CharacterId != characterId);
        CharacterSpeeds = [.. others, new SpeedData(characterId, speed)];
    }
}

/// <summary>One character's speed bar; at 1000 it is ready to act.</summary>
public record struct SpeedData(CharacterId CharacterId, int Speed);
