using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Home;

/// <summary>The two guests in the street who show what is coming. While there are none, nobody sees that there could be.</summary>
public sealed class CharacterPreviewPanel : Component
{
    private CharacterPreviewSlot _leftSlot = null!, _rightSlot = null!;

    protected override void Enabled()
    {
        base.Enabled();
        var controller = CharacterPreviewController.Instance;
        controller.Changed += Refresh;
        controller.RequestPreview();
        Refresh();
    }

    protected override void Disabled()
    {
        base.Disabled();
        if (CharacterPreviewController.TryGetInstance is { } controller) controller.Changed -= Refresh;
    }

    private void Refresh()
    {
        var controller = CharacterPreviewController.Instance;
        _leftSlot.SetData(controller.IsEnabled ? controller.LeftPrefabAddress : "", controller.LeftCharacterId, controller);
        _rightSlot.SetData(controller.IsEnabled ? controller.RightPrefabAddress : "", controller.RightCharacterId, controller);
    }
}
