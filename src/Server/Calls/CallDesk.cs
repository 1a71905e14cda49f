using Cowbell.Rules.Content;
using Cowbell.Rules.Json;
using Cowbell.Rules.Wire;
using Cowbell.Server.Players;
using Cowbell.Server.Storage;

namespace Cowbell.Server.Calls;

/// <summary>An answer's text, and the error where it is a refusal.</summary>
public sealed record Answer(string Text, ApiError? Error);

/// <summary>Takes the players' calls and sees to it that each is answered: once, in its turn, and only when it is kept.</summary>
internal sealed class CallDesk
{
    private const int LongestOperation = 100;

    private readonly CallTable _calls = new();
    private readonly Vault _vault;
    private readonly ServerLog _log;
    private readonly Action<string, Notification> _push;

    public CallDesk(GameContent content, Vault vault, ServerLog log, Action<string, Notification> push)
    {
        _vault = vault;
        _log = log;
        _push = push;
        StoredRecords.AddTo(_calls, content.Catalogue);
        Profiles.AddTo(_calls);
        Teams.AddTo(_calls);
        CampaignLevels.AddTo(_calls);
        CampaignEnergy.AddTo(_calls);
        DailyMissions.AddTo(_calls);
        Shop.AddTo(_calls);
        Orbs.AddTo(_calls);
        BlitzEvents.AddTo(_calls);
    }

    /// <summary>The names of all calls that are answered.</summary>
    public IEnumerable<string> Calls => _calls.Names;

    public async ValueTask<Answer> Ask(string userId, string? name, string? body)
    {
        var call = _calls.Find(name);
        try
        {
            if (call is null) throw new Refusal(ErrorKeys.FeatureNotReady);
            var ready = call.Read(body ?? "");
            if (ready.Operation?.Length > LongestOperation) throw Refusal.Field("OperationId", $"at most {LongestOperation} characters", ready.Operation);
            return new Answer(call.Changes ? await Change(userId, ready) : Read(userId, ready), null);
        }
        catch (Refusal refusal)
        {
            return Refuse(refusal.Error, call);
        }
        catch (Exception error)
        {
            _log.Write($"{name}: {error}");
            return Refuse(Failure, call);
        }
    }

    /// <summary>A refusal in the form of the call that it answers.</summary>
    public static Answer Refuse(ApiError error, Call? call = null)
    {
        var response = new ServerResponse<object> { Error = error };
        return new Answer(call?.Write(response) ?? Serialization.Serialize(response), error);
    }

    private string Read(string userId, ReadyCall ready) => _vault.Read(store =>
    {
        var player = Find(store, userId);
        using (player.Account.Enter()) return ready.Answer(player, store);
    });

    private async Task<string> Change(string userId, ReadyCall ready)
    {
        var (reply, news) = await _vault.Write(store =>
        {
            if (ready.Operation is { } known && store.FindReply(userId, ready.Call.Name, known) is { } first) return (first, []);
            var player = Find(store, userId);
            string reply;
            using (player.Account.Enter()) reply = ready.Answer(player, store);
            store.Save(player, ready.Call.Name);
            if (ready.Operation is { } operation) store.KeepReply(userId, ready.Call.Name, operation, reply);
            return (reply, player.News);
        });
        foreach (var notification in news) _push(userId, notification);
        return reply;
    }

    private static Player Find(PlayerStore store, string userId) => store.Find(userId) ?? throw new Refusal(AccountNotFound);

    /// <summary>The server's own fault; the log knows more.</summary>
    public static ApiError Failure { get; } = new() { StatusCode = 500, ServerErrorMessage = "The server failed.", RichMessage = new RichString(ErrorKeys.Network) };

    /// <summary>The one refusal after which the game forgets its session.</summary>
    public static ApiError AccountNotFound { get; } = new()
    {
        StatusCode = 401, ServerErrorMessage = "account not found", RichMessage = new RichString(ErrorKeys.Network),
    };
}
