namespace Cowbell.Game.Pages.DeathLine;

/// <summary>The locomotive that waits in the street. Its badge says that today's train hasn't come to its end.</summary>
internal sealed class DeathLineDoor : Door
{
    public override int ViewName => UIViewName.DeathLinePage;

    public override int UnlockLevel => GameConfigs.Instance.DeathLineUnlockLevel;

    public override Badge Badge => UserDeathLine.Instance.CanGoOn();
}
