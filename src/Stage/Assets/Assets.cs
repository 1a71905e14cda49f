namespace Cowbell;

/// <summary>
/// Loads anything by type and address: pictures (<see cref="Sprite"/>), templates of objects (<see cref="ObjectTemplate"/>),
/// sounds (<see cref="Sound"/>) and texts (<see cref="string"/>) by itself, other types once somebody has said how with <see cref="Register{T}"/>.
/// </summary>
public sealed class Assets : SceneSingleton<Assets>
{
    private readonly Dictionary<Type, object> _kinds = [];
    private readonly Dictionary<(Type, string), object> _loads = [];

    public Assets()
    {
        Register(address => Task.FromResult<Sprite>(Pictures.Instance.Get(address)), sprite => sprite.Dispose());
        Register(address => Task.FromResult(new ObjectTemplate(Stage.Views, address)));
        Register(address => Task.FromResult(Sounds.Instance.Get(address[(address.IndexOf('/', StringComparison.Ordinal) + 1)..])));
        Register(address => ContentCatalog.Own.ReadText(address));
    }

    private sealed record Kind<T>(Func<string, Task<T>> Load, Action<T>? Discard);

    /// <summary>How many assets somebody holds.</summary>
    public int Held => _loads.Count;

    /// <summary>Says how assets of a type are loaded, and given up when nobody holds them any more.</summary>
    public void Register<T>(Func<string, Task<T>> load, Action<T>? discard = null) => _kinds[typeof(T)] = new Kind<T>(load, discard);

    /// <summary>Begins to load an asset, or joins those who already have it or wait for it.</summary>
    public AssetHandle<T> Load<T>(AssetReference<T> reference)
    {
        if (!reference.RuntimeKeyIsValid())
            throw new ArgumentException($"Expected the address of a {typeof(T).Name}, found '{reference.RuntimeKey}'.");
        var key = (typeof(T), reference.RuntimeKey!);
        if (_loads.TryGetValue(key, out var known))
            return new AssetHandle<T>((AssetLoad<T>)known);
        var kind = _kinds.GetValueOrDefault(typeof(T)) as Kind<T>
            ?? throw new InvalidOperationException($"Nobody has said how a {typeof(T).Name} is loaded, and '{reference.RuntimeKey}' is one.");
        var load = new AssetLoad<T>(kind.Discard, gone =>
        {
            if (_loads.GetValueOrDefault(key) == gone)
                _loads.Remove(key);
        });
        _loads.Add(key, load);
        var handle = new AssetHandle<T>(load);
        load.Run(() => kind.Load(reference.RuntimeKey!)).Go();
        return handle;
    }
}
