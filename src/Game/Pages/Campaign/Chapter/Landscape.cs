using System.Numerics;
using SkiaSharp;

namespace Cowbell.Game.Pages.Campaign.Chapter;

/// <summary>The land behind a chapter's levels. What lies far away moves less than what is near.</summary>
public sealed class Landscape : Component
{
    /// <summary>How far the ground goes to each side.</summary>
    private const float BackgroundPanDistance = 100;

    /// <summary>As wide as it is painted.</summary>
    private const float PaintedWidth = 2400;

    private static readonly (string Group, float Drift)[] _layers = [("sky", 0.1f), ("far", 0.3f), ("land", 1), ("front", 1.15f)];

    private readonly List<(Prop Prop, float Drift)> _props = [], _last = [];
    private bool _shown;

    /// <summary>The drawing, such as `story/map-village`.</summary>
    public string Art
    {
        set
        {
            _last.AddRange(_props);
            _props.Clear();
            foreach (var (group, drift) in _layers)
                if (PictureIndex.Default.Has($"{value}/{group}"))
                    _props.Add((new SceneObject(group, Object) { Opacity = 0 }.Add(new Prop { Art = $"{value}/{group}", Pivot = new SKPoint(960, 540) }), drift));
            foreach (var (prop, _) in _props) prop.Prepare();
            _shown = false;
            Pan();
        }
    }

    /// <summary>How much of the way along the levels lies behind one, 0 to 1.</summary>
    public float Share
    {
        get;
        set
        {
            field = value;
            Pan();
        }
    }

    protected override void LateUpdate()
    {
        // On a wide screen no edge may come into sight when it moves.
        Object.Scale = new Vector2(Math.Max(1, (Element.Of(Object)!.Size.X + 2 * BackgroundPanDistance * _layers[^1].Drift) / PaintedWidth));
        if (!_shown && _props.TrueForAll(static layer => layer.Prop.Sprite is Picture { Ready: true })) Appear();
    }

    /// <summary>The layers come together, and the land before stays until they are painted.</summary>
    private void Appear()
    {
        _shown = true;
        foreach (var (prop, _) in _props) prop.Object.Opacity = 1;
        foreach (var (prop, _) in _last) prop.Object.Destroy();
        _last.Clear();
    }

    private void Pan()
    {
        foreach (var (prop, drift) in _props) prop.Object.Position = new Vector2((2 * Share - 1) * BackgroundPanDistance * drift, 0);
    }
}
