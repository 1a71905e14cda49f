namespace Cowbell.Game.Pages.Animals;

/// <summary>The heroes; a mark tells that one can grow or join.</summary>
internal sealed class CharactersDoor : Door
{
    public override int ViewName => UIViewName.CharactersPage;

    public override Badge Badge => UserCharacterCollection.Instance.IsUpgradeReadyForAnyCharacter();

    public override bool CallsHome => Badge.IsShown;
}
