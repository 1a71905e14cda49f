/*
 * Drives two text fields through queued key, text and pointer events, covering focus, caret,
 * clipboard, read-only and length limit. The steps build on each other: text, focus and clipboard
 * carry over from one to the next.
 */
using System.Numerics;

namespace Cowbell.Tests;

public sealed class TextFieldInputTests
{
    [Fact]
    public void A_field_takes_keys_while_it_has_the_focus_and_tells_only_what_the_player_wrote()
    {
        using var fixture = new ViewFixture(("Trial", """
            <Column>
              <TextField name="name" size="500 80" max-length="12"/>
              <TextField name="code" size="500 80" read-only="true" text="reza1404"/>
            </Column>
            """));
        using var _ = fixture.Enter();
        fixture.Show();
        var (name, code) = (fixture.Canvas.Object.Find("name")!.Get<TextField>()!, fixture.Canvas.Object.Find("code")!.Get<TextField>()!);
        var told = new List<string>();
        name.Changed += told.Add;
        code.Changed += told.Add;

        Type("x");
        name.Text = "سلام";
        // Lands 10 pixels inside the left edge, the end of right-to-left text, so the ! is
        // appended. Right then steps back over it and Backspace takes the letter before it.
        fixture.Tap(fixture.MiddleOf("name") - new Vector2(240, 0));
        Type("!");
        Press(Key.Right);
        Press(Key.Backspace);
        Assert.Equal(["سلام!", "سلا!"], told);

        // Dragged over from the right end to the left: everything is marked, and goes into the other field's clipboard only.
        fixture.Drag(fixture.MiddleOf("name") + new Vector2(245, 0), new Vector2(-490, 0));
        Press(Key.X, control: true);
        fixture.Tap(fixture.MiddleOf("code"));
        Press(Key.V, control: true);
        Type("y");
        Assert.Equal("reza1404", code.Text);
        Press(Key.A, control: true);
        Press(Key.C, control: true);
        name.Focus();
        Press(Key.V, control: true);
        // The pasted text has 8 characters, so 4 of the 5 cows fit under the limit of 12; each
        // counts once although it takes two chars.
        Type("🐄🐄🐄🐄🐄");
        Assert.Equal("reza1404🐄🐄🐄🐄", name.Text);

        fixture.Tap(new Vector2(10, 10));
        Assert.False(name.Focused);

        void Type(string text) => Send(new InputEvent(InputKind.Text, Text: text));
        void Press(Key key, bool control = false) => Send(new InputEvent(InputKind.Key, Key: key, Control: control));
        void Send(InputEvent happening)
        {
            fixture.Stage.Input.Add(happening);
            // Runs a frame per event, so each key acts on the result of the one before.
            fixture.Stage.Frame(0.02);
        }
    }
}
