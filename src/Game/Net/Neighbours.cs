using Cowbell.Game.Services;

namespace Cowbell.Game.Net;

// What the connection asks of the rest of the game. Whoever can answer puts himself into the game's context;
// until then the connection does without.

/// <summary>Shows the player what the connection has to tell or to ask.</summary>
public interface IConnectionScreen
{
    /// <summary>Whether a page could be opened now: all is there, and nothing holds the player where he is.</summary>
    bool CanOpenPages { get; }

    bool IsHomeShown { get; }

    /// <summary>Covers the screen with a mark of waiting until the answer is disposed.</summary>
    IDisposable ShowWaiting();

    /// <summary>A short message; without a text, that the connection was lost.</summary>
    void ShowError(string? text);

    /// <summary>Asks whether a failed call shall be tried again. Null where the question went away unanswered, as it does when the token ends.</summary>
    Task<bool?> AskRetry(bool mayCancel, CancellationToken token);

    /// <summary>Closes whatever is open, questions included, and goes to the login page.</summary>
    /// <param name="anew">Whether it shall begin again where it is open already.</param>
    Task OpenLogin(bool anew);

    /// <summary>Tells of a newer game, and returns when the page is there. A release that is already shown is replaced.</summary>
    Task ShowUpdate(UpdateReleaseData release);
}

/// <summary>A service that remembers something of the signed-in player, and forgets it when he leaves.</summary>
public interface IPlayerService
{
    /// <summary>He has come in: his records and the definitions are there, home is next.</summary>
    void OnLoggedIn() { }

    void ResetSession();

    /// <summary>What he wants to hear of while he looks elsewhere. When that changes, <see cref="PushNotificationManager.SetLocalNotifications"/> is told.</summary>
    IEnumerable<NotificationData?> Reminders => [];

    /// <summary>A reminder has come due, perhaps long ago: false where it isn't true any more.</summary>
    bool Holds(NotificationData reminder) => true;

    /// <summary>An order went astray, or a new day has begun: whatever it knows of the player beside his records may be old.</summary>
    void FollowServer() { }
}

/// <summary>The player's own profile, once it is loaded.</summary>
public interface IOwnProfile
{
    ProfileSnapshot? Self { get; }
}

/// <summary>The server that the game runs itself, where it does: it begins with the game, and comes back when it dies.</summary>
public interface IOwnServer
{
    /// <summary>It only leads to the server of a friend: while his game is closed, nobody is there.</summary>
    bool IsFriends { get; }

    /// <summary>Returns when it listens; a <see cref="ServerFaultException"/> where it can't.</summary>
    Task WaitUntilReady(CancellationToken token);

    /// <summary>Puts saves aside that can't be read, and begins with their newest copy or without any.</summary>
    void ReplaceSaves(bool withCopy);

    /// <summary>Opens it for friends on other machines, and answers what they need to play on it. Null where it is itself a friend's.</summary>
    Task<string?> Invite();

    /// <summary>Whether an invited friend can come in now. Another program may stand in his way; once it is gone, he can.</summary>
    Task<bool> LetsFriendsIn();

    /// <summary>Starts another game, which plays on a friend's server with an account of its own.</summary>
    /// <returns>False for what isn't an invitation.</returns>
    bool Join(string invitation);
}

internal static class Neighbour
{
    public static IConnectionScreen? Screen => Current.Find<IConnectionScreen>();

    public static Task WaitForServer(CancellationToken token) => Current.Find<IOwnServer>()?.WaitUntilReady(token) ?? Task.CompletedTask;

    public static void WelcomePlayer()
    {
        foreach (var service in Stage.Current.Root.All<IPlayerService>()) service.OnLoggedIn();
    }

    /// <summary>Nothing of one player may be seen by the next.</summary>
    public static void ForgetPlayer()
    {
        foreach (var service in Stage.Current.Root.All<IPlayerService>()) service.ResetSession();
    }
}
