using System.Globalization;
using System.Text.RegularExpressions;
using Cowbell.Rules.Texts;
using Newtonsoft.Json;

namespace Cowbell.Rules.Wire;

/// <summary>A text from the server: a key that each player reads in his own language, with its values, or plain words.</summary>
public sealed partial class RichString
{
    [JsonProperty("Params")] private List<StringInfoParam>? _params;
    [JsonProperty("Message")] private string? _message;

    [JsonConstructor] public RichString() { }

    public RichString(string? key) => Key = key;

    public RichString(string? key, string? message, List<StringInfoParam>? parameters = null) : this(key) => (_message, _params) = (message, parameters);

    public RichString(string? key, List<StringInfoParam>? parameters) : this(key) => _params = parameters;

    [JsonProperty] public string? Key { get; private set; }

    [JsonIgnore] public string? Text => GetLocalizedText();

    /// <summary>Whether the key has words in the player's language.</summary>
    [JsonIgnore] public bool IsValid => !string.IsNullOrEmpty(Key) && DynamicTexts.Instance.IsValidKey(Key);

    /// <summary>The key's words, else the given ones, else those that came along.</summary>
    public string? GetLocalizedText(string? value = null) => IsValid ? Fill(DynamicTexts.Instance[Key!]!) : value ?? _message;

    public override string ToString() => Key ?? _message ?? "";

    // In one pass: a player who calls himself "$2" keeps his name.
    private string Fill(string text) => _params is not { Count: > 0 } values ? text : Places().Replace(text, place =>
        int.TryParse(place.ValueSpan[1..], NumberStyles.None, CultureInfo.InvariantCulture, out var number) && number >= 1 && number <= values.Count
            ? values[number - 1].Text
            : place.Value);

    [GeneratedRegex(@"\$[0-9]+")] private static partial Regex Places();
}

public enum RichStringDecorator { SignColorDecorator = 1 }

/// <summary>One value of a <see cref="RichString"/>; with a key it is itself a text.</summary>
public sealed record StringInfoParam
{
    public string? Key { get; init; }
    public object? Value { get; init; }
    public RichStringDecorator[]? Decorators { get; init; }

    [JsonIgnore] internal string Text
    {
        get
        {
            var value = Convert.ToString(Value, CultureInfo.InvariantCulture) ?? "";
            var body = string.IsNullOrEmpty(Key) ? value : (DynamicTexts.Instance[Key] ?? "").WithParam(value);
            return (Decorators ?? []).Contains(RichStringDecorator.SignColorDecorator) ? Colored(body, value) : body;
        }
    }

    /// <summary>Gains are green with a plus, losses red.</summary>
    private static string Colored(string body, string value) =>
        decimal.TryParse(value, NumberStyles.Number, CultureInfo.InvariantCulture, out var number) && number <= 0
            ? $"<color=#ff0000>{body}</color>"
            : $"<color=#65d92b>+{body}</color>";
}
