using System.Text.RegularExpressions;

namespace Cowbell.Game.Core;

/// <summary>A player's name as it is read. Whoever hasn't chosen one is a guest with a number, in the language of whoever reads it.</summary>
public static partial class PlayerName
{
    public static string Read(string? name) => name is null ? ""
        : Guest().Match(name) is { Success: true } guest ? DynamicTexts.GetText("GuestName").WithParam(string.Concat(guest.Groups[1].Value.Select(static digit => digit - '۰')))
        : name;

    [GeneratedRegex("^مهمان ([۰-۹]{4})$")]
    private static partial Regex Guest();
}
