using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Game.Pages.Home;

namespace Cowbell.Game.Pages.Entry;

/// <summary>
/// The first page: finds the server and signs the player in, behind the game's first picture. He sees it only when that failed,
/// with the reason and a button to try again, or when he has logged out.
/// </summary>
public sealed class LoginPage : UIView
{
    private const double SignInLimit = 10;
    private const string Banned = "User account banned";

    private SceneObject _waitPanel = null!, _loginPanel = null!, _noConnectionPanel = null!;
    private Image _sign = null!, _eatenCable = null!, _noCable = null!;
    private Label _txtTrouble = null!, _txtPlace = null!;
    private Button _btnDeviceLogin = null!, _btnCheckConnection = null!, _btnTakeCopy = null!, _btnBeginAnew = null!;
    private Row _others = null!;
    private string _noConnection = "";
    private bool _isInitializing;

    /// <summary>Whether it is still on its way to the next page.</summary>
    public bool IsWaitingForEntry => _waitPanel.Shown;

    // A question about the connection must be seen.
    public override bool KeepsSplash => IsWaitingForEntry && !NoticePopUp.Instance.IsActive;

    public override void Init()
    {
        if (_isInitializing) return;
        if (UserUtility.LeftAs is not null) ShowDoor(LocalPlayIdentity.Others);
        else InitializeEntryAsync(Lifetime).Go();
    }

    protected override void Created()
    {
        base.Created();
        _btnDeviceLogin.Tapped += ComeIn;
        _btnCheckConnection.Tapped += Init;
        _btnTakeCopy.Tapped += () => Replace(withCopy: true);
        _btnBeginAnew.Tapped += () => NoticePopUp.Instance.NewPopUp().WithContent(DynamicTexts.GetText("Saves_BeginAnew"))
            .WithButton(DynamicTexts.GetText("Yes"), () => Replace(withCopy: false), NoticePopUpButtonType.Confirm)
            .WithButton(DynamicTexts.GetText("No"), null, NoticePopUpButtonType.Cancel);
        _noConnection = _txtTrouble.Text;
    }

    /// <summary>Whoever has logged out can come in again, and so can everybody else who has played here, or somebody new.</summary>
    internal void ShowDoor(IReadOnlyList<string> others)
    {
        ShowOnly(_loginPanel);
        _others.Fill<LoginPlayerItem, int?>([.. Enumerable.Range(0, others.Count), null], (item, other) => item.SetData(other is { } place ? others[place] : null, () => Actions.Run(() => ComeInAs(other)).Go()));
    }

    /// <param name="other">Null for somebody new, who begins with his lessons.</param>
    private async Task ComeInAs(int? other)
    {
        if (other is null && !await NoticePopUp.Instance.Ask(DynamicTexts.GetText("BeginAsNew"), Showing)) return;
        LocalPlayIdentity.Change(UserUtility.LeftAs ?? "", other);
        ComeIn();
    }

    private void ComeIn()
    {
        UserUtility.LeftAs = null;
        Init();
    }

    private async Task InitializeEntryAsync(CancellationToken token)
    {
        _isInitializing = true;
        ShowTrouble(null);
        try
        {
            var trouble = await Enter(token);
            if (trouble is not null) ShowTrouble(trouble);
        }
        // A call that was given up while the page is still seen is a lost connection like any other.
        catch (Exception error) when (error is not OperationCanceledException || !Showing.IsCancellationRequested)
        {
            LogManager.LogError($"Login: {error}");
            if (error is ServerFaultException { Fault: var fault }) ShowFault(fault);
            else if (error is IOException full && full.IsDiskFull()) ShowTrouble(DynamicTexts.GetText(ErrorKeys.DiskFull));
            else if (error is UnauthorizedAccessException) ShowFault(new ServerFault(ServerTrouble.Other, error.Message, Preferences.Instance.Folder));
            else ShowTrouble("");
        }
        finally
        {
            _isInitializing = false;
        }
    }

    /// <summary>Null when the player has been sent on, or somebody else takes care of him; else the reason that he shall read, "" for a lost connection.</summary>
    private static async Task<string?> Enter(CancellationToken token)
    {
        var entry = GameEntryController.Instance;
        // The connection before this one may still be ending.
        await Frames.Until(() => !entry.IsResolving, token);
        if (!await entry.ResolveEntryAsync(token))
        {
            if (entry.LastResolution is { HasOtherRules: true }) return DynamicTexts.GetText("OtherBuild_Guest");
            if (entry.LastResolution is not { Status: GameStatusResolution.Maintenance } closed) return "";
            await NavigationController.Instance.NavigateToViewAsync(UIViewName.MaintenancePopUp, closed);
            return null;
        }

        var generation = GameEntryController.Generation;
        bool IsOver() => generation != GameEntryController.Generation || GameUpdateController.IsMandatoryPending || GameEntryController.IsRestarting || token.IsCancellationRequested;
        var server = GameServerManager.Instance;
        server.ResetUser();

        if (!server.UserHasSession() || !await server.ValidateSession())
        {
            if (IsOver()) return null;
            if (await LoginWithDevice(server) is { } refusal) return IsOver() ? null : refusal;
        }
        if (IsOver()) return null;
        if (!await InitializeUser(server)) return IsOver() ? null : "";
        if (IsOver()) return null;

        NavigationController.Instance.StartingViewName = UIViewName.LoadingPage;
        await NavigationController.Instance.NavigateToViewAsync(UIViewName.LoadingPage, clearStack: true);
        return null;
    }

