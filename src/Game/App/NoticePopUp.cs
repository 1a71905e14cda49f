namespace Cowbell.Game.App;

/// <summary>Shows notices over everything else, one after the other: none is lost, and nobody waits for an answer that can't come.</summary>
public sealed class NoticePopUp : SceneSingleton<NoticePopUp>
{
    private static readonly Dictionary<NoticePopUpButtonType, string> _tones = new()
    {
        [NoticePopUpButtonType.Cancel] = "red", [NoticePopUpButtonType.Confirm] = "saffron",
        [NoticePopUpButtonType.Later] = "aubergine", [NoticePopUpButtonType.Blue] = "teal", [NoticePopUpButtonType.Danger] = "red",
    };

    /// <summary>A small question comes up where the player has just tapped: the second half of a double tap shall not answer it.</summary>
    private const double TimeToSee = 0.45;
    private const float SmallWidth = 476, SmallHeight = 236, SmallEdge = 24;
    private const byte SmallShade = 0x38, UsualShade = 0xA8;

    private readonly List<Notice> _notices = [];
    private Notice? _shown;
    private NoticeButton[] _answers = [];
    private Canvas _canvas = null!;
    private AnimatedPopUp _background = null!, _panel = null!;
    private SceneObject _titleHolder = null!;
    private SceneObject[] _doorman = null!;
    private Row _row = null!;
    private double _seen;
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
    /// <param name="thing">Where it is about a trifle: it is asked there, in passing.</param>
    public async Task<bool> Ask(string content, CancellationToken asker, Element? thing = null)
    {
        var isWanted = false;
        var notice = Confirmation(content, () => isWanted = true);
        if (thing is not null) notice.Beside(thing);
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
                if (!_panel.IsUnderAnimation && Clock.Real.Time >= _seen) _shown?.Press(_answers[place]);
            };
        }
        Element.Of(_background.Object)!.Tapped += () =>
        {
            if (_shown is { Thing: not null } && Clock.Real.Time >= _seen) RequestNavigateBack();
        };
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
            Buttons[i].Width = notice.Thing is not null ? 204 : _answers.Length > 2 ? 252 : 390;
            Buttons[i].Height = notice.Thing is not null ? 88 : 124;
        }
        Arrange(notice.Thing);
    }

    /// <summary>A small question leaves the page in the light, and has its yes where the thing was tapped.</summary>
    private void Arrange(Element? thing)
    {
        var isSmall = thing is not null;
        foreach (var part in _doorman) part.Shown = !isSmall;
        var panel = Element.Of(_panel.Object)!;
        (panel.Width, panel.Height) = isSmall ? (SmallWidth, SmallHeight) : (920, 470);
        (_contentText.Width, _contentText.Height, _contentText.Top) = isSmall ? (SmallWidth - 3 * SmallEdge, 96, SmallEdge) : (800, 212, 66);
        _row.Bottom = isSmall ? SmallEdge : 56;
        var shade = (Tint)Element.Of(_background.Object)!;
        shade.Color = shade.Color.WithAlpha(isSmall ? SmallShade : UsualShade);
        (panel.X, panel.Y, _seen) = (0, 0, 0);
        if (thing is null) return;
        _seen = Clock.Real.Time + TimeToSee;
        var place = _panel.Object.Parent!.FromScreen(thing.Object.ScreenPlace);
        (panel.X, panel.Y) = (place.X - SmallWidth / 4, place.Y - SmallHeight / 2 + SmallEdge + 44);
    }
}
