namespace Cowbell.Game.Pages.Parts;

/// <summary>The pictures of gear, and of the frames that an animal's portrait gets for it.</summary>
public static class GearArt
{
    public static ImageAsset? Icon(GearData? gear) => gear?.Icon;

    /// <summary>The frame around a gear's own picture; its colour and steps tell how good it is.</summary>
    public static ImageAsset? Frame(GearData? gear) => gear is null ? null : GearCollection.Instance.FindGearFrame(gear.Level);

    /// <summary>The frame around an animal at a gear tier; null beyond the last.</summary>
    /// <param name="gearLevel">Counted from 0.</param>
    public static ArtName? Portrait(int gearLevel) => ContentCollections.Instance.GetAvatarFrameData(gearLevel) is { } frame ? new ArtName(frame.ItemIcon) : null;
}
