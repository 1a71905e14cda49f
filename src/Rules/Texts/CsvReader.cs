/*
 * Splits a text into rows and fields in one pass: Read evens out the line ends, ReadRow cuts at
 * separators outside quotes, and Unquote cleans each field.
 */
namespace Cowbell.Rules.Texts;

/// <summary>Reads tables of texts: rows of fields, where quotes keep separators and line ends inside a field.</summary>
public static class CsvReader
{
    /// <summary>All rows; none for an empty text.</summary>
    public static List<List<string>>? Read(string? text, char separator = ',')
    {
        if (string.IsNullOrEmpty(text)) return null;
        // The pairs go first; otherwise "\r\n" would become two line ends and add a blank row.
        text = text.Replace("\r\n", "\n", StringComparison.Ordinal).Replace("\n\r", "\n", StringComparison.Ordinal).Replace('\r', '\n');

        var rows = new List<List<string>>();
        // ReadRow moves the position past the row it has read, which ends this loop.
        for (var at = 0; at < text.Length;) rows.Add(ReadRow(text, separator, ref at));
        return rows;
    }

    private static List<string> ReadRow(string text, char separator, ref int at)
    {
        var row = new List<string>();
        var start = at;
        var quoted = false;
        for (; at < text.Length; at++)
        {
            var c = text[at];
            // A doubled quote flips this twice and so changes nothing.
            if (c == '"') quoted = !quoted;
            if (quoted || c != '\n' && c != separator) continue;

            row.Add(Unquote(text[start..at]));
            start = at + 1;
            if (c != '\n') continue;
            at++;
            return row;
        }
        if (start < text.Length) row.Add(Unquote(text[start..]));
        return row;
    }

    private static string Unquote(string field)
    {
        // The outer quotes go before the doubled ones shrink: "say ""hi""" becomes say "hi".
        if (field.Length >= 2 && field[0] == '"' && field[^1] == '"') field = field[1..^1];
        return field.Replace("\"\"", "\"", StringComparison.Ordinal);
    }
}
