/*
 * Turns a device's secret into an account and a session token, and answers what is asked with such
 * a token. SignIn finds or creates the account and issues the token; Account, Rpc and the
 * notification methods take the session that came of it. Rpc and the socket both hand their calls
 * to Ask, which picks who answers: Renew, the rooms or the desk. Refusals leave most methods as
 * exceptions, but Renew turns its own into an answer.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using Cowbell.Server.Calls;
using Microsoft.AspNetCore.Http;

namespace Cowbell.Server.Web;

/// <summary>Signing in, the account, and calls over HTTP.</summary>
internal sealed partial class Reception
{
    /// <summary>
    /// The key, the sum, the build and the form of the secret are checked in this order before the
    /// store is touched, so a bad request costs no look-up.
    /// </summary>
    private async Task SignIn(HttpContext context)
    {
        // Only who was invited may begin here.
        if (!HasKey(context)) return;
        var body = await ReadBody(context);
        CheckSum(context, Routes.DeviceLogin, body);
        var request = Call.Parse<DeviceLoginRequest>(body);
        if (Turned(request.Build) is { } turned) throw new Refusal(turned);
        if (request.DeviceUniqueId is not { } secret || !Secret().IsMatch(secret)) throw Refusal.Field("DeviceUniqueId", "32 to 128 letters and digits", null);

        var vault = await _vault;
        // A known device needs only this read. It takes no write and uses up nothing of its
        // address's allowance for new accounts.
        var userId = vault.Read(store => store.FindByDevice(secret));
        var isNew = userId is null;
        if (isNew)
        {
            // An address may create 500 accounts at once, and then one more each second.
            if (!_limits.MayJoin($"{context.Connection.RemoteIpAddress}")) throw new Refusal(Limits.TooMany);
            // Somebody may have come in twice at once.
            userId = await vault.Write(store => store.FindByDevice(secret) ?? store.Create(secret, request.Build).Id);
        }
        else if (vault.Read(store => store.IsBanned(userId!)))
            throw new Refusal(new ApiError { StatusCode = StatusCodes.Status403Forbidden, ServerErrorMessage = "User account banned", RichMessage = new RichString("UserBannedError") });
        await Reply(context, Call.Text(await Token(userId!, request, isNew)));
    }

    /// <summary>
    /// An update is offered only to a build below the latest; an equal one gets null.
    /// </summary>
    private async Task<TokenResponse> Token(string userId, RequestDTO request, bool isNew) => new()
    {
        Token = (await Sessions).Issue(userId, request.Build, request.Store),
        ExpiresIn = (long)Web.Sessions.Lifetime.TotalSeconds,
        IsNewUser = isNew,
        Update = request.Build < Status.LatestBuild ? new UpdateReleaseData { Version = Status.LatestBuild, Store = request.Store, Changelog = Status.Changelog } : null,
    };

    private async Task Account(HttpContext context, SessionToken session)
    {
        var account = (await _vault).Read(store =>
        {
            // A token can outlive its account, so the player may be gone although the session is
            // good.
            var player = store.Find(session.UserId) ?? throw new Refusal(CallDesk.AccountNotFound);
            return new AccountResponse
            {
                UserId = player.Id,
                Username = player.Id,
                DisplayName = player.Record.DisplayName,
                Metadata = Call.Text(new UserMetadata
                {
                    Store = session.Variables.GetValueOrDefault(SessionToken.StoreVariable),
                    Version = Build(session),
                    RegisterVersion = player.Record.RegisterBuild,
                    ABTestGroup = player.Record.ABTestGroup,
                    Avatar = player.Record.Avatar,
                }),
            };
        });
        await Reply(context, Call.Text(account));
    }

    private async Task Rpc(HttpContext context, SessionToken session)
    {
        var answer = await Ask(session, context.Request.Query["id"], await ReadBody(context));
        await (answer.Error is { } error ? Reply(context, error) : Reply(context, answer.Text));
    }

    /// <summary>Every call comes through here, over HTTP and over the socket.</summary>
    private async Task<Answer> Ask(SessionToken session, string? name, string? body, Listener? line = null)
    {
        // The build is looked at first, so a session that is turned away can't renew its token
        // either. The rooms are asked only where there is a socket, and their null means that the
        // desk answers.
        if (Turned(Build(session)) is { } turned) return CallDesk.Refuse(turned);
        if (name == RemoteCalls.RefreshToken.Name) return await Renew(session, body);
        if (line is not null && _rooms.Answer(session.UserId, line, name, body) is { } answer) return answer;
        return await (await _desk).Ask(session.UserId, name, body);
    }

    /// <summary>
    /// The account is that of the session, never one named in the body. Build and store come from
    /// the request, so a game that was updated since gets a token for its new build.
    /// </summary>
    private async Task<Answer> Renew(SessionToken session, string? body)
    {
        try
        {
            var request = Call.Parse<RefreshTokenRequest>(body);
            if ((await _vault).Read(store => store.Find(session.UserId)) is null) throw new Refusal(CallDesk.AccountNotFound);
            return new Answer(Call.Text(new ServerResponse<TokenResponse> { Successful = true, Payload = await Token(session.UserId, request, isNew: false) }), null);
        }
        catch (Refusal refusal)
        {
            return CallDesk.Refuse(refusal.Error);
        }
    }

    private async Task ListNotifications(HttpContext context, SessionToken session)
    {
        const int usual = 100;
        // Only plain digits count: "20" gives 20, while "-5", " 5", a number too big for an int or
        // none at all gives 100.
        var limit = int.TryParse(context.Request.Query["limit"], NumberStyles.None, CultureInfo.InvariantCulture, out var asked) ? asked : usual;
        await Reply(context, Call.Text(new NotificationList { Notifications = (await _vault).Read(store => store.Notifications(session.UserId, limit)) }));
    }

    private async Task DeleteNotifications(HttpContext context, SessionToken session)
    {
        const int most = 100;
        var request = await ReadBody<DeleteNotificationsRequest>(context);
        // A missing list, a null in it or 101 ids refuse the whole request before anything is
        // deleted; 100 pass.
        if (request.Ids is not { Count: <= most } ids || ids.Contains(null!)) throw Refusal.Field("Ids", $"at most {most}", request.Ids?.Count);
        await (await _vault).Write(store =>
        {
            store.DeleteNotifications(session.UserId, ids);
            return true;
        });
        await Reply(context, "{}");
    }

    /// <summary>
    /// A missing or unreadable build counts as 0, and so as older than any positive one.
    /// </summary>
    private static int Build(SessionToken session) =>
        int.TryParse(session.Variables.GetValueOrDefault(SessionToken.BuildVariable), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var build) ? build : 0;

    /// <summary>Finds requests that were damaged on their way.</summary>
    private static void CheckSum(HttpContext context, string path, string body)
    {
        // The body must be the text as it was read, since parsing and writing it again could
        // change the sum. A missing hash is refused like a wrong one.
        var headers = context.Request.Headers;
        if (headers[Routes.HashHeader] != Routes.CreateUniqueHash($"{path}{body}{headers[Routes.TimeHeader]}"))
            throw Refusal.Field(Routes.HashHeader, "the sum of path, body and time", "another");
    }

    /// <summary>
    /// Underscore and hyphen pass too; an id of 31 characters doesn't.
    /// </summary>
    [GeneratedRegex("^[A-Za-z0-9_-]{32,128}$")] private static partial Regex Secret();
}
