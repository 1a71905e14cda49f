/*
 * Compares a fighter's base stats with his current ones, row by row. SetData subscribes to the
 * battle view's updates, and each update runs Refresh, which reads the stats again and passes
 * every row the two numbers for its StatType. The subscription ends when another fighter is set or
 * the component is destroyed. The rows only format and colour what they are given.
 */
using System.Globalization;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;

namespace Cowbell.Game.BattleView.Info;

/// <summary>The values that are listed, in this order.</summary>
public enum CharacterInfoStatType
{
    /// <summary>
    /// The numbers matter: IsPercentage compares them.
    /// </summary>
    Health = 0, Damage = 1, Armor = 2, Focus = 3, Resistance = 4, CritDamage = 5, CritChance = 6, Speed = 7, DodgeChance = 8, BlockChance = 9, BlockAmount = 10, Accuracy = 11,
}

/// <summary>A fighter's own values beside what is left or has come of them. They follow the battle while they are open.</summary>
public sealed class CharacterInfoStatsView : Component
{
    private CharacterInfoStatItem[] _items = null!;
    private GameplayCharacter? _character;

    public void SetData(GameplayCharacter? character)
    {
        // Must come before the field is overwritten, since it unsubscribes from the fighter still
        // held there.
        Leave();
        _character = character;
        if (character != null) character.View.OnBattleStateUpdated += Refresh;
        Refresh();
    }

    protected override void Destroyed() => Leave();

    private void Leave()
    {
        // At the first SetData there is no fighter yet, so the check has to precede the use of
        // View.
        if (_character.Alive()) _character.View.OnBattleStateUpdated -= Refresh;
    }

    private void Refresh()
    {
        // Without a living fighter there are no stats, and the rows are blanked instead of keeping
        // old numbers.
        var stats = _character.Alive() ? _character.View.GetCharacterStats(_character.CharacterId) : null;
        for (var i = 0; i < _items.Length; i++)
        {
            if (stats is null) _items[i].Clear(isHighlighted: i % 2 == 0);
            else _items[i].SetData(ValueOf(stats.BaseStats, _items[i].StatType), ValueOf(stats.CurrentStats, _items[i].StatType), IsPercentage(_items[i].StatType), isHighlighted: i % 2 == 0);
        }
    }

    /// <summary>
    /// Accuracy is also the fallback, so a new stat without its own arm would show accuracy.
    /// </summary>
    private static int ValueOf(CharacterStat stats, CharacterInfoStatType type) => type switch
    {
        CharacterInfoStatType.Health => stats.Health,
        CharacterInfoStatType.Damage => stats.Damage,
        CharacterInfoStatType.Armor => stats.Armor,
        CharacterInfoStatType.Focus => stats.Focus,
        CharacterInfoStatType.Resistance => stats.Resistance,
        CharacterInfoStatType.CritDamage => stats.CritDamage,
        CharacterInfoStatType.CritChance => stats.CritChance,
        CharacterInfoStatType.Speed => stats.Speed,
        CharacterInfoStatType.DodgeChance => stats.DodgeChance,
        CharacterInfoStatType.BlockChance => stats.BlockChance,
        CharacterInfoStatType.BlockAmount => stats.BlockAmount,
        _ => stats.Accuracy,
    };

    /// <summary>
    /// Goes by the enum's numbers: 0 to 4 and Speed are plain, the others percentages. A member
    /// added above 4 becomes a percentage unless excluded here.
    /// </summary>
    private static bool IsPercentage(CharacterInfoStatType type) =>
        type is > CharacterInfoStatType.Resistance and not CharacterInfoStatType.Speed;
}

/// <summary>One value: his own, and what it is now.</summary>
public sealed class CharacterInfoStatItem : Component
{
    private Label _txtBaseValue = null!, _txtCurrentValue = null!;
    private Box _backgroundHighlight = null!;

    /// <summary>
    /// Chooses which stat Refresh puts in this row; unset it is 0, Health.
    /// </summary>
    public CharacterInfoStatType StatType { get; set; }

    public void SetData(int baseValue, int currentValue, bool isPercentage, bool isHighlighted)
    {
        _backgroundHighlight.Object.Shown = isHighlighted;
        _txtBaseValue.Text = FormatValue(baseValue, isPercentage);
        _txtCurrentValue.Text = FormatValue(currentValue, isPercentage);
        // Base 100 and current 80 gives "worse"; equal values take the neutral colour.
        _txtCurrentValue.Color = Stage.Views.Style.HueOf(currentValue > baseValue ? "better" : currentValue < baseValue ? "worse" : "cream.light");
    }

    public void Clear(bool isHighlighted)
    {
        _backgroundHighlight.Object.Shown = isHighlighted;
        _txtBaseValue.Text = _txtCurrentValue.Text = "";
    }

    /// <summary>
    /// The quotes make % a plain character, so 25 reads "25%"; unquoted it would multiply by 100.
    /// N0 groups thousands: 1250 reads "1,250".
    /// </summary>
    private static string FormatValue(int value, bool isPercentage) =>
        value.ToString(isPercentage ? "0'%'" : "N0", CultureInfo.InvariantCulture);
}
