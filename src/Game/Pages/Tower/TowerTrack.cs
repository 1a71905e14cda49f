using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Tower;

/// <summary>The tower is the first tale as it once was shown: the same levels, floor by floor.</summary>
public static class TowerTrack
{
    public static CampaignData Campaign => LevelCollection.Instance.GetCampaign(0) ?? throw new InvalidOperationException("There is no tale, so there is no tower.");

    /// <summary>The next level to be won, counted from 0.</summary>
    public static int Level => UserWallet.Instance.GetCampaignLevel(Campaign.LevelId);

    public static int GetStars(int level) => UserProfile.Instance.GetLevelStarCount(Campaign.Id, level);

    /// <summary>All stars from one level to another, both counted.</summary>
    public static int GetStarProgress(int first, int last) => Enumerable.Range(first, Math.Max(0, last - first + 1)).Sum(GetStars);
}
