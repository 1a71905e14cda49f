namespace Cowbell.Workshop.Gallery;

/// <summary>Dims everything but a button that scrolls and an animal in its own outline; only these can be touched.</summary>
public sealed class TintTrial : Component
{
    private Scroll _scroll = null!;
    private Button _target = null!;
    private Image _animal = null!;
    private Tint _tint = null!;
    private double _time;

    protected override void Created()
    {
        _tint.Open(_target.Object, margin: 14);
        _tint.OpenShape(_animal);
    }

    protected override void Update()
    {
        _time += Clock.Frame.Step;
        _scroll.Share = 0.5f - 0.5f * MathF.Cos((float)_time);
    }
}
