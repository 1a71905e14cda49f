/*
 * Splits one text at its line-break tags and gives each piece a row of its own, so the number of
 * rules follows from the text; each Init also sets the scroll position to zero.
 */
using Cowbell.Game.Pages.Arena;

namespace Cowbell.Game.Pages.Online;

/// <summary>The rules of live matches.</summary>
public sealed class OnlineBattleInfoPopUp : UIView
{
    private Column _txtContent = null!;
    private Scroll _scrollRect = null!;
    private Button _btnClose = null!;

    public override void Init()
    {
        _txtContent.Fill<ArenaRule, string>(DynamicTexts.GetText("OnlineBattle_Info").Split("<br>"), static (row, rule) => row.SetText(rule));
        _scrollRect.Position = 0;
    }

    protected override void Created()
    {
        base.Created();
        _btnClose.Tapped += RequestNavigateBack;
    }
}
