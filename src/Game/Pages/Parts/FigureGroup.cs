using System.Numerics;
using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.Pages.Parts;

/// <summary>Places on a page where animals stand, each at its place's lower edge. Where a place can be tapped, its animal cheers.</summary>
public sealed class FigureGroup : Component
{
    /// <summary>What somebody does who has fallen; stars go round his head.</summary>
    public const string Dazed = "Dizzy";

    private SceneObject[] _places = null!;
    private readonly List<Figure> _figures = [];

    /// <summary>The player's animals that can be shown, the strongest first.</summary>
    public static IEnumerable<CharacterData> Strongest => (UserCharacterCollection.Instance.Characters ?? [])
        .Select(owned => (Data: owned.GetCharacterData(), Owned: owned))
        .Where(entry => entry.Data is { RequiresVisualUpdate: false })
        .OrderByDescending(entry => CharacterUtility.CalculatePower(entry.Data!, entry.Owned))
        .Select(entry => entry.Data!);

    /// <summary>Fills the places in their order; those left over stay empty.</summary>
    /// <param name="motion">What they do there.</param>
    public void Show(IEnumerable<CharacterData> animals, string motion = "Idle") => Show(animals.Select(animal => (animal, motion)));

    /// <inheritdoc cref="Show(IEnumerable{CharacterData}, string)"/>
    public void Show(IEnumerable<(CharacterData Animal, string Motion)> animals)
    {
        var standing = animals.Take(_places.Length).ToArray();
        for (var i = 0; i < _places.Length; i++)
        {
            _places[i].Shown = i < standing.Length;
            if (i >= standing.Length || !_figures[i].SetCharacter(standing[i].Animal)) continue;
            _figures[i].Begin(standing[i].Motion);
            if (standing[i].Motion == Dazed) ShowStars(_figures[i]);
        }
    }

    private static void ShowStars(Figure figure)
    {
        var stars = new SceneObject("stars", figure.Object) { Position = figure.Actor.PlaceOf("dialog") ?? default }.Add<Dizziness>();
        stars.SetActive(dizzy: true);
    }

    protected override void Created()
    {
        foreach (var place in _places)
        {
            var feet = new Vector2(0, Element.Of(place)!.Height.Units / 2 ?? 0);
            var figure = new SceneObject("figure", place) { Position = feet }.Add<Figure>();
            _figures.Add(figure);
            if (place.Get<Button>() is { } button) button.Tapped += () => figure.Begin("Cheer");
        }
    }
}
