using Cowbell.Game.Economy;
using Cowbell.Game.Net;

namespace Cowbell.Game.Services;

/// <summary>The player's achievements as the server last told them. How many can be claimed it tells by itself, so the badge needs no question.</summary>
public sealed class AchievementController : SceneSingleton<AchievementController>, IPlayerService
{
    private List<AchievementStatus> _achievements = [];

    public IReadOnlyList<AchievementStatus> Achievements => _achievements;

    public int ClaimableCount { get; private set; }

    /// <returns>False when the server couldn't be asked, or the player has left.</returns>
    public async Task<bool> RefreshAsync(CallType callType)
    {
        if (await Orders.Fetch(RemoteCalls.GetAchievements, new RequestDTO(), callType) is not { Result: { } reply }) return false;
        Apply(reply.Achievements);
        return true;
    }

    /// <summary>Claims the step that is complete.</summary>
    /// <param name="follows">It comes with another one, without a tap of its own.</param>
    /// <returns>Null when nothing was claimed.</returns>
    public async Task<ClaimAchievementResponse?> ClaimAsync(string achievementId, bool follows = false)
    {
        if (await Orders.Send(RemoteCalls.ClaimAchievement, new ClaimAchievementRequest(achievementId), new OrderTerms { IsAutomatic = follows }) is not { Result: { } reply }) return null;
        if (reply.Achievement is { } status) Apply(_achievements.ConvertAll(known => known.Id == status.Id ? status : known));
        return reply;
    }

    public void SetClaimableCount(int count)
    {
        ClaimableCount = count;
        Door.Refresh();
    }

    void IPlayerService.OnLoggedIn() => RefreshAsync(CallType.NonForceCancel).Go();

    void IPlayerService.ResetSession() => Apply([]);

    private void Apply(List<AchievementStatus> achievements)
    {
        _achievements = achievements;
        SetClaimableCount(achievements.Count(static achievement => achievement.IsClaimable));
    }
}
