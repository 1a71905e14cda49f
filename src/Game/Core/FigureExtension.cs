namespace Cowbell.Game.Core;

/// <summary>Shows an animal as its definition says.</summary>
public static class FigureExtension
{
    /// <summary>In its own skin, or as a ghost where this build is too old to know its looks; false when it stood there already.</summary>
    public static bool SetCharacter(this Figure figure, CharacterData data)
    {
        var id = data.RequiresVisualUpdate ? CharacterData.FallbackVisualId : data.Id;
        if (figure.Character == id) return false;
        figure.Character = id;
        figure.Actor.SetSkin(data.VisualSkinName);
        return true;
    }
}
