using System.Globalization;
using Newtonsoft.Json;

namespace Cowbell.Rules.Battle.Identifiers;

/// <summary>Names one side of a battle. New numbers come from the battle in progress.</summary>
[JsonConverter(typeof(PlayerIdConverter))]
[Kept("Each battle counts its own.", nameof(Reset), nameof(ToInt))]
public readonly record struct PlayerId(int Id)
{
    public static PlayerId New() => new(++Current.Get<BattleIdentifiers>().LastPlayer);

    public static PlayerId Null() => new(-1);

    /// <summary>Counts from the start again. Every battle does so by itself.</summary>
    public static void Reset()
    {
        if (Current.Find<BattleIdentifiers>() is { } identifiers) identifiers.LastPlayer = 0;
    }

    public int ToInt() => Id;

    public override int GetHashCode() => Id;

    public override string ToString() => Id.ToString(CultureInfo.InvariantCulture);
}
