/*
 * Blanks the name of one group in a copy of the Fox drawing and checks that reading it fails with
 * that group named.
 */
extern alias Baker;
using Baker::Cowbell.Bake;

namespace Cowbell.Tests;

public sealed class CharacterDrawingTests
{
    [Theory]
    [InlineData("eye.hurt")]
    [InlineData("mouth.open")]
    public void Whoever_lacks_an_expression_is_reported(string group)
    {
        var folder = Path.Combine(ContentFolder.Written, "characters");
        var file = Path.GetTempFileName();
        // The quotes are part of the search, so a longer name that merely contains this one stays.
        File.WriteAllText(file, File.ReadAllText(Path.Combine(folder, "Fox.svg")).Replace($"\"{group}\"", "\"\""));
        var fault = Assert.Throws<ContentException>(() => CharacterDrawing.Read(file, new Hands(Path.Combine(folder, "hands.svg")), handKind: null));
        File.Delete(file);
        Assert.Equal($"a group \"{group}\"", fault.Expected);
    }
}
