namespace Cowbell;

/// <summary>The parts of a drawing that have alternatives, of which one shows at a time.</summary>
public enum Feature : byte { None, Eye, Mouth, HandNear, HandFar, Weapon }

/// <summary>Which alternative of each <see cref="Feature"/> shows: an open eye, a fist, a weapon in it.</summary>
public record struct Guise
{
    public const byte Shut = 2, MouthOpen = 1, MouthHurt = 2, Hidden = 1, Held = 2;

    private static readonly string[] _features = ["", "eye", "mouth", "hand_near", "hand_far", "weapon"];
    private static readonly string[] _hands = ["fist", "open", "point", "carry"];
    private static readonly string[][] _values =
        [[], ["open", "angry", "shut", "hurt"], ["closed", "open", "hurt"], _hands, _hands, ["shown", "hidden", "item"]];

    private uint _bits;

    public byte this[Feature feature]
    {
        readonly get => (byte)(_bits >> 4 * (int)feature & 15);
        set => _bits = _bits & ~(15u << 4 * (int)feature) | (uint)value << 4 * (int)feature;
    }

    public static Feature? Find(string name) => Array.IndexOf(_features, name, 1) is var i and > 0 ? (Feature)i : null;

    public static IReadOnlyList<string> ValuesOf(Feature feature) => _values[(int)feature];

    public static byte? Find(Feature feature, string value) => Array.IndexOf(_values[(int)feature], value) is var i and >= 0 ? (byte)i : null;
}
