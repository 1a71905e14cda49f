namespace Cowbell.Game.Pages.Entry;

/// <summary>Somebody who may come in instead of whoever has left.</summary>
public sealed class LoginPlayerItem : Component
{
    private Button _btnSelect = null!;
    private string _somebodyElse = "";
    private Action? _select;

    /// <param name="name">Null for somebody new.</param>
    public void SetData(string? name, Action select)
    {
        _btnSelect.Text = name ?? _somebodyElse;
        _select = select;
    }

    protected override void Created()
    {
        _somebodyElse = _btnSelect.Text;
        _btnSelect.Tapped += () => _select?.Invoke();
    }
}
