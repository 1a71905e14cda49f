/*
 * Offers one job per character drawing, which reads the SVG through CharacterDrawing and saves the
 * resulting Anatomy as one .body file.
 */
using Newtonsoft.Json.Linq;

namespace Cowbell.Bake;

/// <summary>Turns each character's drawing into the body that the game moves: bones, soles, hands, and a picture of every part.</summary>
sealed class Characters : Step
{
    private const string HandsFile = "characters/hands.svg", Stances = "motions/stances.json";

    public override string Name => "characters";

    /// <summary>
    /// These sources are hashed into every job's fingerprint, so a change to one of them bakes all
    /// characters again.
    /// </summary>
    public override IReadOnlyList<string> Recipe =>
        ["Characters.cs", "CharacterDrawing.cs", "Hands.cs", "Outline.cs", "Drawing.cs", "GroupPicture.cs", "Anatomy.cs", "Bone.cs", "Guise.cs"];

    /// <summary>
    /// The shared hands and stances count as sources of each character, so editing either redoes
    /// them all. The character's own file comes first because Bakery reports faults against the
    /// first source.
    /// </summary>
    public override IEnumerable<Job> Jobs(string content) =>
        from file in Directory.GetFiles(Path.Combine(content, "characters"), "*.svg").Order(StringComparer.Ordinal)
        let name = Path.GetFileNameWithoutExtension(file)
        where name != "hands"
        select new Job(name, [$"characters/{name}.svg", HandsFile, Stances], product => Make(content, name, product));

    private static void Make(string content, string name, Product product)
    {
        var hand = (string?)JObject.Parse(File.ReadAllText(Path.Combine(content, Stances)))["characters"]?[name]?["hand"];
        using var body = new MemoryStream();
        CharacterDrawing.Read(Path.Combine(content, "characters", name + ".svg"), new Hands(Path.Combine(content, HandsFile)), hand).Write(body);
        product.Save(name + ".body", body.ToArray());
    }
}
