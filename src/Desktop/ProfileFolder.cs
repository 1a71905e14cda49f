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

    [GeneratedRegex("^[A-Za-z0-9_-]{1,40}$")] private static partial Regex Name();
}
