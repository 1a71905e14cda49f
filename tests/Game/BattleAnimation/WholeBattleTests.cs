using Cowbell.Desktop;
using Cowbell.Game.BattleView;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Definitions;
using Cowbell.Workshop.Battles;
using Cowbell.Workshop.Gallery;

namespace Cowbell.Game.Tests.BattleAnimation;

public sealed class WholeBattleTests
{
    /// <summary>
    /// Both sides play by themselves, now and then a hand interferes. After each turn the screen says what the rules say, now and then somebody says a word if there is time for it,
    /// and the battle ends on its result. Whoever fights it again by the player's moves alone comes to the same.
    /// </summary>
    [Theory]
    [InlineData("Campaign1", 1, 1)]
    [InlineData("Campaign1", 9, 2)]
    [InlineData("crowd", 7, 3)]
    public void A_battle_is_shown_to_its_end(string campaign, int level, int speed)
    {
        var folder = Directory.CreateTempSubdirectory("cowbell");
        using var host = new Headless(960, 540);
        var errors = new List<Exception>();
        host.Stage.Failed += errors.Add;
        var dice = new Rules.Core.Random(level);
        GameplayData Battle() => campaign == "crowd" ? UnseenBattle.Crowd(GalleryStage.Content, 5, level) : BattleTrial.Level(GalleryStage.Content, campaign, level, 1)!;
        using (host.Stage.Enter()) BattleTrial.Start(GalleryStage.Content, folder.FullName, Battle);
        var view = Wait(() => GameplayView.TryGetInstance is { TutorialController.IsReady: true } ready ? ready : null);
        using (host.Stage.Enter())
        {
            view.SetGameplaySpeed(speed);
            view.SetAutoPlay(true);
        }
        var words = new HashSet<string>();
        var witness = host.Ask(() => new BattleWitness(view));
        Wait(() =>
        {
            words.UnionWith(DialogController.Instance.Object.All<Label>().Select(static label => label.Text));
            witness.Look();
            witness.Meddle(dice);
            return view.GameplayFinished ? view : null;
        });
        host.Ask(() => witness.Decide(Battle()));
        Assert.Empty(errors);
        Assert.Empty(witness.Faults);
        Assert.True(witness.Turns > 5, $"{witness.Turns} turns");
        Assert.InRange(words.Count, speed < 3 ? 1 : 0, witness.Turns / 3);

        T Wait<T>(Func<T?> wanted) where T : class
        {
            for (var moment = 0; moment < 9_000; moment++)
            {
                host.Advance(0.1);
                using var _ = host.Stage.Enter();
                if (wanted() is { } found) return found;
                if (errors.Count > 0) throw new AggregateException(errors);
            }
            throw new TimeoutException("The battle stands still.");
        }
    }
}
