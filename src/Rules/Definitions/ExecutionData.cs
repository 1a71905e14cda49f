/*
 * Describes when an ability happens, as one small class for each kind. The converter named on the
 * base class turns the kind found in JSON into the matching object through Create, whose
 * properties can then be filled. A new kind therefore needs an enum value, a subclass that returns
 * it as Type, and a branch in Create.
 */
using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

public enum ExecutionType { Immediate = 0, Delayed = 1 }

/// <summary>When an ability happens: at once, or some turns later.</summary>
[JsonConverter(typeof(ExecutionConverter))]
public abstract class ExecutionData
{
    public abstract ExecutionType Type { get; }
}

[Kept("Written into files: there it says which kind this is.", nameof(Type))]
public sealed class ImmediateExecution : ExecutionData
{
    public override ExecutionType Type => ExecutionType.Immediate;
}

[Kept("Written into files: there it says which kind this is.", nameof(Type))]
public sealed class DelayedExecution : ExecutionData
{
    public override ExecutionType Type => ExecutionType.Delayed;

    /// <summary>Battle turns to wait, everybody's counted.</summary>
    public int DelayTurn { get; set; }
}

public sealed class ExecutionConverter : KindConverter<ExecutionData, ExecutionType>
{
    protected override string MemberName => "Execution";

    /// <summary>
    /// Kind 1 gives a DelayedExecution; a kind without a branch throws instead of passing for an
    /// immediate one.
    /// </summary>
    protected override ExecutionData Create(ExecutionType kind) => kind switch
    {
        ExecutionType.Immediate => new ImmediateExecution(),
        ExecutionType.Delayed => new DelayedExecution(),
        _ => throw new ArgumentOutOfRangeException(nameof(kind), kind, "No execution has this kind."),
    };
}
