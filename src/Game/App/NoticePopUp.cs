namespace Cowbell.Game.App;

/// <summary>Shows notices over everything else, one after the other: none is lost, and nobody waits for an answer that can't come.</summary>
public sealed class NoticePopUp : SceneSingleton<NoticePopUp>
{
    private static readonly Dictionary<NoticePopUpButtonType, string> _tones = new()
    {
        [NoticePopUpButtonType.Cancel] = "red", [NoticePopUpButtonType.Confirm] = "saffron",
        [NoticePopUpButtonType.Later] = "aubergine", [NoticePopUpButtonType.Blue] = "teal", [NoticePopUpButtonType.Danger] = "red",
    };

    private readonly List<Notice> _notices = [];
    private Notice? _shown;
    private NoticeButton[] _answers = [];
    private Canvas _canvas = null!;
    private AnimatedPopUp _background = null!, _panel = null!;
    private SceneObject _titleHolder = null!;
    private Label _titleText = null!, _contentText = null!;
    private Button _closeButton = null!;

    /// <summary>The places for buttons, from the left.</summary>
    public IReadOnlyList<Button> Buttons { get; private set; } = null!;

    /// <summary>Whether the player has something to answer.</summary>
    public bool IsActive => _notices.Exists(static notice => !notice.Closed.IsCompleted);

    /// <inheritdoc cref="Notice.IsAboveAll"/>
    public bool IsAboveAll => _notices.Exists(static notice => notice.IsAboveAll && !notice.Closed.IsCompleted);

    /// <summary>Begins a notice; the steps on it say what it is.</summary>
    public Notice NewPopUp()
    {
        var notice = new Notice();
        _notices.Add(notice);
        return notice;
    }

    /// <summary>Asks yes or no.</summary>
    public Notice Confirmation(string content, Action? onConfirm, Action? onNotConfirm = null, string? confirmText = null, string? cancelText = null) =>
        ImportantConfirmation(null, content, onConfirm, onNotConfirm: onNotConfirm, confirmText: confirmText, cancelText: cancelText);

    /// <summary>Asks yes or no, and waits for the answer.</summary>
    /// <param name="asker">With his end the question is gone, and the wait is cancelled.</param>
    public async Task<bool> Ask(string content, CancellationToken asker)
    {
        var isWanted = false;
        var notice = Confirmation(content, () => isWanted = true);
        await using var _ = asker.Register(notice.Close);
        await notice.Closed;
        asker.ThrowIfCancellationRequested();
        return isWanted;
    }

    /// <inheritdoc cref="Confirmation"/>
    public Notice ImportantConfirmation(string? title, string content, Action? onConfirm, NoticePopUpButtonType confirmButtonType = NoticePopUpButtonType.Confirm,
        Action? onNotConfirm = null, NoticePopUpButtonType cancelButtonType = NoticePopUpButtonType.Cancel, string? confirmText = null, string? cancelText = null)
    {
        var notice = NewPopUp().WithContent(content)
            .WithButton(Or(cancelText, DynamicTexts.GetText("No")), onNotConfirm, cancelButtonType)
            .WithButton(Or(confirmText, DynamicTexts.GetText("Yes")), onConfirm, confirmButtonType);
        return title is null ? notice : notice.WithTitle(title);

        static string Or(string? text, string usual) => string.IsNullOrEmpty(text) ? usual : text;
    }

    /// <summary>Takes all notices away: the game begins anew.</summary>
    public void CloseAll()
    {
        foreach (var notice in _notices) notice.Close();
    }

    /// <summary>Back means no: it closes what can be closed, and presses the button that refuses. News that asks nothing is read.</summary>
    public void RequestNavigateBack()
    {
        if (_shown is not { } notice) return;
        if (notice.Buttons.FirstOrDefault(button => button.Type is NoticePopUpButtonType.Cancel or NoticePopUpButtonType.Later) is { } refusal) notice.Press(refusal);
        else if (notice.HasCloseButton || notice.Buttons is [{ Closes: true, OnClick: null }]) notice.Close();
    }

    protected override void Created()
    {
        _canvas.PutOn(UILayer.Notices);
        _closeButton.Tapped += () => _shown?.Close();
        for (var i = 0; i < Buttons.Count; i++)
        {
            var place = i;
            Buttons[i].Tapped += () =>
            {
                if (!_panel.IsUnderAnimation) _shown?.Press(_answers[place]);
            };
        }
    }

    protected override void Update()
    {
        for (var i = 0; i < _answers.Length; i++)
        {
            if (_answers[i].Doing is not { } ask) continue;
            var doing = ask();
            (Buttons[i].Text, Buttons[i].Usable) = (doing ?? _answers[i].Text, doing is null);
        }
    }

    // Not before whoever made it has said all that is on it.
    protected override void LateUpdate()
    {
        _notices.RemoveAll(static notice => notice.Closed.IsCompleted);
        var next = _notices.Find(static notice => notice.IsAboveAll) ?? _notices.FirstOrDefault();
        if (next == _shown) return;
        if (_shown != null)
        {
            // It goes before the next one comes: a second tap shall not answer a question that nobody has read.
            _shown = null;
            Sounds.Instance.Play("popup-close");
            _panel.Disable().Go();
            if (next is null) _background.Disable().Go();
        }
        else if (!_panel.Object.Active)
        {
            _shown = next;
            Fill(next!);
            Sounds.Instance.Play("popup");
            _background.Enable().Go();
            _panel.Enable().Go();
        }
    }

    private void Fill(Notice notice)
    {
        _canvas.PutOn(notice.IsAboveAll ? UILayer.Overlay : UILayer.Notices, notice.IsAboveAll ? -1 : 0);
        _titleHolder.Shown = notice.Title != null;
        _titleText.Text = notice.Title ?? "";
        _contentText.Text = notice.Content ?? "";
        _closeButton.Object.Shown = notice.HasCloseButton;
        // To agree is always at the right, whoever asks.
        _answers = [.. notice.Buttons.OrderBy(static button => button.Type == NoticePopUpButtonType.Confirm)];
        for (var i = 0; i < Buttons.Count; i++)
        {
            Buttons[i].Object.Shown = i < _answers.Length;
            if (i >= _answers.Length) continue;
            (Buttons[i].Text, Buttons[i].Usable) = (_answers[i].Text, true);
            Buttons[i].Tone = Stage.Views.Style.Tones[_tones[_answers[i].Type]];
            Buttons[i].Width = _answers.Length > 2 ? 252 : 390;
        }
    }
}
