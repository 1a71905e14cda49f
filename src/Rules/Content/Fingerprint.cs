using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Cowbell.Rules.Content;

/// <summary>By what two games know whether they were made of the same: the same text has the same print on every system, whatever ends its lines.</summary>
public static class Fingerprint
{
    private const int VersionDigits = 8;

    private static readonly Lazy<string> _rules = new(ReadRules);

    /// <summary>The sources of the rules, which this program carries along.</summary>
    public static string OfRules => _rules.Value;

    /// <summary>A definition's version follows from what it says. It tells another from this one, but not which of them is older.</summary>
    public static uint VersionOf(string definition) => uint.Parse(Of(definition).AsSpan(0, VersionDigits), NumberStyles.HexNumber, CultureInfo.InvariantCulture);

    private static string Of(string text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text.ReplaceLineEndings("\n"))));

    private static string ReadRules()
    {
        var program = typeof(Fingerprint).Assembly;
        var sources = program.GetManifestResourceNames().Select(name =>
        {
            using var source = new StreamReader(program.GetManifestResourceStream(name)!, Encoding.UTF8);
            return Of(source.ReadToEnd());
        });
        return Of(string.Concat(sources.Order(StringComparer.Ordinal)));
    }
}
