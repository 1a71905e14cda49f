/*
 * Stores the identifiers of a battle in JSON as plain numbers instead of objects. The generic base
 * deals with the tokens, and each derived class says only how its identifier and an int turn into
 * each other. A JSON null becomes the number -1, as in PlayerId.Null(), unless FromNull is
 * overridden.
 */
using System.Globalization;
using Newtonsoft.Json;

namespace Cowbell.Rules.Battle.Identifiers;

/// <summary>Writes an identifier as its bare number; reads nothing else but a whole number or null.</summary>
public abstract class IdentifierConverter<TId>(string name) : JsonConverter<TId>
{
    protected abstract TId FromNumber(int id);

    /// <summary>
    /// For a struct, TId? in this unconstrained generic is just TId, so the overrides for plain
    /// identifiers take no nullable. A null result is written as JSON null.
    /// </summary>
    protected abstract int? ToNumber(TId? value);

    protected virtual TId FromNull() => FromNumber(-1);

    public sealed override void WriteJson(JsonWriter writer, TId? value, JsonSerializer serializer) =>
        writer.WriteValue(ToNumber(value));

    /// <summary>
    /// Json.NET usually delivers integers as long, so a number too big for int ends in an
    /// OverflowException instead of wrapping round. A quoted "3" or a 3.0 is refused as an
    /// unexpected token.
    /// </summary>
    public sealed override TId? ReadJson(
        JsonReader reader, Type objectType, TId? existingValue, bool hasExistingValue, JsonSerializer serializer) =>
        reader.TokenType switch
        {
            JsonToken.Null => FromNull(),
            JsonToken.Integer => FromNumber(Convert.ToInt32(reader.Value, CultureInfo.InvariantCulture)),
            var other => throw new JsonSerializationException($"Unexpected token {other} when parsing {name}."),
        };
}

public sealed class PlayerIdConverter() : IdentifierConverter<PlayerId>("PlayerId")
{
    protected override PlayerId FromNumber(int id) => new(id);
    protected override int? ToNumber(PlayerId value) => value.Id;
}

public sealed class CharacterIdConverter() : IdentifierConverter<CharacterId>("CharacterId")
{
    protected override CharacterId FromNumber(int id) => new(id);
    protected override int? ToNumber(CharacterId value) => value.Id;
}

public sealed class CardIdConverter() : IdentifierConverter<CardId>("CardId")
{
    protected override CardId FromNumber(int id) => new(id);
    protected override int? ToNumber(CardId value) => value.Id;
}

/// <summary>For a member that may name no character at all: null stays null.</summary>
public sealed class NullableCharacterIdConverter() : IdentifierConverter<CharacterId?>("nullable CharacterId")
{
    protected override CharacterId? FromNumber(int id) => new CharacterId(id);
    /// <summary>
    /// No character is written as null, so it stays distinct from an identifier whose number is -1.
    /// </summary>
    protected override int? ToNumber(CharacterId? value) => value?.Id;
    protected override CharacterId? FromNull() => null;
}
