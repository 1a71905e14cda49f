/*
 * Sends one claim through NetworkCaller with every CallType and checks how it ends when the first
 * attempt goes wrong. Outcomes names the trouble, whether the socket is open, and one expected
 * text per CallType. A row's rounds share one game and one server, so each round signs in again
 * and clears what the last one left. Result, number of attempts and the screen's messages are
 * joined into one text for the comparison.
 */
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Json;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Tests.Net;

public sealed class CallTests : IDisposable
{
    private const string Call = "mission/claim_daily_reward";

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-net-");
    private readonly ScriptedServer _server = new();
    private readonly NetGame _game;

    public CallTests() => _game = new NetGame(_folder.FullName, _server.Port);

    public void Dispose()
    {
        _game.Dispose();
        _server.Dispose();
        _folder.Delete(recursive: true);
    }

    /// <summary>The first attempt goes wrong, the next one would work; the player always says yes.</summary>
    public static TheoryData<string, bool, string[]> Outcomes()
    {
        var rows = new TheoryData<string, bool, string[]>();
        foreach (var socket in (bool[])[false, true])
        {
            //                         quiet, quiet retry,  retry,                             cancel,              retry or cancel
            rows.Add("success", socket, ["ok", "ok", "ok", "ok", "ok"]);
            // "ok 2, error: no, retry?" means that the call succeeded, the server heard it twice,
            // and the player saw an error and a question. Further down, "-" is a failure without a
            // message key.
            rows.Add("refusal", socket, ["NoError", "ok 2", "ok 2, error: no, retry?", "NoError, error: no", "ok 2, error: no, retry or cancel?"]);
            rows.Add("no connection", socket, ["-", "ok 2", "ok 2, error: no line, retry?", "-, error: no line", "ok 2, error: no line, retry or cancel?"]);
            rows.Add("time-out", socket, ["-", "ok 2", "ok 2, error: no line, retry?", "-, error: no line", "ok 2, error: no line, retry or cancel?"]);
            rows.Add("restart", socket, [.. Enumerable.Repeat("GameEntryRestartRequiredError, login", 5)]);
            rows.Add("update", socket, [.. Enumerable.Repeat("GameUpdateRequiredError, update 7", 5)]);
            rows.Add("changed", socket, [.. Enumerable.Repeat("GameEntryRestartRequiredError, login", 5)]);
        }
        return rows;
    }

    [Theory]
    [MemberData(nameof(Outcomes))]
    public void Each_type_of_call_ends_as_it_should(string first, bool overSocket, string[] expected)
    {
        // The value of the type is also its column in expected, so the order of the enum and of
        // the columns must agree.
        foreach (var type in Enum.GetValues<CallType>())
        {
            Assert.True(_game.Enter());
            _game.Until(_game.Server.IsSocketConnected);
            if (!overSocket) _game.Play(async () => { await _game.Server.CloseSocket(); return true; });
            // A demand of the last round comes twice, by the answer and by the socket; the second one may have been late.
            using (_game.Stage.Enter()) GameUpdateController.ResetState();
            _game.Screen.Told.Clear();
            _server.Heard.Clear();
            // The short limit is for the first attempt of the time-out rows; Patient lifts it as
            // soon as the server has heard that attempt.
            _game.Server.CallLimit = TimeSpan.FromSeconds(first == "time-out" ? 1.5 : 30);
            // The current call is already counted here, so the first attempt sees 1 and gets the
            // trouble, while later attempts and calls of other names are answered.
            _server.Rule = (name, _) => name != Call || _server.Count(Call) > 1 ? new Deed.Answer() : first switch
            {
                // Only the first one has so little time.
                "time-out" when Patient() => new Deed.SaySilent(),
                "refusal" => new Deed.Refuse(400, "NoError"),
                "no connection" => new Deed.HangUp(),
                "changed" => new Deed.SaySilent(),
                "restart" => new Deed.Refuse(409, "GameEntryRestartRequiredError"),
                "update" => new Deed.Refuse(426, "GameUpdateRequiredError", """{"Version": 7, "IsMandatory": true}"""),
                _ => new Deed.Answer(),
            };

            var response = _game.Play(() =>
            {
                var request = new ClaimDailyRewardRequest("day");
                var call = NetworkCaller.Invoke(() => RemoteCalls.ClaimDailyRewardPrize.Ask(request), type);
                // The entry is restarted while the call is surely open: the server has heard it
                // and keeps silent. If it isn't heard within 30 seconds, no restart comes.
                if (first == "changed" && SpinWait.SpinUntil(() => _server.Count(Call) == 1, 30_000)) GameEntryController.Instance.RestartEntry();
                return call;
            });
            _game.Stage.Advance(0.1);

            var seen = response.IsSuccessful ? "ok" : response.RichMessage?.Key ?? "-";
            if (_server.Count(Call) > 1) seen += $" {_server.Count(Call)}";
            // The type stands on both sides so that a failed comparison names the round.
            Assert.Equal((type, expected[(int)type]), (type, string.Join(", ", [seen, .. _game.Screen.Told])));
            Assert.Equal(0, _game.Screen.Waiting);
            // All attempts must carry one OperationId, or the server would take a repetition for a
            // second claim.
            Assert.Single(_server.Heard.Where(heard => heard.Name == Call).Select(heard => Serialization.Deserialize<RequestDTO>(heard.Body)!.OperationId).Distinct());
            using (_game.Stage.Enter()) GameUpdateController.ResetState();
            // A server that orders a new beginning has something new to say there.
            _server.Status = _server.Status with { Connection = _server.Status.Connection! with { Realm = $"after-{type}" } };
        }
    }

    /// <summary>
    /// Called from a case guard for its side effect; it returns true so that the case is chosen.
    /// </summary>
    private bool Patient()
    {
        _game.Server.CallLimit = TimeSpan.FromSeconds(30);
        return true;
    }
}
