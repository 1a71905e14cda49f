/*
 * Offers to win a level once, two or three times, or a variable number of times, and shows what
 * each choice costs. Render reads the mission in Data, gathers tries, batch limit, energy and
 * cost, and passes them to Show, which sets the buttons and stores the two counts that later taps
 * read. A tap goes through Run to the overload for its kind of mission, which sends the request. A
 * win ends in ShowResult; a refusal closes the page, reports the error or draws again.
 * CampaignEnergyUpdated also makes it draw again, so the counts follow the controller.
 */
using System.Globalization;
using Cowbell.Game.App.Hud;
using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Net;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Lessons;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Energy;

/// <summary>
/// Wins a level several times at once, without a fight. It is opened with the level's <see cref="CampaignMission"/> and costs energy and tries,
/// or with a <see cref="ChallengeMission"/> and costs plays of the day.
/// </summary>
public sealed class AutoWinPopUp : UIView
{
    private const int Triple = 3, Double = 2, ChallengeRunCost = 1;

    private static readonly ArtName _challengeEnergyIcon = new("kit/icon-sword");

    private AutoWinButtonItem _single = null!, _triple = null!, _variable = null!;
    private CampaignEnergyHud _currencyLayout = null!;
    private Label _attemptsText = null!;
    private Button _btnClose = null!;
    /// <summary>
    /// Show writes both on each drawing, and the buttons read them when tapped, so a tap sends the
    /// count that was last drawn.
    /// </summary>
    private int _variableCount, _middleCount;

    /// <summary>As often as possible.</summary>
    public Button VariableButton => _variable.Button;

    private static CampaignEnergyController Energy => CampaignEnergyController.Instance;

    public override void Init()
    {
        // Draws at once from what the controller holds now; the refresh below isn't awaited.
        Render();
        if (Data is CampaignMission mission) Energy.RefreshAsync(login: false, mission.CampaignId).Go();
    }

    protected override void Created()
    {
        _btnClose.Tapped += RequestNavigateBack;
        _single.Button.Runs(() => Run(1), Actions);
        _triple.Button.Runs(() => Run(_middleCount), Actions);
        _variable.Button.Runs(() => Run(_variableCount), Actions);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<CampaignEnergyUpdated>(_ => Render());
    }

    private void Render()
    {
        _currencyLayout.Object.Shown = Data is CampaignMission;
        switch (Data)
        {
            case CampaignMission mission when Energy.IsEnabled:
                // The node's own count goes first, then the level's daily attempts, then 0. With 0
                // the middle button is hidden.
                var remaining = Energy.GetNode(mission.CampaignId, mission.Level)?.Remaining ?? mission.LevelData?.DailyAttempts ?? 0;
                // Whoever is shown it for the first time is told how often.
                var most = TutorialController.TryGetInstance is { Wanted: not null } ? AutoWinTutorial.BatchSize : int.MaxValue;
                // The smaller limit wins: outside a lesson int.MaxValue leaves AutoWinMaxBatch as
                // it is. Status is read without a null check, which relies on the IsEnabled guard
                // of this case.
                Show(remaining, Math.Min(Energy.Status!.AutoWinMaxBatch, most), Energy.Energy, CostOf(mission), CurrencyCollection.GetCurrencyArt(BankItemId.CampaignEnergy));
                break;
            case ChallengeMission { Challenge: var challenge }:
                // Plays serve as both tries and energy, as a run costs one of them. A negative
                // count is shown as 0.
                var plays = Math.Max(0, challenge.GetChallengeEnergy());
                Show(plays, CampaignEnergyDefinition.Instance.AutoWinMaxBatch, plays, ChallengeRunCost, _challengeEnergyIcon);
                break;
        }
    }

