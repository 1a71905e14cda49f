/*
 * Draws one band of ranks with its prizes, marked when the player's rank lies in it. The pages of
 * rewards fill one row for each band and pass the same rank to all.
 */
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Arena;

/// <summary>Some places of the ladder and what they pay every day. The player's own stand out.</summary>
public sealed class ArenaRewardItem : Component
{
    private const int Crowns = 3;

    private Box _panel = null!;
    private Image _crown = null!;
    private Label _rank = null!;
    private Row _content = null!;

    public void SetItemData(ArenaRewardBand band, int ownRank)
    {
        var isOwn = band.From <= ownRank && ownRank <= band.To;
        _panel.Look = Stage.Views.Style.Looks[isOwn ? "own-rank" : "rank"];
        // The band's first place decides: a band from 2 to 3 gets crown-2, one that begins at 4
        // the laurel.
        _crown.Art = band.From <= Crowns ? new ArtName($"icons/marks/crown-{band.From}") : new ArtName("icons/marks/laurel");
        // A band of a single place is named by one number instead of a range.
        _rank.Text = band.From == band.To ? DynamicTexts.GetText("Arena_RewardRank").WithParams(ArenaUIUtility.Number(band.From))
            : DynamicTexts.GetText("Arena_RewardRanks").WithParams(ArenaUIUtility.Number(band.From), ArenaUIUtility.Number(band.To));
        _content.Fill<GameItemView, BankItem>(band.Rewards, static (item, prize) => item.SetItemData(prize));
    }
}
