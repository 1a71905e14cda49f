namespace Cowbell.Game.BattleView.Board;

/// <summary>What lies over what in a battle. All of it stays below the pages.</summary>
public enum BattleLayer
{
    Place = 0,
    Markers = 1,

    /// <summary>Fighters, sorted by the layer of their slot; a strike is drawn one or two above it.</summary>
    Fighters = 2,

    Bars = 3,
    Front = 4,
    Numbers = 5,
    Displays = 6,

    /// <summary>Dims the battle while somebody talks or explains.</summary>
    Highlight = 7,

    /// <summary>Whoever is lifted out of the dimmed battle.</summary>
    Raised = 8,
}

public static class BattleLayers
{
    /// <summary>Draws everything below an object in a layer, wherever it hangs.</summary>
    public static void PutOn(this SceneObject thing, BattleLayer layer, int order = 0) => thing.DrawOrder = new DrawOrder((int)layer, order);
}
