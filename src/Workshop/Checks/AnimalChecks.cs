/*
 * Builds a Species for the animals of the bestiary against the content's motion library and hands
 * on as faults what the library or the building complains of.
 */
using Cowbell.Rules.Content;

namespace Cowbell.Workshop.Checks;

/// <summary>What `check` asks of the animals: that each of them can do every motion.</summary>
public static class AnimalChecks
{
    public static IReadOnlyList<ContentCheck> All { get; } = [new("animals can move", Faults)];

    private static IEnumerable<ContentFault> Faults(GameContent content)
    {
        var motions = MotionLibrary.Load(Path.Combine(content.Root, "motions"));
        var problems = new HashSet<MotionProblem>(motions.Problems);
        // Only the building matters, for it tells its problems to the callback; the set drops
        // equal ones that several animals raise.
        foreach (var name in Bestiary.Default.Names) _ = new Species(Bestiary.Default[name].Anatomy, motions, problem => problems.Add(problem));
        return problems.Select(problem => new ContentFault(problem.File, null, $"line {problem.Line}", problem.Expected, problem.Found));
    }
}
