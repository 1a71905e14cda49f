using System.Reflection;

namespace Cowbell.Workshop.Gallery;

/// <summary>
/// Something that the gallery shows, built with sample data. A new one is a class with a constructor without parameters;
/// nobody has to list it.
/// </summary>
public abstract class GalleryScene
{
    private static readonly Lazy<GalleryEntry[]> _all = new(FindAll);

    /// <summary>Every scene in every variant, in the order in which the gallery lists them.</summary>
    public static IReadOnlyList<GalleryEntry> All => _all.Value;

    public static GalleryEntry Find(string name) => All.FirstOrDefault(entry => entry.Name == name)
        ?? throw new FormatException($"The gallery has no scene '{name}'. There are: {string.Join(", ", Near(name))}");

    /// <summary>Its address, such as `text/samples`.</summary>
    public abstract string Name { get; }

    /// <summary>Where it shows several things alike, their names: `places` with the variant `village-yard` is listed as `places/village-yard`.</summary>
    public virtual IReadOnlyList<string> Variants => [];

    /// <summary>Seconds after which a picture of it shows something.</summary>
    public virtual double PictureAfter => 1;

    /// <summary>Puts everything below an object, whose units are the pixels of the window. Cameras and canvases bring their own.</summary>
    /// <param name="place">Goes when the scene does.</param>
    /// <param name="variant">One of <see cref="Variants"/>, or nothing.</param>
    public abstract void Build(SceneObject place, string variant);

    private static IEnumerable<string> Near(string name)
    {
        var near = All.Select(entry => entry.Name).Where(known => known.Contains(name.Split('/')[0], StringComparison.OrdinalIgnoreCase)).ToArray();
        return near.Length > 0 ? near : All.Select(entry => entry.Group).Distinct();
    }

    private static GalleryEntry[] FindAll() =>
        [.. from type in Assembly.GetExecutingAssembly().GetTypes()
            where type.IsSubclassOf(typeof(GalleryScene)) && !type.IsAbstract
            let scene = (GalleryScene)Activator.CreateInstance(type)!
            from variant in scene.Variants.DefaultIfEmpty("")
            let entry = new GalleryEntry(scene, variant)
            orderby entry.Group, entry.Name
            select entry];
}

/// <summary>A line of the gallery's list.</summary>
public sealed record GalleryEntry(GalleryScene Scene, string Variant)
{
    public string Name { get; } = Variant.Length == 0 ? Scene.Name : $"{Scene.Name}/{Variant}";

    public string Group => Name.Split('/')[0];
}
