using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Bots;
using Cowbell.Game.BattleView.Trial;

namespace Cowbell.Game.Gallery;

/// <summary>
/// A real battle of seven against seven, as much as a battle ever shows at once, and what can be opened from it.
/// `bench frame` measures the full one.
/// </summary>
internal sealed class BattleScene : GalleryScene
{
    private const int Seed = 5;

    public override string Name => "battle";

    public override IReadOnlyList<string> Variants => ["full", "hand", "pause", "info", "won", "lost"];

    // In the midst of it, while the player holds his cards.
    public override double PictureAfter => 14;

    public override void Build(SceneObject place, string variant)
    {
        BattleTrial.Start(GalleryStage.Content, place.Add<SceneFolder>().Name, () => BattleTrial.Crowd(GalleryStage.Content, Seed), place);
        Play(GameplayView.Instance, variant).Go();
    }

    private static async Task Play(GameplayView view, string variant)
    {
        await Frames.Until(() => view.TutorialController.IsReady && !view.UnderAnim, view.Lifetime);
        var displays = view.UIController;
        switch (variant)
        {
            case "full": PlayForPlayer(view); break;
            case "pause": displays.ShowPauseMenu(); break;
            case "info": displays.ShowCharacterInfo(view.Characters[0]); break;
            case "won": displays.SetGameFinished(GameResultState.Win, 2); break;
            case "lost": displays.SetGameFinished(GameResultState.Lose, 3); break;
        }
    }

    // With the game's own switch for this he would have no cards to look at.
    private static void PlayForPlayer(GameplayView view)
    {
        var player = new GameplayBotController(view, view.PlayerId, isBot: true, isAutoPlay: false);
        view.AddBot(player);
        player.StartExecution();
    }
}
