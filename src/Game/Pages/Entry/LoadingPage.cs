/*
 * Loads the game's content, then its storage records, the profile and the startup services, and
 * opens the home page. SyncAllStorageObjects starts a run that cancels the one before and waits
 * for it to end. FetchAll does the loading and notes each finished step in a flag or by removing a
 * record from _allObjects, so a retry skips it. A false result or an error brings up the failure
 * panel with its retry button, unless the run was cancelled or the connection is ending.
 */
using System.Globalization;
using Cowbell.Game.Data;
using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Bank;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Matches;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Game.Pages.Online;
using Cowbell.Game.Services;
using Cowbell.Game.Services.Online;
using Cowbell.Game.Services.Orbs;
using Cowbell.Game.Tutorial;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Pages.Entry;

/// <summary>
/// Brings everything that the game needs of its server, and goes home. What fails can be tried again, and begins where it stopped.
/// </summary>
public sealed class LoadingPage : UIView
{
    private const int MaxRequestRetries = 3;
    private const double RetryDelay = 0.5, BytesInMebibyte = 1 << 20;

    /// <summary>A start that takes no longer than this needs no picture after the first one.</summary>
    private const double ShortStart = 1;

    private const float Farewell = 0.7f;

    /// <summary>Profile, services and orbs count like a record each.</summary>
    private const int StepsAfterRecords = 2;

    private SceneObject _loadingPanel = null!, _loadingFailedPanel = null!;
    private Slider _progressSlider = null!;
    private Label _txtProgress = null!, _txtTitle = null!;
    private Button _btnRetry = null!;
    /// <summary>
    /// Filled only after UpdateContent has succeeded, so null also tells FetchAll to do the content
    /// step.
    /// </summary>
    private List<StorageObject>? _allObjects;
    /// <summary>
    /// Each flag survives a failed run and is reset only by Init. _startupInitialized is set only
    /// when the profile and the missions are done.
    /// </summary>
    private bool _profileInitialized, _missionsInitialized, _startupInitialized, _isDownloading;
    private long _shortUntil;
    /// <summary>
    /// The latest run. The retry button checks it, and the next run awaits it, so two runs never
    /// load at the same time.
    /// </summary>
    private Task _run = Task.CompletedTask;
    private CancellationTokenSource? _cancellation;

    /// <summary>The records that haven't come yet; null while nobody has asked for any.</summary>
    public IReadOnlyList<StorageObject>? Missing => _allObjects;

    /// <summary>
    /// The first picture stays for at most one second after Init, and gives way earlier to a
    /// failure or a notice.
    /// </summary>
    public override bool KeepsSplash => _loadingPanel.Shown && Clock.Frame.Now < _shortUntil && !NoticePopUp.Instance.IsActive;

    private bool IsBehindSplash => Stage.Root.All<MainSceneManager>().Any(static start => !start.IsReady);

    private static List<StorageObject> All => DataInstaller.Instance.StorageObjects;

    public override void Init()
    {
        (_allObjects, _profileInitialized, _missionsInitialized, _startupInitialized) = (null, false, false, false);
        _shortUntil = Clock.Frame.Now + Clock.Ticks(ShortStart);
        DailyMissionController.Clear();
        NavigationController.Instance.Stay(Showing);
        ShowCheckingPhase();
        SyncAllStorageObjects();
    }

    /// <summary>Whoever has seen it sees it over the next page until that has its pictures.</summary>
    public override void Disable()
    {
        if (!IsBehindSplash)
        {
            this.PutOn(UILayer.Splash);
            (Animator.DisableBehaviour, Animator.DisableTime, Animator.DisableEase) = (UIAnimationBehaviour.Fade, Farewell, Ease.CubicIn);
        }
        base.Disable();
    }

    protected override void Created()
    {
        base.Created();
        _btnRetry.Tapped += () =>
        {
            // A tap while a run is still going does nothing, so it can't cancel loading that may
            // yet succeed.
            if (_run.IsCompleted) SyncAllStorageObjects();
        };
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        _cancellation = _cancellation.CancelLastLoad();
    }

    private void SyncAllStorageObjects()
    {
        _cancellation.CancelLastLoad();
        // Linked to the connection, so that its end stops the loading as well as a new run or the
        // page's destruction does.
        _cancellation = CancellationTokenSource.CreateLinkedTokenSource(GameEntryController.ConnectionToken);
        _run = SyncAllStorageObjectsAsync(_run, _cancellation.Token);
        _run.Go();
    }

