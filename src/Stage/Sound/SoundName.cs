namespace Cowbell;

/// <summary>The name of a baked sound, such as "click".</summary>
public readonly record struct SoundName(string Name)
{
    public static implicit operator SoundName(string name) => new(name);

    /// <summary>Whether the build has made it.</summary>
    public bool Exists => Directory.Exists(Path.Combine(ContentFolder.Baked, "sound", Name));

    public override string ToString() => Name;
}
