/*
 * Plays through one visit to the page where a team is chosen, by dragging animals between the
 * chest and the stage. Pull finds an animal through the page and a slot by its name on the screen,
 * then gives the drop half a second to settle. Standing and Opacity read the outcome back, and
 * leaving the page hands the team to the callback.
 */
using System.Numerics;
using Cowbell.Game.App;
using Cowbell.Game.Pages.LineUp;
using Cowbell.Game.Tests.App;
using Cowbell.Rules.Player;

namespace Cowbell.Game.Tests.Pages;

public sealed class LineUpTests : IDisposable
{
    private readonly Shell _shell = new();

    public void Dispose() => _shell.Dispose();

    /// <summary>Places are never swapped: whoever loses his place, and whoever is let go beside one, is back in the chest.</summary>
    [Fact]
    public void Animals_are_pulled_onto_the_stage_and_back()
    {
        List<CharacterPointerId>? told = null;
        _shell.Ask(() =>
        {
            foreach (var friend in (string[])["Onagar", "Dog", "Goat"]) UserCharacterCollection.Instance.AddCharacter(friend, userInteracted: true);
            // Dog and Goat both claim slot 1, so the page has to cope with a team that doesn't fit
            // its places.
            NavigationController.Instance.NavigateToView(UIViewName.SelectCharacterPage,
                new SelectCharacterData { Characters = [new() { SlotId = 1, CharacterId = "Dog" }, new() { SlotId = 1, CharacterId = "Goat" }, new() { SlotId = 2, CharacterId = "Wolf" }], Source = SelectCharacterSource.DeathLine },
                callback: team => told = team as List<CharacterPointerId>);
            return true;
        });
        _shell.Advance(1);

        Pull("Onagar", "_characterSlots.0");
        // Onagar alone stands now, so neither Goat nor Wolf got a place, and Dog, driven out of
        // his, is fully visible in the chest again.
        Assert.Equal(("Onagar", 1f), (Standing(), Opacity("Dog")));
        Pull("Dog", "_characterSlots.3");
        // A cow that nobody owns stays where she is.
        Pull("Cow", "_characterSlots.4");
        Assert.Equal("Onagar,Dog", Standing());
        _shell.Drag(Place("_characterSlots.3"), new Vector2(Place("_characterSlots.3").X, 30));
        _shell.Advance(0.5);
        Assert.Equal(("Onagar", 1f), (Standing(), Opacity("Dog")));

        _shell.Press(Key.Escape);
        _shell.Advance(0.5);
        // The slot named 0 has SlotId 1.
        Assert.Equal("Onagar 1", string.Join(",", told!.Select(static one => $"{one.CharacterId} {one.SlotId}")));
    }

    private void Pull(string animal, string slot)
    {
        _shell.Drag(_shell.Ask(() => Page.FindCharacterItem(animal)!.Object.ScreenPlace), Place(slot));
        _shell.Advance(0.5);
    }

    private static SelectCharacterPage Page => SelectCharacterPage.Instance!;

    private Vector2 Place(string name) => _shell.Seen(name)!.ScreenPlace;

    /// <summary>
    /// Sorted by SlotId, so the text doesn't depend on the order of slots in the scene.
    /// </summary>
    private string Standing() => _shell.Ask(() => string.Join(",", Page.Object.All<CharacterSlot>().Where(static slot => slot.CharacterItem is not null).OrderBy(static slot => slot.SlotId).Select(static slot => slot.CharacterItem!.Data.Id)));

    private float Opacity(string animal) => _shell.Ask(() => Page.FindCharacterItem(animal)!.Object.Opacity);
}
