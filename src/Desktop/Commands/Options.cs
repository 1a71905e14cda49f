/*
 * Splits arguments once, in the constructor, into words by position and options by name; the
 * getters then only look them up.
 */
namespace Cowbell.Desktop.Commands;

/// <summary>What follows a command's name: plain words in their order, and options such as `--runs 500`.</summary>
internal sealed class Options
{
    private readonly Dictionary<string, string> _named = [];
    private readonly List<string> _words = [];

    public Options(string[] args)
    {
        for (var i = 0; i < args.Length; i++)
        {
            // An option takes the argument after it as its value, and an empty text at the end.
            // Given twice, the later value stays.
            if (!args[i].StartsWith("--", StringComparison.Ordinal)) _words.Add(args[i]);
            else _named[args[i][2..]] = i + 1 < args.Length ? args[++i] : "";
        }
    }

    public string? Word(int index) => index < _words.Count ? _words[index] : null;

    public string Get(string name, string usual) => _named.GetValueOrDefault(name, usual);

    /// <summary>
    /// The usual number stands in only for an absent option; one without a number throws, which
    /// Command reports with exit code 2.
    /// </summary>
    public int Get(string name, int usual) => !_named.TryGetValue(name, out var text) ? usual
        : int.TryParse(text, out var number) ? number
        : throw new FormatException($"--{name}: expected a whole number, found '{text}'.");
}
