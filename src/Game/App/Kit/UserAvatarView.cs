namespace Cowbell.Game.App.Kit;

/// <summary>A player's chosen animal in his chosen frame.</summary>
public sealed class UserAvatarView : Component
{
    private Image _characterLoader = null!, _frameLoader = null!;

    /// <summary>Without an avatar it shows the one that everybody begins with.</summary>
    public void SetItemData(UserAvatarData? avatar)
    {
        var usual = AvatarAssetCollection.Instance;
        _characterLoader.Art = Known($"characters/{Or(avatar?.CharacterId, usual.DefaultImage)}/head");
        _frameLoader.Art = Known($"icons/avatars/{Or(avatar?.FrameId, usual.DefaultFrame)}");
    }

    private static string? Or(string? chosen, string? usual) => string.IsNullOrEmpty(chosen) ? usual : chosen;

    private static ArtName? Known(string address) => PictureIndex.Default.Has(address) ? new ArtName(address) : null;
}
