namespace Cowbell.Game.BattleView.Info;

/// <summary>A star that an animal has, or could have.</summary>
public sealed class CharacterStarItem : Component
{
    private static readonly ArtName _won = new("icons/currencies/Star"), _open = new("icons/currencies/StarEmpty");

    /// <summary>All stars that an animal can have; those that it has shine.</summary>
    public static void FillRow(Row row, CharacterData character, int reached) =>
        row.Fill<CharacterStarItem, int>(Enumerable.Range(0, character.RankUpgrades?.Count ?? 0), (star, index) => star.SetData(index < reached));

    public void SetData(bool active) => Object.Get<Image>()!.Art = active ? _won : _open;
}
