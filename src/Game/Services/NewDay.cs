using Cowbell.Game.Net;

namespace Cowbell.Game.Services;

/// <summary>Whoever still plays at midnight finds what there is once a day: services ask the server, then pages and doors look anew.</summary>
public sealed class NewDay : SceneSingleton<NewDay>, IPlayerService
{
    private DateTimeOffset? _day;

    public void OnLoggedIn() => _day = DateTimePro.Today;

    public void ResetSession() => _day = null;

    // A clock that is read can't be late, as a timer is on a computer that has slept.
    protected override void Update()
    {
        if (_day is not { } day || DateTimePro.Today <= day) return;
        _day = DateTimePro.Today;
        foreach (var service in Stage.Root.All<IPlayerService>()) service.FollowServer();
        Stage.Messages.Send(new NotifUpdated());
    }
}
