namespace Cowbell.Game.Pages.Parts;

/// <summary>One of the six things that an animal wears at its gear tier, as far as the player has it.</summary>
/// <param name="Gear">What belongs there; null when there is no further tier.</param>
/// <param name="IsAtHand">It lies there, or can be made now.</param>
/// <param name="Price">Coins that it takes to make it; null where it needn't or can't be made.</param>
/// <param name="IsTooEarly">The animal's level is still too low for it.</param>
public sealed record GearSlot(GearData? Gear, bool IsWorn, bool IsAtHand, bool IsTooEarly, int? Price = null)
{
    public static IEnumerable<GearSlot> AllOf(CharacterData character, CharacterDynamicData owned) => Enumerable.Range(0, 6).Select(index => Of(character, owned, index));

    /// <param name="index">From 0 to 5.</param>
    public static GearSlot Of(CharacterData character, CharacterDynamicData owned, int index)
    {
        if (character.GetGearUpgrade(owned.GearLevel)?.GetCharacterGearData(index) is not { } slot || GearCollection.Instance.FindGearData(slot.GearId) is not { } gear)
            return new GearSlot(null, false, false, false);
        var isWorn = owned.IsGearEquipped(index);
        var isTooEarly = owned.XPLevel + 1 < slot.UnlockLevel;
        if (isWorn || UserWallet.Instance[gear.Id] >= 1) return new GearSlot(gear, isWorn, !isWorn, isTooEarly);
        var (canCraft, price) = GearCollection.Instance.CanCraftGear(gear.Id, 1);
        return new GearSlot(gear, false, canCraft, isTooEarly, canCraft ? price : null);
    }
}
