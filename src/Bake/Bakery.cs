using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using SkiaSharp;

namespace Cowbell.Bake;

/// <summary>Runs the steps: does what has changed, in parallel, and remembers what it was made from.</summary>
sealed class Bakery(string content, string output)
{
    private string Ledger => Path.Combine(output, "baked.txt");

    /// <returns>0 when all content could be read, otherwise 1.</returns>
    public int Run(params Step[] steps)
    {
        Directory.CreateDirectory(output);
        using var turn = WaitForTurn();
        var before = ReadLedger();
        var recipes = steps.ToDictionary(step => step, Recipe);
        var tasks = steps.SelectMany(step => step.Jobs(content).Select(job => new Work(step, job))).ToList();
        Parallel.ForEach(tasks, work => work.Fingerprint = Fingerprint(recipes[work.Step], work.Job));

        var due = tasks.Where(work => !IsDone(work, before)).ToList();
        var gone = before.Keys.Except(tasks.Select(work => work.Key)).ToList();
        if (due.Count == 0 && gone.Count == 0)
            return 0;

        // The largest first, one by one: none is left to a single core at the end.
        var queue = due.OrderByDescending(work => work.Job.Sources.Sum(source => new FileInfo(Path.Combine(content, source)).Length));
        Parallel.ForEach(Partitioner.Create(queue, EnumerablePartitionerOptions.NoBuffering), Do);
        foreach (var work in tasks.Except(due))
            work.Files = before[work.Key].Files;
        var files = tasks.SelectMany(work => work.Files.Select(file => Path.Combine(work.Step.Name, file))).ToHashSet();
        foreach (var (key, entry) in before)
            foreach (var file in entry.Files.Select(file => Path.Combine(StepOf(key), file)).Where(file => !files.Contains(file)))
                File.Delete(Path.Combine(output, file));
        foreach (var step in steps.Where(step => due.Any(work => work.Step == step) || gone.Any(key => StepOf(key) == step.Name)))
            step.Join(Path.Combine(output, step.Name));
        Catalog.Write(content, output, files);

        // A job with faults is never done: it speaks up at every build until somebody mends the file.
        File.WriteAllLines(Ledger + ".new", tasks.Select(work => string.Join('\t', [work.Key, work.Faults.Count == 0 ? work.Fingerprint : "", .. work.Files])));
        // A build that is broken off leaves the old one whole.
        File.Move(Ledger + ".new", Ledger, overwrite: true);
        var faults = due.SelectMany(work => work.Faults).OrderBy(one => one.File, StringComparer.Ordinal).ToList();
        foreach (var (file, fault) in faults)
            Console.WriteLine($"{file}({fault.Line},{fault.Column}): warning CONTENT: {fault.Message}");
        // For the game's own check of its content.
        File.WriteAllLines(Path.Combine(output, "faults.txt"), faults.Select(one =>
            string.Join('\t', Path.GetRelativePath(content, one.File), one.Fault.Line, one.Fault.Column, one.Fault.Expected, one.Fault.Found).ReplaceLineEndings(" ")));
        Console.WriteLine($"baked: {due.Count} of {tasks.Count} files, {faults.Count} faults");
        return faults.Count == 0 ? 0 : 1;
    }

    private void Do(Work work)
    {
        var product = new Product(Path.Combine(output, work.Step.Name));
        try
        {
            work.Job.Make(product);
        }
        catch (ContentException fault)
        {
            product.Fault(Path.Combine(content, work.Job.Sources[0]), fault);
        }
        // The drawing library has errors of its own for what it can't make sense of.
        catch (Exception fault) when (fault is not IOException)
        {
            product.Fault(Path.Combine(content, work.Job.Sources[0]), new ContentException(1, 1, "something that can be drawn", $"{fault.GetType().Name}: {fault.Message}"));
        }
        (work.Files, work.Faults) = (product.Files, product.Faults);
    }

    private bool IsDone(Work work, Dictionary<string, Entry> before) =>
        before.TryGetValue(work.Key, out var entry) && entry.Fingerprint == work.Fingerprint
        && entry.Files.All(file => File.Exists(Path.Combine(output, work.Step.Name, file)));

    private static byte[] Recipe(Step step)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        // SkiaSharp cannot read pictures that a newer one wrote, so its version counts like a source.
        hash.AppendData(Encoding.UTF8.GetBytes($"{typeof(SKPicture).Assembly.GetName().Version}"));
        foreach (var file in step.Recipe)
        {
            using var source = typeof(Bakery).Assembly.GetManifestResourceStream(file)
                ?? throw new FileNotFoundException($"{step.GetType().Name} names the source file '{file}', which the baker does not have");
            hash.AppendData(SHA256.HashData(source));
        }
        return hash.GetHashAndReset();
    }

    private string Fingerprint(byte[] recipe, Job job)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(recipe);
        foreach (var source in job.Sources)
            hash.AppendData(SHA256.HashData(File.ReadAllBytes(Path.Combine(content, source))));
        return Convert.ToHexString(hash.GetHashAndReset());
    }

    private Dictionary<string, Entry> ReadLedger() =>
        !File.Exists(Ledger) ? [] : File.ReadLines(Ledger).Select(line => line.Split('\t')).ToDictionary(parts => parts[0], parts => new Entry(parts[1], parts[2..]));

    /// <summary>Two builds at once would write the same files.</summary>
    private FileStream WaitForTurn()
    {
        while (true)
            try
            {
                return new FileStream(Path.Combine(output, ".lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException)
            {
                Thread.Sleep(50);
            }
    }

    private static string StepOf(string key) => key[..key.IndexOf(':', StringComparison.Ordinal)];

    private sealed record Entry(string Fingerprint, IReadOnlyList<string> Files);

    private sealed record Work(Step Step, Job Job)
    {
        public string Key => $"{Step.Name}:{Job.Name}";
        public string Fingerprint { get; set; } = "";
        public IReadOnlyList<string> Files { get; set; } = [];
        public IReadOnlyList<(string File, ContentException Fault)> Faults { get; set; } = [];
    }
}
