/*
 * Draws ivory bones over a figure whose glaze is Glaze.Xray, after its body. Draw has already put
 * the figure's frame on the canvas, so DrawBones lays trunk, ribs and limbs straight between the
 * joints of _posture; only the skull needs a matrix of its own.
 */
using System.Numerics;
using SkiaSharp;

namespace Cowbell;

// What a flash of lightning shows: the bones by which it moves, drawn in the middle of its limbs.
public sealed partial class Actor
{
    private static readonly SKColor _ivory = new(0xFFFFF3DC), _hollow = new(0xFF1C1122);
    /// <summary>
    /// Neighbours in a row are joined, so the order must follow the limb outwards: three joints
    /// give two bones and three knobs.
    /// </summary>
    private static readonly Bone[][] _limbs =
    [
        [Bone.ArmFarUpper, Bone.ArmFarLower, Bone.ArmFarHand], [Bone.LegFarThigh, Bone.LegFarShin, Bone.LegFarFoot],
        [Bone.ArmNearUpper, Bone.ArmNearLower, Bone.ArmNearHand], [Bone.LegNearThigh, Bone.LegNearShin, Bone.LegNearFoot],
    ];

    // Ribs as shares of the back from the hip to the neck, and half their length.
    private static readonly (float Height, float Length)[] _ribs = [(0.42f, 30), (0.58f, 40), (0.74f, 46)];

    private void DrawBones(Paper canvas)
    {
        using var bone = new SKPaint { IsAntialias = true, Color = _ivory, IsStroke = true, StrokeWidth = 13, StrokeCap = SKStrokeCap.Round };
        using var knob = new SKPaint { IsAntialias = true, Color = _ivory };
        var (hip, neck) = (_posture.JointOf(Bone.Hip), _posture.JointOf(Bone.Head));
        Line(hip, neck);
        // The back turned by a right angle, with length 1: hip (0, 0) and neck (0, -100) give (1,
        // 0), and the first rib runs from (-30, -42) to (30, -42).
        var across = Vector2.Normalize(new Vector2(hip.Y - neck.Y, neck.X - hip.X));
        foreach (var (height, length) in _ribs) Line(Vector2.Lerp(hip, neck, height) - across * length, Vector2.Lerp(hip, neck, height) + across * length);
        foreach (var limb in _limbs)
        {
            for (var i = 1; i < limb.Length; i++) Line(_posture.JointOf(limb[i - 1]), _posture.JointOf(limb[i]));
            foreach (var joint in limb) Dot(_posture.JointOf(joint), 11, knob);
        }

        canvas.Save();
        // Eye, skull and teeth are placed as in the unposed drawing; the head's matrix makes them
        // turn with it.
        canvas.Concat(Sheet.ToSkia(_posture[Bone.Head]));
        var eye = Species.Joint(Bone.Eye);
        Dot(eye + new Vector2(-30, 8), 66, knob);
        Dot(eye + new Vector2(38, 38), 42, knob);
        // Both brushes turn dark only now, since everything ivory has to be drawn before.
        knob.Color = _hollow;
        Dot(eye, 19, knob);
        Dot(eye + new Vector2(46, 0), 13, knob);
        bone.Color = _hollow;
        bone.StrokeWidth = 6;
        // Teeth that are clenched.
        Line(eye + new Vector2(6, 54), eye + new Vector2(72, 50));
        // Four gaps, at 16, 30, 44 and 58 right of the eye, cross the line of the bite.
        for (var i = 0; i < 4; i++) Line(eye + new Vector2(16 + 14 * i, 45), eye + new Vector2(16 + 14 * i, 60));
        canvas.Restore();

        void Line(Vector2 from, Vector2 to) => canvas.DrawLine(from.X, from.Y, to.X, to.Y, bone);
        void Dot(Vector2 at, float radius, SKPaint paint) => canvas.DrawCircle(at.X, at.Y, radius, paint);
    }
}
