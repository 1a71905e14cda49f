using System.Globalization;
using System.Text;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Rules.Battle;

/// <summary>
/// What one side did in a battle, as short as it can be told: each card with the one at whom it was aimed, and when the side began
/// or ceased to play by itself. With the battle's input that is enough for a <see cref="Referee"/>.
/// </summary>
public sealed class BattleMoves
{
    private readonly StringBuilder _text = new();

    /// <summary>The side played by itself from the beginning.</summary>
    internal const char Automatic = '+';

    /// <summary>In place of a card: there was none to play, or he waited with it.</summary>
    internal const int Pass = 0;

    /// <param name="isAutoPlay">Whether the side plays by itself when the battle begins.</param>
    public BattleMoves(bool isAutoPlay)
    {
        if (isAutoPlay) _text.Append(Automatic);
    }

    public void AddCard(CardId card, CharacterId aim) => Add($"{card.Id} {aim.Id}");

    public void AddPass() => Add($"{Pass} {Pass}");

    /// <param name="actionNo">How many cards both sides have played before.</param>
    public void AddAutoPlay(int actionNo, bool isOn) => Add($"{(isOn ? Automatic : '-')}{actionNo}");

    public override string ToString() => _text.ToString();

    private void Add(FormattableString move) => _text.Append(_text.Length > 0 ? " " : "").Append(move.ToString(CultureInfo.InvariantCulture));
}
