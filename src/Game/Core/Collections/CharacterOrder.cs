namespace Cowbell.Game.Core;

/// <summary>The order in which animals are listed: first those who can join now, then one's own by power, then the others by how near they are.</summary>
public static class CharacterOrder
{
    public static List<CharacterData> GetUserCharactersOrdered(this CharacterCollection characters) => [.. characters.GetUserCharacters().OrderByDescending(GetCharacterOrder)];

    public static double GetCharacterOrder(CharacterData character)
    {
        if (UserCharacterCollection.Instance.GetUserCharacterData(character.Id) is { } own) return CharacterUtility.CalculatePower(character, own) + 1;
        var shards = UserWallet.Instance.GetShard(character.ShardId);
        return shards < character.RequiredShard ? shards / (double)character.RequiredShard : double.MaxValue;
    }
}
