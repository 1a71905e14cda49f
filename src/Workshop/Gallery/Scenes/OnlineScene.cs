/*
 * Opens the pages around a live match with two made-up players. Build lays down the HUD scene and
 * then goes to one view per variant, with the five outcomes sharing the default branch and the
 * result page. Player and Result make the sample data for either side. The player's own side has a
 * null id in both, the other side "other", so previews and results can be matched.
 */
using Cowbell.Game.BattleView;
using Cowbell.Game.Pages.Online;

namespace Cowbell.Workshop.Gallery;

/// <summary>The pages before and after a live match.</summary>
internal sealed class OnlineScene : GalleryScene
{
    /// <summary>
    /// The first animal of a team is also the player's avatar, and the fourth is the one that has
    /// fallen even in a team that didn't lose.
    /// </summary>
    private static readonly string[] _own = ["Onagar", "Dog", "Goat", "Fox", "Sheep"], _others = ["Cow", "Aligator", "Quorvik", "Ovis", "Calf"];

    public override string Name => "online";

    public override IReadOnlyList<string> Variants => ["home", "rules", "friend", "match", "won", "left", "lost", "draw", "disconnected"];

    public override double PictureAfter => 2.5;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        List<OnlinePlayerPreview> players = [Player(null, "آقا رضا", _own, 12_480), Player("other", "بی‌بی گل", _others, 12_910)];
        var navigation = NavigationController.Instance;
        switch (variant)
        {
            case "home":
                navigation.NavigateToView(UIViewName.OnlineBattleHomePage);
                break;
            case "rules":
                navigation.NavigateToView(UIViewName.OnlineBattleInfoPopUp);
                break;
            case "friend":
                navigation.NavigateToView(UIViewName.FriendPopUp);
                break;
            case "match":
                navigation.NavigateToView(UIViewName.MatchMakedPage, new MatchMakedPageData(new OnlineEnvelope { Players = players }, null));
                break;
            default:
                // "left" is a win as well, and "draw" and "disconnected" both fall through to
                // Draw.
                var state = variant switch { "won" or "left" => GameResultState.Win, "lost" => GameResultState.Lose, _ => GameResultState.Draw };
                // A side has lost when the state is a win for the other, so in a draw neither has.
                // A broken connection comes with no results at all.
                List<OnlineTeamResult> results = variant == "disconnected" ? [] : [Result(null, _own, state == GameResultState.Lose), Result("other", _others, state == GameResultState.Win) with { HasLeft = variant == "left" }];
                navigation.NavigateToView(UIViewName.OnlineResultPage, new OnlineResultPageData(state, players, results, variant == "disconnected", ErrorKeys.OnlineMatchUnavailable));
                break;
        }
    }

    /// <summary>
    /// XP grows along the team in steps of 400, from 1500 for the first to 3100 for the fifth.
    /// </summary>
    private static OnlinePlayerPreview Player(string? id, string name, string[] team, int power) => new()
    {
        UserId = id, Name = name, TeamPower = power, Avatar = new UserAvatarData { CharacterId = team[0], FrameId = "" },
        Characters = [.. team.Select(static (animal, i) => new CharacterDynamicData { Id = animal, XP = 1500 + 400 * i, RankLevel = 3 })],
    };

    /// <summary>
    /// For a side that hasn't lost, the second value of the five results is 90, 150, 210, 0 and
    /// 330; for one that has, it is 0 throughout. In a draw both sides carry the higher damage,
    /// 48,210.
    /// </summary>
    private static OnlineTeamResult Result(string? id, string[] team, bool hasLost) => new()
    {
        UserId = id, TotalDamage = hasLost ? 39_640 : 48_210, Characters = [.. team.Select((animal, i) => new OnlineCharacterResult(animal, hasLost || i == 3 ? 0 : 90 + 60 * i, 420))],
    };
}
