using Cowbell.Rules.Battle.Identifiers;
using Newtonsoft.Json;

namespace Cowbell.Rules.Battle.Changes;

public enum ToastColor { Green = 0, Red = 1, Orange = 2 }

/// <summary>A short text over the battle, or over one character in it.</summary>
public sealed class MessageChange : Change
{
    public MessageChange() { }

    public MessageChange(PlayerId player, string message)
    {
        PlayerId = player;
        Message = message;
    }

    public MessageChange(PlayerId player, CharacterId target, string message, string value, ToastColor color)
        : this(player, message)
    {
        TargetId = target;
        Value = value;
        Color = color;
    }

    public override ChangeType Type => ChangeType.Message;

    /// <summary>The side that reads it.</summary>
    public PlayerId PlayerId { get; set; }

    [JsonConverter(typeof(NullableCharacterIdConverter))] public CharacterId? TargetId { get; set; }
    public CardId CardId { get; set; }
    public ToastColor Color { get; set; }

    /// <summary>A key among the game's texts.</summary>
    public string Message { get; set; } = "";

    /// <summary>What fills the gap in the text, or which status it is about.</summary>
    public string Value { get; set; } = "";

    public MessageChange SetCard(CardId cardId)
    {
        CardId = cardId;
        return this;
    }
}
