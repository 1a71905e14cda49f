using System.Numerics;
using System.Text;
using Raylib_cs;

namespace Cowbell;

/// <summary>Turns what happens at the window into what happens on the stage.</summary>
internal sealed class WindowInput(Input input)
{
    private static readonly (KeyboardKey From, Key To)[] _keys =
    [
        (KeyboardKey.Escape, Key.Escape), (KeyboardKey.Enter, Key.Enter), (KeyboardKey.KpEnter, Key.Enter), (KeyboardKey.Backspace, Key.Backspace),
        (KeyboardKey.Delete, Key.Delete), (KeyboardKey.Left, Key.Left), (KeyboardKey.Right, Key.Right), (KeyboardKey.Up, Key.Up), (KeyboardKey.Down, Key.Down),
        (KeyboardKey.Home, Key.Home), (KeyboardKey.End, Key.End), (KeyboardKey.Tab, Key.Tab), (KeyboardKey.Space, Key.Space),
        (KeyboardKey.A, Key.A), (KeyboardKey.C, Key.C), (KeyboardKey.V, Key.V), (KeyboardKey.X, Key.X), (KeyboardKey.F5, Key.F5), (KeyboardKey.F11, Key.F11),
    ];

    private readonly WindowNews _news = new();
    private Vector2 _fineness = Vector2.One;
    private Vector2 _place = new(-1);
    private bool _inside, _something;

    /// <summary>Whether the player wanted to close the window.</summary>
    public bool Closing { get; private set; }

    /// <summary>Whether the window's size has changed since somebody set it back, even if it is the same again.</summary>
    public bool Resized { get; set; }

    /// <inheritdoc cref="WindowNews.Bared"/>
    public bool Bared
    {
        get => _news.Bared;
        set => _news.Bared = value;
    }

    /// <summary>
    /// Asks the window for news. Where they can't be had one by one, a click is forgotten that was pressed and released between two questions,
    /// so this is called more often than once a frame.
    /// </summary>
    /// <returns>Whether there are any.</returns>
    public bool Gather()
    {
        _something = false;
        for (var isFirst = true; _news.Next(isFirst); isFirst = false) Read();
        // Whoever is back already hasn't left: the focus may go and come at once.
        var here = Raylib.IsWindowFocused() && (Raylib.IsCursorOnScreen() || Raylib.IsMouseButtonDown(MouseButton.Left));
        if (_inside && !here) Tell(new InputEvent(InputKind.Leave, _place));
        _inside = here;
        return _something;
    }

    private void Read()
    {
        // On a Mac the mouse counts in points, and a fine screen has several pixels for each. The window may have moved to another one.
        if (OperatingSystem.IsMacOS()) _fineness = Raylib.GetWindowScaleDPI();
        // The window tells of it only until it is asked for news again.
        if (Raylib.WindowShouldClose()) Closing = true;
        if (Raylib.IsWindowResized()) Resized = true;
        var now = Raylib.GetMousePosition() * _fineness;
        if (now != _place) Add(InputKind.Move);
        _place = now;
        if (OperatingSystem.IsWindows())
            while (WindowsTaps.Next() is { } pressed) Add(pressed ? InputKind.Press : InputKind.Release);
        else
        {
            if (Raylib.IsMouseButtonPressed(MouseButton.Left)) Add(InputKind.Press);
            if (Raylib.IsMouseButtonReleased(MouseButton.Left)) Add(InputKind.Release);
        }
        if (Raylib.GetMouseWheelMove() is var turn and not 0) Add(InputKind.Wheel, turn);

        var control = Raylib.IsKeyDown(KeyboardKey.LeftControl) || Raylib.IsKeyDown(KeyboardKey.RightControl);
        var shift = Raylib.IsKeyDown(KeyboardKey.LeftShift) || Raylib.IsKeyDown(KeyboardKey.RightShift);
        // Keys are remembered even when they were let go meanwhile.
        for (var pressed = Raylib.GetKeyPressed(); pressed != 0; pressed = Raylib.GetKeyPressed())
            if (Array.Find(_keys, key => (int)key.From == pressed).To is var known and not Key.None) AddKey(InputKind.Key, known);
        foreach (var (from, to) in _keys)
        {
            if (Raylib.IsKeyPressedRepeat(from)) AddKey(InputKind.Key, to);
            if (Raylib.IsKeyReleased(from)) AddKey(InputKind.KeyUp, to);
        }
        for (var sign = Raylib.GetCharPressed(); sign != 0; sign = Raylib.GetCharPressed())
            Tell(new InputEvent(InputKind.Text, now, Text: new Rune(sign).ToString()));

        void AddKey(InputKind kind, Key key) => Tell(new InputEvent(kind, now, 0, key, control, shift));

        void Add(InputKind kind, float amount = 0) => Tell(new InputEvent(kind, now, amount));
    }

    private void Tell(InputEvent happening)
    {
        _something = true;
        input.Add(happening);
    }
}
