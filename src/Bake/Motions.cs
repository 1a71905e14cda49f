namespace Cowbell.Bake;

/// <summary>Takes the motions along; the game reads them as they were written.</summary>
sealed class Motions : Step
{
    public override string Name => "motions";

    public override IReadOnlyList<string> Recipe => ["Motions.cs"];

    public override IEnumerable<Job> Jobs(string content) =>
        Directory.GetFiles(Path.Combine(content, Name), "*.json").Order(StringComparer.Ordinal).Select(Path.GetFileName).Select(file =>
            new Job(file!, [$"{Name}/{file}"], product => product.Save(file!, File.ReadAllBytes(Path.Combine(content, Name, file!)))));
}
