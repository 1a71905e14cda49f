namespace Cowbell.Game.App;

/// <summary>What lies over what. Whatever a battle sorts by layers of its own stays below all of these.</summary>
public enum UILayer { Pages = 1000, Hud = 1010, PopUps = 1020, Tutorial = 1025, Notices = 1030, Overlay = 1040, Splash = 1050 }

public static class UILayers
{
    /// <summary>Draws everything below an object in a layer, wherever it hangs.</summary>
    public static void PutOn(this Component component, UILayer layer, int order = 0) => component.Object.DrawOrder = new DrawOrder((int)layer, order);
}
