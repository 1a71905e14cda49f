/*
 * Starts a battle through BattleTrial on a headless stage, with a folder of its own, and advances
 * it until the tutorial is ready and nothing is animated, or 100 steps are over.
 */
using Cowbell.Game.BattleView;
using Cowbell.Workshop.Battles;
using Cowbell.Rules.Content;
using Cowbell.Rules.Definitions;

namespace Cowbell.Game.Tests.BattleView;

/// <summary>A real battle without a window, played until the player can act.</summary>
internal sealed class BattleStage : Headless
{
    /// <summary>
    /// Opened on first use, then shared.
    /// </summary>
    private static readonly Lazy<GameContent> _content = new(() => GameContent.Open(ContentFolder.Written));

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell");

    public BattleStage(Func<GameContent, GameplayData> battle)
    {
        using (Stage.Enter())
        {
            BattleTrial.Start(_content.Value, _folder.FullName, () => battle(_content.Value));
            View = GameplayView.Instance;
        }
        // At most 100 steps of 0.1; running out raises no error here.
        for (var i = 0; i < 100 && !(View.TutorialController.IsReady && !View.UnderAnim); i++) Advance(0.1);
    }


    public static GameContent Content => _content.Value;

    public GameplayView View { get; }

    public void Do(Action action)
    {
        using (Stage.Enter()) action();
    }

    public override void Dispose()
    {
        // The stage closes first, then its folder goes.
        base.Dispose();
        _folder.Delete(recursive: true);
    }
}
