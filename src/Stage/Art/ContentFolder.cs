namespace Cowbell;

/// <summary>Where the game finds what the build prepared for it.</summary>
public static class ContentFolder
{
    private static readonly Lazy<string> _baked = new(Find);

    /// <summary>The folder with pictures, characters, sounds and fonts.</summary>
    public static string Baked => _baked.Value;

    /// <summary>The folder with `definitions` and `texts`; a working copy reads them where people write them.</summary>
    public static string Written =>
        Path.GetFullPath(Path.Combine(Baked, "..", "..", "content")) is var source && Directory.Exists(Path.Combine(source, "definitions")) ? source : Path.Combine(Baked, "written");

    // An installed game has it beside the program, a working copy in its artifacts.
    private static string Find()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder is not null; folder = folder.Parent)
            foreach (var name in (string[])["content", Path.Combine("artifacts", "content")])
                if (Path.Combine(folder.FullName, name) is var found && File.Exists(Path.Combine(found, "catalog.txt")))
                    return found;
        throw new DirectoryNotFoundException($"Expected a folder 'content' with 'catalog.txt' beside {AppContext.BaseDirectory} or above it, found none; build src/Bake.");
    }
}
