namespace Cowbell.Game.Pages.Online;

/// <summary>The rules of live matches.</summary>
public sealed class OnlineBattleInfoPopUp : UIView
{
    private Label _txtContent = null!;
    private Scroll _scrollRect = null!;
    private Button _btnClose = null!;

    public override void Init()
    {
        _txtContent.Text = DynamicTexts.GetText("OnlineBattle_Info");
        _scrollRect.Position = 0;
    }

    protected override void Created()
    {
        base.Created();
        _btnClose.Tapped += RequestNavigateBack;
    }
}
