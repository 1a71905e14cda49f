using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>The achievements; its badge counts those that can be claimed.</summary>
internal sealed class AchievementsDoor : Door
{
    public override int ViewName => UIViewName.AchievementPage;

    public override Badge Badge => Badge.ToTake(AchievementController.TryGetInstance?.ClaimableCount ?? 0);

    public override bool CallsHome => Badge.IsShown;

    public override string Picture => "achievements/portrait";

    // One that isn't reached yet may take weeks.
    public override bool Holds(string item) => AchievementController.Instance.Achievements.Any(achievement => achievement.IsClaimable && achievement.Rewards?.Exists(reward => reward.Id == item) == true);
}
