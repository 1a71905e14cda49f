namespace Cowbell.Desktop;

/// <summary>What follows a command's name: plain words in their order, and options such as `--runs 500`.</summary>
internal sealed class Options
{
    private readonly Dictionary<string, string> _named = [];
    private readonly List<string> _words = [];

    public Options(string[] args)
    {
        for (var i = 0; i < args.Length; i++)
        {
            if (!args[i].StartsWith("--", StringComparison.Ordinal)) _words.Add(args[i]);
            else _named[args[i][2..]] = i + 1 < args.Length && !args[i + 1].StartsWith("--", StringComparison.Ordinal) ? args[++i] : "";
        }
    }

    /// <summary>All plain words: a name may have several.</summary>
    public string Text => string.Join(' ', _words);

    public string? Word(int index) => index < _words.Count ? _words[index] : null;

    public bool Has(string name) => _named.ContainsKey(name);

    /// <summary>A size such as 1280x720, or null.</summary>
    public (int Width, int Height)? Size(string name) => !_named.TryGetValue(name, out var text) ? null
        : text.Split('x') is [var wide, var high] && int.TryParse(wide, out var width) && int.TryParse(high, out var height) && width > 0 && height > 0 ? (width, height)
        : throw new FormatException($"--{name}: expected a size such as 1280x720, found '{text}'.");

    public string Get(string name, string usual) => _named.GetValueOrDefault(name, usual);

    public int Get(string name, int usual) => !_named.TryGetValue(name, out var text) ? usual
        : int.TryParse(text, out var number) ? number
        : throw new FormatException($"--{name}: expected a whole number, found '{text}'.");
}
