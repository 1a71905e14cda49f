namespace Cowbell.Game.Economy.Bank;

/// <summary>Gives the player the prizes of a chest, as far as that is the device's business.</summary>
[Kept("The server opens chests.", nameof(ApplyItem))]
public static class GameItemExtension
{
    public static void ApplyItem(this GameItem item)
    {
        switch (item)
        {
            case CharacterItem character when character.GetCharacterId() is { } id: UserCharacterCollection.Instance.AddCharacter(id, userInteracted: false); break;
            case CurrencyItem { Prize: { } prize }: IBankApi.Instance.Source(prize, offline: true).Go(); break;
        }
    }
}
