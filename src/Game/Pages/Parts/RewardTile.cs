/*
 * Shows one reward by putting its art and amount on the tile and colouring the button on the same
 * object with the style's tone of the given name.
 */
namespace Cowbell.Game.Pages.Parts;

/// <summary>A thing that one gets, and how much of it.</summary>
public sealed class RewardTile : Component
{
    /// <summary>
    /// Filled from outside this class before use; Icon and Count read and write straight through to
    /// these two and keep no copy.
    /// </summary>
    private Image _icon = null!;
    private Label _count = null!;

    public ArtName? Icon { get => _icon.Art; set => _icon.Art = value; }

    public string Count { get => _count.Text; set => _count.Text = value; }

    public void Show(string icon, string count, string tone)
    {
        (Icon, Count) = (new ArtName(icon), count);
        Object.Get<Button>()!.Tone = Stage.Views.Style.Tones[tone];
    }
}
