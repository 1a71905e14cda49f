namespace Cowbell;

/// <summary>
/// What a component shows: a picture of the game by its address, or one from outside. The latter stays its giver's;
/// the component draws from a handle of its own.
/// </summary>
internal struct HeldSprite
{
    private static readonly string[] _written = ["/title", "+title", "kit/icon-auto", "kit/icon-check", "kit/icon-tasks", "roster/_tickObj.2.1"];

    private Sprite? _given, _own;

    /// <summary>Of the game's picture; null where there is none, or one from outside.</summary>
    public string? Address { get; private set; }

    /// <summary>Letters, ticks and the sign for playing have one right way round, also where a page is mirrored.</summary>
    public bool IsWritten { get; private set; }

    public void Show(string? address)
    {
        if (Address == address && _given is null) return;
        Show((Sprite?)null);
        Address = address;
        IsWritten = address is not null && (address.StartsWith("icons/marks/tick", StringComparison.Ordinal) || Array.Exists(_written, end => address.EndsWith(end, StringComparison.Ordinal)));
    }

    public void Show(Sprite? given)
    {
        // What it shows already may be its own, and would be given back.
        if (given is not null && (given == _given || given == _own)) return;
        Release();
        (_given, Address, IsWritten) = (given, null, false);
    }

    /// <summary>What was given, else the game's picture.</summary>
    public Sprite? Sprite(float zoom = 0) => _given ?? Own(zoom);

    /// <summary>What to draw from, made when it is first asked for.</summary>
    /// <param name="zoom">As in <see cref="Pictures.Get"/>.</param>
    public Sprite? Own(float zoom = 0) => _own ??= _given?.Another() ?? (Address is null ? null : Pictures.Instance.Get(Address, zoom));

    public void Release()
    {
        _own?.Dispose();
        _own = null;
    }
}
