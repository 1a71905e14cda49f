/*
 * Shows itself only for an animal that needs newer visuals; SetData keeps that answer, and a tap
 * on the button checks it again before the store page opens.
 */
using Cowbell.Game.Net.Entry;

namespace Cowbell.Game.Pages.Parts;

/// <summary>Tells that an animal is newer than the game, and leads to where the game is found.</summary>
public sealed class CharacterUpdateNotice : Component
{
    private Label _description = null!, _updateButtonText = null!;
    private Button _updateButton = null!;
    private bool _requiresUpdate;

    public void SetData(CharacterData data)
    {
        _requiresUpdate = data.RequiresVisualUpdate;
        Object.Shown = _requiresUpdate;
        // Where opening the store isn't supported, the notice still stands with its text, but
        // without a button.
        _updateButton.Object.Shown = _requiresUpdate && IStoreIntent.Instance.IsSupported;
        _description.Text = DynamicTexts.GetText("CharacterAppearanceUpdateHint");
        _updateButtonText.Text = DynamicTexts.GetText("CharacterUpdateButton");
    }

    protected override void Created() => _updateButton.Tapped += OpenStore;

    private void OpenStore()
    {
        if (_requiresUpdate) IStoreIntent.Instance.OpenAppPage();
    }
}
