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
    private CharacterData? _needsHelp;

    /// <summary>The best team that the player could bring along now.</summary>
    private CharacterData[] GetBestTeam(int level)
    {
        var choice = CampaignMatch.Choose(_campaign!, level);
        return [.. (UserCharacterCollection.Instance.Characters ?? []).Select(static own => (Data: own.GetCharacterData(), Own: own))
            .Where(hero => hero.Data is not null && choice.AllowsCharacter(hero.Data, hero.Own))
            .OrderByDescending(static hero => CharacterUtility.CalculatePower(hero.Data!, hero.Own)).Take(StageTeamUtility.SelectableSlots).Select(static hero => hero.Data!)];
    }

    /// <summary>Warns where his best team often loses, and finds whom he had better strengthen before, where something helps at once.</summary>
    private void WeighOpponents(LevelData level, int index)
    {
        var team = GetBestTeam(index);
        var areStronger = IsSelectedLevelUnlocked() && Advice.AreStronger(level.OpponentStages ?? [], team);
        _txtStronger.Object.Shown = areStronger;
        _needsHelp = areStronger && index == CurrentLevel ? Advice.ForWeakest(team)?.Animal : null;
    }

    /// <summary>Whoever keeps the map says it once before such a fight.</summary>
    private async Task WarnOfStronger(CancellationToken token)
    {
        double? calmSince = null;
        await Frames.Until(() =>
        {
            if (!_visit.IsFree || !IsFullyVisible || NavigationController.Instance.CurrentView != this || DialogController.Instance.IsDialogActive) calmSince = null;
            else calmSince ??= Clock.Real.Time;
            return Clock.Real.Time > calmSince + Rest;
        }, token);
        if (_needsHelp is { } weakest && OverlayScreen.Instance.IsNews(string.Create(CultureInfo.InvariantCulture, $"{CampaignId} {SelectedLevel} is stronger")))
            await DialogController.Instance.RemarkAsync(Keeper, DynamicTexts.GetText("StrongerOpponents").WithParam(weakest.Name), token, fromRight: true);
    }
}
