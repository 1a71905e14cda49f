namespace Cowbell.Game.App;

/// <summary>A question or a piece of news over everything else.</summary>
public sealed class NoticePopUp : Component
{
    private SceneObject _panel = null!, _titleHolder = null!, _contentHolder = null!;
    private Label _titleText = null!, _contentText = null!;
    private Button _closeButton = null!;

    /// <summary>The places for buttons, the first at the right.</summary>
    public IReadOnlyList<Button> Buttons { get; private set; } = null!;

    /// <summary>Shows a text with a title or without; what has no answer yet has no button.</summary>
    public void Show(string? title, string content, params (string Text, string Tone)[] answers)
    {
        _titleHolder.Shown = title != null;
        _titleText.Text = title ?? "";
        _contentHolder.Shown = true;
        _contentText.Text = content;
        for (var i = 0; i < Buttons.Count; i++)
        {
            Buttons[i].Object.Shown = i < answers.Length;
            if (i >= answers.Length) continue;
            Buttons[i].Text = answers[i].Text;
            Buttons[i].Tone = Stage.Views.Style.Tones[answers[i].Tone];
        }
        _panel.Shown = true;
    }

    protected override void Created() => _closeButton.Tapped += () => _panel.Shown = false;
}
