using System.Buffers;
using System.Globalization;
using System.Xml;
using System.Xml.Linq;
using SkiaSharp;
using Svg;
using Svg.Model;
using Svg.Skia;
using Shim = ShimSkiaSharp;

namespace Cowbell.Bake;

/// <summary>An SVG file, opened to take pictures of its groups. One thread at a time.</summary>
sealed class Drawing
{
    private static readonly XNamespace _svg = "http://www.w3.org/2000/svg";

    private static readonly SearchValues<char> _pathSigns = SearchValues.Create("MmLlHhVvCcSsQqTtAaZz0123456789eE+-., \t\r\n");

    private readonly SkiaModel _painter = new(new SKSvgSettings());
    private readonly XElement _root;
    private readonly Dictionary<string, XElement> _groups;
    private readonly SvgSceneDocument _scene;

    private Drawing(XElement root, SKRect frame)
    {
        (_root, Frame) = (root, frame);
        // What lies in <defs> is a pattern for others, not a part of the drawing.
        _groups = root.Descendants(_svg + "g").Where(group => group.Attribute("id") is not null && !group.Ancestors(_svg + "defs").Any())
            .ToDictionary(group => group.Attribute("id")!.Value);
        _scene = Compile(root);
    }

    /// <param name="change">May hide, show or take out elements before anything is drawn.</param>
    /// <exception cref="ContentException">The file is no sound drawing.</exception>
    public static Drawing Open(string file, Action<XElement>? change = null)
    {
        var root = Read(file);
        var frame = (root.Attribute("viewBox")?.Value ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(text => float.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : float.NaN).ToArray();
        if (root.Name != _svg + "svg" || frame.Length != 4 || frame.Any(float.IsNaN))
            throw new ContentException(root, "<svg> with a viewBox of four numbers", $"<{root.Name.LocalName} viewBox=\"{root.Attribute("viewBox")?.Value}\">");
        if (root.Descendants().Where(e => e.Attribute("id") is not null).GroupBy(e => e.Attribute("id")!.Value).FirstOrDefault(same => same.Count() > 1) is { } twice)
            throw new ContentException(twice.Last(), "an id of its own", $"'{twice.Key}' for the second time");

        // The drawing library passes over what it can't read in a path, and something would be missing.
        foreach (var path in root.Descendants(_svg + "path"))
            if ((path.Attribute("d")?.Value ?? "") is var data && data.AsSpan().IndexOfAnyExcept(_pathSigns) is >= 0 and var at)
                throw new ContentException(path, "path data of commands and numbers", $"'{data[at..Math.Min(at + 12, data.Length)]}'");

        // A picture embeds the whole font of its texts; the game writes them itself.
        root.Descendants(_svg + "text").Remove();
        // Without a frame the drawing keeps the coordinates that its author wrote.
        root.SetAttributeValue("viewBox", "0 0 1000 1000");
        root.SetAttributeValue("width", "1000");
        root.SetAttributeValue("height", "1000");
        change?.Invoke(root);
        return new Drawing(root, SKRect.Create(frame[0], frame[1], frame[2], frame[3]));
    }

    /// <summary>The part of the drawing that its author meant to be seen.</summary>
    public SKRect Frame { get; }

    /// <summary>What the author says about the drawing.</summary>
    public string Description => _root.Element(_svg + "desc")?.Value ?? "";

    /// <summary>The ids of all groups, nested ones too, back to front.</summary>
    public IEnumerable<string> Groups => _groups.Keys;

    /// <summary>A picture of one group, or of several as one; null when they draw nothing. A hidden group is drawn as well: it is another state.</summary>
    public GroupPicture? Take(params IReadOnlyCollection<string> ids)
    {
        var parts = new List<(SvgSceneDocument, SvgSceneNode)>();
        foreach (var id in ids)
        {
            if (!_groups.TryGetValue(id, out var group))
                throw new ArgumentException($"the drawing has no group '{id}'");
            var scene = group.AncestorsAndSelf().Any(IsHidden) ? Compile(Alone(group)) : _scene;
            if (scene.TryGetNodeById(id, out var node) && node is not null)
                parts.Add((scene, node));
        }
        // What has a joint turns about it, everything else about its own zero.
        var joint = ids.Count == 1 && CharacterDrawing.JointOf(_groups[ids.First()]) is { } circle ? new SKPoint(circle.X, circle.Y) : default;
        var origin = parts is [var (_, only)] ? _painter.ToSKMatrix(only.TotalTransform).MapPoint(joint) : default;
        return Record(parts, origin, null);
    }

    /// <summary>A picture of everything within a rectangle; null when nothing is there.</summary>
    public GroupPicture? TakeAll(SKRect cut) => Record(_scene.Root.Children.Select(node => (_scene, node)), default, cut);

    private GroupPicture? Record(IEnumerable<(SvgSceneDocument, SvgSceneNode)> parts, SKPoint origin, SKRect? cut)
    {
        var extent = SKRect.Empty;
        using var recorder = new SKPictureRecorder();
        var canvas = recorder.BeginRecording(SKRect.Create(-100_000, -100_000, 200_000, 200_000));
        if (cut is { } edge)
            canvas.ClipRect(edge, antialias: true);
        foreach (var (scene, node) in parts)
        {
            if (scene.CreateNodeModel(node, null) is not { } model)
                continue;
            // The scene's bounds leave out how thick lines are.
            var bounds = SKRect.Inflate(_painter.ToSKRect(node.TransformedBounds), 32, 32);
            extent = extent.IsEmpty ? bounds : SKRect.Union(extent, bounds);
            canvas.Save();
            // The model holds the group's own place, but not that of the groups around it.
            canvas.Concat(_painter.ToSKMatrix(node.Parent?.TotalTransform ?? Shim.SKMatrix.Identity));
            _painter.Draw(model, canvas, false);
            canvas.Restore();
        }
        if (cut is { } limit)
            extent.Intersect(limit);
        var picture = recorder.EndRecording();
        var ink = GroupPicture.FindInk(picture, extent);
        if (!ink.IsEmpty)
            return new GroupPicture(picture, ink, origin);
        picture.Dispose();
        return null;
    }

    /// <summary>The file with nothing but one group, shown, and the patterns that it may use.</summary>
    private static XElement Alone(XElement group)
    {
        var alone = new XElement(group);
        alone.SetAttributeValue("display", null);
        foreach (var around in group.Ancestors())
            alone = new XElement(around.Name, around.Attributes().Where(a => a.Name != "display"), around.Elements(_svg + "defs"), around.Elements(_svg + "clipPath"), alone);
        return alone;
    }

    private static bool IsHidden(XElement element) => element.Attribute("display")?.Value == "none";

    private SvgSceneDocument Compile(XElement root)
    {
        using var reader = root.CreateReader();
        var document = SvgDocument.Open<SvgDocument>(reader);
        return SvgSceneCompiler.TryCompile(document, Shim.SKRect.Create(0, 0, 1000, 1000), new SkiaSvgAssetLoader(_painter), DrawAttributes.None, out var scene) && scene is not null
            ? scene
            : throw new ContentException(root, "a drawing", "nothing that can be drawn");
    }

    private static XElement Read(string file)
    {
        try
        {
            return XDocument.Load(file, LoadOptions.SetLineInfo).Root!;
        }
        catch (XmlException fault)
        {
            throw new ContentException(fault.LineNumber, fault.LinePosition, "well-formed XML", $"a fault: {fault.Message}");
        }
    }
}
