/*
 * Lists the prizes for a tournament's places, one row for each band of places. The panel fills its
 * column, and each row writes its range and its rewards.
 */
using System.Globalization;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Blitz;

/// <summary>What the places of a tournament bring: some by their number, the others by their part of the list.</summary>
public sealed class BlitzRankingPanel : Component
{
    private Column _content = null!;

    public void Render(IReadOnlyList<BlitzRankingRewardDefinition>? bands) => _content.Fill<BlitzRankingItem, BlitzRankingRewardDefinition>(bands ?? [], static (item, band) => item.SetItemData(band));
}

public sealed class BlitzRankingItem : Component
{
    private SceneObject _rankLabel = null!, _percentLabel = null!;
    private Label _valueText = null!;
    private Row _rewardContent = null!;

    public void SetItemData(BlitzRankingRewardDefinition band)
    {
        // Each range type other than FixedRank is shown as a percentage.
        var isRank = band.RangeType == BlitzRankingRangeType.FixedRank;
        (_rankLabel.Shown, _percentLabel.Shown) = (isRank, !isRank);
        // A band of one place shows one number. FixedRank from 4 to 10 gives "4–10"; another type
        // from 10 to 25 gives "10–25%".
        var places = band.From == band.To ? $"{band.From:N0}" : string.Create(CultureInfo.InvariantCulture, $"{band.From:N0}–{band.To:N0}");
        _valueText.Text = isRank ? places : places + "%";
        _rewardContent.Fill<GameItemView, BankItem>(band.Rewards ?? [], static (item, reward) => item.SetItemData(reward));
    }
}
