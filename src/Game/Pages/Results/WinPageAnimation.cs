/*
 * Moves the pieces of the victory page: Hide sets where they start, and Compose lays out the intro
 * that brings header, light and teams from there to rest. Stars and panel are left out of that
 * intro, so the page has to call PlayStarsAsync and then ShowPanelAsync once it knows the result.
 * The tweens belong to the owner, while the tokens end the waiting between the steps.
 */
using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Timelines;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Results;

/// <summary>How a victory is cheered: the ribbon drops in, the village runs in from both sides, light breathes, and the stars land one after the other.</summary>
internal sealed class WinPageAnimation(Component owner) : Celebration(owner)
{
    private const float HeaderDropOffset = 420, TeamOffset = 620, TeamAngle = 12;
    private const double StarLandDelay = 0.22;

    /// <summary>
    /// Picked by the star's place, so there must be at least as many names as Stars has entries.
    /// </summary>
    private static readonly string[] _starSFX = ["star-1", "star-2", "star-3"];

    public required SceneObject Panel { get; init; }
    public required SceneObject Header { get; init; }
    public required SceneObject HeaderLight { get; init; }
    public required SceneObject LeftTeam { get; init; }
    public required SceneObject RightTeam { get; init; }
    public required SceneObject[] Stars { get; init; }

    /// <summary>Without the stars: of those only as many come as were won.</summary>
    protected override SceneObject[] Parts => [Panel, Header, HeaderLight, LeftTeam, RightTeam];

    /// <summary>The panel comes with what lies in it.</summary>
    public Task ShowPanelAsync(CancellationToken token) =>
        new Sequence(Owner).FadeTo(0, 0.16, Panel, 1).ScaleTo(0, 0.26, Panel, Vector2.One, Ease.BackOut).Play().With(token);

    /// <summary>Lets as many stars land as were won; ends when the last one has.</summary>
    public async Task PlayStarsAsync(int count, double interval, CancellationToken token)
    {
        // More stars than the page has are cut off; with zero or fewer the loop is skipped and the
        // method ends at once.
        count = Math.Min(count, Stars.Length);
        var last = Task.CompletedTask;
        for (var i = 0; i < count; i++)
        {
            // Stars overlap, as the next one doesn't wait for this one to land: with an interval
            // of 0.1 three of them start at about 0, 0.1 and 0.2 and land at 0.22, 0.32 and 0.42.
            // All take equally long, so waiting for the last is enough.
            last = PlayStarAsync(i, token);
            if (i < count - 1) await Clock.Frame.Delay(interval, token);
        }
        await last;
    }

    protected override void Hide()
    {
        // Stars aren't among Parts, so they are made invisible here; PlayStarAsync brings back
        // only those that were won.
        foreach (var star in Stars) star.Opacity = 0;
        (Panel.Scale, Panel.Opacity) = (new Vector2(0.85f), 0);
        (Header.Position, Header.Scale) = (new Vector2(0, -HeaderDropOffset), new Vector2(1.15f));
        (LeftTeam.Position, LeftTeam.Angle) = (new Vector2(-TeamOffset, 0), TeamAngle);
        (RightTeam.Position, RightTeam.Angle) = (new Vector2(TeamOffset, 0), -TeamAngle);
        (HeaderLight.Scale, HeaderLight.Opacity) = (Vector2.Zero, 0);
    }

    protected override void Compose(Sequence intro)
    {
        // The header's start at 0.12 plus its fall of 0.32. Light, teams and the effect all hang
        // on this moment, so it must change along with those two.
        const double landed = 0.44;
        intro
            .MoveTo(0.12, 0.32, Header, Vector2.Zero, Ease.CubicIn)
            .ScaleTo(0.12, 0.32, Header, Vector2.One, Ease.CubicIn)
            .Mark(landed, OnHeaderLanded)
            .PunchScale(landed, 0.35, Header, new Vector2(0.12f, -0.1f), vibrato: 6, elasticity: 0.5f)
            .FadeTo(landed, 0.15, HeaderLight, 1)
            .ScaleTo(landed, 0.25, HeaderLight, new Vector2(1.2f), Ease.QuadOut)
            .ScaleTo(landed + 0.25, 0.4, HeaderLight, Vector2.One, Ease.CubicOut);
        foreach (var team in (SceneObject[])[LeftTeam, RightTeam])
            intro.MoveTo(landed, 0.4, team, Vector2.Zero, Ease.BackOut).RotateTo(landed, 0.45, team, 0, Ease.BackOut);
    }

    protected override void Breathe() => Breathe(HeaderLight, 1.1f, opacity: 0.75f, isLight: true);

    private void OnHeaderLanded() => Effect.Play("prize", Header.Parent!, Header.Origin, scale: 2.4f).Object.Index = Header.Index;

    private async Task PlayStarAsync(int index, CancellationToken token)
    {
        var star = Stars[index];
        star.Scale = new Vector2(1.6f);
        // Runs on by itself: the method waits only for the landing, and the punch of 0.3 goes on
        // after it has returned.
        _ = new Sequence(Owner)
            .FadeTo(0, StarLandDelay / 2, star, 1)
            .ScaleTo(0, StarLandDelay, star, Vector2.One, Ease.QuadIn)
            .PunchScale(StarLandDelay, 0.3, star, new Vector2(0.25f), vibrato: 6, elasticity: 0.5f)
            .Play();
        await Clock.Frame.Delay(StarLandDelay, token);
        new AudioPlayer(new SoundName(_starSFX[index])).Play();
        Effect.Play("prize", star.Parent!, star.Origin, scale: 1.6f).Object.Index = 0;
    }
}
