namespace Cowbell;

/// <summary>The bones that all animals share, parents before their children; named in files as `arm_near_upper`.</summary>
public enum Bone : byte
{
    Hip, Torso, Head, Jaw, Eye, Brow, EarNear, EarFar, Charm, Tail,
    ArmNearUpper, ArmNearLower, ArmNearHand, Weapon,
    ArmFarUpper, ArmFarLower, ArmFarHand,
    LegNearThigh, LegNearShin, LegNearFoot,
    LegFarThigh, LegFarShin, LegFarFoot,
    Root,
}

/// <summary>How the bones hang together and what files call them.</summary>
public static class Skeleton
{
    /// <summary>All bones with a picture, a joint and values of their own; the root carries them.</summary>
    public const int Count = (int)Bone.Root;

    private static readonly Bone[] _parents =
    [
        Bone.Root, Bone.Hip, Bone.Torso, Bone.Head, Bone.Head, Bone.Head, Bone.Head, Bone.Head, Bone.Torso, Bone.Hip,
        Bone.Torso, Bone.ArmNearUpper, Bone.ArmNearLower, Bone.ArmNearHand,
        Bone.Torso, Bone.ArmFarUpper, Bone.ArmFarLower,
        Bone.Hip, Bone.LegNearThigh, Bone.LegNearShin,
        Bone.Hip, Bone.LegFarThigh, Bone.LegFarShin,
        Bone.Root,
    ];

    private static readonly string[] _names =
    [
        "hip", "torso", "head", "jaw", "eye", "brow", "ear_near", "ear_far", "charm", "tail",
        "arm_near_upper", "arm_near_lower", "arm_near_hand", "weapon",
        "arm_far_upper", "arm_far_lower", "arm_far_hand",
        "leg_near_thigh", "leg_near_shin", "leg_near_foot",
        "leg_far_thigh", "leg_far_shin", "leg_far_foot",
        "root",
    ];

    public static Bone ParentOf(Bone bone) => _parents[(int)bone];

    public static string NameOf(Bone bone) => _names[(int)bone];

    public static Bone? Find(string name) => Array.IndexOf(_names, name) is var i and >= 0 ? (Bone)i : null;
}
