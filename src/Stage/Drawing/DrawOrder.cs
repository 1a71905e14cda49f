namespace Cowbell;

/// <summary>
/// Where a branch of the scene is drawn among all others, whatever its parents are: by layer, then order, then from far to near,
/// then as it stands in the tree.
/// </summary>
public readonly record struct DrawOrder(int Layer, int Order = 0, float Depth = 0)
{
    public int CompareTo(DrawOrder other)
    {
        var byLayer = Layer.CompareTo(other.Layer);
        if (byLayer != 0) return byLayer;
        var byOrder = Order.CompareTo(other.Order);
        return byOrder != 0 ? byOrder : other.Depth.CompareTo(Depth);
    }
}
