namespace Cowbell.Game.Pages.Arena;

/// <summary>The house of strength.</summary>
internal sealed class ArenaDoor : Door
{
    public override int ViewName => UIViewName.ArenaHomePage;

    public override int UnlockLevel => ArenaDefinition.Instance.UnlockLevel;
}
