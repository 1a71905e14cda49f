/*
 * Checks when locks open and how a level combines them with its own required profile level. Locks
 * read the entered account: XP for the profile level, the Level currency for campaign progress and
 * the owned characters for tags and stars. The first test asks single locks read from JSON, the
 * second a level that holds several and is opened step by step through the wallet.
 */
using Cowbell.Rules.Json;
using Cowbell.Rules.Levels;

namespace Cowbell.Rules.Tests.Levels;

public sealed class LockTests
{
    /// <summary>
    /// The account has profile level 2, campaign level 3 and two Farm characters, and reaching the
    /// demanded number exactly is enough. An unknown campaign stays shut even at level 0, as do a
    /// negative event level, a tag count of 0, a blank tag among good ones and a missing tag list.
    /// </summary>
    [Theory]
    [InlineData("""{"Type":"ProfileLevel","Level":1}""", true)]
    [InlineData("""{"Type":"ProfileLevel","Level":2}""", true)]
    [InlineData("""{"Type":"ProfileLevel","Level":3}""", false)]
    [InlineData("""{"Type":"CampaignLevel","CampaignId":"Campaign1","Level":3}""", true)]
    [InlineData("""{"Type":"CampaignLevel","CampaignId":"Campaign1","Level":4}""", false)]
    [InlineData("""{"Type":"CampaignLevel","CampaignId":"Campaign9","Level":0}""", false)]
    [InlineData("""{"Type":"EventLevel","SeasonId":"Yalda","Level":0}""", true)]
    [InlineData("""{"Type":"EventLevel","SeasonId":"Yalda","Level":1}""", false)]
    [InlineData("""{"Type":"EventLevel","SeasonId":"Yalda","Level":-1}""", false)]
    [InlineData("""{"Type":"Tag","Tag":{"Type":"Origin","Tag":"Farm"},"Count":2}""", true)]
    [InlineData("""{"Type":"Tag","Tag":{"Type":"Origin","Tag":"Farm"},"Count":3}""", false)]
    [InlineData("""{"Type":"Tag","Tag":{"Type":"Origin","Tag":"Wild"},"Count":0}""", false)]
    [InlineData("""{"Type":"TagWithStar","Tags":[{"Type":"Role","Tag":"Protector"}],"StarCount":3}""", true)]
    [InlineData("""{"Type":"TagWithStar","Tags":[{"Type":"Role","Tag":"Protector"}],"StarCount":4}""", false)]
    [InlineData("""{"Type":"TagWithStar","Tags":[{"Type":"Role","Tag":"Protector"},{"Type":"Role","Tag":" "}]}""", false)]
    [InlineData("""{"Type":"TagWithStar"}""", false)]
    public void Locks_open_for_those_who_came_far_enough(string json, bool open)
    {
        var account = Game.NewAccount();
        // Entry 0 holds the XP that lifts a profile from level 1 to 2, so the index is two below
        // the level reached.
        account.Wallet["XP"] = account.Catalogue.UpgradeDefinition.LevelUpgrades[0]!.AccumulatedXP;
        account.Wallet["Level"] = 3;
        account.Characters.Characters = [new() { Id = "Onagar", RankLevel = 1 }, new() { Id = "Dog", RankLevel = 3 }];
        using var _ = account.Enter();
        Assert.Equal(open, Serialization.Deserialize<LockData>(json)!.IsUnlocked());
    }

    [Fact]
    public void A_door_names_all_its_locks_and_opens_with_the_last()
    {
        var account = Game.NewAccount();
        using var _ = account.Enter();
        var level = new LevelData { RequiredLevel = 5, Locks = [new ProfileLevelLock { Level = 1 }, new CampaignLevelLock { CampaignId = "Campaign1", Level = 9 }] };

        // The required level and the two locks give one line each.
        Assert.Equal(3, level.GetEntryDescription().Split('\n', StringSplitOptions.RemoveEmptyEntries).Length);
        Assert.DoesNotContain("$", level.GetEntryDescription());
        // This opens the campaign lock, and the profile lock of level 1 is open from the start.
        // IsUnlocked looks at the locks alone, while CanEnter also wants profile level 5, which
        // entry 3 of the upgrades provides.
        account.Wallet["Level"] = 9;
        Assert.True(level.IsUnlocked());
        Assert.False(level.CanEnter());
        account.Wallet["XP"] = account.Catalogue.UpgradeDefinition.LevelUpgrades[3]!.AccumulatedXP;
        Assert.True(level.CanEnter());
        // A null lock shuts the door instead of being skipped.
        level.Locks.Add(null);
        Assert.False(level.IsUnlocked());
    }
}
