using System.Globalization;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleView.Characters;

/// <summary>
/// In the middle of the cross-hairs, in a word: whether he falls by the card at which the player looks, or what stands in its way. Where he looks at none, the latter of the one that he has at hand.
/// Any blow may miss, so he reads how likely it hits, and where he looks at no card only if that is less than usual.
/// </summary>
public sealed class AimForecast : Component
{
    /// <summary>Everybody dodges now and then. Below this chance in percent one would choose again.</summary>
    public const int Usual = 70;

    private static readonly ArtName _fall = new("icons/marks/skull"), _sword = new("kit/icon-sword");

    private Image _imgSign = null!;
    private Label _txtWord = null!;
    private (Forecast? Forecast, int Health, bool IsCounted) _shown;

    /// <param name="health">What he has now, where it is to be said that he falls.</param>
    /// <param name="isCounted">Nothing else tells how much it takes: a potion has no number on its face.</param>
    public void Show(Forecast? forecast, int health = int.MaxValue, bool isCounted = false)
    {
        if (_shown == (forecast, health, isCounted)) return;
        _shown = (forecast, health, isCounted);
        var told = isCounted && forecast is { Hindrance: StatusType.None, Chance: > 0 } && forecast.Damage < health ? (_sword, forecast.Damage.ToString(CultureInfo.InvariantCulture)) : Tell(forecast, health);
        (_imgSign.Object.Shown, _txtWord.Object.Shown) = (told?.Sign is not null, told is not null);
        if (told?.Sign is { } sign) _imgSign.Art = sign;
        _txtWord.Text = told?.Word ?? "";
    }

    /// <summary>What is to be known of a blow before it is struck, with its sign if it has one; null where it surely hits.</summary>
    public static (ArtName? Sign, string Word)? Tell(Forecast? forecast, int health) => forecast switch
    {
        null or { Chance: 0, Hindrance: StatusType.None } => null,
        { Hindrance: not StatusType.None and var hindrance } => (StatusCollection.GetIcon(hindrance), TextOf(hindrance)),
        _ when forecast.Damage >= health => (_fall, TellFall(forecast.Chance)),
        { Chance: >= 100 } => null,
        _ => (null, TellHit(forecast.Chance)),
    };

    /// <summary>That somebody falls, and how likely, where it isn't sure.</summary>
    public static string TellFall(int chance) =>
        chance >= 100 ? DynamicTexts.GetText("Gameplay_Falls") : DynamicTexts.GetText("Gameplay_MayFall").WithParam(chance.ToString(CultureInfo.InvariantCulture));

    /// <summary>How likely a blow hits that may miss.</summary>
    public static string TellHit(int chance) => DynamicTexts.GetText("Gameplay_MayHit").WithParam(chance.ToString(CultureInfo.InvariantCulture));

    /// <summary>What somebody has against a blow, in a word.</summary>
    public static string TextOf(StatusType hindrance) => hindrance == StatusType.CounterAttack ? DynamicTexts.GetText("Gameplay_StrikesBack") : StatusCollection.GetMetadata(hindrance)!.Title;

    protected override void Created() => _txtWord.Object.Shown = _imgSign.Object.Shown = false;
}
