using Cowbell.Rules.Wire;

namespace Cowbell.Rules.Player;

/// <summary>The portraits and frames in which a player may be seen: one's own well-equipped animals, and frames that he has bought or won.</summary>
public static class Cosmetics
{
    private const int UsualGearTier = 5;

    /// <summary>The equipment that makes an animal sit for its portrait, counted from 1.</summary>
    public static int RequiredGearTier => Assets.RequiredGearTier < 1 ? UsualGearTier : Assets.RequiredGearTier;

    private static AvatarAssetCollection Assets => AvatarAssetCollection.Instance;

    public static bool HasPortrait(UserCharacterCollection animals, string id) => id == Assets.DefaultImage
        || CharacterCollection.Instance.GetCharacter(id) is { IsBotOnly: false } && animals.GetUserCharacterData(id) is { } own && own.GearLevel + 1 >= RequiredGearTier;

    public static bool HasFrame(IWallet wallet, string id) => id == Assets.DefaultFrame || Assets.FindFrame(id) is not null && wallet[id] > 0;

    /// <summary>Null for a frame that isn't sold, or that he has.</summary>
    public static Deal? CanBuyFrame(IWallet wallet, string? id) =>
        Assets.FindFrame(id) is { CanBuy: true, Cost.Length: > 0 } frame && !HasFrame(wallet, frame.Id) ? new Deal(wallet, frame.Cost) : null;

    /// <summary>All that there is, with what of it is his.</summary>
    public static ProfileCosmeticsResponse Of(UserCharacterCollection animals, IWallet wallet, UserAvatarData? avatar) => new()
    {
        Avatar = new UserAvatarData { CharacterId = Or(avatar?.CharacterId, Assets.DefaultImage), FrameId = Or(avatar?.FrameId, Assets.DefaultFrame) },
        RequiredGearTier = RequiredGearTier,
        Images = [.. CharacterCollection.Instance.GetUserCharacters().Select(animal => new ProfileCosmeticData
        {
            Id = animal.Id, CharacterId = animal.Id, RequiredGearTier = RequiredGearTier, IsOwned = HasPortrait(animals, animal.Id),
        })],
        Frames = [.. Assets.Frames.Select(frame => new ProfileCosmeticData { Id = frame.Id, CanBuy = frame.CanBuy, Cost = frame.Cost, IsOwned = HasFrame(wallet, frame.Id) })],
    };

    private static string Or(string? chosen, string? usual) => string.IsNullOrEmpty(chosen) ? usual ?? "" : chosen;
}
