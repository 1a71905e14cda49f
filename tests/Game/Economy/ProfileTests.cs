/*
 * Tests which answers about the player's own profile are kept and how often the game asks. Refresh
 * starts requests without waiting for them, so they lie open at the server, and Answer completes
 * one by its number, counted over the whole test. That lets replies arrive late or in reverse
 * before Name reads what ProfileController holds.
 */
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Tests.Economy;

public sealed class ProfileTests : IDisposable
{
    private readonly SignedInGame _game = new();

    public void Dispose() => _game.Dispose();

    /// <summary>The newest question's answer stays, whichever comes last, and nobody else's is ever taken for one's own.</summary>
    [Fact]
    public void Only_the_newest_answer_about_oneself_is_kept()
    {
        _game.Do(() => Refresh(2));
        Answer(1, Profile("user-1", "new"));
        Answer(0, Profile("user-1", "old"));
        Assert.Equal("new", Name);

        _game.Do(() => Refresh(2));
        // Call 2 has a foreign id. Call 3 is the newest and has the right id but no avatar, so it
        // is dropped too.
        Answer(2, Profile("user-2", "stranger"));
        Answer(3, Profile("user-1", "half") with { Avatar = null });
        Assert.Equal("new", Name);

        _game.Do(() => Refresh(1));
        // The player leaves while call 4 is open, so its answer finds nobody to belong to.
        _game.Do(() => GameServerManager.Instance.ResetUser());
        Answer(4, Profile("user-1", "late"));
        Assert.Null(Name);
    }

    /// <summary>A reward changes ten things at once; the profile looks once.</summary>
    [Fact]
    public void Many_changes_are_one_question()
    {
        // Before a first profile is there, a wallet signal asks nothing.
        _game.Do(() => UserWallet.Instance.PublishSignal());
        Assert.Empty(_game.Server.Calls);
        _game.Do(() => Refresh(1));
        Answer(0, Profile("user-1", "me"));
        _game.Do(() =>
        {
            // All ten signals fall before time moves on, so they add one question to the first: 2
            // in all.
            for (var i = 0; i < 10; i++) UserWallet.Instance.PublishSignal();
        });
        Assert.Equal(2, _game.Server.Of("profile/get").Length);
    }

    private string? Name => _game.Ask(() => ProfileController.Instance.Self?.DisplayName);

    private static ProfileSnapshot Profile(string id, string name) => new() { Id = id, DisplayName = name, Avatar = new UserAvatarData(), Profile = new UserProfileData() };

    private static void Refresh(int times)
    {
        for (; times > 0; times--) ProfileController.Instance.RefreshAsync(null, default, silent: true, CallType.NonForceCancel).Go();
    }

    private void Answer(int call, object answer) => _game.Answer("profile/get", call, answer);
}
