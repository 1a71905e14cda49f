/*
 * Turns one character's SVG into an Anatomy. Read hands TakeApart to Drawing.Open, which runs it
 * on the parsed XML before the scene is compiled: it collects joints, lets Take split each bone's
 * group into parts, and leaves those parts as the drawing's only top-level groups. Assemble then
 * asks the compiled drawing for a picture of each part by its id. The instance's fields carry
 * everything from the first half to the second, so one instance serves one file.
 */
using System.Globalization;
using System.Numerics;
using System.Xml.Linq;

namespace Cowbell.Bake;

/// <summary>Reads a character's drawing and takes it apart: bones, joints, soles, places, and a picture of each part in each of its states.</summary>
sealed class CharacterDrawing
{
    private static readonly XNamespace _svg = "http://www.w3.org/2000/svg";

    private readonly Hands _hands;
    private readonly string? _handKind;
    /// <summary>
    /// Indexed by bone. TakeApart fills it before any group is split, because Add needs the joint
    /// of a hand to place the open hands.
    /// </summary>
    private readonly Vector2[] _joints = new Vector2[(int)Bone.Root + 1];
    private readonly List<Anatomy.Anchor> _anchors = [];
    private readonly List<(XElement Group, BodyPart Part)> _parts = [];
    private float _scale = 1;
    private bool _weaponHangs;

    private CharacterDrawing(Hands hands, string? handKind) => (_hands, _handKind) = (hands, handKind);

    /// <summary>When a part shows.</summary>
    private readonly record struct Conditions(Feature Feature, byte Value, string Choice, bool Usual);

    /// <param name="handKind">The shape of its open hands; null lets the cuff decide.</param>
    /// <exception cref="ContentException">The drawing lacks something that a body needs.</exception>
    public static Anatomy Read(string file, Hands hands, string? handKind)
    {
        var character = new CharacterDrawing(hands, handKind);
        var drawing = Drawing.Open(file, character.TakeApart);
        return character.Assemble(Path.GetFileNameWithoutExtension(file), drawing);
    }

    internal static string Id(XElement element) => (string?)element.Attribute("id") ?? "";

    /// <summary>
    /// Looks at direct children only, so a joint in a nested group doesn't count for the outer one.
    /// </summary>
    internal static Vector2? JointOf(XElement group) =>
        group.Elements(_svg + "circle").FirstOrDefault(c => (string?)c.Attribute("class") == "joint") is { } joint ? Centre(joint) : null;

    /// <summary>Leaves the drawing as one flat list of groups, each a part that shows or hides as a whole.</summary>
    private void TakeApart(XElement root)
    {
        var groups = root.Elements(_svg + "g").ToList();
        for (var bone = Bone.Hip; bone <= Bone.Root; bone++)
        {
            var name = Skeleton.NameOf(bone);
            var group = groups.Find(g => Id(g) == name) ?? throw new ContentException(root, $"a group \"{name}\"", "none");
            _joints[(int)bone] = JointOf(group) ?? throw new ContentException(group, "a circle of class \"joint\"", "none");
        }
        groups.ForEach(Take);
        // Whoever lacks one loses his face when a motion asks for it.
        foreach (var feature in (Feature[])[Feature.Eye, Feature.Mouth])
            foreach (var look in Guise.ValuesOf(feature))
                if (!_parts.Exists(one => one.Part.Feature == feature && one.Part.Value == Guise.Find(feature, look)))
                    throw new ContentException(root, $"a group \"{$"{feature}".ToLowerInvariant()}.{look}\"", "none");
        // The parts hold copies of what they show, so the old groups can go. The order of _parts
        // becomes the order of drawing.
        groups.Remove();
        root.Add(_parts.Select(part => part.Group));
    }

