/*
 * Checks how waits, tweens, outside answers and errors behave on a Stage whose time the test moves
 * by hand. A test opens a Stage, starts async local functions with Go inside stage.Enter, because
 * Clock, Frames and Outside are static and are handed no stage, and then calls Advance or Frame to
 * let time pass. The local functions write what they saw into captured variables, which the test
 * compares once the frames have run.
 */
namespace Cowbell.Tests;

public sealed class TimeTests
{
    private sealed class Box { public float Value; }

    [Theory]
    [InlineData(1 / 4.0)]
    [InlineData(1 / 60.0)]
    [InlineData(1 / 144.0)]
    public void Waits_end_at_their_exact_time_at_any_speed_and_frame_rate(double step)
    {
        using var stage = new Stage();
        double game = 0, frame = 0, tweened = 0;
        using (stage.Enter())
        {
            // A hundred waits of 0.1 and a thousand of 0.01 both come to 10. Added up as plain
            // doubles, a hundred times 0.1 gives 9.99999999999998, which the exact comparison
            // below would refuse.
            Steps(Clock.Game, 100, 0.1, time => game = time).Go();
            Steps(Clock.Frame, 1000, 0.01, time => frame = time).Go();
            Tweens().Go();
        }
        stage.Speed = 3;
        stage.Advance(2, step);
        // The speed changes while waits are under way. 2 + 9 = 11 seconds are advanced, so a clock
        // that ignores Speed still gets past 10.
        stage.Speed = 1.7;
        stage.Advance(9, step);

        Assert.Equal((10.0, 10.0, 10.0), (game, frame, tweened));

        async Task Steps(Clock clock, int count, double seconds, Action<double> told)
        {
            // With a step of 0.25 several waits end inside one frame, so the next one has to count
            // from the exact end of the last. Were each to take a frame of its own, a hundred
            // waits would need 25 seconds.
            for (var i = 0; i < count; i++) await clock.Delay(seconds, default);
            told(clock.Time);
        }

        async Task Tweens()
        {
            for (var i = 0; i < 100; i++) Assert.True(await new Box().Tween(static (box, v) => box.Value = v, 0, 1, 0.1));
            tweened = Clock.Frame.Time;
        }
    }

    [Fact]
    public void Ten_minutes_with_a_thousand_tweens_and_waits_cancelled_halfway()
    {
        using var stage = new Stage();
        using var half = new CancellationTokenSource();
        var boxes = Enumerable.Range(0, 1000).Select(_ => new Box()).ToArray();
        var (done, cancelled) = (0, 0);
        using (stage.Enter())
        {
            // Value runs from 0 to 600 in 600 seconds on a straight line, so it equals the seconds
            // passed and 300 is due at half time. Even boxes take one clock, odd ones the other.
            for (var i = 0; i < boxes.Length; i++)
                boxes[i].Tween(static (box, v) => box.Value = v, 0, 600, 600, Ease.Line, i % 2 == 0 ? Clock.Frame : Clock.Game);
            // Three clocks with waits of 6, 12 and so on up to 600 seconds make 300 waits. Up to
            // and including i = 50 they are due by second 300, which gives 3 × 50 done and 3 × 50
            // left to cancel.
            foreach (var clock in new[] { Clock.Game, Clock.Frame, Clock.Real })
                for (var i = 1; i <= 100; i++) Wait(clock, i * 6).Go();
        }

        var watch = System.Diagnostics.Stopwatch.StartNew();
        stage.Advance(300);
        Assert.All(boxes, box => Assert.Equal(300, box.Value, 0.02));
        half.Cancel();
        stage.Advance(300);
        watch.Stop();

        Assert.All(boxes, box => Assert.Equal(600, box.Value));
        Assert.Equal((150, 150), (done, cancelled));
        // For people to read; how fast the machine is today decides nothing.
        TestContext.Current.TestOutputHelper!.WriteLine($"ten minutes: {watch.Elapsed.TotalSeconds:0.00} s");

        async Task Wait(Clock clock, double seconds)
        {
            try { await clock.Delay(seconds, half.Token); done++; }
            catch (OperationCanceledException) { cancelled++; throw; }
        }
    }

