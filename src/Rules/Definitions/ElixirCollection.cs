/*
 * Holds the potions of the current Catalogue and finds one by walking through the list.
 */
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

/// <summary>The potions.</summary>
public sealed class ElixirCollection
{
    public static ElixirCollection Instance => Catalogue.Instance.Elixirs;

    [JsonProperty("_elixirs")] public List<ElixirData> Elixirs { get; set; } = [];

    /// <summary>
    /// Null for a missing or unknown id; of duplicates, the first wins.
    /// </summary>
    public ElixirData? GetElixirData(string? id) => string.IsNullOrEmpty(id) ? null : Elixirs.Find(elixir => elixir.Id == id);
    public IReadOnlyList<ElixirData> GetAllElixirs() => Elixirs;
}
