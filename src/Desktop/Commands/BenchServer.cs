/*
 * Runs a SpeedTrial in a temporary folder, prints its rates and turns them into an exit code. The
 * wallet read is judged against an empty endpoint and the paying call against a bare transaction,
 * both from the same run, so these two verdicts are about shares and not about how fast the
 * machine is.
 */
using Cowbell.Server.Trials;

namespace Cowbell.Desktop.Commands;

/// <summary>Measures the server beside what the web server and the database could do at best.</summary>
internal sealed class BenchServer : Command
{
    private const double LongestAnswer = 50;
    private const double SmallestShare = 0.5;

    public override string Name => "bench server";

    public override string About => "[--seconds 20]: 500 players with a call each a second, then as many calls as fit";

    public override int Run(string[] args)
    {
        var folder = Directory.CreateTempSubdirectory("cowbell-bench-");
        var result = new SpeedTrial(folder.FullName, ContentFolder.Written).Run(new Options(args).Get("seconds", 20)).GetAwaiter().GetResult();
        folder.Delete(recursive: true);

        Print("answer, median", result.MedianMS, "ms");
        Print("answer, 99th percentile", result.Percentile99MS, "ms");
        Print("empty endpoint", result.EmptyRate, "/s");
        Print("wallet read", result.WalletRate, "/s");
        Print("wallet read, share of the empty endpoint", result.WalletRate / result.EmptyRate);
        Print("bare transaction", result.TransactionRate, "/s");
        Print("paying call", result.PayingRate, "/s");
        Print("paying call, share of the bare transaction", result.PayingRate / result.TransactionRate);
        // The answer time must stay below its limit, while a share may just meet its own: with
        // 10000 empty calls a second, 5000 wallet reads pass and 4999 don't.
        return result.Percentile99MS < LongestAnswer && result.WalletRate >= SmallestShare * result.EmptyRate && result.PayingRate >= SmallestShare * result.TransactionRate ? 0 : 1;
    }
}
