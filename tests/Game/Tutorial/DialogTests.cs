/*
 * Shows dialogs and highlights on a headless stage and checks who is seen, for how long, and which
 * taps get through. The constructor fills the stage with the gallery's templates, texts and
 * catalogue before it asks for the two controllers. Game code runs with the stage entered, through
 * Do, Put or the host's Ask. Time moves only when a test calls Advance, so the limits in the tests
 * are exact steps of the stage's clock.
 */
using Cowbell.Game.Core;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Game.Tutorial.Highlight;
using Cowbell.Rules.Core;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Player;
using Cowbell.Workshop.Gallery;
using SkiaSharp;

namespace Cowbell.Game.Tests.Tutorial;

public sealed class DialogTests : IDisposable
{
    private readonly Headless _host = new();
    private readonly DialogController _dialogs;
    private readonly HighlightController _highlight;

    public DialogTests()
    {
        // The stage must be entered before anything is put into GameContext, so that it lands in
        // this stage's context.
        using var _ = _host.Stage.Enter();
        _host.Stage.Views = PageTemplates.Open(GalleryStage.Content);
        GameContext.Instance.Put(GalleryStage.Content.Texts);
        GameContext.Instance.Put(GalleryStage.Content.Catalogue);
        (_dialogs, _highlight) = (DialogController.Instance, HighlightController.Instance);
    }

    public void Dispose() => _host.Dispose();

    /// <summary>Who gives way when somebody speaks already.</summary>
    [Theory]
    [InlineData(false, false, false, "first second")]
    [InlineData(true, false, false, "second")]
    [InlineData(false, true, false, "second")]
    [InlineData(false, false, true, "first")]
    public void Two_dialogs_at_once(bool firstAlone, bool secondAlone, bool secondShy, string seen)
    {
        // ManualDispose keeps the first dialog open, so the second surely meets it. One Singleton
        // of the two is enough to send the first away.
        Do(() => _dialogs.ShowDialog(new DialogMessageData { Message = "first", ManualDispose = true, Singleton = firstAlone }));
        var second = _host.Ask(() => _dialogs.ShowDialog(new DialogMessageData { Message = "second", ManualDispose = true, Singleton = secondAlone, IgnoreIfAnotherDialogExist = secondShy }));
        _host.Advance(0.5);
        // A shy dialog that gives way still returns a handle, but one that isn't valid.
        Assert.Equal(!secondShy, second.IsValid());
        Assert.Equal(seen, string.Join(' ', _host.Stage.Root.All<DialogPanel>().Select(panel => panel.Data.Message)));
    }

    /// <summary>A line in a running battle keeps its time however fast the battle is, and holds nothing up; others follow the game's time.</summary>
    [Theory]
    [InlineData(true, 1.9, 2.3)]
    [InlineData(false, 0.6, 0.9)]
    public void A_line_stays_as_long_as_it_was_written(bool inBattle, double still, double gone)
    {
        // At threefold speed a line of 2 seconds ends after about 0.67 outside a battle, between
        // 0.6 and 0.9. In a battle it lasts the full 2, between 1.9 and 2.3.
        _host.Stage.Speed = 3;
        var handle = _host.Ask(() => _dialogs.ShowDialog(new DialogMessageData { Message = "!", Duration = 2, IsTimedGameplay = inBattle, HighlightBackground = true }));
        var over = _host.Ask(handle.ShowTask);
        _host.Advance(still);
        Assert.False(over.IsCompleted);
        // Both cases ask for a dimmed background, but a battle doesn't get it.
        Assert.Equal(!inBattle, _host.Seen("dimming") != null);
        _host.Advance(gone - still);
        Assert.True(over.IsCompleted);
        Assert.False(_dialogs.IsDialogActive);
        Assert.Null(_host.Seen("dimming"));
        // The line has ended by itself, and disposing of its handle afterwards must do no harm.
        Do(handle.Dispose);
    }

    /// <summary>Lines of a story stand in one place: the next takes it at once.</summary>
    [Fact]
    public void Two_lines_of_a_story_never_lie_on_each_other()
    {
        Do(() => _dialogs.ShowDialog(new DialogMessageData { Type = DialogType.StoryDialog, Message = "first", ManualDispose = true }).Dispose());
        Do(() => _dialogs.ShowDialog(new DialogMessageData { Type = DialogType.StoryDialog, Message = "second", ManualDispose = true }));
        // So short a step leaves the first line no time to fade out beside the second.
        _host.Advance(0.05);
        Assert.Equal("second", Assert.Single(_host.Stage.Root.All<DialogPanel>()).Data.Message);
    }

    [Fact]
    public void The_screen_is_dimmed_until_the_last_wish_has_ended_and_taps_reach_only_what_is_bright()
    {
        var (bright, dark) = (Put("bright", -300), Put("dark", 300));
        var taps = "";
        bright.Tapped += () => taps += "bright ";
        dark.Tapped += () => taps += "dark ";
        // Two wishes for a dimmed screen, of which only the first leaves a bright spot.
        var (one, other) = _host.Ask(() => (_highlight.UnmaskRect(bright), _highlight.ActivateHighlight()));
        Tap();
        Do(one.Dispose);
        // Disposed of twice on purpose: the second time must not end the other wish. The first
        // round of taps gives "bright", the second nothing, and the third, with the dimming gone,
        // "bright dark".
        Do(one.Dispose);
        Tap();
        Do(other.Dispose);
        Tap();
        Assert.Equal("bright bright dark ", taps);

        void Tap()
        {
            _host.Advance(0.1);
            _host.Tap("bright");
            _host.Tap("dark");
        }
    }

