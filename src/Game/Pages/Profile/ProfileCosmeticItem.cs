/*
 * One selectable tile for either a portrait or a frame, which reports its id to the callback given
 * with SetItemData when its toggle goes on. Ownership changes only how it looks, not whether it
 * can be chosen.
 */
using SkiaSharp;

namespace Cowbell.Game.Pages.Profile;

/// <summary>A portrait or a frame to choose. What isn't the player's own can be tried on, too.</summary>
public sealed class ProfileCosmeticItem : Component
{
    private Toggle _button = null!;
    private Image _portrait = null!, _frame = null!;
    private SceneObject _lock = null!, _veil = null!;
    private Action<string>? _select;

    public string Id { get; private set; } = "";

    public void SetItemData(ProfileCosmeticData item, bool isFrame, string selectedId, Action<string> select)
    {
        (Id, _select) = (item.Id ?? "", select);
        // Both images are written in either case, so a tile that is set again keeps nothing of the
        // other kind.
        _portrait.Art = isFrame ? null : CharacterCollection.Instance.GetCharacter(Id)?.HeadArtLoader;
        _frame.Art = isFrame ? new ArtName($"icons/avatars/{Id}") : null;
        _button.Look = Stage.Views.Style.Looks[isFrame ? "frame-choice" : "portrait"];
        // Portraits and frames have separate groups, because one of each is selected at a time.
        _button.Group = isFrame ? "frame" : "portrait";
        _button.Tone = Stage.Views.Style.Tones[item.IsOwned ? "turquoise" : "ash"];
        (_lock.Shown, _veil.Shown, _frame.Tint) = (!item.IsOwned, !item.IsOwned && !isFrame, item.IsOwned ? SKColors.White : SKColors.Gray);
        _button.SetSilently(Id == selectedId);
    }

    public void Choose() => _button.IsOn = true;

    protected override void Created() => _button.Changed += isOn =>
    {
        // Going off isn't reported; the tile that goes on tells the new choice.
        if (isOn) _select?.Invoke(Id);
    };
}
