namespace Cowbell.Workshop.Gallery;

/// <summary>A folder for what a scene writes: settings, saves. It goes with the scene.</summary>
public sealed class SceneFolder : Component
{
    public string Name { get; } = Directory.CreateTempSubdirectory("cowbell-gallery").FullName;

    protected override void Destroyed() => Directory.Delete(Name, recursive: true);
}
