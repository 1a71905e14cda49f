using System.Text.RegularExpressions;
using Cowbell.Game.App;
using Cowbell.Rules.Core;

namespace Cowbell.Desktop;

/// <summary>Where a profile keeps everything of its own: the game's settings and saves, and its server. Several players share a computer by several profiles.</summary>
internal static partial class ProfileFolder
{
    public const string Usual = "default";

    public static string Of(string name) => Name().IsMatch(name)
        ? Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), "Cowbell", name)
        : throw new FormatException($"--profile: expected letters, digits, '-' and '_', found '{name}'.");

    /// <summary>The profile's part for its server.</summary>
    public static string ServerOf(string name) => Path.Combine(Of(name), "server");

    /// <summary>Keeps a profile for this game alone until the result is disposed. Two games would write over each other's saves.</summary>
    public static FileStream Hold(string folder)
    {
        Directory.CreateDirectory(folder);
        try
        {
            return new FileStream(Path.Combine(folder, "game.lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException error) when (error.IsHeldElsewhere())
        {
            throw new StartRefusedException("بازی همین حالا در پنجرهٔ دیگری باز است.", error);
        }
    }

    [GeneratedRegex("^[A-Za-z0-9_-]{1,40}$")] private static partial Regex Name();
}
