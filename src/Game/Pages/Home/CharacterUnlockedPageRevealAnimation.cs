/*
 * Reveals a new animal and what is told about it, one thing after another on a single Sequence.
 * Prepare hides everything at its starting pose, and Play builds the timeline that brings it back.
 * Prepare has to come first, because it also records the scale to which Play lets the character
 * grow.
 */
using System.Numerics;
using Cowbell.Game.App.Timelines;

namespace Cowbell.Game.Pages.Home;

/// <summary>How a new animal is shown: it grows out of its stand, then come name and stars, the cards one by one, and the way on.</summary>
internal sealed class CharacterUnlockedPageRevealAnimation(Component owner)
{
    private const double CharacterPart = 0.68, Pause = 0.12, CardPause = 0.14, Appearing = 0.32;
    private const float SmallScale = 0.96f, Lowered = 12;

    private Sequence? _sequence;
    private Vector2 _characterScale;

    public required SceneObject Character { get; init; }
    public required SceneObject Aura { get; init; }
    public required SceneObject Title { get; init; }
    public required SceneObject Stars { get; init; }
    public required SceneObject Cards { get; init; }
    public required Button ContinueButton { get; init; }

    /// <summary>
    /// Evaluated anew by Prepare and by Play, so the cards have to be chosen before Prepare; one
    /// shown in between would be visible before its turn.
    /// </summary>
    private IEnumerable<SceneObject> ShownCards => Cards.Children.Where(static card => card.Shown);

    /// <summary>Hides everything where it will come from.</summary>
    public void Prepare()
    {
        Stop();
        // Recorded only once: on a later call the character may still be flattened from a run that
        // was stopped, and that would become its full size.
        if (_characterScale == default) _characterScale = Character.Scale;
        (Character.Scale, Character.Opacity) = (_characterScale with { Y = 0.01f }, 0);
        Aura.Opacity = 0;
        foreach (var thing in ShownCards.Concat([Title, Stars, ContinueButton.Object]))
            (thing.Opacity, thing.Scale, thing.Position) = (0, new Vector2(SmallScale), new Vector2(0, Lowered));
        ContinueButton.Usable = false;
    }

    public void Play()
    {
        Effect.Play("prize", Character.Parent!, Character.Origin, scale: 3);
        // Visible at once, but only a hundredth of its height until it starts growing at 0.12.
        Character.Opacity = 1;
        _sequence = new Sequence(owner)
            .ScaleTo(0.12, 0.44, Character, _characterScale, Ease.CubicOut)
            .Change(0.32, 0.5, Aura, static thing => thing.Opacity, static (thing, value) => thing.Opacity = value, 1);
        Show(CharacterPart, Title);
        Show(CharacterPart + Pause, Stars);
        // Title comes at 0.68, Stars at 0.8 and the first card at 0.92. Three cards start at 0.92,
        // 1.06 and 1.2, the button at 1.34, and it can be used from 1.66, when it has fully
        // appeared. Without cards the button takes the place of the first one.
        var next = CharacterPart + 2 * Pause;
        foreach (var card in ShownCards)
        {
            Show(next, card);
            next += CardPause;
        }
        Show(next, ContinueButton.Object);
        _sequence.Mark(next + Appearing, () => ContinueButton.Usable = true);
        _sequence.Play();
    }

    public void Stop() => _sequence?.Stop();

    /// <summary>
    /// Everything ends at scale 1 and position zero, so whatever is shown this way must have its
    /// resting place there.
    /// </summary>
    private void Show(double time, SceneObject thing) => _sequence!
        .Change(time, Appearing, thing, static thing => thing.Opacity, static (thing, value) => thing.Opacity = value, 1, ease: Ease.SineOut)
        .ScaleTo(time, Appearing, thing, Vector2.One, Ease.SineOut)
        .MoveTo(time, Appearing, thing, Vector2.Zero, Ease.SineOut);
}
