namespace Cowbell.Game.App;

/// <summary>A row of bells that ring one after the other while something is on its way.</summary>
public sealed class LoadingPanel : Component
{
    private SceneObject[] _loadingSubItems = null!;
    private int _index;

    public double DelayBetweenItem { get; set; } = 0.2;

    protected override void Enabled()
    {
        _index = 0;
        foreach (var item in _loadingSubItems) item.Shown = false;
        Ring().Go();
    }

    private async Task Ring()
    {
        var token = Showing;
        while (true)
        {
            _loadingSubItems[_index].Shown = false;
            _index = (_index + 1) % _loadingSubItems.Length;
            _loadingSubItems[_index].Shown = true;
            await Clock.Frame.Delay(DelayBetweenItem, token);
        }
    }
}
