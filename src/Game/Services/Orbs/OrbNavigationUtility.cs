namespace Cowbell.Game.Services.Orbs;

/// <summary>The orbs as the shop sorts them: each of its tabs has some of its own.</summary>
public static class OrbNavigationUtility
{
    public static List<OrbData> GetCategoryOrbs(string? categoryId) => OrbDefinition.Instance.GetSupplyOrbs().FindAll(orb => IsInCategory(orb, categoryId));

    /// <summary>How many the player can open with his fragments; of all orbs where no tab is named.</summary>
    public static int GetOpenableSupplyOrbCount(string? categoryId = null) =>
        (int)Math.Min(int.MaxValue, OrbDefinition.Instance.GetSupplyOrbs().Where(orb => !orb.IsLocked && (categoryId is null || IsInCategory(orb, categoryId))).Sum(static orb => (long)orb.OrbCount));

    /// <summary>An event shows orbs of other tabs too.</summary>
    private static bool IsInCategory(OrbData orb, string? categoryId) =>
        orb.CategoryId == categoryId || categoryId == OrbData.EventCategory && SupplyDefinition.Instance is { IsEventActive: true, Event: { } season } && season.FeaturedOrbIds.Contains(orb.Id);
}
