/*
 * Moves the parts of a level-up panel from hidden starting poses to their resting pose, which for
 * each part is opacity 1, scale 1 and position zero. PrepareIntro sets the starting poses and has
 * to come before PlayIntroAsync, which runs one timed sequence and then starts the idle pulse. The
 * button takes no part in the sequence and comes in only through ShowButton or ShowAllInstant.
 * Running tweens are kept in fields so that Kill can stop them before another method writes the
 * same properties.
 */
using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Timelines;

namespace Cowbell.Game.Pages.PreBattle;

/// <summary>How a new level comes in: the number slams into the panel, light breaks out, and the village headman takes the credit.</summary>
internal sealed class LevelUpPopUpAnimation(Component owner)
{
    private const float CharacterOffset = 320, LevelStartScale = 2.4f, DescriptionOffset = 40;

    /// <summary>
    /// Static, so both sounds are shared by all instances.
    /// </summary>
    private static readonly AudioPlayer _sweepSFX = new(new SoundName("levelup-rise")), _slamSFX = new(new SoundName("levelup-slam"));

    private readonly List<Tween> _idle = [];
    private Sequence? _intro;
    private Tween? _button;

    public required SceneObject Panel { get; init; }
    public required SceneObject Line { get; init; }
    public required SceneObject Shine { get; init; }
    public required SceneObject Title { get; init; }
    public required SceneObject Level { get; init; }
    public required SceneObject Character { get; init; }
    public required SceneObject Description { get; init; }
    public required SceneObject RewardStrip { get; init; }
    public required SceneObject Button { get; init; }

    private SceneObject[] All => [Panel, Line, Shine, Title, Level, Character, Description, RewardStrip, Button];

    /// <summary>Puts everything where it comes from.</summary>
    public void PrepareIntro()
    {
        // Tweens left from an earlier run would go on writing over the poses set below.
        Kill();
        // Hides everything first; the panel alone is made visible again right after, which is why
        // the sequence has no fade for it.
        foreach (var thing in All) thing.Opacity = 0;
        (Panel.Opacity, Panel.Scale) = (1, new Vector2(0.82f));
        Line.Scale = RewardStrip.Scale = new Vector2(0, 1);
        Shine.Scale = Button.Scale = Vector2.Zero;
        Title.Scale = new Vector2(1.6f);
        Level.Scale = new Vector2(LevelStartScale);
        Character.Position = new Vector2(-CharacterOffset, 0);
        Description.Position = new Vector2(0, DescriptionOffset);
    }

    /// <summary>The end of the token shows everything at once.</summary>
    public async Task PlayIntroAsync(CancellationToken token)
    {
        // The first number is the start, the second the length. The level number starts at 0.42
        // and takes 0.18, so it lands at 0.6, where the slam mark, both punches and the shine
        // begin; move one and the others must follow. The shine overshoots to 1.25 until 0.8 and
        // settles to 1 by 1.15, when the last steps end.
        _intro = new Sequence(owner)
            .Sound(0, _sweepSFX)
            .ScaleTo(0, 0.4, Panel, Vector2.One, Ease.BackOut)
            .ScaleTo(0.08, 0.38, Line, Vector2.One, Ease.ExpoOut)
            .MoveTo(0.16, 0.5, Character, Vector2.Zero, Ease.BackOut)
            .ScaleTo(0.22, 0.3, Title, Vector2.One, Ease.BackOut)
            .ScaleTo(0.42, 0.18, Level, Vector2.One, Ease.CubicIn)
            .Mark(0.6, OnLevelSlam)
            .PunchScale(0.6, 0.35, Level, new Vector2(0.28f), vibrato: 6, elasticity: 0.5f)
            .PunchPosition(0.6, 0.3, Panel, new Vector2(0, 14), elasticity: 0.6f)
            .ScaleTo(0.6, 0.2, Shine, new Vector2(1.25f), Ease.QuadOut)
            .MoveTo(0.75, 0.35, Description, Vector2.Zero, Ease.CubicOut)
            .ScaleTo(0.8, 0.35, Shine, Vector2.One, Ease.CubicOut)
            .ScaleTo(0.85, 0.3, RewardStrip, Vector2.One, Ease.CubicOut);
        // Opacity runs on its own, mostly shorter times: the level is opaque at 0.5, before it
        // lands at 0.6.
        foreach (var (start, length, thing) in ((double, double, SceneObject)[])
            [(0.08, 0.1, Line), (0.16, 0.25, Character), (0.22, 0.2, Title), (0.42, 0.08, Level), (0.6, 0.12, Shine), (0.75, 0.3, Description), (0.85, 0.2, RewardStrip)])
            _intro.Change(start, length, thing, static thing => thing.Opacity, static (thing, opacity) => thing.Opacity = opacity, 1);
        try
        {
            // The pulse waits for the end of the intro because both scale the shine and the level.
            if (await _intro.Play().With(token)) StartIdle();
        }
        catch (OperationCanceledException) when (owner.Alive())
        {
            // Reached only while the owner lives; otherwise the cancellation goes on to the
            // caller. No pulse starts on this way.
            ShowAllInstant();
        }
    }

    public void ShowButton()
    {
        Button.Opacity = 1;
        _button = owner.Tween((_, scale) => Button.Scale = new Vector2(scale), 0, 1, 0.35, Ease.BackOut);
    }

    public void ShowAllInstant()
    {
        Kill();
        foreach (var thing in All) (thing.Opacity, thing.Scale, thing.Position) = (1, Vector2.One, Vector2.Zero);
    }

    private void Kill()
    {
        _intro?.Stop();
        _button?.Stop();
        // Stopping comes before clearing, since the list holds the only references kept to these
        // tweens.
        foreach (var tween in _idle) tween.Stop();
        _idle.Clear();
    }

    private void OnLevelSlam()
    {
        _slamSFX.Play();
        Effect.Play("prize", Level.Parent!, Level.Origin, scale: 2.6f);
    }

    private void StartIdle()
    {
        // Each swings between 1 and its own scale, so the pulse begins without a jump from the
        // resting pose.
        foreach (var (thing, scale) in ((SceneObject, float)[])[(Shine, 1.08f), (Level, 1.04f)])
            _idle.Add(owner.Tween((_, value) => thing.Scale = new Vector2(value), 1, scale, 1.1, Ease.SineInOut).Loop(andBack: true));
    }
}
