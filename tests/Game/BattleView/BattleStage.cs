using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Trial;
using Cowbell.Rules.Content;
using Cowbell.Rules.Definitions;

namespace Cowbell.Game.Tests.BattleView;

/// <summary>A real battle without a window, played until the player can act.</summary>
internal sealed class BattleStage : IDisposable
{
    private static readonly Lazy<GameContent> _content = new(() => GameContent.Open(ContentFolder.Written));

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell");

    public BattleStage(Func<GameContent, GameplayData> battle)
    {
        using (Host.Stage.Enter())
        {
            BattleTrial.Start(_content.Value, _folder.FullName, () => battle(_content.Value));
            View = GameplayView.Instance;
        }
        for (var i = 0; i < 100 && !(View.TutorialController.IsReady && !View.UnderAnim); i++) Host.Advance(0.1);
    }

    public Headless Host { get; } = new();

    public GameplayView View { get; }

    /// <summary>Lets time pass until something is so, a minute at most.</summary>
    public void AdvanceUntil(Func<bool> condition)
    {
        for (var i = 0; i < 600 && !condition(); i++) Host.Advance(0.1);
        Assert.True(condition());
    }

    public void Do(Action action)
    {
        using (Host.Stage.Enter()) action();
    }

    public void Dispose()
    {
        Host.Dispose();
        _folder.Delete(recursive: true);
    }
}
