using System.Numerics;

namespace Cowbell;

/// <summary>
/// Where each bone of a figure is, worked out from a pose's numbers: trunk and arms from their angles, then the floor, then legs that reach
/// for their feet. Places are units of the drawing, before the figure as a whole spins, stretches or goes anywhere.
/// </summary>
internal sealed partial class Posture(Species species)
{
    private const float DeepestKnees = 14;

    // The side to which knees and elbows bend.
    private const int Front = -1, Back = 1;

    private readonly Matrix3x2[] _at = new Matrix3x2[Skeleton.Count + 1];

    public ref readonly Matrix3x2 this[Bone bone] => ref _at[(int)bone];

    public Vector2 JointOf(Bone bone) => Vector2.Transform(species.Joint(bone), _at[(int)bone]);

    /// <summary>`wears` says which parts can touch the floor. A hidden fist or weapon counts, or the arm would jump when it comes back. `hangs`: the weapon hangs straight down.</summary>
    public void Take(ReadOnlySpan<float> pose, ReadOnlySpan<bool> wears, bool hangs, in Pull pull)
    {
        _at[(int)Bone.Root] = Matrix3x2.Identity;
        _at[(int)Bone.Hip] = Local(pose, Bone.Hip);
        _at[(int)Bone.Hip].M32 += Sink(pose);
        for (var bone = Bone.Torso; bone < Bone.LegNearThigh; bone++)
            _at[(int)bone] = Local(pose, bone) * _at[(int)Skeleton.ParentOf(bone)];
        if (hangs) Hang(0.3f * pose[Channel.Angle(Bone.Weapon)]);

        var somersault = MathF.Abs(MathF.IEEERemainder(pose[Channel.Spin], 360)) > 0.5f;
        // Between leaning back and lying flat.
        var lying = Math.Clamp((-pose[Channel.Angle(Bone.Hip)] - 50) / 30, 0, 1);
        if (!somersault) RestOnFloor(-pose[Channel.RootY] / (1 + pose[Channel.Stretch]) + 4, lying, wears);
        if (pull.Weight > 0) Follow(pull);
        Stand(Bone.LegNearThigh, Foot(pose, Channel.FootNear));
        Stand(Bone.LegFarThigh, Foot(pose, Channel.FootFar));
    }

    private Matrix3x2 Local(ReadOnlySpan<float> pose, Bone bone)
    {
        var i = Channel.Angle(bone);
        var joint = species.Joint(bone);
        var turned = Matrix3x2.CreateRotation(Radians(pose[i]), joint) * Matrix3x2.CreateTranslation(pose[i + 1], pose[i + 2]);
        return pose[i + 3] == 0 ? turned : Matrix3x2.CreateScale(1 + pose[i + 3], joint) * turned;
    }

    // Knees that can't reach the ground make the hip come down a little before a foot is lifted.
    private float Sink(ReadOnlySpan<float> pose) => Math.Max(
        Sink(Bone.LegNearThigh, Foot(pose, Channel.FootNear)),
        Sink(Bone.LegFarThigh, Foot(pose, Channel.FootFar)));

    private float Sink(Bone thigh, Matrix3x2 foot)
    {
        var way = Vector2.Transform(species.Joint(thigh + 2), foot) - Vector2.Transform(species.Joint(thigh), _at[(int)Bone.Hip]);
        var reach = Length(thigh) + Length(thigh + 1);
        if (way.LengthSquared() <= reach * reach) return 0;
        return Math.Clamp(way.Y - MathF.Sqrt(Math.Max(0, reach * reach - way.X * way.X)), 0, DeepestKnees);
    }

    // The foot turns about the end of its sole that stays on the ground.
    private Matrix3x2 Foot(ReadOnlySpan<float> pose, int channel)
    {
        var sole = channel == Channel.FootNear ? species.Anatomy.SoleNear : species.Anatomy.SoleFar;
        return Matrix3x2.CreateRotation(Radians(pose[channel]), pose[channel] > 0 ? sole.Front : sole.Back)
            * Matrix3x2.CreateTranslation(pose[channel + 1], pose[channel + 2]);
    }

    private void Stand(Bone thigh, Matrix3x2 foot)
    {
        var ankle = Vector2.Transform(species.Joint(thigh + 2), foot);
        var reached = Reach(thigh, Vector2.Transform(species.Joint(thigh), _at[(int)Bone.Hip]), ankle, Front);
        _at[(int)thigh + 2] = foot * Matrix3x2.CreateTranslation(reached - ankle);
    }

    /// <summary>Lays two bones from one place to another; what they can't reach stays out of reach. Returns where they end.</summary>
    private Vector2 Reach(Bone upper, Vector2 from, Vector2 to, int side)
    {
        float a = Length(upper), b = Length(upper + 1);
        var way = to - from;
        var distance = Math.Clamp(way.Length(), MathF.Abs(a - b) + 0.01f, a + b);
        var heading = MathF.Atan2(way.Y, way.X);
        var bend = MathF.Acos(Math.Clamp((a * a + distance * distance - b * b) / (2 * a * distance), -1, 1));
        var elbow = from + a * Heading(heading + side * bend);
        var end = from + distance * Heading(heading);
        Lay(upper, from, elbow);
        Lay(upper + 1, elbow, end);
        return end;
    }

    private void Lay(Bone bone, Vector2 from, Vector2 to)
    {
        var drawn = species.Joint(bone + 1) - species.Joint(bone);
        var wanted = to - from;
        var turn = MathF.Atan2(wanted.Y, wanted.X) - MathF.Atan2(drawn.Y, drawn.X);
        _at[(int)bone] = Matrix3x2.CreateRotation(turn, species.Joint(bone)) * Matrix3x2.CreateTranslation(from - species.Joint(bone));
    }

    private void Hang(float angle)
    {
        var joint = species.Joint(Bone.Weapon);
        _at[(int)Bone.Weapon] = Matrix3x2.CreateRotation(Radians(angle), joint) * Matrix3x2.CreateTranslation(JointOf(Bone.Weapon) - joint);
    }

    // A pulled hand takes its arm along; any other bone moves with all that hangs on it.
    private void Follow(in Pull pull)
    {
        var move = (pull.To - JointOf(pull.Bone)) * pull.Weight;
        if (pull.Bone is Bone.ArmNearHand or Bone.ArmFarHand) MoveHand(pull.Bone, move);
        else Shift(pull.Bone, move);
    }

    private void MoveHand(Bone hand, Vector2 move)
    {
        var upper = hand - 2;
        var wrist = JointOf(hand);
        Shift(hand, Reach(upper, JointOf(upper), wrist + move, Back) - wrist);
    }

    private void Shift(Bone bone, Vector2 move)
    {
        for (var i = bone; i < Bone.Root; i++)
        {
            var above = i;
            while (above > bone && above != Bone.Root) above = Skeleton.ParentOf(above);
            if (above == bone) _at[(int)i].Translation += move;
        }
    }

    private float Length(Bone bone) => Vector2.Distance(species.Joint(bone), species.Joint(bone + 1));

    private static Vector2 Heading(float angle) => new(MathF.Cos(angle), MathF.Sin(angle));

    private static float Radians(float degrees) => degrees * (MathF.PI / 180);
}

/// <summary>A bone drawn towards a place: 0 leaves it to the motion, 1 takes it there.</summary>
internal readonly record struct Pull(Bone Bone, Vector2 To, float Weight);
