namespace Cowbell.Game.Pages.Animals;

/// <summary>The heroes; a mark tells that one in use can grow, or that one can join.</summary>
internal sealed class CharactersDoor : Door
{
    public override int ViewName => UIViewName.CharactersPage;

    public override Badge Badge => UserCharacterCollection.Instance.IsUpgradeReadyForTeams();

    public override bool CallsHome => Badge.IsShown;
}
