namespace Cowbell;

/// <summary>
/// Base of everything that a stage has exactly one of. <see cref="Instance"/> finds it or makes it;
/// a second one says so in the log and takes itself away.
/// </summary>
public class SceneSingleton<T> : Component where T : SceneSingleton<T>, new()
{
    private static readonly int _slot = Singles.NextSlot();
    private bool _woken;

    /// <summary>The living one, found or made.</summary>
    public static T Instance => TryGetInstance ?? new SceneObject(typeof(T).Name, Stage.Current.Root).Add<T>();

    /// <summary>The living one, or null; never makes any.</summary>
    public static T? TryGetInstance
    {
        get
        {
            var stage = Stage.Current;
            var known = stage.Single<T>(_slot);
            if (known.Alive()) return known;
            // Some are asked for in every frame and never made.
            if (stage.IsMissing(_slot)) return null;
            var found = stage.Root.Below<T>(inactiveToo: false);
            stage.SetSingle(_slot, found, isMissing: found is null);
            return found;
        }
    }

    /// <summary>Names the instance where there is none yet.</summary>
    protected static void SetInstance(T newInstance)
    {
        if (!Stage.Current.Single<T>(_slot).Alive()) Stage.Current.SetSingle(_slot, newInstance);
    }

    /// <summary>Forgets the instance without destroying it; the next access looks again.</summary>
    protected static void ResetSingleton() => Stage.Current.SetSingle(_slot, null);

    /// <summary>The first time it is switched on decides which one stays.</summary>
    protected override void Enabled()
    {
        if (_woken) return;
        _woken = true;
        var found = TryGetInstance;
        if (found.Alive() && found != this)
        {
            Stage.Log("Destroy Here: " + Object.Name);
            Object.Destroy();
            return;
        }
        Stage.SetSingle(_slot, this);
    }

    /// <summary>Only the holder empties the place: a new page is made before the old one goes.</summary>
    protected override void Destroyed()
    {
        if (Stage.Single<T>(_slot) == this) Stage.SetSingle(_slot, null);
    }
}

/// <summary>Numbers the kinds of single instances, so that a stage finds each by index.</summary>
internal static class Singles
{
    private static int _slots;

    public static int NextSlot() => Interlocked.Increment(ref _slots) - 1;
}
