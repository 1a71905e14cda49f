namespace Cowbell.Game.Pages.Home;

/// <summary>
/// Moves a painted layer more slowly or faster than the street that it lies on: hills far away, hedges close by.
/// It is measured from the street's middle, so the layers' spare edges last at both ends.
/// </summary>
public sealed class Drift : Component
{
    private Scroll? _street;

    /// <summary>How far it goes when the street does.</summary>
    public float Share { get; set; } = 1;

    protected override void Created() => _street = Object.Above<Scroll>() ?? throw new InvalidOperationException($"'{Object.Name}' lies on nothing that scrolls.");

    protected override void LateUpdate() => Element.Of(Object)!.X = (_street!.Longest / 2 - _street.Position) * (1 - Share);
}
