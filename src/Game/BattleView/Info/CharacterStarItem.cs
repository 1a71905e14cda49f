namespace Cowbell.Game.BattleView.Info;

/// <summary>A star that an animal has, or could have.</summary>
public sealed class CharacterStarItem : Component
{
    private static readonly ArtName _won = new("icons/currencies/Star"), _open = new("icons/currencies/StarEmpty");

    public void SetData(bool active) => Object.Get<Image>()!.Art = active ? _won : _open;
}
