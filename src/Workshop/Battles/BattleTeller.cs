/*
 * Prints a battle to the console: the field with both sides, the hand of whoever is to play, and
 * the changes that a move has brought. Everything is read from the battle given to the
 * constructor, as it stands at the moment of the call. Tell walks down a tree of changes and asks
 * Describe for the words of each; changes carry only ids, so the names and card titles are looked
 * up in that same battle.
 */
using System.Globalization;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Workshop.Battles;

/// <summary>Tells in words what happens in a battle.</summary>
internal sealed class BattleTeller(Battle battle)
{
    /// <summary>Both sides, face to face: slot, name, hit points, speed bar and statuses.</summary>
    public void ShowField()
    {
        foreach (var player in battle.Players)
        {
            Console.WriteLine(player == battle.Players[0]
                ? $"You{(player.Anger > 0 ? $"   anger {player.Anger}" : "")}"
                : $"Opponent{(player.Anger > 0 ? $"   anger {player.Anger}" : "")}   {player.GetRemainingCharacters()} left");
            // The fallen are left out, and the others go by slot, whatever their order in the
            // list.
            foreach (var character in player.Characters.Where(character => !character.IsDead()).OrderBy(character => character.SlotId))
            {
                var (hitPoints, health) = (character.HP, character.Stats.Health);
                var statuses = string.Join(", ", character.Statuses.Select(Describe));
                Console.WriteLine($"  {character.SlotId} {Name(character),-16} {Bar(hitPoints, health)} {hitPoints,4}/{health,-4} {statuses}".TrimEnd());
            }
        }

        Console.WriteLine("Next: " + string.Join(" > ", battle.TurnCharacters.Take(7).Select(turn => Side(turn.Character))));
    }

    /// <summary>The hand of the character whose turn it is; a card that can't be played says why.</summary>
    public void ShowHand(BattleLogic logic)
    {
        // To be called only while somebody has the turn: ActiveCharacter is taken for granted
        // here.
        var character = battle.ActiveCharacter!;
        Console.WriteLine($"{Name(character)} plays, aiming at {(character.Owner.TargetedCharacter is { } target ? $"{Name(target)} in place {target.SlotId}" : "nobody")}:");
        for (var i = 0; i < character.Cards.Length; i++)
        {
            var card = character.Cards[i];
            // CanPlay gives null for a card that can be played, and then nothing is added to its
            // line.
            var refusal = card.CanPlay(logic)?.Message;
            var state = refusal is null ? "" : $"   [{DynamicTexts.Read(refusal)}]";
            Console.WriteLine($"  {i + 1}) {card.Data.Title} ({card.CurrentMana}/{card.GetRequiredMana()}): {card.Data.GetDescription(card.Level)}{state}");
        }
    }

    /// <summary>
    /// Prints a change, and below it, two spaces deeper, what came of it. A change without words
    /// prints nothing and doesn't indent, so its children take its place. A card that holds damage
    /// that holds a fall gives three lines, with 0, 2 and 4 spaces before them.
    /// </summary>
    public void Tell(Change? change, string indent = "")
    {
        if (change is null) return;
        if (Describe(change) is { } line)
        {
            Console.WriteLine(indent + line);
            indent += "  ";
        }

        // What a change of turn contains begins at the margin again, however deep the change
        // itself lay.
        foreach (var child in change.SubChanges) Tell(child, change is SwitchTurnChange ? "" : indent);
    }

    /// <summary>
    /// The first arm that fits wins, so a status that is removed reads as ended whatever its Value.
    /// One that isn't removed and has the Value 0 fits no arm; it gives null, and Tell passes over
    /// it.
    /// </summary>
    private string? Describe(Change change) => change switch
    {
        PlayCardChange play => $"{Name(play.CasterId)}: {battle.FindCard(play.CardId)!.Data.Title} on {Name(play.TargetId)}",
        DelayedPlayCardChange later => $"{Name(later.CasterId)}'s {battle.FindCard(later.CardId)!.Data.Title}, as promised",
        DamageChange hit => hit.IsDodged ? $"{Name(hit.TargetId)} gets out of the way" : $"{Name(hit.TargetId)} -{hit.Damage}",
        HealChange heal => $"{Name(heal.TargetId)} +{heal.Heal}",
        DestroyChange fall => $"{Name(fall.TargetId)} falls",
        ResurrectChange back => $"{Name(back.TargetId)} stands up again with {back.HP}",
        CounterAttackChange counter => $"{Name(counter.CasterId)} strikes back",
        CreateCharacterChange wave => $"Enter {string.Join(", ", wave.Characters!.Select(character => Name(character.CharacterId)))}",
        StatusChange { RemoveStatus: true } status => $"{Name(status.TargetId)}: {Title(status.StatusType)} ends",
        StatusChange { Value: < 0 } status => $"{Name(status.TargetId)}: {Title(status.StatusType)} is used",
        StatusChange { Value: > 0 } status => $"{Name(status.TargetId)}: {Title(status.StatusType)}",
        MessageChange { TargetId: { } target } message => $"{Name(target)}: {DynamicTexts.Read(message.Message).WithParam(message.Value)}",
        MessageChange message => DynamicTexts.Read(message.Message),
        _ => null,
    };

    /// <summary>
    /// A shield shows its value, a charged status its charges as x2, a temporary one the turns that
    /// remain. Others have the title alone, and TrimEnd takes away the space after it.
    /// </summary>
    private static string Describe(Status status)
    {
        var left = status.Data is StatusChargedData ? $"x{status.Value}" : status.Data.Duration == StatusDuration.Temporary ? $"{status.RemainTurn} turns" : "";
        return $"{Title(status.Data.Type)} {(status.Data.Type == StatusType.Shield ? status.Value.ToString(CultureInfo.InvariantCulture) : left)}".TrimEnd();
    }

    private static string Title(StatusType type) => DynamicTexts.Instance.GetText($"Status_Title_{type}", type.ToString());

    private string Name(CharacterId id) => battle.FindCharacter(id) is { } character ? Side(character) : "nobody";

    /// <summary>
    /// A star marks whoever doesn't belong to the first player, since both teams may have the same
    /// animal.
    /// </summary>
    private string Side(BattleCharacter character) => (character.Owner == battle.Players[0] ? "" : "*") + Name(character);

    private static string Name(BattleCharacter character) => character.Data.Name;

    private static string Bar(int value, int full)
    {
        // Rounds up, so that whoever has any health left keeps at least one mark: 1 of 400 gives
        // (10 + 399) / 400 = 1, and 360 of 400 gives 3999 / 400 = 9. The value has to lie between
        // 0 and full, or one of the two strings would get a negative length.
        var filled = full == 0 ? 0 : (value * 10 + full - 1) / full;
        return new string('#', filled) + new string('.', 10 - filled);
    }
}
