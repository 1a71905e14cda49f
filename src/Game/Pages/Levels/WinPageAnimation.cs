/*
 * Animates the victory panel in steps that the caller strings together: PrepareIntro sets the
 * starting pose, PlayIntroAsync moves everything from there to its place, and PlayStarsAsync and
 * ShowButtonAsync bring the stars and the button. The intro animates from the current values, so
 * without PrepareIntro there is little to see. Running intro, button and idle tweens are kept in
 * fields so that Kill can stop them before a pose is set directly. An intro that is cancelled ends
 * in ShowAllInstant instead of the idle movement.
 */
using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Timelines;

namespace Cowbell.Game.Pages.Levels;

/// <summary>How a victory is cheered: the ribbon drops onto the panel, the village runs in from both sides, light breathes, and the stars land one after the other.</summary>
internal sealed class WinPageAnimation(Component owner)
{
    private const float HeaderDropOffset = 420, TeamOffset = 620, TeamAngle = 12;
    /// <summary>
    /// Both the length of a star's fall and the wait before its sound and effect, so that they meet
    /// at the landing.
    /// </summary>
    private const double StarLandDelay = 0.22;

    private static readonly string[] _starSFX = ["star-1", "star-2", "star-3"];

    private readonly List<Tween> _idle = [];
    private Sequence? _intro;
    private Tween? _button;

    public required SceneObject Panel { get; init; }
    public required SceneObject Header { get; init; }
    public required SceneObject HeaderLight { get; init; }
    public required SceneObject LeftTeam { get; init; }
    public required SceneObject RightTeam { get; init; }
    public required SceneObject Button { get; init; }
    public required SceneObject[] Stars { get; init; }

    /// <summary>
    /// The stars are left out, because ShowAllInstant makes all of these visible and would show
    /// stars that were not won.
    /// </summary>
    private SceneObject[] All => [Panel, Header, HeaderLight, LeftTeam, RightTeam, Button];

    /// <summary>Puts everything where it comes from.</summary>
    public void PrepareIntro()
    {
        // Comes first, or a tween still running would write over the starting values.
        Kill();
        foreach (var star in Stars) star.Opacity = 0;
        (Panel.Scale, Panel.Opacity) = (new Vector2(0.85f), 0);
        (Header.Position, Header.Scale) = (new Vector2(0, -HeaderDropOffset), new Vector2(1.15f));
        (LeftTeam.Position, LeftTeam.Angle) = (new Vector2(-TeamOffset, 0), TeamAngle);
        (RightTeam.Position, RightTeam.Angle) = (new Vector2(TeamOffset, 0), -TeamAngle);
        (HeaderLight.Scale, HeaderLight.Opacity) = (Vector2.Zero, 0);
        (Button.Scale, Button.Opacity) = (Vector2.Zero, 0);
    }

    /// <summary>The end of the token shows everything at once.</summary>
    public async Task PlayIntroAsync(CancellationToken token)
    {
        // The header starts at 0.12 and falls for 0.32, so it lands at 0.44. Whoever changes its
        // timing must change this too, since punches, light and teams all start from it.
        const double landed = 0.44;
        // The light's second scaling ends last, at 0.44 + 0.25 + 0.4 = 1.09 seconds. It leaves the
        // light at scale 1 and opacity 1, just where the idle movement begins.
        _intro = new Sequence(owner)
            .Change(0, 0.2, Panel, static thing => thing.Opacity, static (thing, opacity) => thing.Opacity = opacity, 1)
            .ScaleTo(0, 0.4, Panel, Vector2.One, Ease.BackOut)
            .MoveTo(0.12, 0.32, Header, Vector2.Zero, Ease.CubicIn)
            .ScaleTo(0.12, 0.32, Header, Vector2.One, Ease.CubicIn)
            .Mark(landed, OnHeaderLanded)
            .PunchScale(landed, 0.35, Header, new Vector2(0.12f, -0.1f), vibrato: 6, elasticity: 0.5f)
            .PunchPosition(landed, 0.3, Panel, new Vector2(0, 12), elasticity: 0.6f)
            .Change(landed, 0.15, HeaderLight, static thing => thing.Opacity, static (thing, opacity) => thing.Opacity = opacity, 1)
            .ScaleTo(landed, 0.25, HeaderLight, new Vector2(1.2f), Ease.QuadOut)
            .ScaleTo(landed + 0.25, 0.4, HeaderLight, Vector2.One, Ease.CubicOut);
        foreach (var team in (SceneObject[])[LeftTeam, RightTeam])
            _intro.MoveTo(landed, 0.4, team, Vector2.Zero, Ease.BackOut).RotateTo(landed, 0.45, team, 0, Ease.BackOut);
        try
        {
            // Cancelling is swallowed below while the owner lives, so the caller simply goes on.
            // If the owner is gone, the exception passes through and nothing is touched.
            if (await _intro.Play().With(token)) StartIdle();
        }
        catch (OperationCanceledException) when (owner.Alive())
        {
            ShowAllInstant();
        }
    }

