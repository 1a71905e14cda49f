using Cowbell.Game.App;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>The honours.</summary>
internal sealed class AchievementsDoor : Door
{
    public override int ViewName => UIViewName.AchievementPage;
}
