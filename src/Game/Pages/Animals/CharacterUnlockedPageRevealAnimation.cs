/*
 * Plays the entrance in two steps that belong together: Prepare puts the parts at their hidden
 * start, then RevealCharacterAndContent builds one Sequence that brings them to their end values.
 * Start times are handed on through a running offset, so each part follows the last, however many
 * there are. Stop halts the sequence, and Prepare calls it first so that an earlier run can't move
 * what is being hidden.
 */
using System.Numerics;
using Cowbell.Game.App.Timelines;

namespace Cowbell.Game.Pages.Animals;

/// <summary>How a new animal is shown: it grows out of its stand, then come name and stars, the cards one by one, and the way on.</summary>
internal sealed class CharacterUnlockedPageRevealAnimation(Component owner)
{
    private const double CharacterPart = 0.68, Pause = 0.12, CardPause = 0.14, Appearing = 0.32;
    private const float SmallScale = 0.96f, Lowered = 12;

    private Sequence? _sequence;
    /// <summary>
    /// The full size, stored only at the first Prepare, while this is still zero. Prepare flattens
    /// the figure, so reading it again after a reveal cut short would keep the squashed height.
    /// </summary>
    private Vector2 _characterScale;

    public required SceneObject Character { get; init; }
    public required SceneObject CharacterAuraParticle { get; init; }

    /// <summary>What comes between the animal and its cards, in this order.</summary>
    public required SceneObject[] ContentTransforms { get; init; }

    public required SceneObject AbilityCardContainer { get; init; }
    public required Button ContinueButton { get; init; }

    /// <summary>
    /// Evaluated anew at each use, so the cards must be filled in before Prepare, or they would
    /// miss being hidden.
    /// </summary>
    private IEnumerable<SceneObject> AbilityCards => AbilityCardContainer.Children.Where(static card => card.Shown);

    /// <summary>Hides everything where it will come from.</summary>
    public void Prepare()
    {
        Stop();
        if (_characterScale == default) _characterScale = Character.Scale;
        (Character.Scale, Character.Opacity) = (_characterScale with { Y = 0.01f }, 0);
        CharacterAuraParticle.Opacity = 0;
        foreach (var thing in AbilityCards.Concat([.. ContentTransforms, ContinueButton.Object]))
            (thing.Opacity, thing.Scale, thing.Position) = (0, new Vector2(SmallScale), new Vector2(0, Lowered));
        ContinueButton.Usable = false;
    }

    public void RevealCharacterAndContent()
    {
        Effect.Play("prize", Character.Parent!, Character.Origin, scale: 3);
        Character.Opacity = 1;
        _sequence = new Sequence(owner)
            .ScaleTo(0.12, 0.44, Character, _characterScale, Ease.CubicOut)
            .FadeTo(0.32, 0.5, CharacterAuraParticle, 1);
        // With three contents and two cards: contents at 0.68, 0.80 and 0.92, cards at 1.04 and
        // 1.18, the button at 1.32, usable from 1.64.
        var next = CharacterPart;
        foreach (var content in ContentTransforms)
        {
            AddContentAnimation(content, next);
            next += Pause;
        }
        foreach (var card in AbilityCards)
        {
            AddContentAnimation(card, next);
            next += CardPause;
        }
        AddContentAnimation(ContinueButton.Object, next);
        _sequence.Mark(next + Appearing, () => ContinueButton.Usable = true);
        _sequence.Play();
    }

    public void Stop() => _sequence?.Stop();

    private void AddContentAnimation(SceneObject thing, double time) => _sequence!
        .FadeTo(time, Appearing, thing, 1, Ease.SineOut)
        .ScaleTo(time, Appearing, thing, Vector2.One, Ease.SineOut)
        .MoveTo(time, Appearing, thing, Vector2.Zero, Ease.SineOut);
}
