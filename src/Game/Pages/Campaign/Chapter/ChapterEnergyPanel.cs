using System.Globalization;
using Cowbell.Game.Economy.Energy;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Campaign.Chapter;

/// <summary>The way into a level: the fight button, and while energy is counted what a fight costs, how many are left today, and the win without a fight.</summary>
public sealed class ChapterEnergyPanel : Component
{
    private Button _btnFight = null!, _btnAutoWin = null!;
    private SceneObject _attemptsRoot = null!, _fightDefaultRoot = null!, _fightEnergyCostRoot = null!, _fightRefreshRoot = null!;
    private Label _attemptsText = null!, _fightEnergyCostText = null!, _fightRefreshPriceText = null!;
    private Image _fightRefreshIcon = null!;

    public Button FightButton => _btnFight;

    public Button AutoWinButton => _btnAutoWin;

    public void SetVisible(bool isVisible)
    {
        _attemptsRoot.Shown = isVisible;
        SetFightState(isVisible ? ChapterFightButtonState.EnergyCost : ChapterFightButtonState.Default);
        if (!isVisible) SetAutoWinState(AutoWinButtonState.Hidden);
    }

    /// <param name="node">What the server says of the level; without it the level's own figures count.</param>
    public void Show(LevelData level, CampaignEnergyNodeStatus? node)
    {
        var remaining = node?.Remaining ?? level.DailyAttempts;
        _attemptsText.Text = CampaignEnergyFormat.Ratio(remaining, node?.MaxAttempts ?? level.DailyAttempts);
        _attemptsText.Color = new Hue(Stage.Views.Style.Tones[remaining > 0 ? "leaf" : "pomegranate"].Light);
        _fightEnergyCostText.Text = (node?.EnergyCost ?? level.Energy).ToString(CultureInfo.InvariantCulture);
        _fightRefreshPriceText.Text = node?.Refresh?.Price.ToString("N0", CultureInfo.InvariantCulture) ?? "";
        _fightRefreshIcon.Art = node?.Refresh?.Currency is { } currency ? CurrencyCollection.GetCurrencyArt(currency) : null;
        var state = CampaignEnergyRules.GetFightState(node);
        // What costs nothing isn't counted either.
        _attemptsRoot.Shown = state != ChapterFightButtonState.Default;
        SetFightState(state);
    }

    public void SetFightState(ChapterFightButtonState state)
    {
        _fightDefaultRoot.Shown = state == ChapterFightButtonState.Default;
        _fightEnergyCostRoot.Shown = state == ChapterFightButtonState.EnergyCost;
        _fightRefreshRoot.Shown = state == ChapterFightButtonState.Refresh;
    }

    public void SetAutoWinState(AutoWinButtonState state)
    {
        _btnAutoWin.Object.Shown = state != AutoWinButtonState.Hidden;
        CampaignEnergyNavigation.Show(_btnAutoWin, state == AutoWinButtonState.Enabled);
    }
}
