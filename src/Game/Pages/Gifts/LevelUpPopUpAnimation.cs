/*
 * Composes the entrance of the level-up popup and the blow with which each further number lands.
 * Hide puts the parts where they start, Compose brings them to full size and to their places, and
 * Breathe keeps the light and the number moving. Hide and Compose belong together: what one
 * shrinks, shifts or makes transparent, the other has to bring back. LevelUpPopUp waits for the
 * intro before it calls Strike.
 */
using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Timelines;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Gifts;

/// <summary>How a new level comes in: the number slams into the panel, light breaks out, and the village headman takes the credit.</summary>
internal sealed class LevelUpPopUpAnimation(Component owner) : Celebration(owner)
{
    private const float CharacterOffset = 320, LevelStartScale = 2.4f, DescriptionOffset = 40;

    private static readonly AudioPlayer _sweepSFX = new(new SoundName("levelup-rise")), _slamSFX = new(new SoundName("levelup-slam")),
        _shineSFX = new(new SoundName("levelup-shine"));

    private Tween? _strike;

    public required SceneObject Panel { get; init; }
    public required SceneObject Line { get; init; }
    public required SceneObject Shine { get; init; }
    public required SceneObject Title { get; init; }
    public required SceneObject Level { get; init; }
    public required SceneObject Character { get; init; }
    public required SceneObject Description { get; init; }
    public required SceneObject RewardStrip { get; init; }

    /// <summary>
    /// Line is missing because it ends transparent while these end visible; Hide and Compose handle
    /// its opacity separately.
    /// </summary>
    protected override SceneObject[] Parts => [Panel, Shine, Title, Level, Character, Description, RewardStrip];

    /// <summary>The next number takes the place of the last one.</summary>
    public void Strike(SceneObject number)
    {
        _slamSFX.Play();
        // The next one may come while it still sways.
        _strike?.Finish();
        // A sway of one and a half waves that dies away: the scale is about 1.33 at a sixth of the
        // time, 0.8 at half, and exactly 1 at the end, so the number is left at its normal size.
        _strike = Owner.Tween((_, u) => number.Scale = new Vector2(1 + 0.4f * MathF.Sin(u * MathF.Tau * 1.5f) * (1 - u)), 0, 1, 0.35, Ease.Line);
    }

    protected override void Hide()
    {
        // This takes in Panel too, which gets its opacity back right after: Compose only scales it
        // and would never fade it in.
        foreach (var thing in Parts) thing.Opacity = 0;
        (Panel.Opacity, Panel.Scale) = (1, new Vector2(0.82f));
        // Only a flash: what stays would lie across the panel.
        Line.Opacity = 0;
        // Only the width starts at 0, so both unfold sideways at full height.
        Line.Scale = RewardStrip.Scale = new Vector2(0, 1);
        Shine.Scale = Vector2.Zero;
        Title.Scale = new Vector2(1.6f);
        Level.Scale = new Vector2(LevelStartScale);
        Character.Position = new Vector2(-CharacterOffset, 0);
        Description.Position = new Vector2(0, DescriptionOffset);
    }

    /// <summary>
    /// The first number is the start, the second the duration. Level begins to shrink at 0.42 and
    /// needs 0.18, so it lands at 0.6, where the slam, both punches and the light begin; move one
    /// and the others must follow. Shine overshoots to 1.25 until 0.8 and then settles to 1. The
    /// light and the reward strip finish last, at 1.15.
    /// </summary>
    protected override void Compose(Sequence intro) => intro
        .Sound(0, _sweepSFX)
        .ScaleTo(0, 0.4, Panel, Vector2.One, Ease.BackOut)
        .FadeTo(0.08, 0.1, Line, 1)
        .ScaleTo(0.08, 0.38, Line, Vector2.One, Ease.ExpoOut)
        .FadeTo(0.5, 0.3, Line, 0)
        .FadeTo(0.16, 0.25, Character, 1)
        .MoveTo(0.16, 0.5, Character, Vector2.Zero, Ease.BackOut)
        .FadeTo(0.22, 0.2, Title, 1)
        .ScaleTo(0.22, 0.3, Title, Vector2.One, Ease.BackOut)
        .FadeTo(0.42, 0.08, Level, 1)
        .ScaleTo(0.42, 0.18, Level, Vector2.One, Ease.CubicIn)
        .Mark(0.6, OnLevelSlam)
        .PunchScale(0.6, 0.35, Level, new Vector2(0.28f), vibrato: 6, elasticity: 0.5f)
        .PunchPosition(0.6, 0.3, Panel, new Vector2(0, 14), elasticity: 0.6f)
        .FadeTo(0.6, 0.12, Shine, 1)
        .Sound(0.75, _shineSFX)
        .ScaleTo(0.6, 0.2, Shine, new Vector2(1.25f), Ease.QuadOut)
        .FadeTo(0.75, 0.3, Description, 1)
        .MoveTo(0.75, 0.35, Description, Vector2.Zero, Ease.CubicOut)
        .ScaleTo(0.8, 0.35, Shine, Vector2.One, Ease.CubicOut)
        .FadeTo(0.85, 0.2, RewardStrip, 1)
        .ScaleTo(0.85, 0.3, RewardStrip, Vector2.One, Ease.CubicOut);

    protected override void Breathe()
    {
        Breathe(Shine, 1.08f, isLight: true);
        Breathe(Level, 1.04f);
    }

    private void OnLevelSlam()
    {
        _slamSFX.Play();
        // Played in the parent at Level's place, because Level itself is being punched at this
        // moment and would pass its scale on.
        Effect.Play("prize", Level.Parent!, Level.Origin, scale: 2.6f);
    }
}
