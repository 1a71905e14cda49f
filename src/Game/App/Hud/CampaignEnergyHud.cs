using Cowbell.Game.Economy.Energy;

namespace Cowbell.Game.App.Hud;

/// <summary>The energy for campaign levels; it fills by itself, so it is looked at twice a second.</summary>
public sealed class CampaignEnergyHud : Component
{
    private const double RefreshInterval = 0.5;

    private Image _icon = null!;
    private Label _energyText = null!;
    private Button _button = null!;

    public SceneObject IconTrans => _icon.Object;

    public void Render()
    {
        var energy = CampaignEnergyController.Instance;
        var amount = energy.IsFull ? $"<color=full>{energy.Energy}</color>" : $"{energy.Energy}";
        // More than fills by itself isn't measured by that.
        _energyText.Text = energy.Energy > energy.Cap ? amount : $"{amount}/{energy.Cap}";
    }

    protected override void Created() => _button.Tapped += CampaignEnergyNavigation.OpenPurchase;

    protected override void Enabled()
    {
        Listen<CampaignEnergyUpdated>(_ => Render());
        Refresh(Showing).Go();
    }

    private async Task Refresh(CancellationToken token)
    {
        while (true)
        {
            Render();
            await Clock.Real.Delay(RefreshInterval, token);
        }
    }
}
