/*
 * Moves a single ringing bell along the row in an endless loop, which starts on enabling and ends
 * when the delay is cancelled through the token.
 */
namespace Cowbell.Game.App;

/// <summary>A row of bells that ring one after the other while something is on its way.</summary>
public sealed class LoadingPanel : Component
{
    /// <summary>
    /// Paired by index: of the two objects at one place, one is shown and the other hidden.
    /// </summary>
    private SceneObject[] _loadingSubItems = null!, _sleepingItems = null!;
    private int _index;

    public double DelayBetweenItem { get; set; } = 0.2;

    protected override void Enabled()
    {
        _index = 0;
        for (var i = 0; i < _loadingSubItems.Length; i++) Show(i, rings: false);
        Ring().Go();
    }

    private async Task Ring()
    {
        var token = Showing;
        while (true)
        {
            Show(_index, rings: false);
            // Advances before showing, so three bells ring in the order 1, 2, 0.
            _index = (_index + 1) % _loadingSubItems.Length;
            Show(_index, rings: true);
            await Clock.Frame.Delay(DelayBetweenItem, token);
        }
    }

    private void Show(int bell, bool rings) => (_loadingSubItems[bell].Shown, _sleepingItems[bell].Shown) = (rings, !rings);
}
