/*
 * Lists the rewards it is given, one line each, and plays a sound for bulk openings that is faded
 * out when the view is disabled.
 */
using Cowbell.Game.App.Audio;

namespace Cowbell.Game.Pages.Orbs;

/// <summary>What came out of an orb, or of many.</summary>
public sealed class OrbRewardPopUp : UIView<OrbRewardPopUpData>
{
    private const double RevealFade = 0.04;

    private Button _btnClose = null!;
    private Scroll _scrollRect = null!;
    private Column _infoLayout = null!;
    private PlayingSound _revealHandle;

    public Button CloseButton => _btnClose;

    public override void Init()
    {
        var data = Data;
        _infoLayout.Fill<PrizeItem, BankItem>(data.Rewards, static (item, reward) => item.SetItemData(reward));
        _scrollRect.Position = 0;
        if (data.IsBulkOpening) _revealHandle = AudioManager.Instance.Play(AudioType.OrbBulkReveal);
    }

    public override void Disable()
    {
        // Also reached after a single opening, when the handle is still the default or one left
        // from an earlier bulk showing.
        _revealHandle.Stop(RevealFade);
        base.Disable();
    }

    protected override void Created() => _btnClose.Runs(ClosePopUp, Actions);

    private async Task ClosePopUp()
    {
        // Read before the await, so a change of Callback during navigation can't swap who is told;
        // nobody is told if navigating back returns false.
        var told = Callback;
        if (await NavigationController.Instance.NavigateBackFrom(this)) told?.Invoke(null);
    }
}
