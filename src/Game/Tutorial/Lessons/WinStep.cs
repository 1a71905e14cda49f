using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Results;
using Newtonsoft.Json;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>Speaks of a prize on the page of a victory, whose button then leads to where it is needed. Whoever has left that page goes there from home.</summary>
public abstract class WinStep : TutorialBase
{
    [JsonProperty] private readonly string _dialogCharacterId = "Boss";

    [JsonProperty("_highlightItemId")] protected string HighlightItemId { get; private set; } = "";

    /// <summary>What is said about the prize, if anything.</summary>
    protected abstract string? Words { get; }

    /// <summary>Whether the player has the prize, and hasn't used it yet.</summary>
    protected abstract bool IsDue { get; }

    protected abstract Task<bool> GoOn();

    protected override Task WaitBeforeShowTask() => Come(static () => (WinPage.Instance is { ArePrizesThere: true } page && IsViewReady(page)) || IsHome, static () => WinPage.Instance is not null);

    protected override async Task ShowTutorialTask()
    {
        if (!IsDue) return;
        if (WinPage.Instance is not { } page)
        {
            await GoOn();
            return;
        }
        page.Detour = GoOn;
        page.FindPrizeItem(HighlightItemId)?.SetActiveHighlight(true);
        try
        {
            await Lead(static () => WinPage.Instance is null, AtVictory(Words, Words is null ? null : _dialogCharacterId));
        }
        finally
        {
            page.Detour = null;
        }
    }
}
