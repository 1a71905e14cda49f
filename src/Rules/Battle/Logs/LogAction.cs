/*
 * The choices that a GameLog lists, one class for each kind, and how they look in JSON. The kind
 * is written under "a", and LogActionConverter uses it to create the right class when reading. The
 * name "d" stands for a card, a target or a switch depending on that class, so it means nothing
 * without the kind. A new kind needs an enum value, a class and a case in Create.
 */
using System.Globalization;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Rules.Battle.Logs;

/// <summary>
/// Saved logs name their choices by these values, so an existing one must keep its meaning.
/// </summary>
public enum LogActionType { SelectCard = 0, SelectTarget = 1, AutoPlay = 2, PassTurn = 3, UseElixir = 4 }

/// <summary>One choice that somebody made in a battle, and how long he thought before it.</summary>
[JsonConverter(typeof(LogActionConverter))]
public abstract class LogAction
{
    /// <summary>
    /// Fixed by the class and without a setter: it is written to the log, but reading can only use
    /// it to choose the class.
    /// </summary>
    [JsonProperty("a")] public abstract LogActionType Type { get; }
    [JsonProperty("b")] public PlayerId CasterId { get; set; }
    [JsonProperty("h")] public CharacterId CasterCharacterId { get; set; }
    /// <summary>
    /// A replay gets the rounded value, not the exact one that was measured.
    /// </summary>
    [JsonProperty("c"), JsonConverter(typeof(TinyFloatConverter))] public float Delay { get; set; }
}

public sealed class SelectCardLogAction : LogAction
{
    public override LogActionType Type => LogActionType.SelectCard;
    [JsonProperty("d")] public CardId CardId { get; set; }
}

public sealed class SelectTargetLogAction : LogAction
{
    public override LogActionType Type => LogActionType.SelectTarget;
    [JsonProperty("d")] public CharacterId TargetId { get; set; }
}

/// <summary>The player let his team play by itself, or took it back.</summary>
public sealed class AutoPlayLogAction : LogAction
{
    public override LogActionType Type => LogActionType.AutoPlay;
    [JsonProperty("d")] public bool IsOn { get; set; }
}

/// <summary>A side gave up a turn.</summary>
public sealed class PassTurnLogAction : LogAction
{
    public override LogActionType Type => LogActionType.PassTurn;
}

/// <summary>A side used its potion.</summary>
public sealed class UseElixirLogAction : LogAction
{
    public override LogActionType Type => LogActionType.UseElixir;
}

public sealed class LogActionConverter : KindConverter<LogAction, LogActionType>
{
    /// <summary>
    /// Must match the JSON name of LogAction.Type.
    /// </summary>
    protected override string KindMember => "a";

    /// <summary>
    /// GameLogFile catches the exception for an unknown kind and treats the text as torn, so it
    /// falls back to the choices before it.
    /// </summary>
    protected override LogAction Create(LogActionType kind) => kind switch
    {
        LogActionType.SelectCard => new SelectCardLogAction(),
        LogActionType.SelectTarget => new SelectTargetLogAction(),
        LogActionType.AutoPlay => new AutoPlayLogAction(),
        LogActionType.PassTurn => new PassTurnLogAction(),
        LogActionType.UseElixir => new UseElixirLogAction(),
        _ => throw new ArgumentOutOfRangeException(nameof(kind), kind, "No log action has this kind."),
    };
}

/// <summary>Writes seconds with two decimals at most.</summary>
public sealed class TinyFloatConverter : JsonConverter<float>
{
    /// <summary>
    /// 1.239 becomes 1.24, 1.50 becomes 1.5 and 0.004 becomes 0. The raw value goes out without
    /// quotes, so the invariant culture is needed: a decimal comma would break the JSON.
    /// </summary>
    public override void WriteJson(JsonWriter writer, float value, JsonSerializer serializer) =>
        writer.WriteRawValue(value.ToString("0.##", CultureInfo.InvariantCulture));

    /// <summary>
    /// Integers must be accepted too, since 2.0 is written as 2. Null and quoted numbers throw.
    /// </summary>
    public override float ReadJson(
        JsonReader reader, Type objectType, float existingValue, bool hasExistingValue, JsonSerializer serializer) =>
        reader.TokenType is JsonToken.Integer or JsonToken.Float
            ? Convert.ToSingle(reader.Value, CultureInfo.InvariantCulture)
            : throw new JsonSerializationException($"Unexpected token {reader.TokenType} when parsing float.");
}
