using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Results;
using Newtonsoft.Json;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>Speaks of a prize on the page of a victory, whose button then leads to where it is needed. Whoever would rather fight on does.</summary>
public abstract class WinStep : TutorialBase
{
    [JsonProperty] private readonly string _dialogCharacterId = "Boss";

    [JsonProperty("_highlightItemId")] protected string HighlightItemId { get; private set; } = "";

    /// <summary>What is said about the prize, if anything.</summary>
    protected abstract string? Words { get; }

    /// <summary>Whether the player has the prize, and hasn't used it yet.</summary>
    protected abstract bool IsDue { get; }

    /// <summary>What the button calls that place.</summary>
    protected abstract string Goal { get; }

    protected abstract Task<bool> GoOn();

    /// <summary>Whether there is no next fight without it. Then he is brought there after a start, too; to anything else the next step shows him the way.</summary>
    protected virtual bool IsOnlyWay => false;

    protected override Task WaitBeforeShowTask() => Come(static () => (WinPage.Instance is { ArePrizesThere: true } page && IsViewReady(page)) || IsHome, static () => WinPage.Instance is not null);

    protected override async Task ShowTutorialTask()
    {
        if (!IsDue) return;
        if (WinPage.Instance is not { } page)
        {
            if (IsOnlyWay) await GoOn();
            return;
        }
        page.Detour = new(Goal, GoOn, IsOnlyWay);
        var prize = page.FindPrizeItem(HighlightItemId);
        prize?.SetActiveHighlight(true);
        var words = prize is null && HighlightItemId.Length > 0 ? null : Words;
        try
        {
            await Lead(static () => WinPage.Instance is null, AtVictory(words, words is null ? null : _dialogCharacterId));
        }
        finally
        {
            // One that has been left goes as it was.
            if (WinPage.Instance == page) page.Detour = null;
        }
    }
}
