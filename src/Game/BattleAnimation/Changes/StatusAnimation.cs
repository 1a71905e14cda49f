using Cowbell.Game.BattleAnimation.Cards;
using Cowbell.Game.BattleView;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleAnimation.Changes;

/// <summary>A status comes, changes or goes. One that comes shows at a glance whether it is good for him.</summary>
public sealed class StatusAnimation : AnimationHandler<StatusChange>
{
    private const string Shield = "guard";

    public override ChangeType Type => ChangeType.Status;

    protected override async Task Show(GameplayView view, StatusChange change)
    {
        var character = await FindCharacter(view, change.TargetId, change);
        if (IsOutdated(change)) return;
        character.SetStatus(change);
        if (view.IsRestoringOnlineSnapshot) CardMotions.Default.ShowLasting(character, change.StatusType, change.Entries?.Length ?? 0);
        if (!Comes(change)) return;
        var look = LookOf(change.StatusType);
        // Two shields at once would be one thick one.
        var first = change.Parent?.SubChanges.OfType<StatusChange>().FirstOrDefault(other => other.TargetId == change.TargetId && Comes(other) && LookOf(other.StatusType) == look);
        if (first is not null && first != change) return;
        // Whoever strikes isn't hidden behind what he wins by it.
        var strikes = character.Acts && ComesOfBlow(change);
        character.Show(look.Effect != Shield ? look.Effect : strikes ? null : character.Guard ?? Shield, look.Sound);
        if (look.Effect == Shield) character.Guard = null;
        // A shield is seen, and whoever is struck has a number there.
        else if (look.Effect != null && change.Parent?.SubChanges.Any(other => other is DamageChange { IsDodged: false } hit && hit.TargetId == change.TargetId) != true)
        {
            character.ShowSign(change.StatusType);
            // Of several the card tells.
            if (change.Parent?.SubChanges.Any(other => other is StatusChange also && also.TargetId != change.TargetId) != true && StatusCollection.GetMetadata(change.StatusType) is { Hidden: false, Title: var title })
                character.ShowToast(title, isAlone: change.Parent?.SubChanges.Any(other => other is HealChange cure && cure.TargetId == change.TargetId) != true);
        }
    }

    // What is stolen hangs below what has gone.
    private static bool ComesOfBlow(StatusChange change)
    {
        var above = change.Parent;
        while (above is StatusChange or DamageChange) above = above.Parent;
        return above?.SubChanges.Any(static other => other is DamageChange) == true;
    }

    // Whoever strikes back takes his time: what has become of his readiness since then, such as a theft, is seen already.
    private static bool IsOutdated(StatusChange change)
    {
        if (change.Parent is not CounterAttackChange) return false;
        for (Change below = change; below.Parent is { } above; below = above)
            foreach (var later in above.SubChanges.SkipWhile(one => one != below).Skip(1))
                if ((later is StatusChange next && IsSeen(next)) || later.GetSubChangesOfType<StatusChange>(recursive: true).Any(IsSeen)) return true;
        return false;

        bool IsSeen(StatusChange next) => next.TargetId == change.TargetId && next.StatusType == change.StatusType && next.Status is PlayStatus.Playing or PlayStatus.Completed;
    }

    // Some have no strength that could grow; whoever lays them on somebody stands above them.
    private static bool Comes(StatusChange change) => !change.RemoveStatus && (change.Value > 0 || change.Parent is PlayCardChange or DelayedPlayCardChange);

    private static (string? Effect, string? Sound) LookOf(StatusType type) => type switch
    {
        StatusType.Shield or StatusType.DefenseUp or StatusType.MinorDefenseUp or StatusType.Deflect or StatusType.MinorDeflect or StatusType.Taunt => (Shield, "shield"),
        StatusType.Stun or StatusType.Confused or StatusType.LockTarget => ("daze", "stun"),
        // Stars would say that he can't act at all.
        StatusType.LockCard => ("sparkle", "stun"),
        StatusType.Regeneration or StatusType.MinorRegeneration => ("healing", "heal"),
        StatusType.None or StatusType.Assist or StatusType.Trap or StatusType.Sacrifice => (null, null),
        _ => type.ToStatusData().EffectType switch
        {
            StatusEffectType.Positive => ("strengthen", "strengthen"),
            StatusEffectType.Negative => ("weaken", "weaken"),
            _ => (null, null),
        },
    };
}
