using Cowbell.Rules.Battle.Changes;

namespace Cowbell.Game.BattleAnimation;

/// <summary>Chooses changes by their kind: only those named, or all but those named.</summary>
public sealed class TypeQuery
{
    private readonly HashSet<ChangeType> _types;
    private readonly bool _inclusion;

    private TypeQuery(ReadOnlySpan<ChangeType> types, bool inclusion) => (_types, _inclusion) = ([.. types], inclusion);

    public static TypeQuery With(params ReadOnlySpan<ChangeType> types) => new(types, inclusion: true);

    public static TypeQuery WithNo(params ReadOnlySpan<ChangeType> types) => new(types, inclusion: false);

    public bool IsTargetType(Change change) => _types.Contains(change.Type) == _inclusion;
}
