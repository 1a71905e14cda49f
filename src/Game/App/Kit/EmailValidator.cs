using System.Text.RegularExpressions;

namespace Cowbell.Game.App.Kit;

/// <summary>Which addresses the sign-in forms take.</summary>
public static class EmailValidator
{
    public const string EmailPattern =
        @"^(([\w-]+\.)+[\w-]+|([a-zA-Z]{1}|[\w-]{2,}))@((([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])\.([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])\.([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])\.([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])){1}|([a-zA-Z]+[\w-]+\.)+[a-zA-Z]{2,4})$";

    // Whatever a player pastes here is read in one go.
    private static readonly Regex _email = new(EmailPattern, RegexOptions.NonBacktracking);

    public static bool ValidateEmail(string? email) => !string.IsNullOrEmpty(email) && !email.EndsWith('\n') && _email.IsMatch(email);
}
