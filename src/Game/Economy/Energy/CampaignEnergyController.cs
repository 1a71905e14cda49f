using Cowbell.Game.App.Hud;
using Cowbell.Game.Net;
using Cowbell.Game.Services;

namespace Cowbell.Game.Economy.Energy;

/// <summary>
/// The energy that campaign levels cost, and the day's attempts at each, as the server counts them. Between its answers it is
/// reckoned on; <see cref="CampaignEnergyUpdated"/> tells of each answer.
/// </summary>
[Kept("Packs of energy are shown with their full number.", nameof(RefillDisplayCap))]
public sealed partial class CampaignEnergyController : SceneSingleton<CampaignEnergyController>, IPlayerService
{
    private const string GiftReminder = "CampaignEnergyLoginGift", FullReminder = "CampaignEnergyFull";
    private const double HourRetrySeconds = 30, ReadingTime = 4;

    private readonly CampaignEnergyState _state = new();
    private bool _isLoggedIn, _isAsking;
    private double _nextAsking;
    private long _untoldGift, _askedWindow;
    private DateTime _giftAsked;
    private string? _activeCampaign;
    private (long FullTS, long GiftTS, bool Enabled, long GiftAmount)? _scheduledNotifications;

    public CampaignEnergyStatus? Status => _state.Status;
    public bool IsEnabled => _state.IsEnabled;
    public long ServerNow => _state.GetServerNow(Clock.Real.Time);
    public long Energy => CampaignEnergyRules.GetDisplayedEnergy(Status, ServerNow);
    public long Cap => Status?.Cap ?? 0;
    public bool IsFull => CampaignEnergyRules.IsFull(Status, ServerNow);
    public long NextEnergySeconds => CampaignEnergyRules.GetRemainingSeconds(CampaignEnergyRules.GetNextEnergyTS(Status, ServerNow), ServerNow);
    public long NextDaySeconds => CampaignEnergyRules.GetRemainingSeconds(Status?.NextDayTS ?? 0, ServerNow);
    public static long RefillDisplayCap => CampaignEnergyDefinition.Instance.RefillDisplayCap;

    /// <summary>A player has come in.</summary>
    public void OnLoggedIn()
    {
        ResetSession();
        _isLoggedIn = true;
        RefreshAsync(login: true).Go();
    }

    /// <summary>Forgets him.</summary>
    public void ResetSession()
    {
        (_activeCampaign, _isLoggedIn, _isAsking, _nextAsking, _untoldGift, _askedWindow, _giftAsked, _scheduledNotifications) = (null, false, false, 0, 0, 0, default, null);
        _state.Clear();
    }

    public IEnumerable<NotificationData?> Reminders =>
        [NotificationData.Of(FullReminder, GetFullNotificationTime()), NotificationData.Of(GiftReminder, GetGiftNotificationTime())];

    /// <summary>Whoever is here needn't be called for the gift: he gets it.</summary>
    public bool Holds(NotificationData reminder) => reminder.Id switch
    {
        GiftReminder => !Stage.Screen.Watched && reminder.FireTime > _giftAsked,
        FullReminder => IsFull,
        _ => true,
    };

    /// <summary>Whose levels are fetched along when nobody names a campaign.</summary>
    public void SetActiveCampaign(string? campaignId) => _activeCampaign = campaignId;

    /// <summary>A level's cost and attempts; null while energy is switched off.</summary>
    public CampaignEnergyNodeStatus? GetNode(string? campaignId, int level) => _state.GetNode(campaignId, level);

    /// <summary>The energy that a fight at a level costs, or a win without one.</summary>
    public long GetCost(string? campaignId, int level) =>
        Status is { Enabled: false } ? 0 : GetNode(campaignId, level)?.EnergyCost ?? LevelCollection.Instance.GetCampaign(campaignId)?.GetLevel(level)?.Energy ?? 0;

