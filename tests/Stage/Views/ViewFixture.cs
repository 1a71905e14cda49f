/*
 * Gives a test its own stage, canvas and temporary folder of templates. The constructor writes the
 * files, then builds Views over them; a test enters the stage, calls Show to make and lay out a
 * view, and sends input through Do, Tap or Drag. Disposing ends the stage and removes the folder.
 */
using System.Numerics;

namespace Cowbell.Tests;

/// <summary>A stage with a canvas of 1920×1080 pixels and whatever templates a test writes.</summary>
internal sealed class ViewFixture : IDisposable
{
    /// <summary>
    /// Tests rely on these values: wide gives the 300 of the close button, and the offset of -4
    /// applies to en alone.
    /// </summary>
    private const string Style = """
        <Style>
          <Tone name="saffron" base="#F7B538" shade="#C27414" light="#FFDC8F" ink="#2A1B2E" press="#E29A1F"/>
          <Look name="box" tone="saffron"><Box fill="base"/></Look>
          <Button look="box" size="100"/>
          <Button style="wide" look="box" width="300"/>
          <Language name="en" font-size-offset="-4"/>
          <Motion name="pop" time=".2" scale="0"/>
        </Style>
        """;

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("views");

    public ViewFixture(params (string Name, string Xml)[] templates) : this("fa", templates) { }

    public ViewFixture(string locale, params (string Name, string Xml)[] templates)
    {
        // Must be written before Views is constructed, since that already reads style.xml and
        // throws on its faults.
        File.WriteAllText(Path.Combine(_folder.FullName, "style.xml"), Style);
        foreach (var (name, xml) in templates) File.WriteAllText(Path.Combine(_folder.FullName, name + ".xml"), xml);
        // This scope ends with the constructor, so a test has to call Enter itself.
        using var _ = Stage.Enter();
        // Only two keys have a text; null for the rest lets tests see how a missing label is told.
        Stage.Views = new Views(_folder.FullName, locale, key => key is "Title" or "Page_Music" ? "text of " + key : null, typeof(ViewFixture).Assembly);
        Canvas = new SceneObject("canvas", Stage.Root).Add<Canvas>();
    }

    public Stage Stage { get; } = new();

    public Canvas Canvas { get; }

    public Stage.Scope Enter() => Stage.Enter();

    /// <summary>Makes the template "Trial" and gives everything its place.</summary>
    public SceneObject Show(string name = "Trial")
    {
        var made = Stage.Views.Make(name, Canvas.Object);
        Canvas.LayOut();
        return made;
    }

    /// <summary>Left, top, width and height on the canvas.</summary>
    public string RectOf(string name)
    {
        var thing = Canvas.Object.Find(name)!;
        var size = Element.Of(thing)!.Size;
        // ScreenPlace is the middle, so half the size leads to the corner: middle 960 540 with
        // size 500 80 gives 710 500.
        var corner = thing.ScreenPlace - size / 2;
        return $"{corner.X:0.#} {corner.Y:0.#} {size.X:0.#} {size.Y:0.#}";
    }

    public Vector2 MiddleOf(string name) => Canvas.Object.Find(name)!.ScreenPlace;

    public void Do(InputKind kind, Vector2 place, float amount = 0)
    {
        Stage.Input.Add(new InputEvent(kind, place, amount));
        Stage.Frame(0.02);
    }

    public void Tap(Vector2 place)
    {
        Do(InputKind.Press, place);
        Do(InputKind.Release, place);
    }

    /// <summary>Moves a pressed finger in steps and lets go.</summary>
    public void Drag(Vector2 from, Vector2 way)
    {
        Do(InputKind.Press, from);
        // The tenth step lands exactly on the end, where the release follows after a rest of 0.2.
        for (var i = 1; i <= 10; i++) Do(InputKind.Move, from + way * i / 10);
        Stage.Advance(0.2);
        Do(InputKind.Release, from + way);
    }

    public void Dispose()
    {
        Stage.Dispose();
        _folder.Delete(recursive: true);
    }
}
