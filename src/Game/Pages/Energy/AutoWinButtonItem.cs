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

    /// <param name="cost">Of a single win.</param>
    public void Show(AutoWinButtonState state, int count, long cost, ArtName? costIcon)
    {
        Object.Shown = state != AutoWinButtonState.Hidden;
        _btnWin.Usable = state == AutoWinButtonState.Enabled;
        _countText.Text = CampaignEnergyFormat.Times(count);
        _costText.Text = (cost * count).ToString(CultureInfo.InvariantCulture);
        (_costIcon.Art, _costIcon.Grey) = (costIcon, !_btnWin.Usable);
    }
}
