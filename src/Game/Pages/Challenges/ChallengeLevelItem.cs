/*
 * Fills the board of one level and decides whether it can be fought. SetItemData stores the
 * mission, from which the challenge, the stars and the progress are read afresh each time, and
 * ends with RefreshState, which can be called again alone when tries or progress have changed.
 * FindObstacle gives the reason against a fight, or null, and that one answer switches the status
 * and the buttons.
 */
using System.Globalization;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Challenges;

/// <summary>The board of a challenge's level. At its foot stands how it is fought, or why not.</summary>
public sealed class ChallengeLevelItem : Component
{
    private const int MostStars = 3;

    private Label _txtTitle = null!, _txtStatus = null!, _txtWho = null!;
    private Row _starLayout = null!;
    private LevelSheet _sheet = null!;
    private Button _btnFight = null!, _autoWinButton = null!;
    private SceneObject _next = null!, _statusPanel = null!;
    private ChallengeMission _mission = null!;

    public Element TutorialHighlight => Element.Of(_sheet.Object)!;

    private ChallengeData Challenge => _mission.Challenge;

    private int Stars => UserProfile.Instance.GetLevelStarCount(Challenge.Id, _mission.Level);

    private int Reached => UserWallet.Instance.GetCampaignLevel(Challenge.LevelId);

    public void SetItemData(ChallengeData challenge, int levelIndex, bool isChosen)
    {
        // This comes first: Stars, Challenge and RefreshState all go through the mission.
        _mission = new ChallengeMission(challenge, levelIndex);
        _txtTitle.Text = DynamicTexts.GetText("LevelIndexTitle").WithParam(levelIndex + 1);
        _txtTitle.Tone = Stage.Views.Style.Tones[isChosen ? "teal" : "aubergine"];
        _next.Shown = isChosen;
        // With two stars won, places 0 and 1 get true and place 2 gets false.
        _starLayout.Fill<CharacterStarItem, int>(Enumerable.Range(0, MostStars), (star, index) => star.SetData(index < Stars));
        var level = _mission.LevelData!;
        _txtWho.Text = StageTeamUtility.GetSelectionDescription(level, null);
        // One star is enough to leave the first-time rewards out. The heroes are handed over as a
        // function, so they are gathered when the sheet asks for them; a level with a minimum star
        // count below 1 skips the AllowsCharacter check.
        _sheet.Show(level.GetAggregatedPrizes(excludeFirstTimeRewards: Stars > 0),
            DynamicTexts.Read(string.Create(CultureInfo.InvariantCulture, $"{challenge.Id}_Level{levelIndex}_Desc")), () => FindHeroes(level), level);
        RefreshState();
    }

    /// <summary>What the player's tries, his progress and the day allow now.</summary>
    public void RefreshState()
    {
        // The first reason found counts. With 2 reached, level 3 is locked, level 2 must also meet
        // its own unlock condition, and level 1 skips that; levels 1 and 2 then depend on the
        // challenge's DescribeReturn.
        var obstacle = FindObstacle();
        _statusPanel.Shown = obstacle is not null;
        _txtStatus.Text = obstacle ?? "";
        _btnFight.Object.Shown = obstacle is null;
        _autoWinButton.Object.Shown = obstacle is null && NavigationController.Instance.CanOpen(UIViewName.AutoWinPopUp);
        // Too few stars play no part in the condition above; they are passed on separately here.
        CampaignEnergyNavigation.Show(_autoWinButton, Stars >= CampaignEnergyDefinition.Instance.AutoWinRequiredStars);
    }

    protected override void Created()
    {
        // The mission is read at the tap and not here, so handlers attached once serve whichever
        // level was set last.
        _btnFight.Tapped += () => NavigationController.Instance.NavigateToView(UIViewName.SelectTeamPage, ChallengeMatch.Choose(Challenge, _mission.Level));
        _autoWinButton.Tapped += () => CampaignEnergyNavigation.OpenAutoWin(_mission);
    }

    /// <summary>Whoever has won a level may fight it again, whatever it asks for by now.</summary>
    private string? FindObstacle() =>
        Reached < _mission.Level ? DynamicTexts.GetText("LevelIsLockedError")
        : _mission.Level >= Reached && !_mission.LevelData!.IsUnlocked() ? _mission.LevelData.GetLockDescription().Trim()
        : Challenge.DescribeReturn();

    /// <summary>The strongest first. Whom the level lends or doesn't admit isn't there.</summary>
    private static IEnumerable<LevelHero> FindHeroes(LevelData level) =>
        from data in CharacterCollection.Instance.GetUserCharacters(level.CharacterTags)
        let owned = UserCharacterCollection.Instance.GetUserCharacterData(data.Id)
        where !StageTeamUtility.IsGuest(level, data.Id) && (level.CharacterMinStarCount < 1 || StageTeamUtility.AllowsCharacter(level, data, owned, null))
        let hero = new LevelHero(data, owned, owned is not null)
        orderby hero.Power descending
        select hero;
}
