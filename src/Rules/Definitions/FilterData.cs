using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

public enum FilterType { First = 0, Random = 1, SortByHP = 2, SortBySpeed = 3 }

/// <summary>Narrows or orders the characters that an ability reaches.</summary>
public abstract class FilterData
{
    public abstract FilterType Type { get; }

    /// <summary>How many targets this filter can let through, for sums shown on a card.</summary>
    [JsonIgnore] public abstract int EffectFactor { get; }
}
