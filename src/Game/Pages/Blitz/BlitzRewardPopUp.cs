using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Bank;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Orbs;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Blitz;

/// <summary>What the player's place in a tournament has brought. The server has paid it already.</summary>
public sealed class BlitzRewardPopUp : UIView<BlitzRankingRewardNotification>
{
    private Button _btnClose = null!;
    private Label _txtSubtitle = null!;
    private Column _infoLayout = null!;

    public override void Init()
    {
        _txtSubtitle.Text = Data.Message?.Text ?? "";
        _infoLayout.Fill<PrizeItem, BankItem>(Data.Rewards.Where(static reward => reward is not null), static (item, reward) => item.SetItemData(reward));
    }

    public override void RequestNavigateBack() => Actions.Run(Close).Go();

    protected override void Created()
    {
        base.Created();
        _btnClose.Tapped += RequestNavigateBack;
    }

    /// <summary>He goes when he has it, and sees it fly to its counter; until then he can try again.</summary>
    private async Task Close()
    {
        using var flight = new PrizeFlight(_infoLayout, [.. Data.Rewards.OfType<BankItem>()]);
        if (!(await NetworkCaller.Invoke(RewardBankUtility.SyncWalletAsync, CallType.ForceCancel, Showing)).IsSuccessful || !await NavigationController.Instance.NavigateBackFrom(this)) return;
        flight.Start().Go();
        LevelUpController.ShowLevelUpPopUp();
    }
}