    private Anatomy Assemble(string name, Drawing drawing)
    {
        var painted = new List<BodyPart>();
        foreach (var (group, part) in _parts)
        {
            // The ids are those that Add gave out, not the author's.
            using var picture = drawing.Take(Id(group));
            // Who fights with bare hands still has a place for what he is given.
            if (picture is null && part.Slot == "weapon") painted.Add(part);
            // A part without ink is dropped, so later code can't count on every entry of _parts
            // being in the Anatomy.
            if (picture is null) continue;
            using var data = picture.Picture.Serialize();
            painted.Add(part with { Bounds = picture.Ink, Hull = Outline.Of(picture), Picture = data.ToArray() });
        }
        return new Anatomy
        {
            Name = name,
            Scale = _scale,
            WeaponHangs = _weaponHangs,
            Joints = _joints,
            SoleNear = Sole(painted.First(part => part.Bone == Bone.LegNearFoot).Hull),
            SoleFar = Sole(painted.First(part => part.Bone == Bone.LegFarFoot).Hull),
            Anchors = _anchors,
            Parts = painted,
        };
    }

    private void Take(XElement group)
    {
        var slot = Id(group);
        if (slot is "aim" or "dialog")
        {
            // Anchors only: they draw nothing and never become parts. Without a joint they lie at
            // zero.
            _anchors.Add(new(slot, Bone.Root, JointOf(group) ?? default));
            return;
        }
        var bone = slot switch
        {
            "weapon.second" => Bone.ArmFarHand,
            "smoke" => Bone.Root,
            _ => Skeleton.Find(slot) ?? throw new ContentException(group, "a bone, weapon.second, smoke, aim or dialog", $"\"{slot}\""),
        };
        if (bone == Bone.Weapon) _weaponHangs = (string?)group.Attribute("class") == "hang";
        if (slot == "root") _scale = ScaleOf(group);
        // Circles without a class are plain artwork and give no anchor.
        foreach (var mark in group.Descendants(_svg + "circle").Where(c => c.Attribute("class") is { Value: not "joint" })) Mark(bone, mark);

        // Neighbours that show under the same conditions become one picture.
        var run = new List<XElement>();
        var last = default(Conditions);
        // Only neighbours are merged: children with conditions A, A, B, A give three parts, not
        // two, since joining the last A to the first would change what covers what.
        foreach (var child in group.Elements().Where(c => (string?)c.Attribute("class") != "joint"))
        {
            var now = ConditionsOf(bone, slot, child);
            if (run.Count > 0 && now != last) Add(group, run, slot, bone, last);
            last = now;
            run.Add(child);
        }
        if (run.Count > 0) Add(group, run, slot, bone, last);
        else if (bone == Bone.Weapon) Add(group, run, slot, bone, new(Feature.Weapon, 0, "", true));
    }

    private static Conditions ConditionsOf(Bone bone, string slot, XElement child)
    {
        var id = Id(child);
        // An eye or mouth is chosen by its value alone, so its own display attribute is ignored
        // and Usual is true.
        if (id.Split('.') is [var kind, var value] && Guise.Find(kind) is Feature.Eye or Feature.Mouth)
        {
            var own = Guise.Find(kind)!.Value;
            return new(own, Guise.Find(own, value) ?? throw new ContentException(child, $"{kind}.{string.Join($", {kind}.", Guise.ValuesOf(own))}", $"\"{id}\""), "", true);
        }
        var feature = bone switch
        {
            Bone.Weapon => Feature.Weapon,
            // A pistol stays in the hand, whether that is a fist or open.
            Bone.ArmNearHand when child.Name.LocalName != "g" => Feature.HandNear,
            Bone.ArmFarHand when child.Name.LocalName != "g" && slot != "weapon.second" => Feature.HandFar,
            _ => Feature.None,
        };
        // The choice is what follows the slot's name: in slot "weapon", the id "weapon.bow" gives
        // "bow". Any other id gives an empty choice, and display="none" only means that the part
        // is not usual.
        return new(feature, 0, id.StartsWith(slot + ".", StringComparison.Ordinal) ? id[(slot.Length + 1)..] : "", !IsHidden(child));
    }

