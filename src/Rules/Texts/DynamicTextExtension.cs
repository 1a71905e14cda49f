/*
 * Puts values into a text and then picks the counted word. Each WithParam overload ends in the one
 * for strings, and WithParams fills its numbered places itself; both finish with Count, which
 * needs the numbers already in place. Null or empty text comes back unchanged.
 */
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Text.RegularExpressions;

namespace Cowbell.Rules.Texts;

/// <summary>Fills the places that a text keeps for values: "$" for a single one, "$1", "$2" and so on for several. Where a language counts, "$ [orb|orbs]" takes the word that fits the number before it.</summary>
public static partial class DynamicTextExtension
{
    /// <summary>
    /// Every "$" gets the same value; a null value just removes the sign.
    /// </summary>
    [return: NotNullIfNotNull(nameof(text))]
    public static string? WithParam(this string? text, string? param) =>
        string.IsNullOrEmpty(text) ? text : Count(text.Replace("$", param, StringComparison.Ordinal));

    /// <summary>
    /// Groups thousands the same way in every language: 1234 becomes "1,234".
    /// </summary>
    [return: NotNullIfNotNull(nameof(text))]
    public static string? WithParam(this string? text, int param) => text.WithParam(param.ToString("N0", CultureInfo.InvariantCulture));

    [return: NotNullIfNotNull(nameof(text))]
    public static string? WithParam(this string? text, float param) => text.WithParam(param.ToString(CultureInfo.InvariantCulture));

    [return: NotNullIfNotNull(nameof(text))]
    public static string? WithParams(this string? text, params string?[] parameters)
    {
        if (string.IsNullOrEmpty(text)) return text;
        for (var i = 0; i < parameters.Length; i++)
            text = text.Replace($"${i + 1}", parameters[i], StringComparison.Ordinal);
        return Count(text);
    }

    /// <summary>
    /// Only exactly "1" takes the first word: "1 [orb|orbs]" gives "1 orb", "3 [orb|orbs]" gives "3
    /// orbs".
    /// </summary>
    private static string Count(string text) => text.Contains('|', StringComparison.Ordinal)
        ? Counted().Replace(text, static found => found.Groups["number"].Value + found.Groups["between"].Value + found.Groups[found.Groups["number"].Value == "1" ? "one" : "many"].Value)
        : text;

    /// <summary>
    /// No digit may stand between number and bracket, so the nearest number counts.
    /// </summary>
    [GeneratedRegex(@"(?<number>[\d,.]+)(?<between>[^\d\[]*)\[(?<one>[^|\]]*)\|(?<many>[^\]]*)\]")]
    private static partial Regex Counted();
}
