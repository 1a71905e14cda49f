using System.Text;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle.Changes;

/// <summary>A status comes, changes or goes.</summary>
public sealed class StatusChange : Change
{
    public StatusChange() { }

    /// <summary>The status came or changed by a value.</summary>
    public StatusChange(CharacterId targetId, StatusType statusType, int value)
    {
        TargetId = targetId;
        StatusType = statusType;
        Value = value;
    }

    /// <summary>The status went.</summary>
    public StatusChange(CharacterId targetId, StatusType statusType) : this(targetId, statusType, 0) => RemoveStatus = true;

    public override ChangeType Type => ChangeType.Status;
    public CharacterId TargetId { get; set; }
    public StatusType StatusType { get; set; }
    public int Value { get; set; }
    public bool RemoveStatus { get; set; }

    /// <summary>All statuses of this kind that the character now holds.</summary>
    public StatusInstanceData[]? Entries { get; set; }

    public StatusChange WithEntries(BattleCharacter character)
    {
        Entries = character.DescribeStatuses(StatusType);
        return this;
    }

    protected override void AppendPrettyPrintInfo(StringBuilder text) =>
        text.Append($"Target: {TargetId}, StatusType: {StatusType}, Value: {Value}, RemoveStatus: {RemoveStatus}");
}
