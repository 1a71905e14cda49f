using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Results;

/// <summary>The chest among the prizes of a level.</summary>
public sealed class ChestPrizeItem : Component
{
    private Image _icon = null!;

    public RewardRevealItem Reveal => Object.Get<RewardRevealItem>()!;

    public void Show(ChestData chest)
    {
        _icon.Art = new ArtName(chest.Rarity switch
        {
            ChestRarity.Epic => "places/objects/chest-turquoise-closed",
            ChestRarity.Elixir => "places/objects/chest-copper-closed",
            _ => "places/objects/chest-wood-closed",
        });
        Object.Shown = true;
    }
}