    [Fact]
    public void A_cancelled_wait_never_ends_a_later_one_however_many_there_were()
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        using var gone = new CancellationTokenSource();
        var ended = 0;
        Wait(99, default).Go();
        // Cancelled at once, but its due time at second 100 still lies ahead and would hit whoever
        // holds its place by then.
        Wait(100, gone.Token).Go();
        gone.Cancel();
        stage.Frame(0.001);
        // Waits are used again: by now the cancelled one has served as often as numbers of two bytes can count.
        Frames(1 << 16).Go();
        // 66 seconds in steps of 0.001 are 66000 frames, enough for the 65535 that the loop
        // awaits. The wait of 250 therefore begins near second 65.5 and is due near 315.5, after
        // the first check at 166 and before the second at 366.
        stage.Advance(66, 0.001);
        stage.Advance(100);
        Assert.Equal(1, ended);
        stage.Advance(200);
        Assert.Equal(2, ended);

        async Task Wait(double seconds, CancellationToken token)
        {
            await Clock.Frame.Delay(seconds, token);
            ended++;
        }

        async Task Frames(int count)
        {
            for (var i = 1; i < count; i++) await Cowbell.Frames.Next(default);
            await Wait(250, default);
        }
    }

    [Fact]
    public void A_tween_tells_how_it_ended()
    {
        using var stage = new Stage();
        var told = new List<string>();
        using (stage.Enter())
        {
            var owner = new SceneObject("owner", stage.Root);
            var tweens = Enumerable.Range(0, 5).Select(_ => owner.Tween(static (o, v) => o.Opacity = v, 0, 1, 1)).ToArray();
            for (var i = 0; i < 5; i++) Watch(i, tweens[i]).Go();
            tweens[1].Finish();
            tweens[2].Stop();
            tweens[3].Cancel();
            // The three calls above don't run the awaiting methods on the spot; their answers come
            // with a later frame.
            Assert.Empty(told);
            stage.Advance(0.5);
            // Half of the one second has passed, so 0 and 4 are still running when their owner
            // goes, which ends them as cancelled.
            owner.Destroy();
        }
        stage.Advance(1);
        Assert.Equal(["1 True", "2 False", "3 cancelled", "0 cancelled", "4 cancelled"], told);

        async Task Watch(int number, Tween tween)
        {
            try { told.Add($"{number} {await tween}"); }
            catch (OperationCanceledException) { told.Add($"{number} cancelled"); }
        }
    }

    [Fact]
    public void Nobody_goes_on_whose_tween_is_stopped_in_the_moment_in_which_his_token_ends()
    {
        using var stage = new Stage();
        using var over = new CancellationTokenSource();
        var goesOn = false;
        using (stage.Enter())
        {
            var tween = new SceneObject("owner", stage.Root).Tween(static (o, v) => o.Opacity = v, 0, 1, 1);
            Wait(tween).Go();
            // Stop alone would let the await return, and since its result is not looked at, goesOn
            // would become true. The token ends before a frame has delivered that, so the await
            // has to throw instead.
            tween.Stop();
            over.Cancel();
        }
        stage.Advance(0.1);
        Assert.False(goesOn);

        async Task Wait(Tween tween)
        {
            await tween.With(over.Token);
            goesOn = true;
        }
    }

    [Fact]
    public void Answers_from_outside_arrive_in_the_order_of_asking_and_take_no_game_time()
    {
        using var stage = new Stage();
        var told = new List<string>();
        using (stage.Enter())
        {
            Ask(60, "slow").Go();
            Ask(1, "quick").Go();
        }
        stage.Advance(0.1);
        Assert.Equal(["slow", "quick"], told);

        async Task Ask(int milliseconds, string name)
        {
            await Outside.Run(() => { Thread.Sleep(milliseconds); return Task.CompletedTask; });
            // A failed check throws inside the task and reaches the test through Advance. The
            // bound says that 60 real milliseconds of waiting may not show on the clock.
            Assert.True(Clock.Frame.Time < 0.02);
            told.Add(name);
        }
    }

    [Fact]
    public void Each_question_to_the_outside_takes_a_frame_however_quick_the_answer()
    {
        using var stage = new Stage();
        long asked = 0, answered = 0;
        using (stage.Enter()) AskTwice().Go();
        stage.Advance(0.1);
        Assert.Equal(asked + 1, answered);

        async Task AskTwice()
        {
            // Brings the method into a frame, so that the second question is asked from there and
            // not from the test body.
            await Outside.Run(() => Task.CompletedTask);
            var second = Outside.Run(() => Task.CompletedTask);
            asked = stage.FrameCount;
            // A busy machine may hold this thread up here.
            Thread.Sleep(50);
            await second;
            answered = stage.FrameCount;
        }
    }

    [Fact]
    public void Who_waits_for_the_next_frame_gets_the_next_one_whatever_he_waited_for_before()
    {
        using var stage = new Stage();
        var frames = new List<long>();
        using (stage.Enter())
        {
            GoOn(Clock.Game.Delay(0.05, default)).Go();
            GoOn(Frames.Next(default)).Go();
            GoOn(Frames.After(FrameStage.Input, default)).Go();
            GoOn(Frames.After(FrameStage.Update, default)).Go();
        }
        // The delay of 0.05 ends within the first frame of 0.1. A gap of 0 would mean that Next
        // was served by the frame already running, a gap of 2 that one was missed.
        for (var i = 0; i < 4; i++) stage.Frame(0.1);
        Assert.Equal([1, 1, 1, 1], frames);

        async Task GoOn(ValueTask before)
        {
            await before;
            var then = stage.FrameCount;
            await Frames.Next(default);
            frames.Add(stage.FrameCount - then);
        }
    }

    [Fact]
    public void An_error_in_a_task_or_hook_reaches_the_frame_once()
    {
        using var stage = new Stage();
        using (stage.Enter()) Fail().Go();
        Assert.Equal("first", Assert.Throws<InvalidOperationException>(() => stage.Advance(0.1)).Message);

        using (stage.Enter()) new SceneObject("broken", stage.Root).Add<Broken>();
        Assert.Throws<NotSupportedException>(() => stage.Frame(0.01));
        // The component is still there, yet its failing hook must not be reported again.
        stage.Advance(0.1);

        using (stage.Enter()) Frames.Until(Broken.Ask, default).AsTask().Go();
        // The trace has to name Ask, so the exception must arrive with the place where it was
        // thrown, not just the place where it was passed on.
        Assert.Contains(nameof(Broken.Ask), Assert.Throws<FormatException>(() => stage.Frame(0.01)).StackTrace, StringComparison.Ordinal);

        static async Task Fail()
        {
            await Frames.Next(default);
            throw new InvalidOperationException("first");
        }
    }

    [Fact]
    public void Who_fails_holds_up_nobody_and_each_is_told()
    {
        using var stage = new Stage();
        var told = new List<string>();
        stage.Failed += error => told.Add(error.Message);
        using (stage.Enter())
        {
            // Plain event invocation stops at the first handler that throws, so for the second to
            // hear the event they must be called one by one.
            stage.Input.Happened += _ => throw new InvalidOperationException("listener");
            stage.Input.Happened += _ => told.Add("heard");
            stage.Input.Add(new InputEvent(InputKind.Move));
            new Box().Tween(static (_, v) => { if (v == 1) throw new InvalidOperationException("tween"); }, 0, 1, 0.05).AsTask().Go();
            foreach (var name in new[] { "first", "second" }) new SceneObject(name, stage.Root).Add<Late>();
        }
        stage.Advance(0.2);
        Assert.Equal(["listener", "heard", "first", "second", "tween"], told);
    }

    private sealed class Late : Component
    {
        protected override void Started() => throw new InvalidOperationException(Object.Name);
    }

    private sealed class Broken : Component
    {
        public static bool Ask() => throw new FormatException();

        protected override void Update() => throw new NotSupportedException();
    }

    [Fact]
    public void Steady_frames_with_waits_and_tweens_allocate_nothing()
    {
        using var stage = new Stage();
        using (stage.Enter())
        {
            for (var i = 0; i < 50; i++)
            {
                Loop().Go();
                new Box().Tween(static (box, v) => box.Value = v, 0, 1, 0.3).Loop(-1, andBack: true);
            }
        }
        // Two seconds let the tasks and tweens make what they make once, such as the state of an
        // async method at its first suspension, before anything is measured.
        stage.Advance(2);
        // Tests beside this one take from the same pools of waits, which then grow once.
        var taken = Memory.TakenBy(() => { for (var i = 0; i < 600; i++) stage.Frame(1 / 60.0); });
        Assert.InRange(taken, 0, 600);

        static async Task Loop()
        {
            while (true)
            {
                await Frames.Next(default);
                await Clock.Game.Delay(0.013, default);
            }
        }
    }
}
