using Cowbell.Game.App.Audio;
using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Orbs;
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Inbox;

/// <summary>What one or more letters have brought, all together.</summary>
public sealed class InboxRewardPopUp : UIView<List<InboxMessageData>>
{
    private readonly AudioPlayer _openSFX = new(new SoundName("chest-open"));
    private Button _btnClose = null!;
    private Label _txtTitle = null!;
    private Column _infoLayout = null!;

    public override void Init()
    {
        _infoLayout.Fill<PrizeItem, BankItem>(Aggregator.Aggregate(Data.SelectMany(letter => letter.Resources ?? [])), static (item, prize) => item.SetItemData(prize, UserWallet.Instance[prize.Id!] is var all && all >= prize.Value ? all : null));
        // What was given to him without his doing he has had since then.
        if (Data.TrueForAll(static letter => letter.Kind == InboxMessageKind.RewardReceipt)) _txtTitle.Text = DynamicTexts.GetText("Inbox_Had");
        _openSFX.Play();
        foreach (var letter in Data.Where(letter => letter.ReadAt == 0)) InboxController.Instance.MarkReadAsync(letter.Id!).Go();
    }

    /// <summary>Whatever was won may bring a new level or a new friend.</summary>
    public override void RequestNavigateBack() => Actions.Run(Leave).Go();

    protected override void Created() => _btnClose.Tapped += RequestNavigateBack;

    private async Task Leave()
    {
        if (await NavigationController.Instance.NavigateBackFrom(this)) LevelUpController.ShowLevelUpPopUp();
    }
}
