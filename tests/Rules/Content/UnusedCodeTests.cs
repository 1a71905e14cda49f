/*
 * Tests the search for unused code on a small program of nested types. The search starts at
 * Farm.Start and follows calls, delegates, lambdas, iterators, async code, overrides and
 * interfaces. What it doesn't reach is expected in Methods, and what is marked Kept though it is
 * reached is expected in UsedAfterAll. The names and the order of the members below are therefore
 * part of the expected results.
 */
using Cowbell.Workshop.Checks;

namespace Cowbell.Rules.Tests.Content;

public sealed class UnusedCodeTests
{
    [Fact]
    public void Whatever_a_program_reaches_by_any_way_is_used_and_nothing_else()
    {
        var code = new UnusedCode(typeof(Farm).GetMethod(nameof(Farm.Start))!, [typeof(Farm).Assembly]);
        // The whole assembly is searched, so the filter keeps only methods of types nested
        // directly in this class.
        Assert.Equal(["Forgotten", "CalledByForgotten", "get_Unread", "Bark"],
            code.Methods.Where(static method => method.DeclaringType!.DeclaringType == typeof(UnusedCodeTests)).Select(static method => method.Name));
        Assert.Equal(["CalledInLambda"], code.UsedAfterAll.Select(static method => method.Name));
    }

    private static class Farm
    {
        public static async Task Start()
        {
            Animal animal = new Cow();
            animal.Speak();
            await Task.Run(CalledAsDelegate);
            foreach (var number in Yields()) Takes(() => CalledInLambda(number));
            Generic(new Basket(1, 2));
        }

        private static void CalledAsDelegate() { }
        private static IEnumerable<int> Yields() { yield return CalledByYielding(); }
        private static int CalledByYielding() => 1;
        private static void Takes(Action action) => action();
        /// <summary>
        /// The mark is wrong on purpose: Start reaches this method through the lambda, so it must
        /// turn up in UsedAfterAll.
        /// </summary>
        [Kept("Nobody calls it any more.")]
        private static void CalledInLambda(int number) => _ = number;
        private static void Generic<T>(T basket) where T : ICounted => _ = basket.Count;
        /// <summary>
        /// Being called doesn't help CalledByForgotten, since its only caller isn't reached either.
        /// </summary>
        private static void Forgotten() => CalledByForgotten();
        private static void CalledByForgotten() { }

        /// <summary>
        /// The mark makes this a starting point too, so CalledByKept isn't reported.
        /// </summary>
        [Kept("Somebody asks for it by its name.")]
        private static void Kept() => CalledByKept();
        private static void CalledByKept() { }
    }

    private interface ICounted
    {
        int Count { get; }
    }

    /// <summary>
    /// Count is read through ICounted and Price is excused by name, which leaves Unread. A record's
    /// own ToString prints Unread as well, but that doesn't count as use.
    /// </summary>
    [Kept("The price is for others.", nameof(Price))]
    private sealed record Basket(int Count, int Unread, int Price = 0) : ICounted;

    private abstract class Animal
    {
        public abstract void Speak();
    }

    private sealed class Cow : Animal
    {
        public override void Speak() => Moo();
        private static void Moo() { }
        /// <summary>
        /// Overrides a method of the framework, which may call it unseen, so it and its callee
        /// count as used.
        /// </summary>
        public override string ToString() => CalledByFramework();
        private static string CalledByFramework() => "";
    }

    private sealed class Dog : Animal
    {
        public override void Speak() { }
        public static void Bark() { }
    }
}
