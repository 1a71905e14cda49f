/*
 * Builds the part of the game that speaks to a server and fills the GameContext with what that
 * part looks up there. The constructor enters the Stage, puts in the services and then takes the
 * GameServerManager; a test calls Enter to go through resolver, session and user data in that
 * order. Whatever the game wants to show or ask ends in TestScreen, whose Told list the tests read
 * and whose Answer they may replace.
 */
using Cowbell.Game.Core;
using Cowbell.Game.Data;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Tests.Net;

/// <summary>A game without pages: all that speaks to a server, and a screen that notes what it was told.</summary>
internal class NetGame : Headless
{
    public NetGame(string folder, int port, string serverKey = "key", Catalogue? catalogue = null)
    {
        using var _ = Stage.Enter();
        var texts = new DynamicTexts();
        texts.LoadStringTable(new Dictionary<string, string> { ["NetworkError"] = "no line", ["NoError"] = "no", ["GameUpdate"] = "update" });
        Account = new Account(catalogue ?? new Catalogue(), new GameClock(TimeProvider.System), texts);
        var context = GameContext.Instance;
        context.Put(Account);
        context.Put(new Preferences(folder));
        context.Put(new DataInstaller(Account));
        context.Put<IConnection>(new Connection());
        context.Put<IConnectionScreen>(Screen);
        context.Put(new GameVersion());
        context.Put(new ServerConfig { ServerPort = port, ServerKey = serverKey });
        // The resolver is looked for on the same port as the game server, so one ScriptedServer
        // plays both.
        context.Put(new GameStatusConfig(true, $"http://127.0.0.1:{port}"));
        // This state belongs to the type and not to an object in the context, so new services
        // don't replace it and it is reset by hand.
        GameUpdateController.ResetState();
        Server = GameServerManager.Instance;
        // Both limits are long, so a test about a server that stays silent has to set shorter ones
        // or wait.
        Server.RequestLimit = Server.CallLimit = TimeSpan.FromSeconds(30);
    }

    public Account Account { get; }
    public TestScreen Screen { get; } = new();
    public GameServerManager Server { get; }

    /// <summary>What the login page does.</summary>
    public bool Enter() => Play(async () =>
    {
        if (!await GameEntryController.Instance.ResolveEntryAsync(default)) return false;
        Server.ResetUser();
        // A session that is still accepted spares the login, so a second Enter need not call it
        // again.
        if (!Server.UserHasSession() || !await Server.ValidateSession())
        {
            if (!(await Server.AuthenticateDevice(default)).IsSuccessful) return false;
            UserUtility.LoginType = LoginType.Device;
        }
        return (await NetworkCaller.Invoke(Server.InitializeUser, CallType.ForceRetry, silent: true)).IsSuccessful;
    });

    /// <summary>Answers every question with yes until told otherwise; null thinks about it.</summary>
    internal sealed class TestScreen : IConnectionScreen
    {
        public List<string> Told { get; } = [];
        public int Waiting { get; private set; }
        public Func<bool, bool?> Answer { get; set; } = _ => true;

        public bool CanOpenPages => true;
        public bool IsHomeShown => true;

        /// <summary>
        /// Waiting counts the marks not yet disposed, so overlapping waits add up and 0 means that
        /// nothing is shown.
        /// </summary>
        public IDisposable ShowWaiting()
        {
            Waiting++;
            return new Mark(this);
        }

        public void ShowError(string? text) => Told.Add($"error: {text}");

        public async Task<bool?> AskRetry(bool mayCancel, CancellationToken token)
        {
            Told.Add(mayCancel ? "retry or cancel?" : "retry?");
            // Answer is asked again and again until it gives something other than null, and once
            // more for the result, so it should give the same answer when repeated. The token is
            // watched in the condition and not handed to Until, so that a cancelled question ends
            // with null.
            await Frames.Until(() => token.IsCancellationRequested || Answer(mayCancel) is not null, CancellationToken.None);
            return token.IsCancellationRequested ? null : Answer(mayCancel);
        }

        public Task OpenLogin(bool anew)
        {
            Told.Add("login");
            return Task.CompletedTask;
        }

        public Task ShowUpdate(UpdateReleaseData release)
        {
            Told.Add($"update {release.Version}");
            return Task.CompletedTask;
        }

        private sealed class Mark(TestScreen screen) : IDisposable
        {
            public void Dispose() => screen.Waiting--;
        }
    }
}
