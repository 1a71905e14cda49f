using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Rules.Battle.Changes;

/// <summary>What a card would do if it were played; previews of the same target are summed up.</summary>
public sealed class PreviewCardChange : Change
{
    public override ChangeType Type => ChangeType.PreviewCard;
    public CharacterId TargetId { get; set; }

    public override void AddRange(IEnumerable<Change>? changes)
    {
        if (changes is null) return;
        // Only what stood here before is summed up: two effects of one ability stay two previews.
        var before = GetSubChangesOfType<PreviewChange>(recursive: false).ToList();
        foreach (var change in changes)
        {
            var match = change is PreviewChange preview
                ? before.Find(other => other.Target == preview.Target && other.IsRandom == preview.IsRandom)
                : null;
            if (match is null) Add(change);
            else if (((PreviewChange)change).Effect == EffectType.Resurrect) match.SetValue((PreviewChange)change);
            else match.AddValue((PreviewChange)change);
        }
    }
}

/// <summary>What a card would do to one character.</summary>
public sealed class PreviewChange : Change
{
    public override ChangeType Type => ChangeType.Preview;
    public CharacterId Target { get; set; }
    public EffectType? Effect { get; set; }
    public int Value { get; set; }
    public bool IsRandom { get; set; }

    public void SetValue(PreviewChange other)
    {
        Effect = other.Effect;
        Value = other.Value;
        IsRandom = other.IsRandom;
    }

    /// <summary>Equal effects add up; of two different ones, the larger stays with what is left of it.</summary>
    public void AddValue(PreviewChange other)
    {
        if (Effect == other.Effect)
        {
            Value += other.Value;
        }
        else if (other.Value < Value)
        {
            Value -= other.Value;
        }
        else
        {
            Value = other.Value - Value;
            Effect = other.Effect;
        }
    }
}
