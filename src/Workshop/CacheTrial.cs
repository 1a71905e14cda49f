using System.Diagnostics;
using System.Globalization;
using Cowbell.Game.Data;
using Cowbell.Rules.Storage;

namespace Cowbell.Workshop;

/// <summary>Kills games that are writing down what their server said, and looks at what the next start finds.</summary>
public sealed class CacheTrial(string folder)
{
    private const int Length = 50_000;
    private const string Begin = "begin";

    /// <summary>How many writes were told as done, how many of those were gone, and how many copies were neither the old nor the new one.</summary>
    public sealed record Result(int Written, int Lost, int Broken);

    /// <summary>Begins many games, and ends each at another moment.</summary>
    public async Task<Result> Run(int times)
    {
        var moments = new System.Random(1);
        var result = new Result(0, 0, 0);
        for (var i = 0; i < times; i++)
        {
            // Mostly in the midst of its writing, now and then while it begins.
            var told = await KillOne(early: i % 4 == 0, TimeSpan.FromMilliseconds(moments.NextDouble() * 150));
            var (stage, copies) = Start();
            using (stage)
                foreach (var copy in copies)
                {
                    var last = told.GetValueOrDefault(copy.ObjectName);
                    result = new Result(
                        result.Written + (int)(last.Done - last.First),
                        result.Lost + (copy.Version < last.Done ? 1 : 0),
                        result.Broken + (copy.Version > last.Done + 1 || copy.Data != TextOf(copy.Version) ? 1 : 0));
                }
        }
        return result;
    }

    /// <summary>What such a game does until it is killed: it writes, and says what it has written.</summary>
    public void Write()
    {
        var (stage, copies) = Start();
        foreach (var copy in copies) Console.WriteLine($"{copy.ObjectName} {copy.Version}");
        Console.WriteLine(Begin);
        using (stage.Enter())
            foreach (var copy in copies) Go(copy).Go();
        while (true) stage.Frame(0.001);

        static async Task Go(StringTableStorage copy)
        {
            while (true)
            {
                copy.Data = TextOf(++copy.Version);
                if ((await Current.Get<IStorageApi>().Save(copy)).IsSuccessful) Console.WriteLine($"{copy.ObjectName} {copy.Version}");
            }
        }
    }

    private async Task<Dictionary<string, (ulong First, ulong Done)>> KillOne(bool early, TimeSpan after)
    {
        using var game = Process.Start(new ProcessStartInfo(ThisProgram.File, ["cache", "kill", "--write", folder]) { RedirectStandardOutput = true })!;
        var told = new Dictionary<string, (ulong First, ulong Done)>();
        var killed = false;
        while (await game.StandardOutput.ReadLineAsync() is { } line)
        {
            // The last line may have been cut off.
            var hasWritten = false;
            if (line.Split(' ') is [var name, var text] && ulong.TryParse(text, CultureInfo.InvariantCulture, out var version) && version >= told.GetValueOrDefault(name).Done)
            {
                hasWritten = told.TryGetValue(name, out var known);
                told[name] = (hasWritten ? known.First : version, version);
            }
            if (killed || !(hasWritten || early && line == Begin)) continue;
            await Task.Delay(after, TimeProvider.System);
            game.Kill();
            killed = true;
        }
        await game.WaitForExitAsync();
        return told;
    }

    /// <summary>A game's start, as far as its copies go.</summary>
    private (Stage Stage, StringTableStorage[] Copies) Start()
    {
        var stage = new Stage();
        StringTableStorage[] copies = [new DynamicStringTables { Data = TextOf(0) }, new StaticStringTables { Data = TextOf(0) }];
        using (stage.Enter())
        {
            GameContext.Instance.Put(new Preferences(folder));
            StorageApi.Install();
            foreach (var copy in copies) Current.Get<IStorageApi>().Load(copy).Go();
        }
        while (copies.Any(copy => copy.State != StorageObjectState.Loaded)) stage.Advance(0.001);
        return (stage, copies);
    }

    private static string TextOf(ulong version) => string.Create(CultureInfo.InvariantCulture, $"{version}{new string((char)('a' + version % 26), Length)}");
}
