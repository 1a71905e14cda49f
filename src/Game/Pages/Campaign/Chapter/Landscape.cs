using System.Numerics;
using SkiaSharp;

namespace Cowbell.Game.Pages.Campaign.Chapter;

/// <summary>The land behind a chapter's levels. It goes with their way, so that each level has a place of its own; what lies far away moves less.</summary>
public sealed class Landscape : Component
{
    /// <summary>What is painted: the way begins at its right end. Beyond the left one, most of which the panel hides, it goes on as in a mirror.</summary>
    private const float Left = -240, Right = 2160, Middle = 540;

    private static readonly (string Group, float Drift)[] _layers = [("sky", 0.1f), ("far", 0.3f), ("land", 1), ("front", 1.15f)];

    private readonly List<(SceneObject Object, float Drift)> _shown = [], _last = [];
    private readonly List<Prop> _props = [];
    private bool _appeared;

    /// <summary>The drawing, such as `story/map-village`.</summary>
    public string Art
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            _last.AddRange(_shown);
            _shown.Clear();
            _props.Clear();
            foreach (var (group, drift) in _layers)
                if (PictureIndex.Default.Has($"{value}/{group}"))
                {
                    var layer = new SceneObject(group, Object) { Opacity = 0 };
                    Paint(layer, $"{value}/{group}");
                    if (drift == 1)
                        foreach (var landmark in ContentCollections.Instance.Landmarks.GetValueOrDefault(value) ?? []) Put(layer, landmark);
                    _shown.Add((layer, drift));
                }
            _appeared = false;
        }
    } = "";

    /// <summary>How far the levels have been moved from the first one on, in units.</summary>
    public float Way { get; set; }

    protected override void LateUpdate()
    {
        Move(_shown);
        Move(_last);
        if (!_appeared && _props.TrueForAll(static prop => prop.Sprite is Picture { Ready: true })) Appear();
    }

    private void Move(List<(SceneObject Object, float Drift)> layers)
    {
        var edge = Element.Of(Object)!.Size.X / 2;
        foreach (var (layer, drift) in layers) layer.Position = new Vector2(edge - Right + Way * drift, -Middle);
    }

    /// <summary>All of it comes together, and the land before stays until it is painted.</summary>
    private void Appear()
    {
        _appeared = true;
        foreach (var (layer, _) in _shown) layer.Opacity = 1;
        foreach (var (layer, _) in _last) layer.Destroy();
        _last.Clear();
    }

    private void Paint(SceneObject layer, string art)
    {
        Add(new SceneObject("mirrored", layer) { Position = new Vector2(2 * Left, 0), Scale = new Vector2(-1, 1) }, new Prop { Art = art, Pivot = SKPoint.Empty });
        Add(new SceneObject("painted", layer), new Prop { Art = art, Pivot = SKPoint.Empty });
    }

    private void Put(SceneObject layer, Landmark landmark)
    {
        var prop = new Prop { Art = landmark.Art };
        var frame = prop.Sprite!.Frame;
        prop.Pivot = new SKPoint(frame.MidX, frame.Bottom);
        Add(new SceneObject("landmark", layer) { Position = new Vector2(landmark.X, landmark.Y), Scale = new Vector2(landmark.Size) }, prop, landmark.Size);
    }

    private void Add(SceneObject place, Prop prop, float scale = 1)
    {
        place.Add(prop);
        prop.Prepare(scale);
        _props.Add(prop);
    }
}
