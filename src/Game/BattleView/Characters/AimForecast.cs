using System.Globalization;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleView.Characters;

/// <summary>In the middle of the cross-hairs: how likely the card at which the player looks does what the bars show, or what stands in its way. Where he looks at none, the same of the one that he has at hand.</summary>
public sealed class AimForecast : Component
{
    private static readonly ArtName _fall = new("icons/marks/skull");

    private Image _imgSign = null!, _imgBlock = null!;
    private Label _txtChance = null!;
    private (Forecast? Forecast, int Health) _shown;

    /// <param name="health">What he has now, where it is to be said that he surely falls.</param>
    public void Show(Forecast? forecast, int health = int.MaxValue)
    {
        if (_shown == (forecast, health)) return;
        _shown = (forecast, health);
        var isHindered = forecast is { Hindrance: not StatusType.None };
        // Only what is sure has no number, and only who surely falls has the skull.
        var (isUnsure, isSure) = (!isHindered && forecast is { Chance: > 0 and < 100 }, forecast?.Chance >= 100 && forecast.Damage >= health);
        _txtChance.Object.Shown = isUnsure;
        _imgBlock.Object.Shown = isUnsure && forecast!.MayBlock;
        if (isUnsure) _txtChance.Text = DynamicTexts.GetText("Gameplay_Chance").WithParam(forecast!.Chance.ToString(CultureInfo.InvariantCulture));
        _imgSign.Object.Shown = isHindered || isSure;
        if (_imgSign.Object.Shown) _imgSign.Art = isHindered ? StatusCollection.GetIcon(forecast!.Hindrance) : _fall;
    }

    /// <summary>What somebody has against a blow, in a word.</summary>
    public static string TextOf(StatusType hindrance) => hindrance == StatusType.CounterAttack ? DynamicTexts.GetText("Gameplay_StrikesBack") : StatusCollection.GetMetadata(hindrance)!.Title;

    protected override void Created() => _txtChance.Object.Shown = _imgBlock.Object.Shown = _imgSign.Object.Shown = false;
}
