/*
 * Checks the ways between pages, popups and battles, the queue of questions, and the overlay that
 * blocks taps while something is awaited. Each test drives a shell that starts at the street: it
 * taps buttons by name or place, goes back, lets time pass and looks at the current view. The last
 * test mixes all this at random, and compares what is left on the stage with a count taken at the
 * start.
 */
using System.Numerics;
using Cowbell.Game.App;
using Cowbell.Workshop.Gallery;

namespace Cowbell.Game.Tests.App;

public sealed class NavigationTests
{
    [Fact]
    public void The_way_there_and_back_ends_with_the_question_whether_to_leave()
    {
        using var shell = new Shell();
        var street = (TrialPage)shell.Navigation.CurrentView!;
        // Pictures of each step are saved only when this variable names a folder; the checks are
        // the same without it.
        var folder = Environment.GetEnvironmentVariable("COWBELL_PICTURES");
        void See(string name) { if (folder != null) shell.Save(Path.Combine(folder, name + ".png")); }
        See("1-street");
        shell.Tap("_btnPage");
        See("2-shop");
        shell.Tap("_btnPopUp");
        See("3-popup");
        shell.Tap("_btnMore");
        See("4-popup");
        Assert.Equal(TrialViews.Details, shell.Navigation.CurrentViewName);
        shell.Back();
        Assert.Equal(TrialViews.Question, shell.Navigation.CurrentViewName);
        Assert.NotNull(shell.Seen("_btnMore"));
        shell.Back();
        shell.Back();
        Assert.Same(street, shell.Navigation.CurrentView);
        Assert.True(street.IsFullyVisible);
        // There is nothing behind the street, so going back opens a question; going back once more
        // only closes that.
        shell.Back();
        See("5-notice");
        Assert.True(shell.Notices.IsActive);
        shell.Back();
        Assert.False(shell.Notices.IsActive);
        See("6-street");
        Assert.Empty(shell.Errors);
    }

    [Fact]
    public void A_battle_goes_on_while_a_page_covers_it_and_ends_when_it_is_left()
    {
        using var shell = new Shell();
        shell.Do(() => shell.Navigation.NavigateToView(TrialViews.Fight, "first"));
        var first = (TrialScreen)shell.Navigation.CurrentView!;
        shell.Do(() => shell.Navigation.NavigateToView(TrialViews.Shop));
        Assert.True(first.Time > 1.9);
        // The page's token must live on while it is merely covered, since whatever waits on it
        // would be broken off otherwise.
        Assert.False(first.Showing.IsCancellationRequested);
        shell.Back();
        Assert.Same(first, shell.Navigation.CurrentView);
        Assert.NotNull(shell.Seen("_txtTime"));

        shell.Do(() => shell.Navigation.NavigateToView(TrialViews.Fight, "second"));
        Assert.NotSame(first, shell.Navigation.CurrentView);
        // A battle opened from a battle replaces it: the first one is destroyed, not kept to go
        // back to.
        Assert.True(first.Dead);
        // More steps than there are views: it stops at the street and doesn't ask whether to
        // leave.
        shell.Do(() => shell.Navigation.NavigateBack(5));
        Assert.Equal(TrialViews.Street, shell.Navigation.CurrentViewName);
        Assert.False(shell.Notices.IsActive);
    }

    [Fact]
    public void Questions_wait_for_each_other_and_a_double_tap_answers_only_one()
    {
        using var shell = new Shell();
        var answers = new List<string>();
        shell.Do(() =>
        {
            shell.Notices.Confirmation("one", () => answers.Add("one"));
            shell.Notices.Confirmation("two", () => answers.Add("two"), () => answers.Add("not two"));
        });
        // Measured before the first tap. The second question may come up at the same place, and
        // the quick taps that follow must not answer it.
        var yes = shell.Seen("Buttons.1")!.ScreenPlace;
        shell.Tap(yes);
        shell.Tap(yes);
        shell.Tap(yes);
        Assert.Equal(["one"], answers);
        shell.Advance(1);
        // Going back counts as a no, so the second question calls its third argument.
        shell.Back();
        Assert.Equal(["one", "not two"], answers);
        Assert.False(shell.Notices.IsActive);
        Assert.Equal(TrialViews.Street, shell.Navigation.CurrentViewName);
    }

    /// <summary>Its yes lies below the finger, but the second half of a double tap isn't an answer; a tap beside it is a no.</summary>
    [Fact]
    public void A_trifle_is_asked_where_it_was_tapped()
    {
        using var shell = new Shell();
        var answers = new List<bool>();
        var button = shell.Seen("_btnPage")!;
        shell.Do(Ask, 0.1);
        shell.Tap(button.ScreenPlace);
        Assert.Empty(answers);
        shell.Advance(1);
        shell.Tap(button.ScreenPlace);
        shell.Advance(1);
        shell.Do(Ask);
        shell.Tap(new Vector2(4, 4));
        shell.Advance(1);
        Assert.Equal([true, false], answers);

        // Returns to Do at the first await; the answer is added later, when a tap has settled the
        // question.
        async void Ask() => answers.Add(await NoticePopUp.Instance.Ask("trifle", default, Element.Of(button)));
    }

