namespace Cowbell.Game.App;

/// <summary>Which colour a notice's button has. What is lost for good has <see cref="Danger"/>, and the way out of it <see cref="Confirm"/>.</summary>
public enum NoticePopUpButtonType { Cancel = 0, Confirm = 1, Later = 2, Blue = 3, Danger = 4 }

/// <summary>
/// A question or a piece of news for the player, put together step by step. It is shown when those before it are answered.
/// </summary>
public sealed class Notice
{
    private readonly List<NoticeButton> _buttons = [];
    // Whoever waits for its end goes on when the button's own action has run, and knows what was answered.
    private readonly TaskCompletionSource _closed = new(TaskCreationOptions.RunContinuationsAsynchronously);

    internal Notice() { }

    public string? Title { get; private set; }

    public string? Content { get; private set; }

    public IReadOnlyList<NoticeButton> Buttons => _buttons;

    /// <summary>Whether it can be put away without an answer.</summary>
    public bool HasCloseButton { get; private set; }

    /// <summary>It comes before all others, and lies above a lost connection, too.</summary>
    public bool IsAboveAll { get; private set; }

    /// <summary>What a small question is about; it stands there, and a tap beside it means no.</summary>
    public Element? Thing { get; private set; }

    /// <summary>Done when it is gone, however that came.</summary>
    public Task Closed => _closed.Task;

    public Notice WithTitle(string text)
    {
        Title = text;
        return this;
    }

    public Notice WithContent(string text)
    {
        Content = text;
        return this;
    }

    /// <param name="disable">False for a button that leaves the notice open.</param>
    /// <param name="doing">What that button is busy with: while there is something, it says so and can't be pressed.</param>
    public Notice WithButton(string text, Action? onClick, NoticePopUpButtonType buttonType, bool disable = true, Func<string?>? doing = null)
    {
        _buttons.Add(new NoticeButton(text, onClick, buttonType, disable, doing));
        return this;
    }

    public Notice AboveAll()
    {
        IsAboveAll = true;
        return this;
    }

    public Notice Beside(Element thing)
    {
        Thing = thing;
        return this;
    }

    public Notice WithCloseButton()
    {
        HasCloseButton = true;
        return this;
    }

    /// <summary>Takes it away, shown or not yet. Its buttons do nothing any more.</summary>
    public void Close() => _closed.TrySetResult();

    internal void Press(NoticeButton button)
    {
        if (Closed.IsCompleted) return;
        if (button.Closes) Close();
        button.OnClick?.Invoke();
    }
}

public sealed record NoticeButton(string Text, Action? OnClick, NoticePopUpButtonType Type, bool Closes, Func<string?>? Doing = null);
