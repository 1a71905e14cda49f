using Cowbell.Rules.Core;

namespace Cowbell.Rules.Texts;

/// <summary>Every text that the game composes while it runs, by key, in the player's language.</summary>
public sealed class DynamicTexts
{
    /// <summary>The table's name among the game's texts; the labels of the screens have their own.</summary>
    public const string DynamicTextTableName = "DynamicTexts";

    private static readonly DynamicTexts _unloaded = new();
    private IReadOnlyDictionary<string, string>? _stringTable;

    /// <summary>The texts of whoever asks; without any, every text is empty.</summary>
    public static DynamicTexts Instance => Current.Find<DynamicTexts>() ?? _unloaded;

    /// <summary>Takes the table itself: rows that are laid over it later are seen here too.</summary>
    public void LoadStringTable(IReadOnlyDictionary<string, string> table)
    {
        if (this == _unloaded) throw new InvalidOperationException("These texts belong to nobody: make your own DynamicTexts and enter it.");
        _stringTable = table;
    }

    /// <summary>The text of a key, null when the table has none.</summary>
    public string? this[string key] => _stringTable is null ? "" : _stringTable.GetValueOrDefault(key);

    public string GetText(string key, string defaultValue) => this[key] is { Length: > 0 } text ? text : defaultValue;

    /// <summary>The text of a key, or the key itself: what a record is called when nobody wrote its text.</summary>
    public static string GetText(string key) => Instance.GetText(key, key);

    public bool IsValidKey(string? key) => key is not null && !string.IsNullOrEmpty(this[key]);
}
