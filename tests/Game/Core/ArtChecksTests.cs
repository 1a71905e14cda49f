/*
 * Runs the art checks over the written content, once as it stands and once with names that have no
 * drawing.
 */
using Cowbell.Game.Core;
using Cowbell.Rules.Content;
using Cowbell.Workshop.Checks;

namespace Cowbell.Game.Tests.Core;

public sealed class ArtChecksTests
{
    [Fact]
    public void The_drawings_of_the_game_have_no_faults() =>
        Assert.Empty(GameContent.Read(ContentFolder.Written).Check(ArtChecks.All));

    [Fact]
    public void An_animal_or_card_that_nobody_drew_is_named()
    {
        var content = GameContent.Read(ContentFolder.Written);
        // Renaming one character and its first card in memory leaves exactly two drawings missing,
        // reported with the character's head first.
        var fox = content.Catalogue.Characters.GetCharacter("Fox")!;
        (fox.Id, fox.Cards[0].Id) = ("Hare", "Hare-1");
        Assert.Equal(
            ["a drawing for characters/Hare/head", "a drawing for cards/Hare-1"],
            content.Check(ArtChecks.All).Select(fault => fault.Expected));
    }
}
