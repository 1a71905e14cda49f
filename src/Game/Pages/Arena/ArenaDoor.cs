/*
 * Describes the arena as one of the doors: the page behind it, the level that opens it, the number
 * on its badge and the items to be won there.
 */
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Arena;

/// <summary>The house of strength.</summary>
internal sealed class ArenaDoor : Door
{
    public override int ViewName => UIViewName.ArenaHomePage;

    public override int UnlockLevel => ArenaDefinition.Instance.UnlockLevel;

    public override string GetTitleKey(UICollection views) => "Arena_Title";

    /// <summary>The tickets of the day, for whoever has a team.</summary>
    public override Badge Badge => UserCharacterCollection.Instance.Characters?.Count >= StageTeamUtility.SelectableSlots ? (int)UserWallet.Instance[BankItemId.ArenaCharge] : Badge.None;

    public override string Picture => "places/home-street/building-arena";

    /// <summary>
    /// Searches the daily rewards of every band, whatever the player's own rank; missing lists and
    /// empty entries count as a no.
    /// </summary>
    public override bool Gives(string item) => ArenaDefinition.Instance.DailyRewards?.Exists(band => band?.Rewards?.Exists(reward => reward.Id == item) == true) == true;
}