    public CampaignStartBlocker GetStartBlocker(string? campaignId, int level) =>
        level < 0 ? CampaignStartBlocker.None : CampaignEnergyRules.GetStartBlocker(GetNode(campaignId, level), Energy);

    /// <summary>Whether he has what lifts it: the price of more energy, or of new tries.</summary>
    public bool CanLift(CampaignStartBlocker blocker, string? campaignId, int level) => blocker switch
    {
        CampaignStartBlocker.NotEnoughEnergy => CanPay(Status?.Purchase),
        // New tries alone don't begin a battle.
        CampaignStartBlocker.NoAttempts => Energy >= GetCost(campaignId, level) && CanPay(GetNode(campaignId, level)?.Refresh),
        _ => false,
    };

    /// <summary>How long it takes until there is so much energy.</summary>
    public long GetSecondsUntil(long energy) => Status is { } status ? CampaignEnergyRules.GetRemainingSeconds(CampaignEnergyRules.GetEnergyTS(status, energy, ServerNow), ServerNow) : 0;

    /// <summary>When to remind the player, by the device's clock; null for never.</summary>
    public DateTime? GetFullNotificationTime() => NotificationData.GetFireTime(CampaignEnergyRules.GetFullNotificationTS(Status), ServerNow);

    /// <inheritdoc cref="GetFullNotificationTime"/>
    public DateTime? GetGiftNotificationTime() =>
        Status is { Enabled: true, LoginGiftAmount: >= 1 } ? NotificationData.GetFireTime(Status.NextGiftWindowTS, ServerNow) : null;

    void IPlayerService.FollowServer() => RefreshAsync(login: false).Go();

    protected override void Enabled()
    {
        base.Enabled();
        Stage.Screen.Returned += AskForGift;
    }

    protected override void Disabled() => Stage.Screen.Returned -= AskForGift;

    protected override void Update()
    {
        if (!_isLoggedIn || !IsEnabled) return;
        if (_untoldGift > 0 && Visit.IsOpenToNews)
        {
            OverlayScreen.Instance.ShowMessage(DynamicTexts.GetText("CampaignEnergyGift").WithParam(_untoldGift), ReadingTime);
            _untoldGift = 0;
        }
        if (!_isAsking && Clock.Real.Time >= _nextAsking && Status is { } status && (IsPast(status.NextDayTS) || IsPast(status.NextGiftWindowTS) || status.NextGiftWindowTS != _askedWindow)) AskAtTheHour().Go();

        // At midnight the day's gifts are shown first, and they go by the game's own clock, which may be a moment behind.
        bool IsPast(long hour) => hour > 0 && Math.Min(ServerNow, DateTimePro.UnixNow) >= hour;
    }

    // The server gives it once for each part of the day.
    private void AskForGift()
    {
        if (_isLoggedIn) RefreshAsync(login: true).Go();
    }

    /// <summary>With a new day the counts begin anew, and at some hours there is a gift.</summary>
    private async Task AskAtTheHour()
    {
        var player = Orders.Instance.Player;
        _isAsking = true;
        await RefreshAsync(login: true);
        if (player.IsCancellationRequested) return;
        _isAsking = false;
        _nextAsking = Clock.Real.Time + HourRetrySeconds;
    }

    private static bool CanPay(CampaignEnergyQuote? price) => CampaignEnergyRules.HasEnoughCurrency(price, UserWallet.Instance[price?.Currency ?? ""]);

    private void Apply(CampaignEnergyStatus? status)
    {
        if (!_state.TryApply(status, Clock.Real.Time)) return;
        var notifications = (CampaignEnergyRules.GetFullNotificationTS(status), status!.NextGiftWindowTS, status.Enabled, status.LoginGiftAmount);
        if (_scheduledNotifications != notifications)
        {
            _scheduledNotifications = notifications;
            PushNotificationManager.Instance.SetLocalNotifications();
        }
        Stage.Messages.Send(new CampaignEnergyUpdated());
    }
}
