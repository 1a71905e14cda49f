using Cowbell.Workshop.Trials;

namespace Cowbell.Workshop.Commands;

/// <summary>A command that proves or measures something in a folder of its own.</summary>
internal abstract class Trial : Command
{
    protected static void Print(string name, AnswerTime time)
    {
        Print($"{name}, median", time.Median, "ms");
        Print($"{name}, 99th percentile", time.Percentile99, "ms");
    }

    /// <summary>Also says so where 1 of 100 has waited longer than that.</summary>
    /// <returns>Whether all were quick enough.</returns>
    protected static bool Print(string name, AnswerTime time, double longest)
    {
        Print(name, time);
        if (time.Percentile99 < longest) return true;
        Console.Error.WriteLine($"Too slow: {name}, 99th percentile: expected less than {longest} ms. On a busy machine measure again.");
        return false;
    }

    /// <summary>Runs a trial in a folder that ends with it.</summary>
    protected static T InFolder<T>(Func<string, Task<T>> trial)
    {
        var folder = Directory.CreateTempSubdirectory("cowbell-");
        var result = trial(folder.FullName).GetAwaiter().GetResult();
        folder.Delete(recursive: true);
        return result;
    }
}
