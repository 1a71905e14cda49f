namespace Cowbell.Bake;

/// <summary>Takes over what the game reads as it was written, so that one folder holds everything that it needs.</summary>
sealed class Texts : Step
{
    public override string Name => "written";

    public override IReadOnlyList<string> Recipe => ["Texts.cs"];

    public override IEnumerable<Job> Jobs(string content) =>
        from file in Directory.EnumerateFiles(content, "*", SearchOption.AllDirectories)
        where Path.GetExtension(file) is ".csv" or ".json" or ".txt" or ".xml"
        let name = Path.GetRelativePath(content, file).Replace('\\', '/')
        select new Job(name, [name], product => product.Save(name, File.ReadAllBytes(file)));
}
