using System.Globalization;
using System.Text.RegularExpressions;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Texts;
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

/// <summary>What a card says about itself. Its text asks for the numbers by name, <c>${Damage}</c>, and so never differs from what it does.</summary>
public sealed partial class CardData
{
    [JsonIgnore] public string Title => DynamicTexts.Instance.GetText($"{Id}_Name", Id);

    /// <summary>The text at the player's own level of the card.</summary>
    [JsonIgnore] public string? Description => GetDescription(UserCharacterCollection.Instance.GetUserCardLevel(Id));

    public string? GetDescription(int level) => GetText(level) is { Length: > 0 } text
        ? Placeholder().Replace(text, found => GetParameter(found.Groups[1].Value, level))
        : GetText(level);

    /// <summary>The names in the card's text that nothing answers to.</summary>
    public IEnumerable<string> GetUnansweredNames(int level) =>
        Placeholder().Matches(GetText(level) ?? "").Select(found => found.Groups[1].Value).Where(name => GetParameter(name, level) == "-1");

    private string? GetText(int level)
    {
        var texts = DynamicTexts.Instance;
        return texts[$"{Id}_Level{level + 1}_Description"] is { Length: > 0 } own ? own : texts[$"{Id}_Description"];
    }

    private string GetParameter(string name, int level) =>
        GetParameterText(name, level) ?? GetParameterValue(name, level).ToString(CultureInfo.InvariantCulture);

    /// <summary>What is better than a level before.</summary>
    public string GetDiffDescription(int level) => DynamicTexts.Read($"{Id}_Level{level + 1}_Diff");

    public string? GetParameterText(string key, int level) =>
        Chains(level).Select(chain => chain.GetParameterText(key, level)).FirstOrDefault(text => text is not null);

    /// <summary>The number behind a name; −1 when nothing answers to it.</summary>
    public int GetParameterValue(string key, int level) =>
        Chains(level).Select(chain => chain.GetParameterValue(key, level)).FirstOrDefault(value => value >= 0, -1);

    /// <summary>All that the card does of a kind, to all whom it can reach, at the player's own level.</summary>
    public int GetEffectValue(EffectType type) => GetEffectValue(type, UserCharacterCollection.Instance.GetUserCardLevel(Id));

    public int GetEffectValue(EffectType type, int upgradeLevel) => Chains(upgradeLevel).Sum(chain => chain.GetEffectValue(type));

    /// <summary>The most that the card does of a kind to a single one of those whom it reaches.</summary>
    public int GetEffectValueForEach(EffectType type, int upgradeLevel) =>
        Chains(upgradeLevel).SelectMany(static chain => chain.Abilities).Select(ability => ability.GetEffectValueForEach(type)).DefaultIfEmpty().Max();

    public List<StatusData>? GetAllStatuses() => GetAbilityChains(0)?.SelectMany(chain => chain.GetAllStatuses()).ToList();

    private AbilityChainData[] Chains(int level) => GetAbilityChains(level) ?? [];

    [GeneratedRegex(@"\$\{([^}]+)\}")]
    private static partial Regex Placeholder();
}

public sealed partial class AbilityChainData
{
    public int GetEffectValue(EffectType type) => Abilities.Sum(ability => ability.GetEffectValue(type));

    public int GetParameterValue(string key, int cardLevel) =>
        Abilities.Select(ability => ability.GetParameterValue(key, cardLevel)).FirstOrDefault(value => value >= 0, -1);

    public string? GetParameterText(string key, int cardLevel) =>
        Abilities.Select(ability => ability.GetParameterText(key, cardLevel)).FirstOrDefault(text => text is not null);

    public IEnumerable<StatusData> GetAllStatuses() => Abilities.SelectMany(ability => ability.Statuses);
}

public sealed partial class AbilityData
{
    /// <summary>Nobody reaches more than a whole side.</summary>
    private const int MostTargets = 6;

    /// <summary>How many the ability can reach, for the sums that a card shows.</summary>
    public int GetEffectFactor() => TargetConditions.Select(condition => condition.EffectFactor)
        .Concat(TargetFilters.Select(filter => filter.EffectFactor)).Append(MostTargets).Min();

    public int GetEffectValue(EffectType type) => GetEffectFactor() * GetEffectValueForEach(type);

    public int GetEffectValueForEach(EffectType type) => Effects.Where(effect => effect.Type == type).Sum(effect => effect.Value);

    public int GetParameterValue(string key, int cardLevel)
    {
        if (Array.Find(Statuses, status => status.DescParamKey == key) is { } named)
            return IsBleeding(named) ? (int)StatusRules.BleedPercent(named.Type, cardLevel) : named.GetValue();
        return Effects.Select(effect => effect.GetParameterValue(key)).FirstOrDefault(value => value >= 0, -1);
    }

    public string? GetParameterText(string key, int cardLevel) =>
        Effects.Select(effect => effect.GetParameterText(key)).FirstOrDefault(text => text is not null)
        ?? (Array.Find(Statuses, status => IsBleeding(status) && status.DescParamKey == key) is { } bleeding
            ? StatusRules.BleedPercent(bleeding.Type, cardLevel).ToString("0.#", CultureInfo.InvariantCulture)
            : null);

    private static bool IsBleeding(StatusData status) => status.Type is StatusType.Bleeding or StatusType.MinorBleeding;
}
