using System.Globalization;
using Cowbell.Game.Economy.Energy;

namespace Cowbell.Game.Pages.Energy;

/// <summary>How often to win, and what that costs.</summary>
public sealed class AutoWinButtonItem : Component
{
    private Button _btnWin = null!;
    private Label _countText = null!, _costText = null!;
    private Image _costIcon = null!;

    public Button Button => _btnWin;

    /// <param name="energy">What the player has of what it costs.</param>
    /// <param name="cost">Of a single win.</param>
    public void Show(AutoWinButtonState state, int count, long energy, long cost, ArtName? costIcon)
    {
        Object.Shown = state != AutoWinButtonState.Hidden;
        _btnWin.Usable = state == AutoWinButtonState.Enabled;
        _countText.Text = CampaignEnergyFormat.Times(count);
        _costText.Text = (cost * count).ToString(CultureInfo.InvariantCulture);
        // It can be tapped all the same: then he is asked whether he wants more.
        _costText.Color = CampaignEnergyRules.HasEnoughEnergy(energy, cost, count) ? null : new Hue(Stage.Views.Style.Tones["pomegranate"].Light);
        (_costIcon.Art, _costIcon.Grey) = (costIcon, !_btnWin.Usable);
    }
}
