using System.Runtime.Serialization;
using Newtonsoft.Json;

namespace Cowbell.Rules.Battle.Changes;

/// <summary>
/// Something that happened in a battle, with everything that it caused below it, in order. The rules make these trees,
/// live matches send them, and the battle's screen plays them.
/// </summary>
[JsonConverter(typeof(ChangeConverter))]
[Kept("A view that leaves a battle ends what plays by its own lifetime.", nameof(CancelTree), nameof(ForceCancelTree))]
[Kept("A tree that is read joins itself.", nameof(RestoreParents))]
public abstract partial class Change : IDisposable
{
    // Most changes cause nothing more, so the list is made with the first child.
    private List<Change>? _subChanges;

    public abstract ChangeType Type { get; }

    /// <summary>Seconds that the screen waits before it shows this.</summary>
    public float Delay { get; set; }

    /// <summary>Frames that the screen waits after that.</summary>
    public int DelayFrame { get; set; }

    [JsonIgnore] public Change? Parent { get; private set; }

    [JsonIgnore] public IReadOnlyList<Change> SubChanges => _subChanges ?? (IReadOnlyList<Change>)[];

    [JsonProperty(nameof(SubChanges))]
    private List<Change>? WrittenSubChanges
    {
        get => _subChanges ?? [];
        set => _subChanges = value;
    }

    public void Add(Change? change)
    {
        if (change is null) return;
        if (change.Parent is { } parent)
            throw new InvalidOperationException($"Change already has parent. Parent: {parent.GetType().FullName}");
        change.Parent = this;
        (_subChanges ??= []).Add(change);
    }

    public virtual void AddRange(IEnumerable<Change>? changes)
    {
        if (changes is null) return;
        foreach (var change in changes) Add(change);
    }

    public void Remove(Change change)
    {
        if (change.Parent != this) return;
        _subChanges!.Remove(change);
        change.Parent = null;
    }

    public Change GetRoot()
    {
        var root = this;
        while (root.Parent is { } parent) root = parent;
        return root;
    }

    public void RestoreParents()
    {
        foreach (var child in SubChanges)
        {
            if (child is null) continue;
            child.Parent = this;
            child.RestoreParents();
        }
    }

    /// <summary>Everything below: first the children, then what each of them has below itself.</summary>
    public IEnumerable<Change> GetAllSubChanges()
    {
        foreach (var child in SubChanges) yield return child;
        foreach (var child in SubChanges)
            foreach (var below in child.GetAllSubChanges())
                yield return below;
    }

    /// <summary>The children of one kind, and then, if asked, those below each child.</summary>
    public IEnumerable<T> GetSubChangesOfType<T>(bool recursive) where T : Change
    {
        foreach (var child in SubChanges)
            if (child is T found) yield return found;
        if (!recursive) yield break;
        foreach (var child in SubChanges)
            foreach (var below in child.GetSubChangesOfType<T>(true))
                yield return below;
    }

    // The children were read before; each knows its parent as soon as the parent is complete.
    [OnDeserialized]
    private void AfterReading(StreamingContext context)
    {
        foreach (var child in SubChanges)
            if (child is not null) child.Parent = this;
    }
}
