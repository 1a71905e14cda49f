/*
 * Runs a SpeedTrial in a folder from InFolder and judges its rates mostly as shares, so that the
 * demand follows what the machine can do. Only the time for an answer has a fixed limit.
 */
using Cowbell.Workshop.Trials;

namespace Cowbell.Workshop.Commands;

/// <summary>Measures the server beside what the web server and the database could do at best.</summary>
internal sealed class BenchServer : Trial
{
    private const double LongestAnswer = 50;
    private const double SmallestShare = 0.5;

    public override string Name => "bench server";

    public override string About => "[--seconds 20]: 500 players with a call each a second, then as many calls as fit";

    public override int Run(string[] args)
    {
        var result = InFolder(folder => new SpeedTrial(folder, ContentFolder.Written).Run(new Options(args).Get("seconds", 20)));

        var isQuick = Print("answer", result.Answer, LongestAnswer);
        Print("empty endpoint", result.EmptyRate, "/s");
        Print("wallet read", result.WalletRate, "/s");
        Print("wallet read, share of the empty endpoint", result.WalletRate / result.EmptyRate);
        Print("bare transaction", result.TransactionRate, "/s");
        Print("paying call", result.PayingRate, "/s");
        Print("paying call, share of the bare transaction", result.PayingShare);
        // With 20,000 calls a second on the empty endpoint, wallet reads must reach 10,000. The
        // paying call is held to the same share, but of the bare transaction.
        return isQuick && result.WalletRate >= SmallestShare * result.EmptyRate && result.PayingShare >= SmallestShare ? 0 : 1;
    }
}
