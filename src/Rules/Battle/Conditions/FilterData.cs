using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Rules.Battle.Conditions;

public enum FilterType { First = 0, Random = 1, SortByHP = 2, SortBySpeed = 3, SortByTurn = 4 }

/// <summary>Orders the characters that an ability reaches, or lets only some of them through.</summary>
[JsonConverter(typeof(FilterConverter))]
public abstract class FilterData
{
    public abstract FilterType Type { get; }

    /// <summary>How many targets this lets through at most, for the sums that a card shows.</summary>
    [JsonIgnore] public abstract int EffectFactor { get; }

    /// <summary>Works on the list itself, which belongs to the ability that is being played.</summary>
    public abstract void FilterTargets(BattleLogic logic, List<BattleCharacter> targets);
}

public sealed class FilterFirst : FilterData
{
    public override FilterType Type => FilterType.First;
    [JsonIgnore] public override int EffectFactor => Amount;
    public int Amount { get; set; } = 1;

    public override void FilterTargets(BattleLogic logic, List<BattleCharacter> targets)
    {
        var kept = Math.Clamp(Amount, 0, targets.Count);
        targets.RemoveRange(kept, targets.Count - kept);
    }
}

public sealed class FilterRandom : FilterData
{
    public override FilterType Type => FilterType.Random;
    [JsonIgnore] public override int EffectFactor => Amount;
    public int Amount { get; set; } = 1;

    public override void FilterTargets(BattleLogic logic, List<BattleCharacter> targets)
    {
        var picked = GameTool.PickXRandom(targets, [], Amount, logic.Random);
        if (picked != targets) GameTool.CloneListRef(picked, targets);
    }
}

/// <summary>Sorts by a value; those with the same value keep their order.</summary>
public abstract class FilterSort : FilterData
{
    [JsonIgnore] public override int EffectFactor => 6;
    public bool Descending { get; set; }

    protected abstract int GetValue(BattleLogic logic, BattleCharacter character);

    // An insertion sort: stable, nothing to allocate, and there are never more than a few.
    public sealed override void FilterTargets(BattleLogic logic, List<BattleCharacter> targets)
    {
        for (var i = 1; i < targets.Count; i++)
        {
            var character = targets[i];
            var place = i;
            for (; place > 0 && IsBefore(logic, character, targets[place - 1]); place--) targets[place] = targets[place - 1];
            targets[place] = character;
        }
    }

    private bool IsBefore(BattleLogic logic, BattleCharacter one, BattleCharacter other) =>
        Descending ? GetValue(logic, one) > GetValue(logic, other) : GetValue(logic, one) < GetValue(logic, other);
}

public sealed class FilterSortByHP : FilterSort
{
    public override FilterType Type => FilterType.SortByHP;
    protected override int GetValue(BattleLogic logic, BattleCharacter character) => character.HP;
}

public sealed class FilterSortBySpeed : FilterSort
{
    public override FilterType Type => FilterType.SortBySpeed;
    protected override int GetValue(BattleLogic logic, BattleCharacter character) => character.Speed;
}

/// <summary>Whoever acts sooner comes first. A full bar doesn't tell that: of two who are ready, chance has chosen one, and the strip above the field shows him first.</summary>
public sealed class FilterSortByTurn : FilterSort
{
    public override FilterType Type => FilterType.SortByTurn;
    protected override int GetValue(BattleLogic logic, BattleCharacter character) => logic.Battle.GetWait(character);
}

public sealed class FilterConverter : KindConverter<FilterData, FilterType>
{
    protected override string MemberName => "FilterType";

    protected override FilterData Create(FilterType kind) => kind switch
    {
        FilterType.First => new FilterFirst(),
        FilterType.Random => new FilterRandom(),
        FilterType.SortByHP => new FilterSortByHP(),
        FilterType.SortBySpeed => new FilterSortBySpeed(),
        FilterType.SortByTurn => new FilterSortByTurn(),
        _ => throw new ArgumentOutOfRangeException(nameof(kind), kind, "No filter has this kind."),
    };
}
