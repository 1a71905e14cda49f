/*
 * Turns the shared hand drawings into a character's own: For reads colours and width from the
 * fist, then yields a recoloured, scaled copy for each hand value, placed at the wrist. The
 * drawings are loaded once, by id, and only copies are changed.
 */
using System.Numerics;
using System.Xml.Linq;
using SkiaSharp;

namespace Cowbell.Bake;

/// <summary>The open, pointing and carrying hands that all characters share, in the colours and size of each one's fist.</summary>
sealed class Hands(string file)
{
    // How wide the fist is for which each kind was drawn.
    private static readonly Dictionary<string, float> _widths = new() { ["hoof"] = 93, ["paw"] = 102, ["glove"] = 79, ["wing"] = 98 };

    private readonly Dictionary<string, XElement> _all = XDocument.Load(file).Root!.Elements().Where(e => e.Name.LocalName == "g").ToDictionary(CharacterDrawing.Id);

    public IEnumerable<(byte Value, XElement Drawing)> For(IReadOnlyList<XElement> fist, string? kind, Vector2 wrist, bool near)
    {
        // Shapes with a fill-opacity are passed over; the first solid fill is the skin, a second
        // one the cuff.
        var fills = fist.Where(p => p.Attribute("fill-opacity") == null).Select(p => (string?)p.Attribute("fill")).Where(f => f is not (null or "none")).ToList();
        var skin = fills[0]!;
        var cuff = fills.Count > 1 ? fills[1]! : skin;
        kind ??= cuff == skin ? "paw" : "hoof";
        using var outline = SKPath.ParseSvgPathData((string)fist.First(p => p.Attribute("d") != null).Attribute("d")!);
        // A hoof fist 186 wide gives 186 / 93 = 2, so the hand doubles.
        var size = outline.TightBounds.Width / _widths[kind];

        var values = Guise.ValuesOf(Feature.HandNear);
        // Value 0 is left out.
        for (byte value = 1; value < values.Count; value++)
        {
            var hand = new XElement(_all[$"{values[value]}.{kind}.{(near ? "near" : "far")}"]);
            var joint = CharacterDrawing.JointOf(hand) ?? default;
            foreach (var path in hand.Elements())
            {
                if ((string?)path.Attribute("class") == "skin") path.SetAttributeValue("fill", skin);
                if ((string?)path.Attribute("class") == "cuff") path.SetAttributeValue("fill", cuff);
            }
            // Read from right to left: the hand's joint moves to zero, is scaled there, then lands
            // on the wrist.
            hand.SetAttributeValue("transform", FormattableString.Invariant($"translate({wrist.X} {wrist.Y}) scale({size}) translate({-joint.X} {-joint.Y})"));
            yield return (value, hand);
        }
    }
}