    private async Task SyncAllStorageObjectsAsync(Task before, CancellationToken token)
    {
        // One that was given up may still be waiting for an answer.
        await before;
        // A newer run or a lost connection may have cancelled this one while it waited; it must
        // not touch the panels then.
        if (token.IsCancellationRequested) return;
        (_loadingPanel.Shown, _loadingFailedPanel.Shown) = (true, false);
        try
        {
            if (await FetchAll(token)) await ExecuteFinishLoading();
            else ShowFailure();
        }
        catch (Exception error)
        {
            // Whoever has ended the connection leads the player on.
            if (token.IsCancellationRequested || IsInterrupted) return;
            // A cancellation that reaches this line came from neither this run nor a restart, so
            // the player sees the failure, but it isn't logged as an error.
            if (error is not OperationCanceledException) LogManager.LogError($"Loading: {error}");
            ShowFailure();
        }
    }

    private static bool IsInterrupted => GameUpdateController.IsMandatoryPending || GameEntryController.IsRestarting;

    private async Task<bool> FetchAll(CancellationToken token)
    {
        if (_allObjects is null)
        {
            await UpdateContent(token);
            // A copy: records are removed from it as they arrive, while the full list keeps the
            // total that ShowProgress needs.
            _allObjects = [.. All];
        }
        ShowServerPhase();
        // Reached when everything was loaded but opening home failed; the retry then goes straight
        // there.
        if (_startupInitialized) return true;

        // ToArray is needed because SyncStorageObject removes records from the list. One that
        // finished at once would otherwise change the list while it is being enumerated.
        await Task.WhenAll(_allObjects.ToArray().Select(record => SyncStorageObject(record, token)));
        token.ThrowIfCancellationRequested();
        // Records that are left have used up their tries. The next run asks only for these.
        if (_allObjects.Count > 0) return false;

        _profileInitialized = _profileInitialized || await RetryRequestAsync(() => ProfileController.Instance.InitializeAsync(token), token);
        ShowProgress();
        _startupInitialized = _profileInitialized && await InitializeStartupAsync(token);
        ShowProgress();
        return _startupInitialized;
    }

    /// <summary>What belongs to the game itself, but for pictures that come when somebody wants to see them.</summary>
    private async Task UpdateContent(CancellationToken token)
    {
        var preview = CharacterPreviewDefinition.Instance;
        // The preview definition must be loaded first, because its PackLabel names what is
        // downloaded below.
        if (!(await Current.Get<IStorageApi>().Load(preview)).IsSuccessful) throw new InvalidOperationException("Could not load cached character preview configuration.");
        token.ThrowIfCancellationRequested();
        await StartupAddressableDownloader.DownloadAsync(new ContentDelivery(ContentCatalog.Own), preview.PackLabel, ShowDownloadProgress, token);
        await FriendsAnimals.Fetch(ShowDownloadProgress, token);
    }

    private async Task SyncStorageObject(StorageObject record, CancellationToken token)
    {
        var storage = Current.Get<IStorageApi>();
        Response? last = null;
        // Keeps the latest answer, so that the log below can give its status and message after the
        // retries.
        async Task<bool> Try(Func<IStorageObject, Task<Response>> request) => (last = await request(record)).IsSuccessful;

        // Get is asked for only after Load has succeeded, and each has its own set of tries.
        var isThere = await RetryRequestAsync(() => Try(storage.Load), token) && await RetryRequestAsync(() => Try(storage.Get), token);
        token.ThrowIfCancellationRequested();
        if (isThere)
        {
            _allObjects!.Remove(record);
            ShowProgress();
        }
        else LogManager.LogError($"{record.ObjectName} {record.Key} didn't come: {last?.StatusCode} {last?.ErrorMessage}");
    }

    private static async Task<bool> RetryRequestAsync(Func<Task<bool>> request, CancellationToken token)
    {
        // Attempts 0 to 3 make four calls with three pauses of half a second between them. An
        // exception counts as a failed try, unless the run is cancelled or interrupted; then it
        // passes to the caller.
        for (var attempt = 0; ; attempt++)
        {
            CheckConnection();
            try
            {
                if (await request()) return true;
            }
            catch (Exception error) when (!token.IsCancellationRequested && !IsInterrupted)
            {
                LogManager.LogError($"Loading: {error.Message}");
            }
            // Checked again after the call, because the connection may have ended during it.
            // Throwing instead of returning false keeps the failure panel away in that case.
            CheckConnection();
            if (attempt == MaxRequestRetries) return false;
            await Clock.Real.Delay(RetryDelay, token);
        }

        void CheckConnection()
        {
            token.ThrowIfCancellationRequested();
            if (IsInterrupted) throw new OperationCanceledException("The connection has ended.");
        }
    }

    /// <summary>Lets the services begin that need the player and the definitions.</summary>
    private async Task<bool> InitializeStartupAsync(CancellationToken token)
    {
        LocalizationController.InitializeLocalization();
        DateTimePro.SetZoneOffset(GameConfigs.Instance.TimeZoneOffset);
        // Another server may want another bank.
        BankApi.Install();
        _missionsInitialized = _missionsInitialized
            || await RetryRequestAsync(async () => (await DailyMissionController.RefreshAsync(CallType.NonForceCancel)).IsSuccessful, token);
        // Stops before the journals, and leaves _startupInitialized false, so that a retry comes
        // back here with the profile kept.
        if (!_missionsInitialized) return false;
        EarlierJournals.TakeOver();
        await BattleJournal.Recover();
        token.ThrowIfCancellationRequested();
        Neighbour.WelcomePlayer();
        return true;
    }