    /// <summary>What must be seen lies above what the bubble points to, or on three sides of it.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    public void A_bubble_takes_the_side_where_it_hides_nothing(int covered)
    {
        var thing = Put("thing", 0);
        _host.Advance(0.1);
        // The areas lie above, below and to the left of the thing. With one of them the bubble
        // must only keep away from the top; with all three only the right side is left.
        SKRect[] spares = [.. ((SKRect[])[new(0, 0, 1920, 480), new(0, 600, 1920, 1080), new(0, 480, 800, 600)]).Take(covered)];
        Do(() => _dialogs.ShowDialog(new DialogMessageData { Type = DialogType.MiniHintDialog, Message = "Here it is.", ManualDispose = true, Target = thing.Object, Spares = spares }));
        _host.Advance(1);
        var bubble = _host.Ask(() => BattleWords.FrameOf(_host.Stage.Root.All<DialogPanel>().Single().Bubble));
        Assert.DoesNotContain(spares, spare => spare.IntersectsWith(bubble));
    }

    [Fact]
    public void A_story_goes_on_with_a_tap_that_was_meant_for_it()
    {
        var on = _host.Ask(() =>
        {
            _highlight.SetSkipPanelActive(true);
            return _highlight.OnSkipAsync();
        });
        _host.Advance(0.1);
        // Comes 0.1 seconds after the panel and is ignored, as it may have been meant for what was
        // there before. The tap half a second later counts.
        _host.Tap("_skipButton");
        _host.Advance(0.5);
        Assert.False(on.IsCompleted);
        _host.Tap("_skipButton");
        _host.Advance(0.1);
        Assert.True(on.IsCompleted);
    }

    /// <summary>Words go by a tap or by themselves: whoever taps a moment too late for them reaches nothing beneath, and soon everything again.</summary>
    [Theory]
    [InlineData(true, 0.6)]
    [InlineData(false, 1.1)]
    public void A_tap_meant_for_words_reaches_nothing_beneath_them(bool isTapped, double free)
    {
        var (door, entered) = (Put("door", 0), 0);
        door.Tapped += () => entered++;
        Do(() => _highlight.SetSkipPanelActive(true, isNeeded: isTapped));
        _host.Advance(1);
        if (isTapped) _host.Tap("_skipButton");
        Do(() => _highlight.SetSkipPanelActive(false));
        _host.Advance(0.1);
        // The panel is gone for 0.1 seconds and still keeps the tap from the door. The door must
        // be free 0.7 seconds after words that were tapped away, and 1.2 after words that went by
        // themselves.
        _host.Tap("door");
        Assert.Equal(0, entered);
        _host.Advance(free);
        _host.Tap("door");
        Assert.Equal(1, entered);
    }

    /// <summary>What is said in passing leaves everything beside it free, and takes a tap on itself.</summary>
    [Fact]
    public void Words_in_passing_take_only_a_tap_on_themselves()
    {
        var taps = "";
        // Far enough to the side that the words don't cover it. The door's tap must not set off
        // the dialog's callback, nor the other way round.
        Put("door", 800).Tapped += () => taps += "door ";
        Do(() => _dialogs.ShowDialog(new DialogMessageData { Type = DialogType.StoryDialog, Message = "Tea?", ManualDispose = true }, () => taps += "words "));
        _host.Advance(0.5);
        _host.Tap("door");
        _host.Tap("_panel");
        _host.Advance(0.1);
        Assert.Equal("door words ", taps);
    }

    /// <summary>The fox asks to come along, and says in the same breath what that takes.</summary>
    [Theory]
    [InlineData(0, "30")]
    [InlineData(12, "18")]
    public void Whoever_wants_to_join_says_how_many_shards_he_lacks(int shards, string lacking)
    {
        var words = _host.Ask(() =>
        {
            // The account is entered only for this block, so the wallet and the message must be
            // used inside it. The Fox takes 30 shards: with 12 in the wallet, 18 are lacking.
            using var player = new Account(GalleryStage.Content.Catalogue, new GameClock(TimeProvider.System), GalleryStage.Content.Texts).Enter();
            UserWallet.Instance["Fox_Shard"] = shards;
            return new DialogMessageData(new CharacterDialogData { CharacterId = "Fox", Messages = ["Campaign1_Level5_After1"] }).Message;
        });
        Assert.Contains(lacking, words);
        Assert.DoesNotContain("$", words);
    }

    private Button Put(string name, float x)
    {
        using var _ = _host.Stage.Enter();
        // The first call makes the page and later ones find it, so that all buttons of a test
        // share one canvas.
        var canvas = _host.Stage.Root.Find("page")?.Get<Canvas>() ?? new SceneObject("page", _host.Stage.Root).Add<Canvas>();
        return new SceneObject(name, canvas.Object).Add(new Button { Width = 200, Height = 100, X = x });
    }

    /// <summary>
    /// Enters the stage just for the action and doesn't move the clock; what needs time happens at
    /// the next Advance.
    /// </summary>
    private void Do(Action action)
    {
        using var _ = _host.Stage.Enter();
        action();
    }
}
