using Cowbell.Game.Services.Orbs;

namespace Cowbell.Game.Pages.Orbs;

/// <summary>The machine with the orbs that come by themselves. While none is there, the grocer has others.</summary>
internal sealed class TimedOrbDoor : Door
{
    public override int ViewName => UIViewName.OrbChamberPage;

    /// <summary>Whoever waits for the next one may have fragments of others.</summary>
    public override object? Data => (OrbController.Instance.TimedCharges == 0 ? OrbDefinition.Instance.GetOpenableOrb()?.Id : null) ?? TimedOrbDefinition.Instance.OrbId;

    public override (int ViewName, object? Data)? Detour => OrbController.Instance is { HasTimedStatus: true, TimedCharges: 0 } && OrbDefinition.Instance.GetOpenableOrb() is null ? (UIViewName.SupplyPage, new SupplyOrbShortcutData("")) : null;

    public override Badge Badge => Badge.ToTake(OrbController.Instance.TimedCharges);
}
