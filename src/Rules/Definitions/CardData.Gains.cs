/*
 * Finds one short line that says what a card gains at a level. The card pairs its chains with
 * those of the level before, each chain pairs its abilities, and each ability pairs its effects
 * and statuses; the first gain found travels back up. Pairs go by position and stop at the shorter
 * list, so order matters in the data. The level must be at least 1, since the one before it is
 * read as well.
 */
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
    /// <summary>
    /// The chance is told only if no ability has a gain.
    /// </summary>
    public string? GetGain(AbilityChainData now) =>
        Abilities.Zip(now.Abilities, static (before, after) => before.GetGain(after)).FirstOrDefault(static gain => gain is not null)
        ?? (Chance == now.Chance ? null : AbilityData.Compare(DynamicTexts.GetText("CardGain_Chance"), Chance, now.Chance, "%"));
}

public sealed partial class AbilityData
{
    /// <summary>
    /// Changed numbers come first, effects before statuses. Only without any does a type that the
    /// earlier level lacked count as new, and one without a title is skipped.
    /// </summary>
    public string? GetGain(AbilityData now) =>
        Effects.Zip(now.Effects, Compare).Concat(Statuses.Zip(now.Statuses, Compare)).FirstOrDefault(static gain => gain is not null)
        ?? now.Statuses.Where(status => !Array.Exists(Statuses, before => before.Type == status.Type)).Select(static status => TitleOf(status))
            .Concat(now.Effects.Where(effect => !Array.Exists(Effects, before => before.Type == effect.Type)).Select(static effect => TitleOf(effect)))
            .Where(static title => title.Length > 0).Select(static title => DynamicTexts.GetText("CardGain_New").WithParam(title)).FirstOrDefault();

    internal static string Compare(string title, int before, int now, string unit = "") => DynamicTexts.GetText("CardGain")
        .WithParams(title, before.ToString(CultureInfo.InvariantCulture) + unit, now.ToString(CultureInfo.InvariantCulture) + unit);

    private static string? Compare(EffectData before, EffectData now)
    {
        // Different types at the same position aren't comparable, and an effect without a title
        // has nothing to be called by.
        if (before.Value == now.Value || before.Type != now.Type || TitleOf(now) is not { Length: > 0 } title) return null;
        return Compare(title, before.Value, now.Value, now is EffectHeal { Mode: HealMode.Percentage } or { Type: EffectType.Damage } ? "%" : "");
    }

    /// <summary>
    /// A type left out here never shows up as a gain.
    /// </summary>
    private static string TitleOf(EffectData effect) => effect.Type switch
    {
        EffectType.Heal => DynamicTexts.GetText("CardGain_Heal"),
        EffectType.Damage => DynamicTexts.GetText("CardGain_Damage"),
        EffectType.Resurrect => DynamicTexts.GetText("CardGain_Resurrect"),
        EffectType.UpdateSpeed => DynamicTexts.GetText("CardGain_Speed"),
        _ => "",
    };

    private static string TitleOf(StatusData status) => DynamicTexts.Instance.GetText($"Status_Title_{status.Type}", "");

    private static string? Compare(StatusData before, StatusData now)
    {
        if (before.Type != now.Type) return null;
        var title = TitleOf(now);
        // The value goes before the duration: if both change, only the value is told; 10 to 10
        // with 2 turns to 3 tells the turns.
        return before.GetValue() != now.GetValue() ? Compare(title, before.GetValue(), now.GetValue())
            : before.TurnCount != now.TurnCount ? Compare(title, before.TurnCount, now.TurnCount, DynamicTexts.GetText("CardGain_Turns"))
            : null;
    }
}
