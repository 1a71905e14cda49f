namespace Cowbell.Game.Pages.Arena;

/// <summary>The ladder's rules. The champion holds them up.</summary>
public sealed class ArenaInfoPopUp : UIView
{
    private Button _btnClose = null!;
    private Column _content = null!;

    /// <summary>Each line of the text is a rule, and each of its sentences a line.</summary>
    public override void Init() => _content.Fill<ArenaRule, string>(DynamicTexts.GetText("Arena_Rules").Split("<br>"), static (row, rule) => row.SetText(rule.Replace(". ", ".<br>", StringComparison.Ordinal)));

    protected override void Created()
    {
        base.Created();
        _btnClose.Tapped += RequestNavigateBack;
    }
}

/// <summary>One rule.</summary>
public sealed class ArenaRule : Component
{
    private Label _text = null!;

    public void SetText(string text) => _text.Text = text;
}
