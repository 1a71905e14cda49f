namespace Cowbell.Rules.Player;

/// <summary>What the player could do for his animals with what the wallet holds: the marks on the pages.</summary>
public sealed partial class UserCharacterCollection
{
    public bool IsUpgradeReadyForAnyCharacter() => Characters is not null
        && (Characters.Exists(IsUpgradeReadyForCharacter) || CharacterCollection.Instance.GetUserCharacters().Exists(IsReadyToUnlock));

    /// <summary>Of those whom <see cref="IsCalling"/> tells, and of friends who can join.</summary>
    public bool IsUpgradeReadyForTeams() => Characters?.Exists(IsCalling) == true || CharacterCollection.Instance.GetUserCharacters().Exists(IsReadyToUnlock);

    /// <summary>Whether something is within reach for one whom the player uses, in whichever of his teams: what calls him shouldn't call for ever.</summary>
    public bool IsCalling(CharacterDynamicData owned) => UserProfile.Instance.IsInTeam(owned.Id) && IsUpgradeReadyForCharacter(owned);

    /// <summary>A meal, a star or a card level is within reach.</summary>
    public bool IsUpgradeReadyForCharacter(CharacterDynamicData? owned)
    {
        if (owned?.GetCharacterData() is not { } data) return false;
        var wallet = UserWallet.Instance;
        return Growth.CanTrain(owned, wallet).IsOpen || Growth.CanAddStar(owned, wallet).IsOpen
            || Array.Exists(data.Cards, card => Growth.CanImprove(owned, card, wallet).IsOpen);
    }

    public bool IsReadyToUnlock(CharacterData character) => !character.RequiresVisualUpdate
        && GetUserCharacterData(character.Id) is null && Growth.CanJoin(character, UserWallet.Instance).IsOpen;
}
