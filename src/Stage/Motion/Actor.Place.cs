using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>Where a figure stands: the point under its feet, and how large it is there.</summary>
public readonly record struct Spot(Vector2 Feet, float Scale)
{
    public static Spot Between(Spot from, Spot to, float share) => new(Vector2.Lerp(from.Feet, to.Feet, share), from.Scale + (to.Scale - from.Scale) * share);
}

// Its way between two places, and the places of its bones as others see them.
public sealed partial class Actor
{
    /// <summary>Whoever turns round is never thinner than this: paper turns, animals don't.</summary>
    private const float Thinnest = 0.75f;

    private Pull _pull;

    /// <summary>Its own place.</summary>
    public Spot Home { get; set; } = new(default, 1);

    /// <summary>Where `Strike` and its like take it, and where `Enter` brings it from.</summary>
    public Spot Away { get; set; } = new(default, 1);

    /// <summary>0 at its own place, 1 at the other one.</summary>
    public float Way
    {
        get
        {
            Pose();
            return _pose[Channel.Go];
        }
    }

    /// <summary>Where it stands now.</summary>
    public Spot Here => Spot.Between(Home, Away, Way);

    /// <summary>From units of the drawing to those of the scene.</summary>
    public Matrix3x2 Frame
    {
        get
        {
            var here = Here;
            var stretch = 1 + _pose[Channel.Stretch];
            var side = MathF.CopySign(Math.Max(MathF.Abs(_pose[Channel.Side]), Thinnest), _pose[Channel.Side]);
            return Matrix3x2.CreateRotation(_pose[Channel.Spin] * (MathF.PI / 180), new Vector2(0, -200))
                * Matrix3x2.CreateScale(side / stretch, stretch)
                * Matrix3x2.CreateTranslation(_pose[Channel.RootX], _pose[Channel.RootY])
                * Matrix3x2.CreateScale(Species.Anatomy.Scale * here.Scale)
                * Matrix3x2.CreateTranslation(here.Feet);
        }
    }

    /// <summary>The joint of a bone.</summary>
    public Vector2 PlaceOf(Bone bone)
    {
        Pose();
        return Vector2.Transform(_posture.JointOf(bone), Frame);
    }

    /// <summary>A point that a bone carries along, so far from its joint in the drawing.</summary>
    public Vector2 PlaceOf(Bone bone, Vector2 fromJoint)
    {
        Pose();
        return Vector2.Transform(Species.Joint(bone) + fromJoint, _posture[bone] * Frame);
    }

    /// <summary>A named place of its drawing, such as `aim`, `dialog` or `muzzle`; null where it has none.</summary>
    public Vector2? PlaceOf(string anchor)
    {
        Pose();
        var known = Species.Anatomy.Anchors;
        for (var i = 0; i < known.Count; i++)
            if (known[i].Name == anchor) return Vector2.Transform(known[i].Place, _posture[known[i].Bone] * Frame);
        return null;
    }

    /// <summary>The turn of a bone in degrees, clockwise, as it is seen.</summary>
    public float AngleOf(Bone bone)
    {
        Pose();
        var m = _posture[bone] * Frame;
        return MathF.Atan2(m.M12, m.M11) * (180 / MathF.PI);
    }

    /// <summary>Draws a bone towards a place of the scene: 0 leaves it to the motion, 1 takes it there. A hand takes its arm along.</summary>
    public void PullBone(Bone bone, Vector2 to, float weight)
    {
        _pull = new Pull(bone, to, Math.Clamp(weight, 0, 1));
        _posed = false;
    }

    /// <summary>The box round everything that is drawn.</summary>
    public SKRect Bounds
    {
        get
        {
            Pose();
            var frame = Frame;
            Vector2 least = new(float.MaxValue), most = new(float.MinValue);
            for (var i = 0; i < _parts.Length; i++)
            {
                if (!_shows[i]) continue;
                var m = _posture[_parts[i].Bone] * frame;
                foreach (var corner in _parts[i].Hull)
                {
                    var at = Vector2.Transform(corner, m);
                    least = Vector2.Min(least, at);
                    most = Vector2.Max(most, at);
                }
            }
            return least.X > most.X ? SKRect.Empty : new SKRect(least.X, least.Y, most.X, most.Y);
        }
    }

    /// <summary>Whether a place lies on what is drawn of it, or so near.</summary>
    public bool Covers(Vector2 place, float near = 0)
    {
        Pose();
        if (!Matrix3x2.Invert(Frame, out var back)) return false;
        var (drawn, margin) = (Vector2.Transform(place, back), near / (Here.Scale * Species.Anatomy.Scale));
        for (var i = 0; i < _parts.Length; i++)
            if (_shows[i] && Matrix3x2.Invert(_posture[_parts[i].Bone], out var still) && IsInside(_parts[i].Hull, Vector2.Transform(drawn, still), margin)) return true;
        return false;
    }

    /// <summary>The upper end of its head with all that it wears there.</summary>
    public float Top
    {
        get
        {
            Pose();
            var (frame, top) = (Frame, 0f);
            for (var i = 0; i < _parts.Length; i++)
            {
                if (!_shows[i] || (_parts[i].Bone != Bone.Head && Skeleton.ParentOf(_parts[i].Bone) != Bone.Head)) continue;
                var m = _posture[_parts[i].Bone] * frame;
                foreach (var corner in _parts[i].Hull) top = Math.Min(top, Vector2.Transform(corner, m).Y);
            }
            return top;
        }
    }

    // A hull goes round in one direction, whichever that is: inside, all edges lie on the same hand. A mere point has no inside.
    private static bool IsInside(Vector2[] hull, Vector2 place, float margin)
    {
        var (least, most, near) = (float.MaxValue, float.MinValue, float.MaxValue);
        for (var i = 0; i < hull.Length; i++)
        {
            var (from, edge) = (hull[i], hull[(i + 1) % hull.Length] - hull[i]);
            if (edge.LengthSquared() < 1e-6f) continue;
            var away = Vector2.Dot(place - from, new Vector2(-edge.Y, edge.X));
            (least, most) = (Math.Min(least, away), Math.Max(most, away));
            near = Math.Min(near, Vector2.DistanceSquared(place, from + edge * Math.Clamp(Vector2.Dot(place - from, edge) / edge.LengthSquared(), 0, 1)));
        }
        return near <= margin * margin || least > 0 != most < 0;
    }

    private Vector2 ToDrawing(Vector2 place) => Matrix3x2.Invert(Frame, out var back) ? Vector2.Transform(place, back) : place;
}