    [Fact]
    public void To_agree_is_at_the_right_whoever_asks()
    {
        using var shell = new Shell();
        var answers = new List<string>();
        shell.Do(() => shell.Notices.NewPopUp().WithButton("again", () => answers.Add("again"), NoticePopUpButtonType.Confirm)
            .WithButton("leave", () => answers.Add("leave"), NoticePopUpButtonType.Cancel));
        shell.Do(() => shell.Notices.Confirmation("sure?", () => answers.Add("yes"), () => answers.Add("no")));
        for (var i = 0; i < 2; i++)
        {
            var places = ((string[])["Buttons.0", "Buttons.1"]).Select(name => shell.Seen(name)!.ScreenPlace);
            // Chosen by its place on the screen, not by its index: the two questions are built in
            // different ways, and the button that agrees must be at the right in both.
            shell.Tap(places.MaxBy(static place => place.X));
            shell.Advance(1);
        }
        Assert.Equal(["again", "yes"], answers);
    }

    [Fact]
    public void Whoever_forgets_to_let_go_is_helped()
    {
        using var shell = new Shell();
        using var page = new CancellationTokenSource();
        // The first wait is bound to the page, the second to nothing, so neither a token nor a
        // Dispose will ever end the second.
        var (kept, forgotten) = shell.Ask(() => (shell.Overlay.ShowWaiting(page.Token), shell.Overlay.ShowWaiting(default)));
        kept.Dispose();
        Assert.True(shell.Overlay.IsBlockingActive);
        // Taps reach nothing, the way back neither.
        shell.Tap("_btnPopUp");
        shell.Back();
        Assert.Equal((TrialViews.Street, false), (shell.Navigation.CurrentViewName, shell.Notices.IsActive));
        // The overlay gives up by itself in this time, although nobody let go of the second wait.
        shell.Advance(29);
        Assert.False(shell.Overlay.IsBlockingActive);
        Assert.NotNull(forgotten);

        shell.Do(() => shell.Overlay.Block(page.Token));
        Assert.True(shell.Overlay.IsBlockingActive);
        // Takes effect at once, without a frame in between.
        page.Cancel();
        Assert.False(shell.Overlay.IsBlockingActive);
    }

    /// <summary>Whatever a hasty player does while the server has bad days: he can always go on, and nothing is left behind.</summary>
    [Fact]
    public void Nobody_gets_stuck()
    {
        using var shell = new Shell();
        // A fixed seed: a failure comes again with the same steps.
        var dice = new Random(7);
        string[] buttons = ["_btnPage", "_btnPopUp", "_btnScreen", "_btnBroken", "_btnMore", "_btnClose"];
        // Some things are made when they are first needed: a question, a failure, a battle.
        shell.Back();
        shell.Back();
        shell.Tap("_btnBroken");
        shell.Tap("_btnScreen");
        // Counted only after the views above were opened once, or their first making would look
        // like something left behind.
        var before = Rest(shell);
        for (var step = 0; step < 2_000; step++)
        {
            switch (dice.Next(10))
            {
                case < 4:
                    // Only buttons that can be seen are tapped; when there are none, the step
                    // passes without doing anything.
                    var seen = buttons.Where(button => shell.Seen(button) != null).ToArray();
                    if (seen.Length == 0) break;
                    var button = seen[dice.Next(seen.Length)];
                    shell.Tap(button);
                    // Half of the taps are double, if the button is still there after the first.
                    if (dice.Next(2) == 0 && shell.Seen(button) != null) shell.Tap(button);
                    break;
                case < 7: shell.Press(Key.Escape); break;
                // Zero seconds: the next step comes in the middle of the change, which is where a
                // player could get stuck.
                case 7: shell.Do(() => shell.Navigation.NavigateToView(TrialViews.Street, clearStack: true), 0); break;
                case 8: shell.Do(() => AskServer(shell, dice.Next(3)).Go(), 0); break;
                case 9: shell.Advance(dice.NextDouble() * 0.4); break;
            }
            // At steps 499, 999, 1499 and 1999. Both numbers must be exactly those of the start,
            // so even one object left behind fails.
            if (step % 500 == 499) Assert.Equal(before, Rest(shell));
        }
        // Errors that say so are expected here; any other fails the test.
        Assert.All(shell.Errors, error => Assert.Contains("always fails", error.Message));
    }

    /// <summary>A call that is answered, fails, or whose page is left meanwhile.</summary>
    private static async Task AskServer(Shell shell, int outcome)
    {
        // Only outcome 2 is bound to the current page, which a later step may leave. The overlay
        // is let go at the end of the method in every case, after an error has been shown.
        using var waiting = shell.Overlay.ShowWaiting(outcome == 2 ? shell.Navigation.CurrentView!.Showing : CancellationToken.None);
        await Clock.Frame.Delay(0.3, CancellationToken.None);
        if (outcome == 1) shell.Overlay.ShowError(null);
    }

    /// <summary>Lets everything come to rest at the start, and counts what is there.</summary>
    private static (int Objects, int Pictures) Rest(Shell shell)
    {
        // Questions are closed first and get 4 s to go, before the street is opened with nothing
        // behind it.
        shell.Do(() => shell.Notices.CloseAll(), 4);
        shell.Do(() => shell.Navigation.NavigateToView(TrialViews.Street, clearStack: true));
        Assert.True(shell.Navigation.CurrentView!.IsFullyVisible);
        // Opening a popup and going back proves that taps and the way back work again, which the
        // counts alone wouldn't show.
        shell.Tap("_btnPopUp");
        Assert.Equal(TrialViews.Question, shell.Navigation.CurrentViewName);
        shell.Back();
        Assert.Equal(TrialViews.Street, shell.Navigation.CurrentViewName);
        Assert.False(shell.Overlay.IsBlockingActive);
        shell.Picture().Dispose();
        return (Count(shell.Stage.Root), shell.Ask(() => Pictures.Instance.Kept));

        // Counts the thing itself and everything below it: one with two childless children gives
        // 3.
        static int Count(SceneObject thing) => 1 + thing.Children.Sum(Count);
    }
}
