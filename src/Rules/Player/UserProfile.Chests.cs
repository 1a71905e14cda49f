namespace Cowbell.Rules.Player;

/// <summary>The chests that the player holds, each under an id of its own.</summary>
public sealed partial class UserProfile
{
    /// <summary>Once, however often the server tells of it: whoever asks again may have it already.</summary>
    public ChestData? AddChest(UserChestData? userChest)
    {
        if (userChest is null) return null;
        Chests ??= [];
        if (!Chests.Exists(chest => chest.Id == userChest.Id)) Chests.Add(userChest);
        return GetChest(userChest);
    }

    /// <summary>What is in a chest. One that the loaded catalogue no longer knows is thrown away; none is while the catalogue is missing.</summary>
    public ChestData? GetChest(UserChestData userChest)
    {
        if (userChest.IsDynamic) return new ChestData { Id = userChest.Id, Rarity = userChest.Rarity };

        var catalogue = ChestCollection.Instance;
        if (userChest.ChestIds?.Exists(id => catalogue.GetChest(id) is not null) == true)
            return catalogue.GetCombinedChest(userChest.Id, userChest.ChestIds);
        if (catalogue.Chests is { Count: > 0 }) Chests?.Remove(userChest);
        return null;
    }

    public ChestData? GetChest(string dynamicId) => GetUserChest(dynamicId) is { } userChest ? GetChest(userChest) : null;
    public UserChestData? GetUserChest(string dynamicId) => Chests?.Find(chest => chest.Id == dynamicId);
    public bool IsUserChestExists(string dynamicId) => GetUserChest(dynamicId) is not null;
    public bool RemoveChest(string dynamicId) => GetUserChest(dynamicId) is { } userChest && Chests!.Remove(userChest);
    public bool IsChestExists(string chestId) => Chests?.Exists(chest => chest.ContainsChest(chestId)) == true;
    public ChestData? GetFirstChest() => Chests is { Count: > 0 } ? GetChest(Chests[0]) : null;
}
