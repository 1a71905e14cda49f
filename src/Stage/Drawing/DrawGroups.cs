using System.Numerics;

namespace Cowbell;

/// <summary>A branch that is drawn apart from its parents, with what they hand down to it.</summary>
internal readonly record struct DrawGroup(DrawOrder Order, int Turn, SceneObject Branch, Matrix3x2 Matrix, float Alpha);

/// <summary>The branches of a scene in the order in which they are drawn; whoever looks for a tap goes backwards.</summary>
internal sealed class DrawGroups
{
    private readonly List<DrawGroup> _groups = [];

    public List<DrawGroup> Of(SceneObject root)
    {
        _groups.Clear();
        _groups.Add(new DrawGroup(default, 0, root, Matrix3x2.Identity, 1));
        Gather(root, root.Local, root.Opacity);
        _groups.Sort(static (a, b) => a.Order.CompareTo(b.Order) is var order and not 0 ? order : a.Turn.CompareTo(b.Turn));
        return _groups;
    }

    private void Gather(SceneObject branch, Matrix3x2 matrix, float alpha)
    {
        var children = branch.Children;
        for (var i = 0; i < children.Count; i++)
        {
            var child = children[i];
            if (!child.Active || child.Unseen || child.Opacity <= 0) continue;
            if (child.DrawOrder is { } order) _groups.Add(new DrawGroup(order, _groups.Count, child, matrix, alpha));
            if (child.Children.Count > 0) Gather(child, child.Local * matrix, alpha * child.Opacity);
        }
    }
}
