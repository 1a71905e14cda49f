using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace Cowbell.Rules.Texts;

/// <summary>Fills the places that a text keeps for values: "$" for a single one, "$1", "$2" and so on for several.</summary>
public static class DynamicTextExtension
{
    [return: NotNullIfNotNull(nameof(text))]
    public static string? WithParam(this string? text, string? param) =>
        string.IsNullOrEmpty(text) ? text : text.Replace("$", param, StringComparison.Ordinal);

    [return: NotNullIfNotNull(nameof(text))]
    public static string? WithParam(this string? text, int param) => text.WithParam(param.ToString(CultureInfo.InvariantCulture));

    [return: NotNullIfNotNull(nameof(text))]
    public static string? WithParam(this string? text, float param) => text.WithParam(param.ToString(CultureInfo.InvariantCulture));

    [return: NotNullIfNotNull(nameof(text))]
    public static string? WithParams(this string? text, params string?[] parameters)
    {
        if (string.IsNullOrEmpty(text)) return text;
        for (var i = 0; i < parameters.Length; i++)
            text = text.Replace($"${i + 1}", parameters[i], StringComparison.Ordinal);
        return text;
    }
}
