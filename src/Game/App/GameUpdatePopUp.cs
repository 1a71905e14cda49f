/*
 * Fills the popup from its release data, with Data.IsMandatory choosing between two modes. An
 * optional update offers the later button and closes by the usual back navigation; a mandatory one
 * offers the leave button, and back and home requests both end in Stage.Leave. Created wires the
 * buttons, while Init sets whatever depends on Data.
 */
using Cowbell.Game.Net.Entry;

namespace Cowbell.Game.App;

/// <summary>Tells of a newer game. One that must come first holds the player here.</summary>
public sealed class GameUpdatePopUp : UIView<UpdateReleaseData>
{
    private Label _descriptionText = null!, _changelogText = null!;
    private SceneObject _changelog = null!;
    private Scroll _changelogScroll = null!;
    private Button _updateButton = null!, _laterButton = null!, _leaveButton = null!;

    public override void Init()
    {
        _laterButton.Object.Shown = !Data.IsMandatory;
        // Without a supported store, a mandatory update leaves only the leave button of these
        // three.
        _updateButton.Object.Shown = IStoreIntent.Instance.IsSupported;
        _leaveButton.Object.Shown = Data.IsMandatory;
        _descriptionText.Text = Data.IsMandatory ? DynamicTexts.GetText("GameUpdate_Mandatory") : DynamicTexts.GetText("GameUpdate_Optional");
        _changelogText.Text = Data.Changelog ?? "";
        // A null, empty or blank changelog hides the whole block.
        _changelog.Shown = !string.IsNullOrWhiteSpace(Data.Changelog);
        _changelogScroll.Position = 0;
        if (Data.IsMandatory) NavigationController.Instance.Close(GameEntryController.ConnectionToken);
    }

    public override void RequestNavigateBack()
    {
        if (Data.IsMandatory) Stage.Leave();
        else base.RequestNavigateBack();
    }

    public override void RequestNavigateHome() => RequestNavigateBack();

    protected override void Created()
    {
        _updateButton.Tapped += () => IStoreIntent.Instance.OpenAppPage();
        _laterButton.Tapped += RequestNavigateBack;
        _leaveButton.Tapped += Stage.Leave;
    }
}
