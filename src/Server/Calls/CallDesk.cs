using Cowbell.Rules.Content;
using Cowbell.Server.Matches;
using Cowbell.Server.Storage;

namespace Cowbell.Server.Calls;

/// <summary>An answer's text, and the error where it is a refusal.</summary>
public sealed record Answer(string Text, ApiError? Error);

/// <summary>Takes the players' calls and sees to it that each is answered: once, in its turn, and only when it is kept.</summary>
internal sealed class CallDesk
{
    private readonly CallTable _calls;
    private readonly Vault _vault;
    private readonly ServerLog _log;

    public CallDesk(GameContent content, Vault vault, Lobby lobby, ServerLog log)
    {
        _vault = vault;
        _log = log;
        _calls = new CallTable(content.Catalogue, lobby, content.Baked);
        lobby.Fought += player => _ = CountMatch(player);
    }

    /// <summary>Nobody has called for it, so nobody hears of a failure but the log.</summary>
    private async Task CountMatch(string userId)
    {
        try
        {
            await _vault.Write(store =>
            {
                var company = new Company(store);
                if (company.Enter(userId) is not { } player) return false;
                using (player.Account.Enter())
                {
                    LiveMatches.Count(player);
                    Achievements.Follow(player);
                }
                company.Save("live match");
                return true;
            });
        }
        catch (Exception error)
        {
            _log.Write($"A live match of {userId} wasn't counted: {error}");
        }
    }

    public async ValueTask<Answer> Ask(string userId, string? name, string? body)
    {
        var call = _calls.Find(name);
        try
        {
            if (call is null) throw new Refusal(ErrorKeys.FeatureNotReady);
            return new Answer(await call.Answer(_vault, userId, body ?? ""), null);
        }
        catch (Refusal refusal)
        {
            return Refuse(refusal.Error, call);
        }
        catch (Exception error)
        {
            _log.Write($"{call?.Name}: {error}");
            return Refuse(Explain(error), call);
        }
    }

    /// <summary>A refusal in the form of the call that it answers.</summary>
    public static Answer Refuse(ApiError error, Call? call = null)
    {
        var response = new ServerResponse<object> { Error = error };
        return new Answer(call?.Write(response) ?? Call.Text(response), error);
    }

    /// <summary>The server's own fault; the log knows more. Against a full disk the player can do something himself.</summary>
    public static ApiError Explain(Exception error) => PlayersFile.IsDiskFull(error)
        ? new ApiError { StatusCode = 507, ServerErrorMessage = "The disk is full.", RichMessage = new RichString(ErrorKeys.DiskFull) }
        : new ApiError { StatusCode = 500, ServerErrorMessage = "The server failed; its server.log says why.", RichMessage = new RichString(ErrorKeys.Network) };

    /// <summary>The one refusal after which the game forgets its session.</summary>
    public static ApiError AccountNotFound { get; } = new()
    {
        StatusCode = 401, ServerErrorMessage = "account not found", RichMessage = new RichString(ErrorKeys.Network),
    };
}
