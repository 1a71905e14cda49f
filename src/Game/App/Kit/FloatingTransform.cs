namespace Cowbell.Game.App.Kit;

/// <summary>Bobs up and down for ever, and may breathe: pins, arrows, what floats.</summary>
public sealed class FloatingTransform : Component, IBreathing
{
    public float Offset { get; set; } = -8;

    public float MoveDuration { get; set; } = 0.9f;

    /// <summary>How faint it gets; 1 for a thing that doesn't breathe.</summary>
    public float MinAlpha { get; set; } = 1;

    public float FadeDuration { get; set; } = 0.9f;

    public bool Breathes => true;

    protected override void Update()
    {
        var time = Clock.Frame.Time;
        Object.Position = Object.Position with { Y = Offset * Wave(time / MoveDuration) };
        if (MinAlpha < 1) Object.Opacity = 1 - (1 - MinAlpha) * Wave(time / FadeDuration);
    }

    /// <summary>0 to 1 and back, one way in each unit.</summary>
    private static float Wave(double ways) => (float)(0.5 - 0.5 * Math.Cos(Math.PI * ways));
}
