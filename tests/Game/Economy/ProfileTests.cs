using Cowbell.Game.Core;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Tests.Net;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Tests.Economy;

public sealed class ProfileTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("cowbell").FullName;
    private readonly ScriptedServer _server = new();
    private readonly NetGame _game;
    private readonly HandConnection _calls = new();

    public ProfileTests()
    {
        _server.Status = _server.Status with { Connection = _server.Status.Connection! with { Port = _server.Port } };
        _game = new NetGame(_folder, _server.Port);
        Assert.True(_game.Enter());
        Do(() => GameContext.Instance.Put<IConnection>(_calls));
    }

    public void Dispose()
    {
        _game.Dispose();
        _server.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    /// <summary>The newest question's answer stays, whichever comes last, and nobody else's is ever taken for one's own.</summary>
    [Fact]
    public void Only_the_newest_answer_about_oneself_is_kept()
    {
        Do(() => Refresh(2));
        Answer(1, Profile("user-1", "new"));
        Answer(0, Profile("user-1", "old"));
        Assert.Equal("new", Name);

        Do(() => Refresh(2));
        Answer(2, Profile("user-2", "stranger"));
        Answer(3, Profile("user-1", "half") with { Avatar = null });
        Assert.Equal("new", Name);

        Do(() => Refresh(1));
        Do(() => _game.Server.ResetUser());
        Answer(4, Profile("user-1", "late"));
        Assert.Null(Name);
    }

    /// <summary>A reward changes ten things at once; the profile looks once.</summary>
    [Fact]
    public void Many_changes_are_one_question()
    {
        Do(() => UserWallet.Instance.PublishSignal());
        Assert.Empty(_calls.Calls);
        Do(() => Refresh(1));
        Answer(0, Profile("user-1", "me"));
        Do(() =>
        {
            for (var i = 0; i < 10; i++) UserWallet.Instance.PublishSignal();
        });
        Assert.Equal(2, _calls.Of("profile/get").Length);
    }

    private string? Name
    {
        get
        {
            using var _ = _game.Stage.Enter();
            return ProfileController.Instance.Self?.DisplayName;
        }
    }

    private static ProfileSnapshot Profile(string id, string name) => new() { Id = id, DisplayName = name, Avatar = new UserAvatarData(), Profile = new UserProfileData() };

    private static void Refresh(int times)
    {
        for (; times > 0; times--) ProfileController.Instance.RefreshAsync(null, default, silent: true, CallType.NonForceCancel).Go();
    }

    private void Answer(int call, object answer)
    {
        _calls.Of("profile/get")[call].Answer.SetResult(answer);
        _game.Stage.Advance(0.1);
    }

    private void Do(Action action)
    {
        using (_game.Stage.Enter()) action();
        _game.Stage.Advance(0.1);
    }
}
