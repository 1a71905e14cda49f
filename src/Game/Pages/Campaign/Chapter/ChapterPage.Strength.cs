using System.Globalization;
using Cowbell.Game.Core.Battles;
using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Campaign.Chapter;

// Whether the player can hold his own where he wants to go.
public sealed partial class ChapterPage
{
    private const string Keeper = "Boss";
    private const double Rest = 1;

    private Label _txtProspects = null!;
    private bool _isWeighing;
    private Advice? _help;

    /// <summary>Whom the player will bring along: those of his last team, and the strongest others beside them.</summary>
    private List<CharacterPointerId> GetTeam(int level)
    {
        var choice = CampaignMatch.Choose(_campaign!, level);
        var able = (UserCharacterCollection.Instance.Characters ?? []).Select(static own => (Data: own.GetCharacterData(), Own: own))
            .Where(hero => hero.Data is not null && choice.AllowsCharacter(hero.Data, hero.Own))
            .OrderByDescending(static hero => CharacterUtility.CalculatePower(hero.Data!, hero.Own)).ToList();
        var team = (UserProfile.Instance.GetGroupCharacters(_campaign!.Id) ?? []).FindAll(member => able.Exists(hero => hero.Own.Id == member.CharacterId));
        var free = Enumerable.Range(1, StageTeamUtility.SelectableSlots).Except(team.Select(static member => member.SlotId)).ToList();
        // Whoever holds the front best stands there, as on the team page.
        var others = able.Where(hero => !team.Exists(member => member.CharacterId == hero.Own.Id)).Take(free.Count).OrderByDescending(static hero => CharacterUtility.CalculateFront(hero.Data!, hero.Own));
        // In the order of the team page: the same team reads the same.
        return [.. team.Concat(others.Zip(free, static (hero, slot) => new CharacterPointerId { SlotId = slot, CharacterId = hero.Own.Id })).OrderBy(static member => member.SlotId)];
    }

    /// <summary>Says how his team would fare, and where it often loses finds whom he had better strengthen before, where something helps at once.</summary>
    private async Task WeighOpponents(LevelData level, int index, CancellationToken showing)
    {
        (_txtProspects.Object.Shown, _help, _isWeighing) = (false, null, false);
        if (!IsSelectedLevelUnlocked()) return;
        var team = GetTeam(index);
        if (GameplayDataBuilder.Build(team, level, index) is not { } battle || BattleInput.FindFault(battle) is not null) return;
        _isWeighing = true;
        if (await Prospects.Weigh(battle, () => _selectedLevel?.Level == level, showing) is not { } lost) return;
        _isWeighing = false;
        Prospects.Tell(lost, _txtProspects);
        if (Prospects.IsOften(lost) && index == CurrentLevel) _help = Advice.ForWeakest(team.Select(static member => member.GetCharacterData()).OfType<CharacterData>());
    }

    /// <summary>Whoever keeps the map says before such a fight what helps, and when that is done, what helps next.</summary>
    private async Task WarnOfHardFight(CancellationToken token)
    {
        double? calmSince = null;
        await Frames.Until(() =>
        {
            if (_isWeighing || !_visit.IsFree || !IsFullyVisible || NavigationController.Instance.CurrentView != this || DialogController.Instance.IsDialogActive) calmSince = null;
            else calmSince ??= Clock.Real.Time;
            return Clock.Real.Time > calmSince + Rest;
        }, token);
        if (_help is { Animal: { } weakest, Ready: { } help } && OverlayScreen.Instance.IsNews(string.Create(CultureInfo.InvariantCulture, $"{CampaignId} {SelectedLevel}: {weakest.Id} {help}")))
            await DialogController.Instance.RemarkAsync(Keeper, DynamicTexts.GetText<Advice.Help>(help, "HardFight_$").WithParam(weakest.Name), token, fromRight: true);
    }
}
