using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

public enum ElixirScope { Player = 0, Opponent = 1, All = 2 }

public enum ElixirType { Damager = 0, Healer = 1, Buffer = 2, Debuffer = 3 }

/// <summary>A potion that players collect. No battle plays one yet.</summary>
public sealed class ElixirData
{
    public string Id { get; set; } = "";
    public int Mana { get; set; }
    public ElixirScope Scope { get; set; }
    public ElixirType Type { get; set; }
    public AbilityData[] Abilities { get; set; } = [];

    [JsonIgnore] public string BankItemId => $"{Id}_Elixir";
}
