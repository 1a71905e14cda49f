using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Gifts;

/// <summary>What was won with several things at once, summed up.</summary>
public sealed class RewardPopUp : UIView<RewardPopUpData>
{
    private const int MostInRow = 5;

    private Label _txtTitle = null!, _txtDescription = null!;
    private Grid _rewardLayout = null!;
    private Button _btnClose = null!;

    public override void Init()
    {
        (_txtTitle.Text, _txtDescription.Text) = (Data.Title, Data.Description);
        _rewardLayout.Columns = Math.Clamp(Data.Rewards.Count, 1, MostInRow);
        _rewardLayout.Fill<GameItemView, BankItem>(Data.Rewards, static (tile, reward) => tile.SetItemData(reward));
    }

    protected override void Created() => _btnClose.Tapped += RequestNavigateBack;
}
