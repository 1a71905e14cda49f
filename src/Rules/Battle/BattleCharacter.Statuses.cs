using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

// The statuses that a character holds: how they come, add up, wear off and go.
public sealed partial class BattleCharacter
{
    private readonly List<Status> _statuses = [];
    private int _nextStatusId;

    /// <summary>In the order in which they came.</summary>
    public IReadOnlyList<Status> Statuses => _statuses;

    public int AllocateStatusId() => ++_nextStatusId;

    public bool HasStatus(StatusType type, StatusScope scope = StatusScope.Character)
    {
        foreach (var status in _statuses)
            if (Counts(status, type, scope)) return true;
        return false;
    }

    /// <summary>The status of a kind that covers a scope. Several are shown as one with their values together.</summary>
    public Status? GetStatus(StatusType type, StatusScope scope)
    {
        Status? first = null;
        var count = 0;
        foreach (var status in _statuses)
        {
            if (!Counts(status, type, scope)) continue;
            first ??= status;
            count++;
        }

        return count < 2 ? first : first!.CloneWithValue(GetStatusValue(type, scope));
    }

    public int GetStatusValue(StatusType type, StatusScope scope = StatusScope.Character)
    {
        var value = 0;
        var isFirst = true;
        foreach (var status in _statuses)
        {
            if (!Counts(status, type, scope)) continue;
            value = isFirst ? status.Value : status.Data.IsCumulative ? value + status.Value : Math.Max(value, status.Value);
            isFirst = false;
        }

        return value;
    }

    public Card[] GetCardsWithScope(StatusScope scope) =>
        Array.FindAll(Cards, card => scope.Contains(card.GetCardStatusScope()));

    /// <summary>The bleedings and regenerations, which act on everybody's turn.</summary>
    public void GetTickingStatuses(List<Status> ticking)
    {
        ticking.Clear();
        foreach (var status in _statuses)
            if (status.Data is StatusBleeding or StatusRegeneration) ticking.Add(status);
    }

    /// <summary>The trap that this character has laid under a card.</summary>
    public Status? FindTrap(CardId cardId)
    {
        foreach (var status in _statuses)
            if (status.Payload?.TrappedCards.Contains(cardId) == true) return status;
        return null;
    }

    /// <summary>All statuses of a kind as the screen shows them.</summary>
    public StatusInstanceData[] DescribeStatuses(StatusType type)
    {
        var count = 0;
        foreach (var status in _statuses)
            if (status.Data.Type == type) count++;
        if (count == 0) return [];

        var entries = new StatusInstanceData[count];
        count = 0;
        foreach (var status in _statuses)
            if (status.Data.Type == type) entries[count++] = new StatusInstanceData(status);
        return entries;
    }

    /// <summary>Gives the character a status, or adds to the one that it has; false when it takes none.</summary>
    public bool AddStatus(
        BattleLogic logic, BattleCharacter caster, Card? card, StatusData data, int value,
        int? remainingTurns = null, bool refreshDuration = false, bool ignoreProtection = false)
    {
        if (IsDead() || (!ignoreProtection && IsProtectedFrom(data.EffectType))) return false;

        var charged = data as StatusChargedData;
        if (charged is not null) value = charged.ClampStacks(value);
        var existing = _statuses.Find(status => status.Data.Type == data.Type && status.Data.Scope == data.Scope);
        if (existing is null || data.AllowMultiple)
        {
            var status = new Status(caster, card, this, data, value, logic.GetStatusPayload(caster, data));
            if (remainingTurns is { } turns) status.RemainTurn = turns;
            _statuses.Add(status);
            return true;
        }

        if (charged is not null) existing.Value += value;
        else if (StatusRules.ExtendsDuration(data.Type)) existing.RemainTurn += remainingTurns ?? data.TurnCount;
        else if (existing.Data.IsCumulative) existing.Value += value;
        else existing.Value = Math.Max(existing.Value, value);

        if (StatusRules.ExtendsDuration(data.Type)) return true;
        // Whichever of the two would last longer tells the end.
        var atLeast = remainingTurns ?? data.TurnCount;
        var wears = existing.Data.Duration == StatusDuration.Temporary;
        if (refreshDuration || (data.Duration == StatusDuration.Persistent && (wears || remainingTurns is not null))) existing.SetDuration(data, atLeast);
        else if (wears) existing.RemainTurn = Math.Max(existing.RemainTurn, atLeast);
        // How many there can be tells the one that stays.
        if (existing.Data is StatusChargedData kept) existing.Value = kept.ClampStacks(existing.Value);
        return true;
    }

    /// <summary>Uses a status once; the last use takes it away.</summary>
    public StatusChange? ConsumeStatus(Status status)
    {
        if (status.Data is StatusChargedData)
        {
            if (status.Value <= 1) return RemoveStatus(status);
            status.Value--;
            return new StatusChange(Id, status.Data.Type, -1).WithEntries(this);
        }

        return status.Data.Duration == StatusDuration.Persistent && !status.ConsumeUse()
            ? new StatusChange(Id, status.Data.Type, 0).WithEntries(this)
            : RemoveStatus(status);
    }

    public StatusChange? RemoveStatus(Status status)
    {
        if (!_statuses.Remove(status)) return null;
        var change = new StatusChange(Id, status.Data.Type).WithEntries(this);
        if (status.Data.Type == StatusType.LockCard) AddUnlockedCards(change, status.Data.Scope);
        return change;
    }

    /// <summary>Takes one turn from the temporary statuses that wear off now; by force, takes all statuses.</summary>
    public void RemoveTemporaryStatus(bool force, StatusExpiryTiming timing, List<Change> changes)
    {
        for (var i = _statuses.Count - 1; i >= 0; i--)
        {
            var status = _statuses[i];
            if (!force && (status.Data.Duration != StatusDuration.Temporary || status.Data.ExpiryTiming != timing)) continue;
            status.RemainTurn--;
            changes.Add(status.RemainTurn < 1 || force
                ? RemoveStatus(status)!
                : new StatusChange(Id, status.Data.Type, 0).WithEntries(this));
        }
    }

    /// <summary>Under a change that takes a lock away: the cards that no other lock holds.</summary>
    private void AddUnlockedCards(StatusChange change, StatusScope scope)
    {
        foreach (var card in GetCardsWithScope(scope))
            if (!HasStatus(StatusType.LockCard, card.GetCardStatusScope())) change.Add(new LockCardChange(card.Id, false));
    }

    private bool IsProtectedFrom(StatusEffectType effectType) => effectType switch
    {
        StatusEffectType.Positive => _statuses.Exists(static status => status.Data.Type == StatusType.Disrupted),
        StatusEffectType.Negative => _statuses.Exists(static status => status.Data.Type == StatusType.Immunity),
        _ => false,
    };

    // The statuses of the fallen sleep, all but those that outlive them.
    private bool Counts(Status status, StatusType type, StatusScope scope) =>
        status.Data.Type == type && status.Data.Scope.Contains(scope) && (!IsDead() || status.Data.WorkIfCasterDead);
}