    private void Show(int remaining, int batch, long energy, long cost, ArtName? costIcon)
    {
        var options = CampaignEnergyRules.GetAutoWinOptions(energy, cost, remaining, batch);
        _attemptsText.Text = remaining.ToString(CultureInfo.InvariantCulture);
        _attemptsText.Color = new Hue(Stage.Views.Style.Tones[remaining > 0 ? "leaf" : "pomegranate"].Light);
        _variableCount = options.VariableCount;
        // Whoever has two tries left can use both at once; more than there are is no choice.
        _middleCount = options.Triple == AutoWinButtonState.Enabled ? Triple : Double;
        _single.Show(options.Single, 1, energy, cost, costIcon);
        // With 2 tries and a batch of 5, the middle count is 2 and min(2, 5) reaches it, so the
        // button shows. With 1 try it is hidden. This button is only ever enabled or hidden, never
        // shown as disabled.
        _triple.Show(Math.Min(remaining, batch) >= _middleCount ? AutoWinButtonState.Enabled : AutoWinButtonState.Hidden, _middleCount, energy, cost, costIcon);
        _variable.Show(options.Variable, _variableCount, energy, cost, costIcon);
    }

    private static long CostOf(CampaignMission mission) => Energy.GetCost(mission.CampaignId, mission.Level);

    private Task Run(int count) => Data switch
    {
        CampaignMission mission => Run(mission, count),
        ChallengeMission mission => Run(mission, count),
        _ => Task.CompletedTask,
    };

    private async Task Run(CampaignMission mission, int count)
    {
        // Energy and cost are read anew at the tap, since they may have changed after the last
        // drawing. Too little sends no request and opens the purchase instead.
        if (!CampaignEnergyRules.HasEnoughEnergy(Energy.Energy, CostOf(mission), count))
        {
            CampaignEnergyNavigation.OpenPurchase();
            return;
        }
        var response = await Energy.AutoWinAsync(mission.CampaignId, mission.Level, count);
        // The order matters: CloseIfLocked must run before the general error, or a locked feature
        // would be reported as an ordinary failure. Nothing is reported once the page is gone.
        if (response.Result is { } result) await ShowResult(result);
        else if (!CloseIfLocked(response) && this.Alive()) CampaignEnergyNavigation.HandleError(CampaignEnergyErrorKey.Get(response), mission);
    }

    private async Task Run(ChallengeMission mission, int count)
    {
        if (await Orders.Send(RemoteCalls.ChallengeAutoWin, new ChallengeAutoWinRequest(mission.ChallengeId, mission.Level, count)) is not { } response) return;
        if (response.Result is not { } result)
        {
            // Draws again so that the buttons match the plays that the challenge has now.
            if (!CloseIfLocked(response) && this.Alive()) Render();
            return;
        }
        // The new plays are stored before ChallengeUpdated goes out, so that listeners who read
        // the profile find them there.
        if (result.UserChallenge is { } plays) UserProfile.Instance.UpdateUserChallenge(mission.ChallengeId, plays);
        Stage.Messages.Send(new ChallengeUpdated());
        await ShowResult(result);
    }

    private bool CloseIfLocked(ApiResponse refusal)
    {
        // True means that the refusal is dealt with, even if the page was already gone and nothing
        // had to be closed. Callers then skip their own handling.
        if (CampaignEnergyErrorKey.Get(refusal) != CampaignEnergyErrorKey.AutoWinLocked) return false;
        if (this.Alive()) NavigationController.Instance.NavigateBackFrom(this).Go();
        return true;
    }

    /// <summary>In its place comes what was won, and after that a new level of the player's.</summary>
    private async Task ShowResult(object result)
    {
        // Sent before the check below, so listeners hear of the win even if the page was closed
        // while the answer was on its way.
        Stage.Messages.Send(new AutoWinCompleted());
        if (!this.Alive()) return;
        // Awaited, so that the result opens only after this page has been left. The callback runs
        // when the result page has closed in its turn.
        await NavigationController.Instance.NavigateBackFrom(this);
        NavigationController.Instance.NavigateToView(UIViewName.AutoWinResultPopUp, result, callback: static _ => LevelUpController.ShowLevelUpPopUp());
    }
}
