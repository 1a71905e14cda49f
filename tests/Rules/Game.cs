using System.Runtime.CompilerServices;
using Cowbell.Rules.Content;
using Cowbell.Rules.Core;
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
    public static string ContentFolder { get; } = FindContent();

    public static Account NewAccount(string now = "2024-03-26T12:00Z") => NewAccount(new HandClock(now));

    public static Account NewAccount(HandClock clock)
    {
        var content = new GameContent(ContentFolder);
        var account = new Account(content.Catalogue, new GameClock(clock), content.Texts);
        account.Clock.SetZoneOffset(content.Catalogue.GameConfigs.TimeZoneOffset);
        return account;
    }

    private static string FindContent([CallerFilePath] string here = "") => Path.GetFullPath(Path.Combine(here, "../../../content"));
}
