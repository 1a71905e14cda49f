using System.Globalization;
using Cowbell.Game.Economy.Bank;
using Cowbell.Game.Net;

namespace Cowbell.Game.Services;

// What the player's place pays every midnight. He has it already; the ranking page tells him once.
public sealed partial class ArenaService
{
    private const string LastTold = "ArenaNightTold";
    private const double ReadingTime = 4;

    private readonly Dictionary<string, Payout> _payouts = [];
    private (string Id, string Words)? _lastNight;

    /// <summary>Those that he hasn't seen, the oldest first.</summary>
    public IEnumerable<ArenaDailyRewardNotification> PendingRewards => _payouts.Values.Select(static payout => payout.News).OrderBy(static news => news.Day, StringComparer.Ordinal);

    /// <summary>Told whenever <see cref="PendingRewards"/> are others.</summary>
    public event Action? RewardsChanged;

    /// <summary>Also those that came while he was away.</summary>
    public void OnLoggedIn() => NotificationManager.Instance.Subscribe(NotificationType.ArenaDailyReward, HandleReward, loadOldNotif: true).Go();

    /// <summary>Whether he has heard of a night at home, or read of it in its letter.</summary>
    public bool IsKnown(ArenaDailyRewardNotification night) =>
        _payouts.GetValueOrDefault(night.Day ?? "") is { } payout && payout.Ids.Contains(Preferences.Instance.GetString(LastTold) ?? "")
        || night.Message?.Text is { } words && InboxController.Instance.Messages.Any(letter => letter.ReadAt != 0 && letter.Message?.Text == words);

    /// <summary>He has seen what a day has paid.</summary>
    /// <returns>False when the server doesn't know that yet: he is told again.</returns>
    public async Task<bool> AcknowledgeRewardAsync(string day)
    {
        if (!_payouts.TryGetValue(day, out var payout) || await RewardBankUtility.SyncWalletAsync() is not { IsSuccessful: true } || !await NotificationManager.Instance.Delete([.. payout.Ids])) return false;
        if (_payouts.Remove(day)) RewardsChanged?.Invoke();
        return true;
    }

    // Who came for his place at night, and whether he still has it, he hears at home.
    protected override void Update()
    {
        if (_lastNight is not { } night || !Visit.IsOpenToNews) return;
        _lastNight = null;
        Preferences.Instance.Set(LastTold, night.Id);
        OverlayScreen.Instance.ShowMessage(night.Words, ReadingTime);
    }

    private void HandleReward(Notification notification)
    {
        if (NotificationManager.DeserializeNotifContent<ArenaDailyRewardNotification>(notification) is not { Day: { Length: > 0 } day } news) return;
        var ids = _payouts.GetValueOrDefault(day)?.Ids ?? [];
        // It may come live and once more from those that were kept.
        if (ids.Contains(notification.Id)) return;
        _payouts[day] = new Payout(news, [.. ids, notification.Id]);
        if (news.Message?.Key is { } told && (told.StartsWith("Inbox_ArenaLost", StringComparison.Ordinal) || told.StartsWith("Inbox_ArenaHeld", StringComparison.Ordinal)) && day == DateTimePro.Today.AddDays(-1).ToString("yyyy-MM-dd", CultureInfo.InvariantCulture)
            && notification.Id != Preferences.Instance.GetString(LastTold)) _lastNight = (notification.Id, news.Message.Text ?? "");
        RewardsChanged?.Invoke();
        RewardBankUtility.SyncWalletAsync().Go();
    }

    private void ForgetRewards()
    {
        NotificationManager.TryGetInstance?.UnSubscribe(NotificationType.ArenaDailyReward, HandleReward);
        _payouts.Clear();
        _lastNight = null;
        RewardsChanged?.Invoke();
    }

    private sealed record Payout(ArenaDailyRewardNotification News, List<string> Ids);
}
