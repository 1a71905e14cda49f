using System.Globalization;
using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Campaign.Chapter;

// Whether the player can hold his own where he wants to go.
public sealed partial class ChapterPage
{
    private const string Keeper = "Boss";
    private const double Rest = 1;

    private Label _txtStronger = null!;

    /// <summary>The best team that the player could bring along now.</summary>
    private CharacterData[] GetBestTeam(int level)
    {
        var choice = CampaignMatch.Choose(_campaign!, level);
        return [.. (UserCharacterCollection.Instance.Characters ?? []).Select(static own => (Data: own.GetCharacterData(), Own: own))
            .Where(hero => hero.Data is not null && choice.AllowsCharacter(hero.Data, hero.Own))
            .OrderByDescending(static hero => CharacterUtility.CalculatePower(hero.Data!, hero.Own)).Take(StageTeamUtility.SelectableSlots).Select(static hero => hero.Data!)];
    }

    /// <summary>Whether those who wait there, or a wave of them, have more power than the player's best team. That they have less promises nothing.</summary>
    private bool IsStronger(LevelData level, int index)
    {
        var own = GetBestTeam(index).Sum(static hero => CharacterUtility.CalculatePower(hero, UserCharacterCollection.Instance.GetUserCharacterData(hero.Id)));
        return level.OpponentStages?.Exists(wave => wave.Characters?.Sum(static pointer => pointer.Character?.GetCharacterData() is { } data ? CharacterUtility.CalculatePower(data, pointer.Character) : 0) > own) == true;
    }

    /// <summary>Whoever keeps the map says it once before such a fight, if there is something that helps at once.</summary>
    private async Task WarnOfStronger(CancellationToken token)
    {
        double? calmSince = null;
        await Frames.Until(() =>
        {
            if (!_visit.IsFree || !IsFullyVisible || NavigationController.Instance.CurrentView != this || DialogController.Instance.IsDialogActive) calmSince = null;
            else calmSince ??= Clock.Real.Time;
            return Clock.Real.Time > calmSince + Rest;
        }, token);
        if (!_txtStronger.Object.Shown || _selectedLevel is not { LevelIndex: var level } || Advice.ForWeakest(GetBestTeam(level)) is not { Animal: { } weakest }) return;
        if (OverlayScreen.Instance.IsNews(string.Create(CultureInfo.InvariantCulture, $"{CampaignId} {level} is stronger")))
            await DialogController.Instance.RemarkAsync(Keeper, DynamicTexts.GetText("StrongerOpponents").WithParam(weakest.Name), token, fromRight: true);
    }
}
