/*
 * Refresh puts the player's most powerful animals into the fixed places of the street, strongest
 * first, and hides the places left over.
 */
using Cowbell.Game.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Player;

namespace Cowbell.Game.Pages.Home;

/// <summary>The player's strongest animals stand about in the street and wait for him.</summary>
public sealed class StreetHeroes : Component
{
    private SceneObject[] _places = null!;

    public void Refresh()
    {
        // A null collection counts as empty. The pattern also drops animals without data, on which
        // the later steps rely.
        var strongest = (UserCharacterCollection.Instance.Characters ?? [])
            .Select(owned => (Data: owned.GetCharacterData(), Owned: owned))
            .Where(entry => entry.Data is { RequiresVisualUpdate: false })
            .OrderByDescending(entry => CharacterUtility.CalculatePower(entry.Data!, entry.Owned))
            .Select(entry => entry.Data!).Take(_places.Length).ToArray();
        for (var i = 0; i < _places.Length; i++)
        {
            _places[i].Shown = i < strongest.Length;
            if (i >= strongest.Length) continue;
            // A figure is added once and used again at later calls.
            var figure = _places[i].Get<Figure>() ?? _places[i].Add<Figure>();
            if (figure.SetCharacter(strongest[i])) figure.Begin("Idle");
        }
    }
}
