/*
 * Shows rewards that came together as one grid of tiles, and sends them off as a PrizeFlight when
 * the view closes.
 */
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
        var rewards = Aggregator.Aggregate(Data.Rewards);
        // Three rewards get three columns, eight get five and so a second row; an empty list still
        // gets one column.
        _rewardLayout.Columns = Math.Clamp(rewards.Count, 1, MostInRow);
        _rewardLayout.Fill<GameItemView, BankItem>(rewards, static (tile, reward) => tile.SetItemData(reward));
    }

    public override void RequestNavigateBack() => Actions.Run(Leave).Go();

    /// <summary>What he has seen goes to its counters.</summary>
    private async Task Leave()
    {
        // Made while the grid is still on screen, since it starts from there; it flies only if the
        // view really closed.
        using var flight = new PrizeFlight(_rewardLayout);
        if (await NavigationController.Instance.NavigateBackFrom(this)) flight.Start().Go();
    }

    protected override void Created() => _btnClose.Tapped += RequestNavigateBack;
}
