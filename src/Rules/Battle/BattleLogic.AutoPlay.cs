using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

// What the game's own player needs. It chooses outside the rules and sends the same requests as a person.
public sealed partial class BattleLogic
{
    /// <summary>Whoever has more of his health than this share needs no healing yet. A shield is of use to everybody who is hurt.</summary>
    private const float NeedsHealing = 0.75f;

    public void SetAutoPlay(PlayerId playerId, bool isAutoPlay) => Battle.FindPlayer(playerId)?.SetAutoPlay(isAutoPlay);

    public CharacterId? GetSelectedTarget(PlayerId playerId) => Battle.FindPlayer(playerId)?.TargetedCharacter?.Id;

    /// <summary>The running turn as it stands now, if it is this side's.</summary>
    public SwitchTurnChange? GetBotTurn(PlayerId playerId) =>
        Battle.ActiveCharacter is { } active && active.Owner.Id == playerId && !IsBattleFinished() ? AnnounceTurn(active).Turn : null;

    /// <summary>Gives up an automatic side's turn when it has no card for anybody; null when it has one.</summary>
    public LogicResult? EndUnplayableBotTurn(PlayerId playerId, CharacterId casterId)
    {
        if (Battle.ActiveCharacter is not { } active || active.Id != casterId || !active.Owner.IsAutomatic) return null;
        return GetBotTurn(playerId) is { } turn && !HasMove(turn, active) ? PassTurn(active) : null;
    }

    /// <summary>Moves an automatic side on that has stopped answering. Whoever shows the battle measures how long.</summary>
    public LogicResult? EndStalledBotTurn()
    {
        if (Battle.ActionNo == 0 || Battle.ActiveCharacter is not { } active || !active.Owner.IsAutomatic || IsBattleFinished()) return null;
        LogManager.LogError($"Bot Lock Detects, Force Switch Turn: {Battle.ActionNo} {Battle.LastActionTime}");
        return PassTurn(active);
    }

    /// <summary>Gives a turn up because a record says so; null when it isn't this one's.</summary>
    public LogicResult? RepeatPass(CharacterId casterId) => Battle.ActiveCharacter is { } active && active.Id == casterId && !IsBattleFinished() ? PassTurn(active) : null;

    /// <summary>
    /// Whoever plays for a person takes the last of these cards. So one that would be thrown away doesn't stand there:
    /// help for somebody who needs none, or a great blow where a small one is enough.
    /// </summary>
    private void PutWorthwhileLast(Span<CardId> playable, BattleCharacter target)
    {
        // Whom a card reaches depends on the aim, and until it is played that is still the last card's.
        var selected = TargetCharacter;
        TargetCharacter = target;
        for (var i = playable.Length - 1; i >= 0; i--)
        {
            var card = Battle.FindCard(playable[i])!;
            if (IsWasted(card) || (i > 0 && IsOverkill(card, playable[..i], target))) continue;
            playable[(i + 1)..].CopyTo(playable[i..]);
            playable[^1] = card.Id;
            break;
        }
        TargetCharacter = selected;
    }

    /// <summary>It only helps its own side, and nobody there needs it.</summary>
    private bool IsWasted(Card card)
    {
        if (card.Data.Reaches(isOwn: false, card.Level)) return false;
        foreach (var ability in (card.GetAbilityChains() ?? []).SelectMany(static chain => chain.Abilities))
        {
            if (ability.Effects.Any(static effect => effect.Type is not (EffectType.Anger or EffectType.Heal or EffectType.Resurrect))
                || ability.Statuses.Any(static status => status.Type is not (StatusType.Shield or StatusType.Regeneration or StatusType.MinorRegeneration))) return false;
            if (!ability.Gives) continue;
            foreach (var one in FindReached(card.Owner, ability, out _))
                if (one.IsDead() ? ability.Effects.Any(effect => effect.Preview(card.Owner, card, one) is not null) : one.HP < (ability.Statuses.Length > 0 ? 1 : NeedsHealing) * one.Stats.Health) return false;
        }
        return true;
    }

    /// <summary>It does nothing but strike one who falls by a cheaper card, too.</summary>
    private bool IsOverkill(Card card, ReadOnlySpan<CardId> others, BattleCharacter target)
    {
        if (card.Data.Reaches(isOwn: true, card.Level) || ForetellDamage(card, target) is null) return false;
        foreach (var ability in (card.GetAbilityChains() ?? []).SelectMany(static chain => chain.Abilities))
            if (ability.Effects.Any(static effect => effect is EffectDamage) && FindReached(card.Owner, ability, out _).Exists(one => one != target)) return false;
        foreach (var id in others)
            if (Battle.FindCard(id)! is var other && other.RequiredMana < card.RequiredMana && ForetellDamage(other, target) >= target.HP) return true;
        return false;
    }

    private LogicResult PassTurn(BattleCharacter active)
    {
        using var scope = Enter();
        Battle.UseTurn(active);
        var result = new LogicResult(null, Battle.ActionNo);
        SwitchTurn(result);
        return result;
    }
}
