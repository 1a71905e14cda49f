using Cowbell.Game.BattleView;
using Cowbell.Game.Net;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Rules.Content;
using Cowbell.Workshop.Simulation;

namespace Cowbell.Workshop.Battles;

/// <summary>Battles without the rest of the game, for work on them.</summary>
public static class BattleTrial
{
    /// <summary>The page from which a trial begins, and to which it leads back.</summary>
    public const int Page = 910;

    /// <summary>A campaign's level with the team that a player has when he comes there; null where there is no such level.</summary>
    /// <param name="level">Counted from 1, as players do.</param>
    /// <exception cref="BattleInputException">The level can't be fought.</exception>
    public static GameplayData? Level(GameContent content, string campaign, int level, int seed)
    {
        using var catalogue = Current.Enter(content.Catalogue);
        if (Beginner.PlayCampaigns().FirstOrDefault(battle => battle.Campaign == campaign && battle.Level == level - 1) is not { Input: var input }) return null;
        var definition = LevelCollection.Instance.GetCampaign(campaign)?.GetLevel(level - 1) ?? LevelCollection.Instance.TutorialLevel;
        (input.LocationId, input.Dialogs, input.MatchId, input.LevelId, input.RandomSeed) = (definition?.LocationId, definition?.Dialogs, campaign, level - 1, seed);
        BattleInput.Check(input);
        return input;
    }

    /// <summary>Begins battles on the stage that is playing; each comes from the same maker.</summary>
    public static void Start(GameContent content, string folder, Func<GameplayData> battle, SceneObject? parent = null)
    {
        SingletonInstaller.Install(content, folder, parent);
        WorkshopViews.AddTo(Stage.Current);
        // Nobody is signed in, and a trial doesn't ask for it.
        GameContext.Instance.Remove<IConnectionScreen>();
        var navigation = NavigationController.Instance;
        navigation.UICollection.Add(new(Page, nameof(BattleTrialPage), ViewType.Page));
        navigation.StartingViewName = Page;
        navigation.NavigateToViewAsync(Page, battle).Go();
        Fight(battle());
    }

    internal static void Fight(GameplayData data) => NavigationController.Instance.NavigateToView(UIViewName.GameplayScreen, data);
}

/// <summary>Stands behind a battle that is tried, and begins it again.</summary>
public sealed class BattleTrialPage : UIView<Func<GameplayData>>
{
    private Button _btnAgain = null!;

    protected override void Created() => _btnAgain.Tapped += () => BattleTrial.Fight(Data());
}
