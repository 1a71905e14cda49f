using System.Numerics;
using Cowbell.Game.App.Timelines;

namespace Cowbell.Game.Pages.Parts;

/// <summary>How something to celebrate is shown: everything comes in, some of it breathes as long as it is looked at, and the button that leads on comes last.</summary>
internal abstract class Celebration(Component owner)
{
    private const double ButtonTime = 0.4, BreathTime = 1.1;

    /// <summary>In so many steps a light breathes: nobody sees them, and without a graphics card each is a picture of the whole window.</summary>
    private const int StepsOfLight = 12;

    private readonly List<Tween> _breaths = [];
    private Sequence? _intro;
    private Tween? _button;

    public required SceneObject Button { get; init; }

    protected Component Owner { get; } = owner;

    /// <summary>All that comes in before the button.</summary>
    protected abstract SceneObject[] Parts { get; }

    /// <summary>Puts everything where it comes from.</summary>
    public void PrepareIntro()
    {
        Stop();
        Hide();
        (Button.Scale, Button.Opacity) = (Vector2.Zero, 0);
    }

    /// <summary>The end of the token shows everything at once.</summary>
    public async Task PlayIntroAsync(CancellationToken token)
    {
        _intro = new Sequence(Owner);
        Compose(_intro);
        try
        {
            if (await _intro.Play().With(token)) Breathe();
        }
        catch (OperationCanceledException) when (Owner.Alive())
        {
            ShowAllInstant();
        }
    }

    public async Task ShowButtonAsync(CancellationToken token)
    {
        _button?.Stop();
        Button.Opacity = 1;
        _button = Owner.Tween((_, scale) => Button.Scale = new Vector2(scale), 0, 1, ButtonTime, Ease.BackOut);
        await _button.With(token);
    }

    public void ShowAllInstant()
    {
        Stop();
        foreach (var thing in Parts.Append(Button)) (thing.Opacity, thing.Scale, thing.Position, thing.Angle) = (1, Vector2.One, Vector2.Zero, 0);
    }

    protected abstract void Hide();

    protected abstract void Compose(Sequence intro);

    protected abstract void Breathe();

    /// <summary>Lets a thing grow and shrink for as long as it is there.</summary>
    /// <param name="opacity">What is left of it when it is largest.</param>
    /// <param name="isLight">Rays end nowhere, so nobody sees them jump.</param>
    protected void Breathe(SceneObject thing, float scale, float opacity = 1, bool isLight = false)
    {
        if (thing.Get<Breath>() is null) thing.Add<Breath>();
        _breaths.Add(Owner.Tween((_, share) =>
        {
            if (isLight) share = MathF.Round(share * StepsOfLight) / StepsOfLight;
            (thing.Scale, thing.Opacity) = (new Vector2(1 + (scale - 1) * share), 1 + (opacity - 1) * share);
        }, 0, 1, BreathTime, Ease.SineInOut).Loop(andBack: true));
    }

    private void Stop()
    {
        _intro?.Stop();
        _button?.Stop();
        foreach (var breath in _breaths) breath.Stop();
        _breaths.Clear();
    }

    private sealed class Breath : Component, IBreathing
    {
        public bool Breathes => true;
    }
}
