using Cowbell.Rules.Content;

namespace Cowbell.Game.Core;

/// <summary>Lays the texts that the server sends over those of the game, where they are newer.</summary>
public static class LocalizationController
{
    /// <summary>Called when the server's tables have come, before the pages that need them. Pages that are open keep their words.</summary>
    public static void InitializeLocalization()
    {
        var content = Current.Get<GameContent>();
        Override(content.DynamicTable, content.Catalogue.DynamicTexts, content.TextVersions.Dynamic, content.Language);
        // Labels get their words when their page is read.
        if (Override(content.StaticTable, content.Catalogue.StaticTexts, content.TextVersions.Static, content.Language)) Stage.Current.Views.Reload();
    }

    /// <summary>The head of a language's column: "Persian(fa)".</summary>
    public static string GetLocaleName(Language language) => $"{language}({language.GetMetadata().Name})";

    private static bool Override(Dictionary<string, string> table, StringTableStorage delivered, ulong builtIn, Language language)
    {
        if (delivered.Version <= builtIn || CsvReader.Read(delivered.Data) is not { Count: > 1 } rows) return false;
        var column = rows[0].IndexOf(GetLocaleName(language));
        if (column < 1) return false;
        // A row without a text leaves the last wording that was known.
        foreach (var row in rows.Skip(1))
            if (row.Count > column && row[column].Length > 0) table[row[0]] = row[column];
        LogManager.Log($"{delivered.ObjectName} Successfully override for {rows[0][column]}");
        return true;
    }
}
