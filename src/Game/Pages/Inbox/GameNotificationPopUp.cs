using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Bank;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Game.Pages.Orbs;

namespace Cowbell.Game.Pages.Inbox;

/// <summary>A notice from the server: news, a page to look at, or something that the player was given.</summary>
public sealed class GameNotificationPopUp : UIView<GameNotificationData>
{
    private Button _btnClose = null!, _btnLink = null!;
    private Label _txtMessage = null!;
    private SceneObject _scrollRect = null!;
    private Column _infoLayout = null!;

    public override void Init()
    {
        var notice = Data;
        _txtMessage.Text = notice.Message?.Text ?? "";
        var gifts = notice.Type == GameNotificationKind.ResourceReceived ? notice.Rewards ?? [] : [];
        _scrollRect.Shown = gifts.Count > 0;
        _infoLayout.Fill<PrizeItem, BankItem>(gifts, static (item, gift) => item.SetItemData(gift));
        _btnLink.Object.Shown = notice.Type == GameNotificationKind.LinkedNews && WebLink.IsValid(notice.Url);
        _btnLink.Text = notice.ButtonText?.Text ?? "";
        // The next step stands out.
        if (_btnLink.Object.Shown) _btnClose.Tone = Stage.Views.Style.Tones["aubergine"];
    }

    public override void RequestNavigateBack() => Actions.Run(Leave).Go();

    protected override void Created()
    {
        _btnClose.Tapped += RequestNavigateBack;
        _btnLink.Tapped += () => WebPageIntent.Open(Data.Url);
    }

    /// <summary>What he was given is in the server's wallet only; he goes when he has it.</summary>
    private async Task Leave()
    {
        var isGift = Data.Type == GameNotificationKind.ResourceReceived;
        if (isGift && !(await NetworkCaller.Invoke(RewardBankUtility.SyncWalletAsync, CallType.ForceCancel, Showing)).IsSuccessful) return;
        if (await NavigationController.Instance.NavigateBackFrom(this) && isGift) LevelUpController.ShowLevelUpPopUp();
    }
}
