namespace Cowbell;

/// <summary>The name of a baked sound, such as "click".</summary>
public readonly record struct SoundName(string Name)
{
    public static implicit operator SoundName(string name) => new(name);

    private static string Folder => Path.Combine(ContentFolder.Baked, "sound");

    /// <summary>All that the build has made, for messages.</summary>
    public static IEnumerable<string> All => new DirectoryInfo(Folder).EnumerateDirectories().Select(static sound => sound.Name).Order();

    /// <summary>Whether the build has made it.</summary>
    public bool Exists => Directory.Exists(Path.Combine(Folder, Name));

    public override string ToString() => Name;
}
