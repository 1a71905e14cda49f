using System.Diagnostics;

namespace Cowbell.Workshop.Commands;

/// <summary>Proves that a game killed while it writes down what its server said always starts again, and with what it had written.</summary>
internal sealed class CacheKill : Trial
{
    public override string Name => "cache kill";

    public override string About => "[--times 200]: kills games while they keep definitions on the disk, and starts them again";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        if (options.Has("write")) new CacheTrial(options.Get("write", "")).Write();

        var times = options.Get("times", 200);
        var start = Stopwatch.GetTimestamp();
        var result = InFolder(folder => new CacheTrial(folder).Run(times));

        Print("kills", times);
        Print("copies written", result.Written);
        Print("copies lost", result.Lost);
        Print("copies broken", result.Broken);
        Print("time", Stopwatch.GetElapsedTime(start).TotalSeconds, "s");
        return result is { Lost: 0, Broken: 0, Written: > 0 } ? 0 : 1;
    }
}
