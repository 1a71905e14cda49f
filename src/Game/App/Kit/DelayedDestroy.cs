namespace Cowbell.Game.App.Kit;

/// <summary>Takes its object away after some seconds of the game's time.</summary>
public sealed class DelayedDestroy : Component
{
    public double Delay { get; set; }

    protected override void Started() => End().Go();

    private async Task End()
    {
        await Clock.Game.Delay(Delay, Lifetime);
        Object.Destroy();
    }
}
