using System.Numerics;
using Cowbell.Game.App.Timelines;

namespace Cowbell.Game.Pages.Parts;

/// <summary>Something won that pops up: it grows too large, wobbles, settles, and then says how much it is.</summary>
public sealed class RewardRevealItem : Component
{
    private Sequence? _sequence;

    /// <summary>The label with the amount; it comes last.</summary>
    public SceneObject? Count { get; set; }

    public float StartScale { get; set; } = 0.2f;
    public float OvershootScale { get; set; } = 1.3f;
    public float GrowDuration { get; set; } = 0.16f;
    public float SettleDuration { get; set; } = 0.32f;
    public float PunchAngle { get; set; } = 14;
    public float CountDelay { get; set; } = 0.14f;
    public float CountDuration { get; set; } = 0.28f;

    public void Hide() => Pose(0, StartScale, 0);

    public void ShowInstant() => Pose(1, 1, 1);

    /// <summary>Pops up. The end of the token shows it at once.</summary>
    public async Task PlayAsync(CancellationToken token)
    {
        _sequence?.Stop();
        var wobble = GrowDuration + SettleDuration;
        _sequence = new Sequence(this)
            .FadeTo(0, GrowDuration * 0.6, Object, 1)
            .ScaleTo(0, GrowDuration, Object, new Vector2(OvershootScale), Ease.QuadOut)
            .PunchRotation(0, wobble, Object, PunchAngle, vibrato: 6, elasticity: 0.6f)
            .ScaleTo(wobble, SettleDuration, Object, Vector2.One, Ease.BackOut);
        if (Count is { } count) _sequence.ScaleTo(CountDelay, CountDuration, count, Vector2.One, Ease.BackOut);
        try
        {
            await _sequence.Play().With(token);
        }
        catch (OperationCanceledException) when (this.Alive())
        {
            ShowInstant();
        }
    }

    // Halfway is no way to be seen again.
    protected override void Disabled()
    {
        if (_sequence is { Playing: true }) ShowInstant();
    }

    private void Pose(float opacity, float scale, float count)
    {
        _sequence?.Stop();
        (Object.Opacity, Object.Scale, Object.Angle) = (opacity, new Vector2(scale), 0);
        if (Count is { } label) label.Scale = new Vector2(count);
    }
}
