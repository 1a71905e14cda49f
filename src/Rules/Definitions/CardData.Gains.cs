using System.Globalization;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Definitions;

// What a card's next level is worth, read out of what it does.
public sealed partial class CardData
{
    /// <summary>What a level has more of than the one before, such as "damage 110% ← 125%". Empty where no number says it.</summary>
    public string GetGain(int level) =>
        Chains(level - 1).Zip(Chains(level), static (before, now) => before.GetGain(now)).FirstOrDefault(static gain => gain is not null) ?? "";
}

public sealed partial class AbilityChainData
{
    public string? GetGain(AbilityChainData now) =>
        Abilities.Zip(now.Abilities, static (before, after) => before.GetGain(after)).FirstOrDefault(static gain => gain is not null)
        ?? (Chance == now.Chance ? null : AbilityData.Compare(DynamicTexts.GetText("CardGain_Chance"), Chance, now.Chance, "%"));
}

public sealed partial class AbilityData
{
    public string? GetGain(AbilityData now) =>
        Effects.Zip(now.Effects, Compare).Concat(Statuses.Zip(now.Statuses, Compare)).FirstOrDefault(static gain => gain is not null);

    internal static string Compare(string title, int before, int now, string unit = "") => DynamicTexts.GetText("CardGain")
        .WithParams(title, before.ToString(CultureInfo.InvariantCulture) + unit, now.ToString(CultureInfo.InvariantCulture) + unit);

    private static string? Compare(EffectData before, EffectData now)
    {
        if (before.Value == now.Value || before.Type != now.Type) return null;
        return now switch
        {
            EffectHeal { Mode: HealMode.Percentage } => Compare(DynamicTexts.GetText("CardGain_Heal"), before.Value, now.Value, "%"),
            EffectHeal => Compare(DynamicTexts.GetText("CardGain_Heal"), before.Value, now.Value),
            { Type: EffectType.Damage } => Compare(DynamicTexts.GetText("CardGain_Damage"), before.Value, now.Value, "%"),
            { Type: EffectType.Resurrect } => Compare(DynamicTexts.GetText("CardGain_Resurrect"), before.Value, now.Value),
            { Type: EffectType.UpdateSpeed } => Compare(DynamicTexts.GetText("CardGain_Speed"), before.Value, now.Value),
            _ => null,
        };
    }

    private static string? Compare(StatusData before, StatusData now)
    {
        if (before.Type != now.Type) return null;
        var title = DynamicTexts.Instance.GetText($"Status_Title_{now.Type}", "");
        return before.GetValue() != now.GetValue() ? Compare(title, before.GetValue(), now.GetValue())
            : before.TurnCount != now.TurnCount ? Compare(title, before.TurnCount, now.TurnCount, DynamicTexts.GetText("CardGain_Turns"))
            : null;
    }
}
