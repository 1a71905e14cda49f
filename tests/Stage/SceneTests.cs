/*
 * Checks the life of components on a stage: the order of their hooks, their pairing under random
 * changes, one singleton for each stage, and the end of async work when its object is hidden.
 * Small components declared here record or check their own hooks while the tests show, move and
 * destroy their objects. Each test makes a stage and enters it first, because Teller and the
 * singleton look to the current stage. Frame then lets time pass.
 */
namespace Cowbell.Tests;

public sealed class SceneTests
{
    private sealed class Teller : Component
    {
        /// <summary>
        /// Finds the list through the current stage, so the root must have its Book before a
        /// Teller's first hook runs.
        /// </summary>
        public static List<string> Told => Cowbell.Stage.Current.Root.Get<Book>()!.Lines;

        protected override void Created() => Told.Add(Object.Name + " created");
        protected override void Enabled() => Told.Add(Object.Name + " enabled");
        protected override void Started() => Told.Add(Object.Name + " started");
        protected override void Disabled() => Told.Add(Object.Name + " disabled");
        protected override void Destroyed() => Told.Add(Object.Name + " destroyed");
    }

    private sealed class Book : Component { public readonly List<string> Lines = []; }

    [Fact]
    public void Hooks_come_in_their_order()
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        stage.Root.Add<Book>();
        var page = new SceneObject("page");
        var button = new SceneObject("button", page);
        page.Add<Teller>();
        button.Add<Teller>();
        // Hidden before it joins the root, so that joining alone enables nothing; only the next
        // Shown does.
        page.Shown = false;
        page.Parent = stage.Root;
        page.Shown = true;
        stage.Frame(0.01);
        page.Shown = false;
        page.Destroy();
        // On the way in the parent comes before its child, on the way out the child before its
        // parent.
        Assert.Equal(
        [
            "page created", "button created", "page enabled", "button enabled", "page started", "button started",
            "button disabled", "page disabled", "button destroyed", "page destroyed",
        ], Teller.Told);
    }

    /// <summary>Whose hooks create, move, switch and destroy at random; whatever happens, hooks stay paired.</summary>
    private sealed class Wild : Component
    {
        /// <summary>
        /// Is 1 from Enabled until Disabled and 0 otherwise. The hooks change and check it before
        /// they call Act, since Act may switch this same component and run its other hooks before
        /// returning.
        /// </summary>
        public int Balance;
        public bool Born;

        protected override void Created() { Assert.False(Born); Born = true; Act(); }
        protected override void Enabled() { Assert.True(Born); Assert.Equal(1, ++Balance); Act(); }
        protected override void Update() { Assert.Equal(1, Balance); Act(); }
        protected override void Disabled() { Assert.Equal(0, --Balance); Act(); }
        protected override void Destroyed() { Assert.Equal(0, Balance); Act(); }

        private void Act()
        {
            var dice = Stage.Dice;
            // Two times in three nothing happens, which keeps one hook from setting off an endless
            // chain of others.
            if (dice.Next(3) != 0) return;
            // Copied into an array before anything is changed, as the changes below alter the very
            // tree that is searched.
            var all = Stage.Root.All<Wild>().Where(wild => wild.Object.Alive()).ToArray();
            if (all.Length == 0) return;
            var one = all[dice.Next(all.Length)].Object;
            var other = all[dice.Next(all.Length)].Object;
            switch (dice.Next(6))
            {
                // Keeps the crowd from growing without end. With 60 or more, a 0 falls through to
                // the default and moves an object instead.
                case 0 when all.Length < 60: new SceneObject("new", other).Add<Wild>(); break;
                case 1: one.Shown = !one.Shown; break;
                case 2: one.Destroy(); break;
                case 3: one.Get<Wild>()!.On = !one.Get<Wild>()!.On; break;
                default:
                    // Climbs from the new parent to the top. If the object itself is met on the
                    // way, it would become its own ancestor, so nothing is moved; this also covers
                    // one and other being the same.
                    for (var place = other; place != null; place = place.Parent)
                        if (place == one) return;
                    one.Parent = other;
                    break;
            }
        }
    }

    [Fact]
    public void Whatever_hooks_do_every_component_is_enabled_exactly_when_it_is_active()
    {
        for (var game = 0; game < 500; game++)
        {
            // The number of the game is its seed, so a failing game can be played again alone.
            using var stage = new Stage { Dice = new Random(game) };
            using var _ = stage.Enter();
            for (var i = 0; i < 10; i++) new SceneObject("first" + i, stage.Root).Add<Wild>();
            for (var i = 0; i < 10; i++) stage.Frame(0.01);
            foreach (var wild in stage.Root.All<Wild>())
            {
                Assert.Equal(wild.Object.Active && wild.On, wild.Active);
                // Compared after the frames are over: however the hooks were nested, an active
                // component has been enabled once more than disabled, and any other equally often.
                Assert.Equal(wild.Active ? 1 : 0, wild.Balance);
            }
        }
    }

    private sealed class Purse : SceneSingleton<Purse> { public new static void ResetSingleton() => SceneSingleton<Purse>.ResetSingleton(); }

    [Fact]
    public void There_is_one_instance_on_each_stage()
    {
        var lines = new List<string>();
        using var stage = new Stage { Log = lines.Add };
        using var other = new Stage();
        using var _ = stage.Enter();
        // TryGetInstance only looks; Instance below makes an object named after the type when
        // there is none.
        Assert.Null(Purse.TryGetInstance);

        // A component that was never shown does not count as the instance, so asking for one makes
        // another.
        var sleeping = new SceneObject("sleeping", stage.Root) { Shown = false };
        sleeping.Add<Purse>();
        var purse = Purse.Instance;
        Assert.Equal("Purse", purse.Object.Name);
        Assert.Same(purse, Purse.Instance);
        // The instance belongs to the stage entered last. On leaving the block the first stage is
        // current again, with its own purse.
        using (other.Enter()) Assert.NotSame(purse, Purse.Instance);

        // On waking, the sleeper finds the place taken: its whole object is destroyed and the log
        // says so, while the first purse stays.
        sleeping.Shown = true;
        Assert.True(sleeping.Dead);
        Assert.Equal(["Destroy Here: sleeping"], lines);
        Assert.Same(purse, Purse.Instance);

        purse.Object.Destroy();
        Assert.Null(Purse.TryGetInstance);
        Assert.NotSame(purse, Purse.Instance);
    }

    private sealed class Page : Component
    {
        /// <summary>
        /// How many loops of Work are alive; it should be 1 while the page is shown and 0
        /// otherwise.
        /// </summary>
        public int Running;

        public bool Stubborn;

        protected override void Enabled() => Work().Go();

        protected override void Disabled()
        {
            // Shows the page again from within its own hiding, the hardest moment for telling the
            // old showing from the new.
            if (Stubborn) Object.Shown = true;
        }

        private async Task Work()
        {
            Running++;
            // The loop has no exit of its own. It ends when the wait is cancelled along with
            // Showing, and the finally then counts it out.
            try { while (true) await Frames.Next(Showing); }
            finally { Running--; }
        }
    }

    [Fact]
    public void What_a_page_does_while_it_is_shown_ends_with_it()
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        var page = new SceneObject("page", stage.Root).Add<Page>();
        // Repeated so that a loop which outlives its showing would be noticed in the count.
        for (var i = 0; i < 20; i++)
        {
            stage.Frame(0.01);
            page.Object.Shown = false;
            stage.Frame(0.01);
            Assert.Equal(0, page.Running);
            page.Object.Shown = true;
        }
        Assert.Equal(1, page.Running);

        // Who comes back at once is shown anew.
        page.Stubborn = true;
        page.Object.Shown = false;
        stage.Frame(0.01);
        // A 2 would mean that the old loop lived on, a 0 that the new one was ended along with it.
        Assert.Equal((true, 1), (page.Active, page.Running));
    }
}
