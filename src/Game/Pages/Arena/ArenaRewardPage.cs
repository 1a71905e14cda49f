namespace Cowbell.Game.Pages.Arena;

/// <summary>What the page of rewards says of the player himself.</summary>
public sealed record ArenaRewardPageData(int Rank, int Power, string PlayerName);

/// <summary>What the places of the ladder pay every day. The player's own lie in the middle.</summary>
public sealed class ArenaRewardPage : ArenaStandingPage
{
    private int _ownBandIndex = -1;

    protected override void Refresh()
    {
        var own = Data as ArenaRewardPageData ?? new ArenaRewardPageData(0, 0, "");
        SetPlayerData(own.PlayerName, own.Rank, own.Power);
        SetRenderedStatus(RenderRewards(own.Rank));
        ScrollToIndex(_ownBandIndex).Go();
    }

    protected override Task<string?> RenderAsync(ArenaStateResponse state, CancellationToken token) => Task.FromResult<string?>(RenderRewards(state.Rank));

    protected override void FindCurrentUser() => ScrollToIndex(_ownBandIndex).Go();

    private string RenderRewards(int rank)
    {
        var bands = (ArenaDefinition.Instance.DailyRewards ?? []).OfType<ArenaRewardBand>().ToList();
        _ownBandIndex = bands.FindLastIndex(band => band.From <= rank && rank <= band.To);
        FindText = DynamicTexts.GetText("Arena_FindMe");
        Content.Fill<ArenaRewardItem>(bands.Count, (row, index) => row.SetItemData(bands[index], rank));
        return bands.Count > 0 ? "" : DynamicTexts.GetText("Arena_NoRewards");
    }
}
