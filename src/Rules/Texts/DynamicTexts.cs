using System.Diagnostics.CodeAnalysis;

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

    /// <summary>The text of a key that came with data; null when the table has none.</summary>
    public string? this[string key] => _stringTable is null ? "" : _stringTable.GetValueOrDefault(key);

    public string GetText(string key, string defaultValue) => this[key] is { Length: > 0 } text ? text : defaultValue;

    /// <summary>The text of a key, or the key itself when nobody wrote it; `check` reads the keys out of the code and names those.</summary>
    /// <param name="key">A constant. For keys with an id in them see <see cref="GetText{T}"/>.</param>
    public static string GetText([ConstantExpected] string key) => Read(key);

    /// <summary>The same for a key that came with data; whoever checks that data asks for its text.</summary>
    public static string Read(string key) => Instance.GetText(key, key);

    /// <summary>The text that every thing of a kind has under its own id: <c>GetText&lt;GearData&gt;(id, "$_Title")</c>. `check` asks for each that exists.</summary>
    /// <typeparam name="T">A record of the definitions that has an Id, or an enumeration.</typeparam>
    /// <param name="key">A constant, with "$" for the id.</param>
    public static string GetText<T>(object? id, [ConstantExpected] string key) => Read(key.WithParam($"{id}"));

    /// <summary>The key under which a text stands, or null. It looks through all of them.</summary>
    public string? FindKey(string text) => _stringTable?.FirstOrDefault(row => row.Value == text).Key;

    public bool IsValidKey(string? key) => key is not null && !string.IsNullOrEmpty(this[key]);
}
