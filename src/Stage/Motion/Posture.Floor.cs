using System.Numerics;

namespace Cowbell;

// Nothing sinks into the ground. Bodies differ too much to write that into the motions: each comes to lie on what is lowest in its own drawing.
internal sealed partial class Posture
{
    private const float WeaponDeeper = 6, StiffNeck = 0.5f;

    private void RestOnFloor(float floor, float lying, ReadOnlySpan<bool> wears)
    {
        var trunk = Math.Max(Math.Max(Deepest(Bone.Hip, wears), Deepest(Bone.Torso, wears)), Math.Max(Deepest(Bone.Head, wears), Deepest(Bone.Jaw, wears)));
        if (trunk > floor)
            for (var bone = Bone.Hip; bone < Bone.LegNearThigh; bone++) _at[(int)bone].M32 -= trunk - floor;

        if (lying > 0) RestHead(floor, lying, wears);

        LiftHand(Bone.ArmNearHand, Deepest(Bone.ArmNearHand, wears) - floor);
        LiftHand(Bone.ArmFarHand, Deepest(Bone.ArmFarHand, wears) - floor);
        LayDown(Bone.Tail, floor, MathF.PI, false, wears);
        LayDown(Bone.EarNear, floor, MathF.PI / 2, true, wears);
        LayDown(Bone.EarFar, floor, MathF.PI / 2, true, wears);
        if (lying > 0) PropHead(floor, lying, wears);
        LayDown(Bone.Weapon, floor + WeaponDeeper, MathF.PI / 2, true, wears);
        LiftHand(Bone.ArmNearHand, Deepest(Bone.Weapon, wears) - floor - WeaponDeeper);
    }

    /// <summary>Who has fallen on a broad back lets his head sink to the ground, as far as his neck lets him.</summary>
    private void RestHead(float floor, float lying, ReadOnlySpan<bool> wears) =>
        TurnHead(-Math.Clamp(HeadRoom(Bone.Head, Bone.Jaw, floor, wears), 0, StiffNeck * lying));

    /// <summary>A hat or a thick ear that can't get out of the way holds his head up.</summary>
    private void PropHead(float floor, float lying, ReadOnlySpan<bool> wears) =>
        TurnHead(-Math.Min(0, HeadRoom(Bone.EarNear, Bone.EarFar, floor, wears)) * lying);

    /// <summary>How far the head can turn back until one of these bones touches the floor; negative where it is below.</summary>
    private float HeadRoom(Bone first, Bone last, float floor, ReadOnlySpan<bool> wears)
    {
        var joint = JointOf(Bone.Head);
        var above = Math.Max(0, floor - joint.Y);
        var room = MathF.PI;
        for (var bone = first; bone <= last; bone++)
            for (var i = 0; i < species.Parts.Length; i++)
            {
                if (species.Parts[i].Bone != bone || !wears[i]) continue;
                foreach (var corner in species.Parts[i].Hull)
                {
                    var arm = Vector2.Transform(corner, _at[(int)bone]) - joint;
                    var radius = arm.Length();
                    // What lies on the far side of the neck goes up, not down.
                    if (radius > above && FromBelow(arm) > 0) room = Math.Min(room, FromBelow(arm) - MathF.Acos(above / radius));
                }
            }
        return room;
    }

    private void TurnHead(float angle)
    {
        var turn = Matrix3x2.CreateRotation(angle, JointOf(Bone.Head));
        for (var bone = Bone.Head; bone <= Bone.EarFar; bone++) _at[(int)bone] *= turn;
    }

    // Clockwise from straight down.
    private static float FromBelow(Vector2 arm) => MathF.Atan2(-arm.X, arm.Y);

    private void LiftHand(Bone hand, float by)
    {
        if (by > 0) MoveHand(hand, new Vector2(0, -by));
    }

    private float Deepest(Bone bone, ReadOnlySpan<bool> wears)
    {
        var deepest = float.MinValue;
        ref readonly var m = ref _at[(int)bone];
        var parts = species.Parts;
        for (var i = 0; i < parts.Length; i++)
        {
            if (parts[i].Bone != bone || !wears[i]) continue;
            foreach (var corner in parts[i].Hull) deepest = Math.Max(deepest, corner.X * m.M12 + corner.Y * m.M22 + m.M32);
        }
        return deepest;
    }

    /// <summary>
    /// Turns a bone about its joint to the nearer side until it lies on the floor. One that may swing passes quickly through below,
    /// instead of jumping from one side to the other. What would have to turn too far, a drum, is lifted instead.
    /// </summary>
    private void LayDown(Bone bone, float floor, float most, bool swings, ReadOnlySpan<bool> wears)
    {
        if (Deepest(bone, wears) <= floor) return;
        float right = Escape(bone, floor, 1, wears), left = Escape(bone, floor, -1, wears);
        var middle = (right + left) / 2;
        var half = (right - left) / 2;
        if (half <= 0 || half >= most) return;
        var share = Math.Min(1, MathF.Abs(middle) / half);
        var turn = middle <= 0 ? middle + half * Swing(share) : middle - half * Swing(share);
        var joint = JointOf(bone);
        _at[(int)bone] *= Matrix3x2.CreateRotation(turn, joint);

        float Swing(float s) => swings ? MathF.Pow(s, 0.3f) : 1;
    }

    // How far it must turn in one direction until no corner of its hull is below the floor.
    private float Escape(Bone bone, float floor, int direction, ReadOnlySpan<bool> wears)
    {
        var joint = JointOf(bone);
        var above = Math.Max(0, floor - joint.Y);
        var turn = 0f;
        ref readonly var m = ref _at[(int)bone];
        var parts = species.Parts;
        for (var again = true; again && MathF.Abs(turn) < MathF.PI;)
        {
            again = false;
            for (var i = 0; i < parts.Length; i++)
            {
                if (parts[i].Bone != bone || !wears[i]) continue;
                foreach (var corner in parts[i].Hull)
                {
                    var arm = Vector2.Transform(corner, m) - joint;
                    var radius = arm.Length();
                    if (radius <= above) continue;
                    // It is below the floor while it is within `half` of straight down.
                    var angle = MathF.IEEERemainder(FromBelow(arm) + turn, 2 * MathF.PI);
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
