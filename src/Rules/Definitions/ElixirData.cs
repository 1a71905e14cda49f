/*
 * Defines one potion by its cost, scope, type and abilities, and derives from its Id the key under
 * which wallets and texts know it.
 */
using Cowbell.Rules.Texts;
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

public enum ElixirScope { Player = 0, Opponent = 1, All = 2 }

public enum ElixirType { Damager = 0, Healer = 1, Buffer = 2, Debuffer = 3 }

/// <summary>A potion that players collect, and carry into a battle.</summary>
public sealed class ElixirData : DefinitionObject
{
    private const string Suffix = "_Elixir";

    public override string ObjectName => "elixir_data";
    public override string Key => Id;
    public string Id { get; set; } = "";
    public int Mana { get; set; }
    public ElixirScope Scope { get; set; }
    public ElixirType Type { get; set; }
    public AbilityData[] Abilities { get; set; } = [];

    /// <summary>
    /// Id "Fire" gives "Fire_Elixir". Catalogue.KnowsItem compares wallet ids with this, so a
    /// changed suffix would leave potions already owned unrecognised.
    /// </summary>
    [JsonIgnore] public string BankItemId => Id + Suffix;
    /// <summary>
    /// Looked up as a BankItem by the wallet id, not as an ElixirData by Id.
    /// </summary>
    [JsonIgnore] public string Name => DynamicTexts.GetText<BankItem>(BankItemId, "$_Title");
    [JsonIgnore] public string Description => DynamicTexts.GetText<BankItem>(BankItemId, "$_Desc");
}
