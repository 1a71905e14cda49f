using Cowbell.Game.Net;
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Arena;

/// <summary>A list in which the player looks for himself: his own line stands above it, and a button leads to his row.</summary>
public abstract class ArenaStandingPage : UIView
{
    private Label _playerName = null!, _rank = null!, _power = null!, _status = null!;
    private Button _find = null!, _retry = null!;
    private ScrollList _content = null!;
    private int _ownRank;

    protected ScrollList Content => _content;

    protected string FindText
    {
        set => _find.Text = value;
    }

    /// <summary>Fills the list.</summary>
    /// <returns>What there is to say about it, or nothing; null where it didn't come.</returns>
    protected abstract Task<string?> RenderAsync(ArenaStateResponse state, CancellationToken token);

    protected abstract void FindCurrentUser();

    public override void Init() => Refresh();

    protected virtual void Refresh() => LoadAsync(Showing).Go();

    protected override void Created()
    {
        base.Created();
        _find.Tapped += FindCurrentUser;
        _retry.Tapped += Refresh;
    }

    protected void SetPlayerData(string name, int rank, int power)
    {
        _ownRank = rank;
        (_playerName.Text, _rank.Text, _power.Text) = (name, ArenaUIUtility.Rank(rank), ArenaUIUtility.Number(power));
    }

    protected void SetRenderedStatus(string status)
    {
        ShowStatus(status, canRetry: false);
        _find.Usable = _ownRank > 0 && _content.Count > 0;
    }

    /// <summary>Puts a row into the middle, once it has its place; the top where there is none.</summary>
    protected async Task ScrollToIndex(int index)
    {
        _content.Position = 0;
        await Frames.After(FrameStage.Draw, Lifetime);
        if (index >= 0 && index < _content.Count) await _content.Center(index, 0);
    }

    private async Task LoadAsync(CancellationToken showing)
    {
        _find.Usable = false;
        SetPlayerData(GameServerManager.Instance.GetDisplayName(), 0, 0);
        ShowStatus(DynamicTexts.GetText("Arena_Loading"), canRetry: false);
        var state = (await ArenaService.Instance.RefreshStateAsync(showing)).Result;
        if (showing.IsCancellationRequested) return;
        if (state is not null) SetPlayerData(GameServerManager.Instance.GetDisplayName(), state.Rank, state.DefensePower);
        var status = state switch
        {
            null => null,
            { Initializing: true } => DynamicTexts.GetText("Arena_Initializing"),
            _ => await RenderAsync(state, showing),
        };
        if (showing.IsCancellationRequested) return;
        if (status is null || state!.Initializing) ShowStatus(status ?? DynamicTexts.GetText("Arena_Unavailable"), canRetry: true);
        else SetRenderedStatus(status);
    }

    private void ShowStatus(string text, bool canRetry)
    {
        _status.Text = text;
        _status.Object.Shown = text.Length > 0;
        _retry.Object.Shown = canRetry;
    }
}
