using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Hud;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Orbs.Machine;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services.Orbs;

namespace Cowbell.Game.Pages.Orbs;

/// <summary>
/// Where orbs are opened, one kind at a time. The server says what is in them; the page closes the machine, asks, and shows it.
/// What was opened and not seen, be it weeks ago, comes before everything else.
/// </summary>
public sealed partial class OrbChamberPage : UIView
{
    /// <summary>Before new friends are introduced, the next page has come to rest.</summary>
    private const double PauseAfterLeaving = 0.35;

    private Label _txtStatus = null!;
    private Button _btnRetry = null!, _btnInfo = null!;
    private OrbData? _orb;

    /// <summary>What came out lies there already, and the machine only comes to rest.</summary>
    private bool _mayLeave;

    /// <summary>Each visit does one thing at a time; what an earlier one has left under way keeps nobody waiting.</summary>
    private OneAtATime _turn = new();

    public Button OpenButton => _btnOpen;

    /// <summary>Takes what came out.</summary>
    public Button CollectButton => _btnContinue;

    /// <summary>What comes out of a single orb is his after a look, without a tap.</summary>
    public bool GivesByItself { get; set; }

    /// <summary>Whether something has come out that the player hasn't taken.</summary>
    public bool HasResult => Result is not null;

    private static OrbController Orbs => OrbController.Instance;

    private static NavigationController Navigation => NavigationController.Instance;

    private bool IsTimed => _orb is { IsTimed: true };

    public override void Init()
    {
        (_turn, _mayLeave) = (new OneAtATime(), false);
        (_shownOperation, _revealedOperation) = (null, null);
        ClearRewards();
        AudioManager.DuckMusic(-6, Showing);
        ShowStatus(null);
        SetOrb(Data as string ?? (Data as OrbData)?.Id);
        Begin(Settle);
    }

    /// <summary>Nobody leaves over something that he hasn't taken: it is his already, and the server is told that he knows.</summary>
    public override void RequestNavigateBack() => BeginToLeave(static () => Navigation.NavigateBack());

    public override void RequestNavigateHome() => BeginToLeave(static () => Navigation.NavigateBackToViewAsync(UIViewName.HomePage));

    /// <summary>As a tap on the button does.</summary>
    internal void OpenOne() => Begin(showing => RequestOpen(1, showing));

    protected override void Created()
    {
        _btnOpen.Tapped += OpenOne;
        _btnBulk.Tapped += () => Begin(OpenBulk);
        _btnContinue.Tapped += () => Begin(Collect);
        _btnRetry.Tapped += () => Begin(Settle);
        _btnStore.Tapped += () => Begin(_ => Leave(static () => Navigation.NavigateToViewAsync(UIViewName.SupplyPage, new SupplyReturnHomeData())));
        _btnInfo.Tapped += () => Navigation.NavigateToView(UIViewName.OrbInfoPopUp, _orb);
        _machine.TubeFilled += tube => _machine.Tubes[tube].ShowNext();
        _machine.Effects.SetControls(_controls, _sideControls);
        _machine.IdleEffects.SetOpenButton(_btnOpen, _countBadge.Object);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<NotifUpdated>(_ => Render());
        Listen<TimedOrbUpdated>(_ => Render());
    }

    /// <summary>Does something unless another thing is being done; the buttons follow.</summary>
    private void Begin(Func<CancellationToken, Task> action) => Do(action, Showing).Go();

    private async Task Do(Func<CancellationToken, Task> action, CancellationToken showing)
    {
        if (_turn.IsRunning || showing.IsCancellationRequested) return;
        try
        {
            await _turn.Run(() =>
            {
                Render();
                return action(showing);
            });
        }
        finally
        {
            if (!showing.IsCancellationRequested) Render();
        }
    }

    /// <summary>Finds out what an earlier opening has left, and shows it on its own orb.</summary>
    private async Task Settle(CancellationToken showing)
    {
        var isSettled = await Insist(Orbs.RecoverAsync, showing);
        if (showing.IsCancellationRequested) return;
        if (Orbs.PendingResult is { } unseen) SetOrb(unseen.OrbId);
        else if (isSettled && (_orb is null || _orb is { CategoryId: OrbData.EventCategory, IsAvailableInSupply: false }))
        {
            // Its event is over.
            await Navigation.NavigateBackFrom(this);
            return;
        }
        else SetOrb(_orb?.Id);
        if (isSettled) ShowStatus(null);
        else ShowError(Orbs.LastError);
        ShowResult();
    }

    private void BeginToLeave(Func<Task<bool>> go)
    {
        if (!_mayLeave) Begin(_ => Leave(go));
        else
        {
            _mayLeave = false;
            Leave(go).Go();
        }
    }

    private async Task Leave(Func<Task<bool>> go)
    {
        if (Orbs.PendingResult is { OperationId: { } operation } && !await Insist(() => Orbs.AcknowledgeAsync(operation), Showing))
        {
            ShowError(Orbs.LastError);
            return;
        }
        var (orbs, lifetime) = (Orbs, Orbs.Lifetime);
        if (!await go()) return;
        await Clock.Frame.Delay(PauseAfterLeaving, lifetime);
        await orbs.ShowRecruitmentAsync();
    }

    /// <summary>Where the line was lost, the player reads that from its panel, and it is done as soon as the line stands again.</summary>
    private static async Task<bool> Insist(Func<Task<bool>> act, CancellationToken showing) =>
        await act() || !showing.IsCancellationRequested && await SocketManager.Instance.Restore(silent: false, showing) && await act();

    private void ShowError(ApiResponse? failure) => ShowStatus(failure?.RichMessage?.Key == ErrorKeys.OrbDefinitionChanged
        ? DynamicTexts.GetText("OrbChamber_Changed")
        : DynamicTexts.GetText("OrbChamber_Recovery"));

    private void ShowStatus(string? text)
    {
        _txtStatus.Text = text ?? "";
        _txtStatus.Object.Shown = text is not null;
    }
}
