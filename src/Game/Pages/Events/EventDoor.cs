namespace Cowbell.Game.Pages.Events;

/// <summary>The travelling theatre.</summary>
internal sealed class EventDoor : Door
{
    public override int ViewName => UIViewName.EventHomePage;

    public override int UnlockLevel => EventLevelCollection.Instance.UnlockLevel;
}
