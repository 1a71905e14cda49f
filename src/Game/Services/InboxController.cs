using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Bank;
using Cowbell.Game.Net;

namespace Cowbell.Game.Services;

/// <summary>The player's letters, the newest first. They are fetched when the server says that something has come, and go when they expire.</summary>
public sealed class InboxController : SceneSingleton<InboxController>, IPlayerService
{
    private const double PauseBeforeRetry = 15;

    private static readonly NotificationType[] _news =
        [NotificationType.BlitzRankingReward, NotificationType.ArenaDailyReward, NotificationType.GameNotification, NotificationType.LetterReceived];

    private List<InboxMessageData> _messages = [];
    private double _clockOffset, _retryAt;
    private bool _isPlayerHere, _isOld, _isLoading;

    /// <summary>The letters, or how far they are.</summary>
    public event Action? Changed;

    public IReadOnlyList<InboxMessageData> Messages => _messages;
    public int UnreadCount => _messages.Count(IsUnread);

    /// <summary>They have been fetched once for this player.</summary>
    public bool IsLoaded { get; private set; }

    /// <summary>The last try has failed; the next one comes by itself.</summary>
    public bool HasError { get; private set; }

    /// <summary>The server's clock, in Unix seconds: it decides what has expired.</summary>
    public long ServerTime => (long)(Clock.Real.Time + _clockOffset);

    public bool IsUnread(InboxMessageData letter) => letter.ReadAt == 0 && letter.ExpiresAt > ServerTime;

    /// <summary>Fetches them anew, without a pause after a failure.</summary>
    public void RequestRefresh() => (_isOld, _retryAt) = (true, 0);

    public void OnLoggedIn()
    {
        _isPlayerHere = true;
        RequestRefresh();
    }

    public void FollowServer() => RequestRefresh();

    public void ResetSession()
    {
        _messages = [];
        (_isPlayerHere, _isLoading, IsLoaded, HasError) = (false, false, false, false);
        Tell();
    }

    /// <summary>Notes that the player has read it. One whose prizes wait for him stays unread.</summary>
    /// <returns>Whether that is known now.</returns>
    public async Task<bool> MarkReadAsync(string id)
    {
        if (_messages.Find(letter => letter.Id == id) is { TransactionState: InboxTransactionState.Pending }) return true;
        if (await Orders.Fetch(RemoteCalls.ReadInbox, new InboxMessageRequest { MessageId = id }) is not { Result: { } read }) return false;
        Apply(read);
        return true;
    }

    /// <summary>Gives the player what is in it.</summary>
    /// <returns>The letter as it is then; null where he got nothing, and was told why.</returns>
    public async Task<InboxMessageData?> ClaimAsync(string id)
    {
        if (await Orders.Send(RemoteCalls.ClaimInbox, new InboxMessageRequest { MessageId = id }) is { Result: { } claimed })
        {
            Apply(claimed);
            return claimed;
        }
        RequestRefresh();
        return null;
    }

    protected override void Enabled()
    {
        base.Enabled();
        if (Dead) return;
        foreach (var kind in _news) NotificationManager.Instance.Subscribe(kind, Receive, loadOldNotif: false).Go();
        // Whatever came while there was no line, nobody has told.
        GameServerManager.Instance.OnSocketConnected += RequestRefresh;
    }

    protected override void Disabled()
    {
        base.Disabled();
        foreach (var kind in _news) NotificationManager.TryGetInstance?.UnSubscribe(kind, Receive);
        if (GameServerManager.TryGetInstance is { } server) server.OnSocketConnected -= RequestRefresh;
    }

    protected override void Update()
    {
        if (_messages.RemoveAll(letter => letter.ExpiresAt <= ServerTime) > 0) Tell();
        if (_isPlayerHere && _isOld && !_isLoading && Clock.Real.Time >= _retryAt) Refresh().Go();
    }

    private void Receive(Notification notification) => RequestRefresh();

    private async Task Refresh()
    {
        (_isLoading, _isOld) = (true, false);
        var player = Orders.Instance.Player;
        var letters = await FetchAll();
        if (player.IsCancellationRequested) return;
        _isLoading = false;
        HasError = letters is null;
        if (letters is null) (_isOld, _retryAt) = (true, Clock.Real.Time + PauseBeforeRetry);
        else Take(letters);
        Tell();
    }

    /// <summary>Null where some of them didn't come.</summary>
    private async Task<List<InboxMessageData>?> FetchAll()
    {
        var letters = new List<InboxMessageData>();
        string? cursor = null;
        do
        {
            if (await Orders.Fetch(RemoteCalls.GetInbox, new InboxListRequest { Cursor = cursor }) is not { Result: { } page }) return null;
            if (cursor is not null && page.NextCursor == cursor)
            {
                LogManager.LogWarning("Inbox synchronization failed: Inbox pagination did not advance");
                return null;
            }
            letters.AddRange(page.Messages);
            _clockOffset = page.ServerTime - Clock.Real.Time;
            cursor = page.NextCursor;
        } while (!string.IsNullOrEmpty(cursor));
        return letters;
    }

    private void Take(List<InboxMessageData> letters)
    {
        // What was given without his doing is in the server's wallet only.
        var hasGifts = letters.Exists(letter => letter.Kind == InboxMessageKind.RewardReceipt && !_messages.Exists(known => known.Id == letter.Id));
        _messages = [.. letters.DistinctBy(letter => letter.Id).Where(letter => letter.ExpiresAt > ServerTime)
            .OrderByDescending(letter => letter.SentAt).ThenByDescending(letter => letter.Id, StringComparer.Ordinal)];
        IsLoaded = true;
        if (hasGifts) RewardBankUtility.SyncWalletAsync().Go();
    }

    private void Apply(InboxMessageData letter)
    {
        var place = _messages.FindIndex(known => known.Id == letter.Id);
        if (place >= 0) _messages[place] = letter;
        Tell();
    }

    private void Tell()
    {
        Changed?.Invoke();
        Door.Refresh();
    }
}
