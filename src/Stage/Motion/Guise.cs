namespace Cowbell;

/// <summary>The parts of a drawing that have alternatives, of which one shows at a time.</summary>
public enum Feature : byte { None, Eye, Mouth, HandNear, HandFar, Weapon }

/// <summary>Which alternative of each <see cref="Feature"/> shows: an open eye, a fist, a weapon in it.</summary>
public record struct Guise
{
    public const byte Shut = 2, Hidden = 1, Held = 2;

    private static readonly string[] features = ["", "eye", "mouth", "hand_near", "hand_far", "weapon"];
    private static readonly string[] hands = ["fist", "open", "point", "carry"];
    private static readonly string[][] values =
        [[], ["open", "angry", "shut"], ["closed", "open"], hands, hands, ["shown", "hidden", "item"]];

    private uint bits;

    public byte this[Feature feature]
    {
        readonly get => (byte)(bits >> 4 * (int)feature & 15);
        set => bits = bits & ~(15u << 4 * (int)feature) | (uint)value << 4 * (int)feature;
    }

    public static Feature? Find(string name) => Array.IndexOf(features, name, 1) is var i and > 0 ? (Feature)i : null;

    public static IReadOnlyList<string> ValuesOf(Feature feature) => values[(int)feature];

    public static byte? Find(Feature feature, string value) => Array.IndexOf(values[(int)feature], value) is var i and >= 0 ? (byte)i : null;
}
