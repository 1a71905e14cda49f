namespace Cowbell;

/// <summary>How pages get into a screen that is higher than they are.</summary>
public enum MatchMode
{
    /// <summary>All of a page is seen, between two bars.</summary>
    Expand = 1,

    /// <summary>A page fills the screen and is narrower for it: for those that can be moved sideways.</summary>
    Shrink = 2,
}

/// <summary>The size of the picture that the player sees, in pixels.</summary>
public sealed class Screen
{
    public int Width { get; private set; } = 1920;

    public int Height { get; private set; } = 1080;

    /// <summary>As the page on top wants it; all that lies over a page goes with it.</summary>
    public MatchMode MatchMode
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Changed?.Invoke();
        }
    } = MatchMode.Expand;

    /// <summary>Whether it fills the whole monitor; the window follows.</summary>
    public bool IsFull
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Changed?.Invoke();
        }
    }

    /// <summary>Told when the size has changed.</summary>
    public event Action? Changed;

    /// <summary>Told when the player has come back to a window that he had put away.</summary>
    public event Action? Returned;

    /// <summary>Put away: the game goes on, but nobody sees it.</summary>
    public bool Hidden
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (!value) Returned?.Invoke();
        }
    }

    /// <summary>Whether the player looks at the game, and not at another window.</summary>
    public bool Watched { get; set; } = true;

    public void Resize(int width, int height)
    {
        if ((width, height) == (Width, Height) || width <= 0 || height <= 0) return;
        (Width, Height) = (width, height);
        Changed?.Invoke();
    }
}
