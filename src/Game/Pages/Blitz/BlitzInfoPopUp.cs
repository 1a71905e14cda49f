/*
 * Splits one text at its line-break marks and fills a BlitzRule row with each piece; two marks in
 * a row, or one at the end, give an empty row.
 */
namespace Cowbell.Game.Pages.Blitz;

/// <summary>The rules of the tournaments, one to a line.</summary>
public sealed class BlitzInfoPopUp : UIView
{
    private Column _txtContent = null!;
    private Button _btnClose = null!;

    public override void Init() => _txtContent.Fill<BlitzRule, string>(DynamicTexts.GetText("Blitz_Info_Content").Split("<br>"), static (item, rule) => item.SetText(rule));

    protected override void Created()
    {
        base.Created();
        _btnClose.Tapped += RequestNavigateBack;
    }
}

public sealed class BlitzRule : Component
{
    private Label _text = null!;

    public void SetText(string rule) => _text.Text = rule;
}
