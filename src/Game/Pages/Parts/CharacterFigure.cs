namespace Cowbell.Game.Pages.Parts;

/// <summary>An animal that lives on a page: it breathes, looks round, and cheers when it is tapped.</summary>
public sealed class CharacterFigure : Component
{
    private const string Special = "Cheer";

    private Button _characterButton = null!;
    private Figure _characterSkeleton = null!;
    private Image _loadingPanel = null!;
    private int _characterArtVersion;

    /// <param name="cheers">Whether it begins with its best.</param>
    /// <returns>Once it can be seen; false when another one has come in its place, or the page has gone.</returns>
    public async Task<bool> LoadCharacterArt(CharacterData character, CancellationToken token, bool cheers = false)
    {
        var version = ++_characterArtVersion;
        if (_characterSkeleton.SetCharacter(character)) _loadingPanel.Object.Shown = true;
        // Only what was drawn once asks for its pixels.
        await Frames.After(FrameStage.Draw, token);
        await Figures.Instance.Ready(token);
        if (version != _characterArtVersion) return false;
        _loadingPanel.Object.Shown = false;
        if (cheers) _characterSkeleton.Begin(Special);
        return true;
    }

    protected override void Created() => _characterButton.Tapped += PlaySpecialIdle;

    // A late picture belongs to nobody any more.
    protected override void Disabled() => _characterArtVersion++;

    private void PlaySpecialIdle()
    {
        if (!_loadingPanel.Object.Shown && _characterSkeleton.Actor.Playing == MotionLibrary.Rest) _characterSkeleton.Begin(Special);
    }
}
