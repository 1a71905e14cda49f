using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Campaign;

/// <summary>The headman looks for the key, and tells what opens a tale or a stage.</summary>
public sealed class CampaignLockedPopUp : UIView<CampaignLockedPopUpData>
{
    private Label _txtTitle = null!, _txtDesc = null!;
    private Button _btnClose = null!;

    public override void Init()
    {
        _txtTitle.Text = Data.Source == CampaignLockSource.Event ? DynamicTexts.GetText("CampaignLocked_StageTitle") : DynamicTexts.GetText("CampaignLocked_ChapterTitle");
        _txtDesc.Text = Data.IsPreview ? DynamicTexts.GetText("PreviewCampaignLock") : Data.Locks.Describe().Trim();
    }

    protected override void Created() => _btnClose.Tapped += RequestNavigateBack;
}
