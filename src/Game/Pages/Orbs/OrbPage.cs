using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Hud;
using Cowbell.Game.App.Timelines;
using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Orbs;

/// <summary>An orb that sleeps in its cradle and dreams of what may be in it. Woken, it deals its prizes on cards.</summary>
public sealed class OrbPage : UIView<OrbData>
{
    private const int MostCards = 3;
    private const double WakingTime = 0.7, DealTime = 0.25, FlightTime = 0.9;

    private Button _btnInfo = null!, _btnOpen = null!, _btnClaim = null!, _btnHome = null!;
    private OrbCostView _openCost = null!;
    private NotifBadge _notifPanel = null!;
    private GameItemView[] _prizeItems = null!;
    private OrbCardController _cards = null!;
    private SceneObject[] _asleep = null!, _awake = null!;
    private SceneObject _shine = null!, _nightcap = null!, _cradle = null!, _dots = null!;
    private List<BankItem>? _rewards;

    public Button OpenButton => _btnOpen;

    public Button ClaimButton => _btnClaim;

    public override void Init()
    {
        HudController.Instance.SetHudTitle(this, Data.Title);
        _rewards = null;
        Sleep();
        SetVisuals();
        Dream(Showing).Go();
    }

    // Who has woken it stays until he sees what he got.
    public override void RequestNavigateBack()
    {
        if (!Actions.IsRunning) base.RequestNavigateBack();
    }

    public override void RequestNavigateHome()
    {
        if (!Actions.IsRunning) base.RequestNavigateHome();
    }

    protected override void Created()
    {
        _btnOpen.Runs(OpenOrb, Actions);
        _btnClaim.Runs(ClaimRewards, Actions);
        _btnHome.Tapped += RequestNavigateHome;
        _btnInfo.Tapped += () => NavigationController.Instance.NavigateToView(UIViewName.OrbInfoPopUp, Data);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<NotifUpdated>(_ => SetVisuals());
    }

    private void SetVisuals()
    {
        var orb = Data;
        _notifPanel.Show(orb.OrbCount > 1 ? orb.OrbCount : Badge.None);
        // A gift is paid with itself.
        _openCost.Object.Shown = !orb.IsGift;
        _openCost.SetCost(orb.Cost!.Id, orb.Cost.Value);
        // After the last one he goes when he likes.
        var isLast = orb.OrbCount == 0;
        (_btnOpen.Object.Shown, _btnClaim.Object.Shown, _btnHome.Object.Shown) = (_rewards is null && !isLast, _rewards is not null, _rewards is null && isLast);
    }

    private void Sleep()
    {
        Show(awake: false);
        _cards.HideCards();
    }

    private void Show(bool awake)
    {
        foreach (var part in _asleep) part.Shown = !awake;
        foreach (var part in _awake) part.Shown = awake;
    }

    internal async Task OpenOrb()
    {
        var showing = Showing;
        if (await Orders.Send(RemoteCalls.OpenOrb, new ChestRequest(Data.Id), Data.Cost!) is not { Result: { } reply } || showing.IsCancellationRequested) return;
        _rewards = reply.Currencies;
        SetVisuals();
        _btnClaim.Usable = false;
        try
        {
            await Wake(showing);
        }
        finally
        {
            _btnClaim.Usable = true;
        }
    }

    /// <summary>The cradle rocks harder and harder; then the nightcap flies, and the cards come one after the other.</summary>
    private async Task Wake(CancellationToken showing)
    {
        AudioManager.Instance.Play(AudioType.OrbMachineCreak);
        await new Sequence(this).ShakeRotation(0, WakingTime, _cradle, 9, vibrato: 9).ScaleTo(0, WakingTime, _cradle, new(1.05f), Ease.QuadIn).Play().With(showing);
        _cradle.Scale = new(1);
        AudioManager.Instance.Play(AudioType.OrbMachineRelease);
        VibrationController.Instance.PlayHeavyVibrate();
        Show(awake: true);
        _shine.Scale = new(0.4f);
        _nightcap.Position = new(-560, -260);
        _nightcap.Angle = -200;
        _ = new Sequence(this)
            .ScaleTo(0, 0.5, _shine, new(1), Ease.BackOut)
            .MoveTo(0, FlightTime, _nightcap, new(0, 0), Ease.BounceOut)
            .Play();
        _ = this.Tween(static (page, angle) => page._nightcap.Angle = angle, -200, 0, FlightTime, Ease.QuadOut);
        foreach (var (place, reward) in _rewards!.Take(MostCards).Index())
        {
            await Clock.Frame.Delay(DealTime, showing);
            // A single one lies in the middle.
            _cards.ShowCard(_rewards!.Count == 1 ? MostCards / 2 : place, reward);
            AudioManager.Instance.Play(AudioType.OrbRewardAppear);
        }
        await Clock.Frame.Delay(DealTime, showing);
    }

    private async Task ClaimRewards()
    {
        var (rewards, showing) = (_rewards!, Showing);
        // On the cards he has seen them all, unless there were more.
        if (rewards.Count > MostCards) await NavigationController.Instance.VisitAsync(UIViewName.OrbRewardPopUp, new OrbRewardPopUpData(rewards, IsBulkOpening: false), showing);
        else
        {
            using var flight = new PrizeFlight(_cards);
            flight.Start().Go();
        }
        _cards.HideCards();
        // A second tap on the button hits nothing else.
        await Clock.Frame.Delay(FlightTime, showing);
        _rewards = null;
        if (Data.OrbCount > 0) Sleep();
        SetVisuals();
        LevelUpController.ShowCharacterUnlockedPopUp();
    }

    /// <summary>Each cloud has things of its own, so no two ever show the same, and keeps one a little longer than the one before.</summary>
    private async Task Dream(CancellationToken showing)
    {
        var things = (Data.Pillars ?? []).SelectMany(static pillar => pillar?.Items ?? []).SelectMany(static group => group?.OpenRewards ?? []).Select(static reward => reward.Id).Distinct().ToArray();
        if (things.Length == 0) return;
        Stage.Dice.Shuffle(things);
        // They lead to the clouds at the sides.
        _dots.Shown = things.Length >= _prizeItems.Length;
        await Task.WhenAll(_prizeItems.Select((item, place) => ShowReward(item, place, [.. things.Where((_, index) => index % _prizeItems.Length == place)])));

        async Task ShowReward(GameItemView item, int place, string[] own)
        {
            // An orb with a single thing in it dreams of nothing else.
            item.Object.Parent!.Shown = own.Length > 0;
            for (var next = 0; own.Length > 0; next++)
            {
                item.SetItemData(new BankItem(own[next % own.Length], 0));
                await item.Object.Tween(static (thing, scale) => thing.Scale = new(scale), 0, 1, 0.5, Ease.BackOut).With(showing);
                await Clock.Frame.Delay(4 + place, showing);
                await item.Object.Tween(static (thing, scale) => thing.Scale = new(scale), 1, 0, 0.5, Ease.BackIn).With(showing);
                await Clock.Frame.Delay(0.3, showing);
            }
        }
    }
}