    private void Add(XElement group, List<XElement> run, string slot, Bone bone, Conditions when)
    {
        // The open hands come in the colours of the fist.
        var others = when.Feature is Feature.HandNear or Feature.HandFar ? _hands.For(run, _handKind, _joints[(int)bone], when.Feature == Feature.HandNear) : [];
        // The run's elements still have a parent, so XElement copies them and the edits below
        // leave the author's group untouched. Display is dropped because the part records it as a
        // flag, transform because the root's scale is kept in _scale.
        var usual = new XElement(group.Name, group.Attributes().Where(a => a.Name.LocalName is not ("display" or "transform")), run);
        foreach (var child in usual.Elements())
        {
            child.SetAttributeValue("display", null);
            // A variant repeats the same children, and Drawing refuses to index two groups under
            // one id.
            child.SetAttributeValue("id", null);
        }
        // A beak gapes as wide with pain as with joy.
        if (when is (Feature.Mouth, Guise.MouthOpen, _, _) && !group.Elements().Any(child => Id(child) == "mouth.hurt")) others = [(Guise.MouthHurt, new XElement(usual))];
        // Value 0 marks the run itself, which keeps the value from its conditions; variants bring
        // their own. An open mouth without a "mouth.hurt" beside it thus yields two parts,
        // MouthOpen and MouthHurt.
        foreach (var (value, drawing) in others.Prepend(((byte)0, usual)))
        {
            // The index in _parts makes the id unique. Bounds, hull and picture stay empty until
            // Assemble.
            drawing.SetAttributeValue("id", $"part-{_parts.Count}");
            _parts.Add((drawing, new BodyPart(slot, bone, when.Feature, value == 0 ? when.Value : value, when.Choice, when.Usual, IsHidden(group), default, [], [])));
        }
        run.Clear();
    }

    private void Mark(Bone bone, XElement mark)
    {
        var (kind, place) = ((string)mark.Attribute("class")!, Centre(mark));
        // Of three pistols the one in the near hand is meant by `muzzle` alone.
        if (bone == Bone.Weapon) _anchors.RemoveAll(a => a.Name == kind);
        // The first mark of a kind takes the short name, except that one on the weapon ousts
        // earlier ones. A muzzle directly in "weapon.second" is also listed as
        // "weapon.second.muzzle".
        if (_anchors.TrueForAll(a => a.Name != kind)) _anchors.Add(new(kind, bone, place));
        if (Id(mark.Parent!) is { Length: > 0 } owner) _anchors.Add(new($"{owner}.{kind}", bone, place));
    }

    /// <summary>The ends of the lowest seven units of a foot.</summary>
    private static Anatomy.Sole Sole(Vector2[] foot)
    {
        // Y grows downwards, so the largest is the ground. The outline must have at least one
        // point.
        var ground = foot.Max(p => p.Y);
        var (back, front) = (float.MaxValue, float.MinValue);
        for (var i = 0; i < foot.Length; i++)
        {
            Vector2 a = foot[i], b = foot[(i + 1) % foot.Length];
            var cut = ground - 7;
            if (a.Y >= cut) (back, front) = (Math.Min(back, a.X), Math.Max(front, a.X));
            // An edge with both ends on one side of the cut doesn't cross it; skipping it also
            // keeps the division below from meeting zero.
            if (a.Y < cut == b.Y < cut) continue;
            // With ground 110 the cut is at 103: an edge from (0, 90) to (10, 110) crosses it at x
            // = 0 + 10 × 13 / 20 = 6.5.
            var x = a.X + (b.X - a.X) * (cut - a.Y) / (b.Y - a.Y);
            (back, front) = (Math.Min(back, x), Math.Max(front, x));
        }
        return new(new(back, ground), new(front, ground));
    }

    private static float ScaleOf(XElement group)
    {
        if ((string?)group.Attribute("transform") is not { } text) return 1;
        // Seven characters are "scale(" and the closing bracket: "scale(0.8)" leaves "0.8". A pair
        // such as "scale(1,2)" doesn't parse and is reported.
        return text.StartsWith("scale(", StringComparison.Ordinal) && float.TryParse(text.AsSpan(6, text.Length - 7), NumberStyles.Float, CultureInfo.InvariantCulture, out var scale)
            ? scale
            : throw new ContentException(group, "transform=\"scale(…)\"", text);
    }

    private static bool IsHidden(XElement element) => (string?)element.Attribute("display") == "none";

    private static Vector2 Centre(XElement circle) => new(Number(circle, "cx"), Number(circle, "cy"));

    /// <summary>
    /// A missing coordinate counts as 0, as in SVG.
    /// </summary>
    private static float Number(XElement element, string name) => float.Parse((string?)element.Attribute(name) ?? "0", CultureInfo.InvariantCulture);
}
