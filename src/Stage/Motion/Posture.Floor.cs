using System.Numerics;

namespace Cowbell;

// Nothing sinks into the ground. Bodies differ too much to write that into the motions: each comes to lie on what is lowest in its own drawing.
internal sealed partial class Posture
{
    private const float WeaponDeeper = 6;

    private void RestOnFloor(float floor, ReadOnlySpan<bool> shows)
    {
        var trunk = Math.Max(Math.Max(Deepest(Bone.Hip, shows), Deepest(Bone.Torso, shows)), Math.Max(Deepest(Bone.Head, shows), Deepest(Bone.Jaw, shows)));
        if (trunk > floor)
            for (var bone = Bone.Hip; bone < Bone.LegNearThigh; bone++) at[(int)bone].M32 -= trunk - floor;

        LiftHand(Bone.ArmNearHand, Deepest(Bone.ArmNearHand, shows) - floor);
        LiftHand(Bone.ArmFarHand, Deepest(Bone.ArmFarHand, shows) - floor);
        LayDown(Bone.Tail, floor, MathF.PI, false, shows);
        LayDown(Bone.EarNear, floor, MathF.PI / 2, true, shows);
        LayDown(Bone.EarFar, floor, MathF.PI / 2, true, shows);
        LayDown(Bone.Weapon, floor + WeaponDeeper, MathF.PI / 2, true, shows);
        LiftHand(Bone.ArmNearHand, Deepest(Bone.Weapon, shows) - floor - WeaponDeeper);
    }

    private void LiftHand(Bone hand, float by)
    {
        if (by > 0) MoveHand(hand, new Vector2(0, -by));
    }

    private float Deepest(Bone bone, ReadOnlySpan<bool> shows)
    {
        var deepest = float.MinValue;
        ref readonly var m = ref at[(int)bone];
        var parts = species.Parts;
        for (var i = 0; i < parts.Length; i++)
        {
            if (parts[i].Bone != bone || !shows[i]) continue;
            foreach (var corner in parts[i].Hull) deepest = Math.Max(deepest, corner.X * m.M12 + corner.Y * m.M22 + m.M32);
        }
        return deepest;
    }

    /// <summary>
    /// Turns a bone about its joint to the nearer side until it lies on the floor. One that may swing passes quickly through below,
    /// instead of jumping from one side to the other. What would have to turn too far, a drum, is lifted instead.
    /// </summary>
    private void LayDown(Bone bone, float floor, float most, bool swings, ReadOnlySpan<bool> shows)
    {
        if (Deepest(bone, shows) <= floor) return;
        float right = Escape(bone, floor, 1, shows), left = Escape(bone, floor, -1, shows);
        var middle = (right + left) / 2;
        var half = (right - left) / 2;
        if (half <= 0 || half >= most) return;
        var share = Math.Min(1, MathF.Abs(middle) / half);
        var turn = middle <= 0 ? middle + half * Swing(share) : middle - half * Swing(share);
        var joint = JointOf(bone);
        at[(int)bone] *= Matrix3x2.CreateRotation(turn, joint);

        float Swing(float s) => swings ? MathF.Pow(s, 0.3f) : 1;
    }

    // How far it must turn in one direction until no corner of its hull is below the floor.
    private float Escape(Bone bone, float floor, int direction, ReadOnlySpan<bool> shows)
    {
        var joint = JointOf(bone);
        var above = Math.Max(0, floor - joint.Y);
        var turn = 0f;
        ref readonly var m = ref at[(int)bone];
        var parts = species.Parts;
        for (var again = true; again && MathF.Abs(turn) < MathF.PI;)
        {
            again = false;
            for (var i = 0; i < parts.Length; i++)
            {
                if (parts[i].Bone != bone || !shows[i]) continue;
                foreach (var corner in parts[i].Hull)
                {
                    var arm = Vector2.Transform(corner, m) - joint;
                    var radius = arm.Length();
                    if (radius <= above) continue;
                    // Clockwise from straight down; below the floor within `half` of it.
                    var angle = MathF.IEEERemainder(MathF.Atan2(-arm.X, arm.Y) + turn, 2 * MathF.PI);
                    var half = MathF.Acos(above / radius);
                    if (MathF.Abs(angle) >= half - 0.001f) continue;
                    turn += direction * half - angle;
                    again = true;
                }
            }
        }
        return turn;
    }
}