    /// <summary>Null when the server knows this installation now.</summary>
    private static async Task<string?> LoginWithDevice(GameServerManager server)
    {
        using var limit = new CancellationTokenSource(TimeSpan.FromSeconds(SignInLimit));
        var response = await server.AuthenticateDevice(limit.Token);
        if (response.IsSuccessful)
        {
            UserUtility.LoginType = LoginType.Device;
            return null;
        }
        return response.ErrorMessage.Contains(Banned, StringComparison.Ordinal) ? DynamicTexts.GetText("UserBannedError")
            : response.RichMessage is { IsValid: true } refusal ? refusal.Text : "";
    }

    private static async Task<bool> InitializeUser(GameServerManager server)
    {
        try
        {
            return (await NetworkCaller.Invoke(server.InitializeUser, CallType.ForceRetry, silent: true)).IsSuccessful;
        }
        catch (SessionInvalidException)
        {
            // The account is gone: this installation gets a new one.
            return await LoginWithDevice(server) is null && (await NetworkCaller.Invoke(server.InitializeUser, CallType.ForceRetry, silent: true)).IsSuccessful;
        }
    }

    private void Replace(bool withCopy)
    {
        Current.Get<IOwnServer>().ReplaceSaves(withCopy);
        Init();
    }

    /// <summary>The game's own server can't begin. Against torn saves there is something else to do than to try again.</summary>
    private void ShowFault(ServerFault fault)
    {
        var hasCopy = fault.CopyTS > 0;
        ShowTrouble(fault.Trouble switch
        {
            ServerTrouble.OpenElsewhere => DynamicTexts.GetText("GameAlreadyOpen"),
            ServerTrouble.DiskFull => DynamicTexts.GetText(ErrorKeys.DiskFull),
            ServerTrouble.NewerSaves => DynamicTexts.GetText("Saves_Newer"),
            ServerTrouble.LockedSaves => DynamicTexts.GetText("Saves_Locked"),
            ServerTrouble.UnreadableSaves when hasCopy => DynamicTexts.GetText("Saves_UnreadableWithCopy").WithParams(AgeOf(fault.CopyTS)),
            ServerTrouble.UnreadableSaves => DynamicTexts.GetText("Saves_Unreadable"),
            _ => DynamicTexts.GetText("Saves_OutOfReach"),
        });
        var isUnreadable = fault.Trouble == ServerTrouble.UnreadableSaves;
        _btnCheckConnection.Object.Shown = !isUnreadable;
        _btnTakeCopy.Object.Shown = isUnreadable && hasCopy;
        _btnBeginAnew.Object.Shown = isUnreadable;
        _txtPlace.Text = fault.Folder;
        _txtPlace.Object.Shown = fault.Trouble is ServerTrouble.UnreadableSaves or ServerTrouble.LockedSaves or ServerTrouble.Other;
    }

    private static string AgeOf(long madeTS) => TimeHelper.GetRemainingTimeShortString(TimeSpan.FromSeconds(Math.Max(0, DateTimePro.UnixNow - madeTS)));

    private void ShowOnly(SceneObject panel)
    {
        foreach (var one in (SceneObject[])[_waitPanel, _loginPanel, _noConnectionPanel]) one.Shown = one == panel;
    }

    /// <param name="reason">Null while there is none, "" for a lost connection.</param>
    internal void ShowTrouble(string? reason)
    {
        ShowOnly(reason is null ? _waitPanel : _noConnectionPanel);
        var isLost = string.IsNullOrEmpty(reason);
        // Whoever isn't let in has a connection.
        (_eatenCable.Object.Shown, _noCable.Object.Shown) = (isLost, !isLost);
        _sign.Art = new ArtName(isLost ? "icons/marks/wifi-lost" : "icons/marks/lock");
        _txtTrouble.Text = !isLost ? reason! : Current.Find<IOwnServer>() is { IsFriends: true } ? DynamicTexts.GetText("FriendIsAway") : _noConnection;
        _btnCheckConnection.Object.Shown = true;
        _btnTakeCopy.Object.Shown = _btnBeginAnew.Object.Shown = _txtPlace.Object.Shown = false;
    }
}
