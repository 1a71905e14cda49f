/*
 * Shows one hero by whether the player has a record of him: with one, the row of stars for his
 * rank, without one, a grey head and the slider of shards.
 */
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Campaign;

/// <summary>A hero who may come along: his stars, or how many shards of him there are.</summary>
public sealed class CharacterItem : Component
{
    private Image _imgIcon = null!;
    private Label _txtName = null!, _txtProgress = null!;
    private Row _starLayout = null!;
    private Slider _progressSlider = null!;

    public void SetItemData(CharacterData character)
    {
        // Null means that he isn't owned. Stars and slider are both set from it on every call, so
        // the item can be filled again with another hero.
        var own = UserCharacterCollection.Instance.GetUserCharacterData(character.Id);
        (_imgIcon.Art, _imgIcon.Grey) = (character.HeadArtLoader, own is null);
        _txtName.Text = character.Name;
        _starLayout.Object.Shown = own is not null;
        _progressSlider.Object.Shown = own is null;
        if (own is not null) CharacterStarItem.FillRow(_starLayout, character, own.RankLevel);
        else ShardProgress.Of(character, owned: null).Show(_txtProgress, _progressSlider);
    }
}