    private void OnHeaderLanded() => Effect.Play("prize", Header.Parent!, Header.Origin, scale: 2.4f).Object.Index = Header.Index;

    /// <summary>Lets as many stars land as were won; ends when the last one has.</summary>
    public async Task PlayStarsAsync(int count, double interval, CancellationToken token)
    {
        // More stars than there are places are cut off; with zero the loop is skipped and the
        // finished task below is awaited.
        count = Math.Min(count, Stars.Length);
        var last = Task.CompletedTask;
        for (var i = 0; i < count; i++)
        {
            // Not awaited here, so that the interval alone sets the rhythm. Three stars at an
            // interval of 0.3 start at 0, 0.3 and 0.6, and the method ends at about 0.82.
            last = PlayStarAsync(i, token);
            if (i < count - 1) await Clock.Frame.Delay(interval, token);
        }
        await last;
    }

    public async Task ShowButtonAsync(CancellationToken token)
    {
        // An earlier tween would otherwise go on setting the scale against the new one.
        _button?.Stop();
        Button.Opacity = 1;
        _button = owner.Tween((_, scale) => Button.Scale = new Vector2(scale), 0, 1, 0.4, Ease.BackOut);
        await _button.With(token);
    }

    /// <summary>Everything at its place, but for stars that didn't come.</summary>
    public void ShowAllInstant()
    {
        Kill();
        foreach (var thing in All) (thing.Opacity, thing.Scale, thing.Position, thing.Angle) = (1, Vector2.One, Vector2.Zero, 0);
    }

    private async Task PlayStarAsync(int index, CancellationToken token)
    {
        var star = Stars[index];
        // The star shrinks from 1.6 to its own size as if falling onto the panel, and is fully
        // visible after half of the way.
        var landing = new Sequence(owner)
            .Change(0, StarLandDelay / 2, star, static thing => thing.Opacity, static (thing, opacity) => thing.Opacity = opacity, 1, from: 0)
            .Change(0, StarLandDelay, star, static thing => thing.Scale.X, static (thing, scale) => thing.Scale = new Vector2(scale), 1, from: 1.6f, ease: Ease.QuadIn)
            .PunchScale(StarLandDelay, 0.3, star, new Vector2(0.25f), vibrato: 6, elasticity: 0.5f);
        _ = landing.Play();
        // Waits for the landing only; the punch of 0.3 seconds runs on after this method has
        // ended.
        await Clock.Frame.Delay(StarLandDelay, token);
        // Stars beyond the last sound repeat it.
        new AudioPlayer(new SoundName(_starSFX[Math.Min(index, _starSFX.Length - 1)])).Play();
        Effect.Play("prize", star.Parent!, star.Origin, scale: 1.6f).Object.Index = 0;
    }

    private void Kill()
    {
        _intro?.Stop();
        _button?.Stop();
        foreach (var tween in _idle) tween.Stop();
        _idle.Clear();
    }

    /// <summary>
    /// Share swings between 0 and 1, so the light goes from scale 1 to 1.1 while its opacity falls
    /// from 1 to 0.75, and back, until Kill stops it.
    /// </summary>
    private void StartIdle() =>
        _idle.Add(owner.Tween((_, share) => (HeaderLight.Scale, HeaderLight.Opacity) = (new Vector2(1 + 0.1f * share), 1 - 0.25f * share), 0, 1, 1.2, Ease.SineInOut).Loop(andBack: true));
}
