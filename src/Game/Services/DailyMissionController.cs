/*
 * Holds the last snapshot of the daily tasks, or null when none is known. ApplySnapshot, Clear and
 * ResetSession store through Set, which tells the listeners of Changed and then calls
 * Door.Refresh. RefreshAsync asks the server but only returns the reply; it doesn't store it.
 */
using Cowbell.Game.Economy;
using Cowbell.Game.Net;

namespace Cowbell.Game.Services;

/// <summary>The newest that the server has said about the tasks of the day; many replies bring it along.</summary>
public sealed class DailyMissionController : SceneSingleton<DailyMissionController>, IPlayerService
{
    private DailyMissionSnapshot? _snapshot;
    private Action? _changed;

    public static event Action? Changed
    {
        add => Instance._changed += value;
        remove
        {
            if (TryGetInstance is { } here) here._changed -= value;
        }
    }

    public static DailyMissionSnapshot? Snapshot => TryGetInstance?._snapshot;

    /// <summary>How many tasks are done and not yet rewarded.</summary>
    public static int ClaimableCount => Snapshot?.ClaimableCount ?? 0;

    public static async Task<ApiResponse<DailyTaskResponse>> RefreshAsync(CallType callType) =>
        await Orders.Fetch(RemoteCalls.GetDailyTasks, new RequestDTO(), callType) ?? ApiResponse.Interrupted<DailyTaskResponse>();

    public static void ApplySnapshot(DailyMissionSnapshot? snapshot)
    {
        // A reply without a snapshot leaves the known one alone; only Clear and ResetSession empty
        // it.
        if (snapshot is not null) Instance.Set(snapshot);
    }

    public static void Clear() => Instance.Set(null);

    void IPlayerService.ResetSession() => Set(null);

    void IPlayerService.FollowServer()
    {
        // Without a snapshot nothing is asked.
        if (_snapshot is not null) RefreshAsync(CallType.NonForceCancel).Go();
    }

    private void Set(DailyMissionSnapshot? snapshot)
    {
        _snapshot = snapshot;
        _changed?.Invoke();
        Door.Refresh();
    }
}
