using System.Runtime.CompilerServices;
using Cowbell.Rules.Content;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Player;

namespace Cowbell.Rules.Tests;

/// <summary>A clock that stands still until a test moves it.</summary>
internal sealed class HandClock(string now) : TimeProvider
{
    public DateTimeOffset Now { get; set; } = DateTimeOffset.Parse(now);

    public override DateTimeOffset GetUtcNow() => Now;

    public HandClock Plus(int seconds)
    {
        Now = Now.AddSeconds(seconds);
        return this;
    }
}

/// <summary>The real content, and new accounts that play by it.</summary>
internal static class Game
{
    private static readonly Lazy<GameContent> _content = new(() => GameContent.Open(ContentFolder!));

    public static string ContentFolder { get; } = FindContent();

    public static Account NewAccount(string now = "2024-03-26T12:00Z") => NewAccount(new HandClock(now));

    /// <summary>Its catalogue is its own, the definitions in it are everybody's: a test that needs another one puts it in their place.</summary>
    public static Account NewAccount(HandClock clock)
    {
        var catalogue = new Catalogue();
        foreach (var definition in typeof(Catalogue).GetProperties().Where(property => property.CanWrite))
            definition.SetValue(catalogue, definition.GetValue(_content.Value.Catalogue));
        var account = new Account(catalogue, new GameClock(clock), _content.Value.Texts);
        account.Clock.SetZoneOffset(catalogue.GameConfigs.TimeZoneOffset);
        return account;
    }

    private static string FindContent([CallerFilePath] string here = "") => Path.GetFullPath(Path.Combine(here, "../../../content"));
}
