using Cowbell.Game.Net;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Services.ABTests;

/// <summary>What one group of players gets.</summary>
/// <param name="IsDefault">It gets what everybody gets.</param>
public sealed record ABTestGroupData<T>(ABTestGroup Group, bool IsDefault, T? Data) where T : class;

/// <summary>A value that a running trial gives the player's group. A template names the trial and the values: `ImageTest.Test="NewFrame" ImageTest.B="kit/star"`.</summary>
[Kept("No trial runs that needs data of its own.", nameof(ResolveData))]
public abstract class ABTestData<T> : Component where T : class
{
    private readonly List<ABTestGroupData<T>> _testGroups = [];

    public string Test { get; set; } = "";

    /// <summary>The first entry for a group counts.</summary>
    public IReadOnlyList<ABTestGroupData<T>> TestGroups => _testGroups;

    public void Add(ABTestGroupData<T> group) => _testGroups.Add(group);

    /// <summary>Null where nothing is tried, or not with this player.</summary>
    public T? ResolveData()
    {
        if (Test.Length == 0 || !ABTestCollection.Instance.IsTestActive(Test) || GameServerManager.TryGetInstance?.UserMetadata is not { } player) return null;
        return _testGroups.Find(group => group.Group == player.ABTestGroup) is { IsDefault: false } own ? own.Data : null;
    }

    public T ResolveData(T defaultValue) => ResolveData() ?? defaultValue;
}

/// <summary>Changes something on the object that carries it, once, when it is made.</summary>
public abstract class ABTest<TData> : ABTestData<TData> where TData : class
{
    protected abstract void ExecuteTask(TData data);

    protected override void Created()
    {
        if (ResolveData() is { } data) ExecuteTask(data);
    }
}
