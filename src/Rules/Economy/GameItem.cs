/*
 * Models the prizes of a chest as a family of records that JSON tells apart by "Type".
 * GameItemConverter reads them through KindConverter, which parses the kind, has Create make an
 * empty record and fills it from the same JSON. Writing bypasses the converter, so each record's
 * own Type property supplies the kind.
 */
using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Rules.Economy;

public enum GameItemType { Character = 0, Currency = 1, PlaceHolder = 1000 }

/// <summary>One prize of a chest.</summary>
[JsonConverter(typeof(GameItemConverter))]
public abstract class GameItem
{
    public abstract GameItemType Type { get; }
}

/// <summary>A whole character.</summary>
public sealed class CharacterItem : GameItem
{
    public override GameItemType Type => GameItemType.Character;
    /// <summary>
    /// Private, so only the attribute brings it into the JSON.
    /// </summary>
    [JsonProperty("CharacterId")] private readonly string? _characterId;

    public string? GetCharacterId() => _characterId;
}

/// <summary>An amount of something.</summary>
public sealed class CurrencyItem : GameItem
{
    public override GameItemType Type => GameItemType.Currency;
    public BankItem? Prize { get; set; }
}

/// <summary>Stands for something that only the server gives.</summary>
public sealed class PlaceHolderItem : GameItem
{
    public override GameItemType Type => GameItemType.PlaceHolder;
    public string? HolderType { get; set; }
    public string? HolderName { get; set; }
}

public sealed class GameItemConverter : KindConverter<GameItem, GameItemType>
{
    protected override string MemberName => "ItemType";

    /// <summary>
    /// An undefined number still parses as a kind: "7" gets this far and ends in the exception.
    /// </summary>
    protected override GameItem Create(GameItemType kind) => kind switch
    {
        GameItemType.Character => new CharacterItem(),
        GameItemType.Currency => new CurrencyItem(),
        GameItemType.PlaceHolder => new PlaceHolderItem(),
        _ => throw new ArgumentOutOfRangeException(nameof(kind), kind, "No prize has this kind."),
    };
}
