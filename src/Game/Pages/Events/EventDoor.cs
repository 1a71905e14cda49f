namespace Cowbell.Game.Pages.Events;

/// <summary>The travelling theatre.</summary>
internal sealed class EventDoor : Door
{
    public override int ViewName => UIViewName.EventHomePage;

    public override int UnlockLevel => EventLevelCollection.Instance.UnlockLevel;

    public override Badge Badge => EventLevelCollection.Instance.Running.Any(static season => season.CanContinue());

    public override string Picture => "places/home-street/building-events";

    /// <summary>Each stage is won once, and nobody is sent to one that is still closed to him.</summary>
    public override bool Gives(string item) =>
        EventLevelCollection.Instance.Running.Any(season => season.CanContinue() && (season.Levels ?? []).Skip(season.CurrentLevel).Any(stage => stage.IsRewardExist(item, excludeFirstTimeRewards: false)));
}
