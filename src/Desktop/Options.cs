namespace Cowbell.Desktop;

/// <summary>What stands behind a command's name: words, and options such as `--size 1280x720`.</summary>
internal sealed class Options
{
    private readonly Dictionary<string, string> values = [];

    /// <param name="known">All options; those that take a value end with "=".</param>
    public Options(string[] args, params string[] known)
    {
        var words = new List<string>();
        for (var i = 0; i < args.Length; i++)
        {
            if (!args[i].StartsWith("--", StringComparison.Ordinal)) words.Add(args[i]);
            else if (known.Contains(args[i])) values[args[i]] = "";
            else if (known.Contains(args[i] + "=") && i + 1 < args.Length) values[args[i]] = args[++i];
            else throw new UsageException($"'{args[i]}' is no option here, or lacks its value. There are: {string.Join(" ", known)}");
        }
        Words = words;
    }

    public IReadOnlyList<string> Words { get; }

    public string? this[string name] => values.GetValueOrDefault(name);

    public bool Has(string name) => values.ContainsKey(name);

    /// <summary>A size such as 1280x720, or null.</summary>
    public (int Width, int Height)? Size(string name) => this[name] is not { } text ? null
        : text.Split('x') is [var width, var height] && int.TryParse(width, out var w) && int.TryParse(height, out var h) && w > 0 && h > 0 ? (w, h)
        : throw new UsageException($"{name}: expected a size such as 1280x720, got '{text}'");
}

/// <summary>The player of the command line asked for something that isn't there; the message says what is.</summary>
internal sealed class UsageException(string message) : Exception(message);
