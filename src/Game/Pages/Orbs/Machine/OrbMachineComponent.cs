namespace Cowbell.Game.Pages.Orbs.Machine;

/// <summary>Something that belongs to an orb machine and stands below it.</summary>
public abstract class OrbMachineComponent : Component
{
    private OrbMachineView? _machine;

    protected OrbMachineView Machine => _machine ??= Object.Above<OrbMachineView>()!;
}
