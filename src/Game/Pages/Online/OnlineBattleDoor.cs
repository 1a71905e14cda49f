namespace Cowbell.Game.Pages.Online;

/// <summary>The tea house where players meet.</summary>
internal sealed class OnlineBattleDoor : Door
{
    public override int ViewName => UIViewName.OnlineBattleHomePage;

    public override int UnlockLevel => OnlineBattleDefinition.Instance.UnlockLevel;
}