    private static async Task ExecuteFinishLoading()
    {
        var navigation = NavigationController.Instance;
        navigation.StartingViewName = UIViewName.HomePage;
        TutorialController.Instance.IsAwaited = true;
        // The last game was closed over a live match: that goes on, so nothing else keeps him now.
        var isAwaited = Door.To(UIViewName.OnlineBattleHomePage).IsOpen && await OnlineBattleService.Instance.TryResumeAsync();
        // The block covers both navigations and the search for the match, and is released even if
        // one of them throws. Without a match to resume, the using statement holds null and does
        // nothing.
        using (isAwaited ? OverlayScreen.Instance.Block(CancellationToken.None) : null)
        {
            if (!await navigation.NavigateToViewAsync(UIViewName.HomePage, clearStack: true)) throw new InvalidOperationException("Home can't be shown.");
            // Opened after home, which has cleared the stack.
            if (isAwaited && await navigation.NavigateToViewAsync(UIViewName.OnlineBattleHomePage)) await OnlineBattleFlow.FindMatchAsync();
        }
        await BattleJournal.TellOfBroken();
        if (!isAwaited) await FriendPopUp.Welcome(Orders.Instance.Player);
        TutorialController.Instance.ExecuteTutorialTasks();
        // Not awaited, as it may wait long for calm at home, and the loading run must not stay
        // open for that.
        ShowUnseenOrbs().Go();
    }

    /// <summary>What the last game was closed over: an orb that the player hasn't seen to its end, or else those who came out of one.</summary>
    private static async Task ShowUnseenOrbs()
    {
        var (orbs, navigation, player) = (OrbController.Instance, NavigationController.Instance, Orders.Instance.Player);
        await orbs.WelcomeAsync();
        if (player.IsCancellationRequested) return;
        // With a pending result or an unresolved request the orb's own page opens instead, if it
        // can be opened.
        if (orbs is { PendingResult: null, HasUnresolvedRequest: false })
        {
            // A new level and its prizes come first.
            await Frames.Until(static () => Visit.IsCalmAtHome, player);
            await orbs.ShowRecruitmentAsync();
        }
        else if (navigation.CanOpen(UIViewName.OrbChamberPage)) await navigation.NavigateToViewAsync(UIViewName.OrbChamberPage, orbs.PendingResult?.OrbId);
    }

    private void ShowCheckingPhase()
    {
        _isDownloading = false;
        _txtTitle.Text = DynamicTexts.GetText("Loading_CheckingData");
        ShowBar(null, 0);
    }

    private void ShowDownloadProgress(long downloaded, long total)
    {
        // Without a known total there is no share to show, and zero would be a divisor below.
        if (total < 1) return;
        if (!_isDownloading) _txtTitle.Text = DynamicTexts.GetText("Loading_DownloadingData");
        _isDownloading = true;
        // Sizes have at most one decimal: 1572864 bytes are 1.5 mebibytes.
        ShowBar(DynamicTexts.GetText("Loading_DownloadSize").WithParams(Size(downloaded), Size(total)), downloaded / (double)total);

        static string Size(long bytes) => (bytes / BytesInMebibyte).ToString("0.#", CultureInfo.InvariantCulture);
    }

    private void ShowServerPhase()
    {
        _txtTitle.Text = DynamicTexts.GetText("Loading_ServerData");
        ShowProgress();
    }

    private void ShowProgress()
    {
        var steps = (_profileInitialized ? 1 : 0) + (_startupInitialized ? 1 : 0);
        // With 8 records, 2 of them missing and neither flag set, this is (8 - 2 + 0) / (8 + 2),
        // or 60%. It reaches 100% only when both flags are set too.
        var share = (All.Count - _allObjects!.Count + steps) / (double)(All.Count + StepsAfterRecords);
        ShowBar(string.Create(CultureInfo.InvariantCulture, $"{(int)(share * 100)}%"), share);
    }

    /// <param name="text">Null while nobody knows how long it takes.</param>
    private void ShowBar(string? text, double share)
    {
        // Behind the first picture nobody sees it, and drawing each step keeps the start up.
        if (text is not null && KeepsSplash && IsBehindSplash) return;
        // A null text hides both the bar and its label, as in the checking phase.
        _progressSlider.Object.Shown = _txtProgress.Object.Shown = text is not null;
        _txtProgress.Text = text ?? "";
        _progressSlider.SetSilently((float)share);
    }

    private void ShowFailure() => (_loadingPanel.Shown, _loadingFailedPanel.Shown) = (false, true);
}
