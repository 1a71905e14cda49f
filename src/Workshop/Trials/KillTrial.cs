using System.Net.Sockets;
using System.Net.WebSockets;
using Cowbell.Server;
using Cowbell.Server.Players;
using Cowbell.Server.Storage;

namespace Cowbell.Workshop.Trials;

/// <summary>What a <see cref="KillTrial"/> found.</summary>
/// <param name="Answered">Calls that were answered.</param>
/// <param name="Repeated">Those of them that had to be asked more than once.</param>
/// <param name="Unbalanced">Amounts that aren't the sum of their ledger.</param>
/// <param name="Wrong">Amounts that aren't what the answers said: something was lost, or paid or charged twice.</param>
public sealed record KillResult(int Answered, int Repeated, int Unbalanced, int Wrong);

/// <summary>
/// Kills the server again and again while players fight, pay and are paid. They repeat what got no answer, and keep
/// account of what they were told; in the end the server's books must say the same.
/// </summary>
public sealed class KillTrial(string folder, string content)
{
    private const int Players = 24;
    private const string Campaign = "Campaign1";

    private readonly Random _moments = new(63);
    private readonly string _server = Path.Combine(folder, "server");
    private int _port;
    private int _answered;
    private int _repeated;

    public async Task<KillResult> Run(int times)
    {
        var rules = WriteRules();
        using var over = new CancellationTokenSource();
        Dictionary<string, long>[] accounts;
        var process = await ServerProcess.Start(_server, "--content", rules);
        try
        {
            _port = process.Port;
            var playing = Enumerable.Range(0, Players).Select(i => Task.Run(() => Play(overSocket: i % 2 == 0, over.Token))).ToList();
            for (var i = 0; i < times; i++)
            {
                // Mostly in the midst of answers, now and then while it is still starting.
                for (var before = _answered; i % 5 > 0 && _answered == before && !playing.Exists(player => player.IsCompleted);) await Task.Delay(TimeSpan.FromMilliseconds(1), TimeProvider.System);
                await Task.Delay(TimeSpan.FromMilliseconds(_moments.Next(300)), TimeProvider.System);
                process.Kill();
                process.Dispose();
                process = await ServerProcess.Start(_server, "--content", rules);
            }
            await over.CancelAsync();
            accounts = await Task.WhenAll(playing);
        }
        finally
        {
            process.Dispose();
        }
        using var books = Database.OpenForReading(Path.Combine(_server, "players.db"));
        using var all = new Books(_server);
        var wrong = accounts.Sum(account => Differences(books, account));
        return new KillResult(_answered, _repeated, all.Unbalanced, wrong);
    }

    /// <summary>Fights the first level over and over, and says what the wallet must hold by all answers.</summary>
    private async Task<Dictionary<string, long>> Play(bool overSocket, CancellationToken over)
    {
        using var guest = new Guest(_port, ServerFolder.ReadKey(_server));
        await UntilAnswered(guest.SignIn);
        var wallet = await UntilAnswered(async () => (await guest.Call(RemoteCalls.Fetch(new UserWallet()), new GetStorageRequest(0, ""))).Payload!);
        var account = wallet.Value!["Value"]!["Wallet"]!.ToObject<Dictionary<string, long>>()!;
        account["player"] = Convert.ToInt64(guest.UserId, 16);
        await Ask(RemoteCalls.SetCharacters, new SetCharacterDTO(Campaign, [new CharacterPointerId { CharacterId = "Onagar" }]));

        while (!over.IsCancellationRequested)
        {
            var battle = await Ask(RemoteCalls.SetLevelStarted, new LevelStartRequest(Campaign, 0).AtAnyPrice(BankItemId.CampaignEnergy));
            Add(new BankItem(BankItemId.CampaignEnergy, -battle.Energy!.Nodes[0].EnergyCost));
            var won = await Ask(RemoteCalls.SetLevelFinished, new LevelFinishRequest(Campaign, 0, 1, 30, battle.BattleId));
            won.Prizes.ForEach(Add);
            Add(new BankItem(BankItemId.CampaignEnergy, won.LevelUpEnergy));
            var levelUp = await Ask(RemoteCalls.ClaimLevelUpPrize, new RequestDTO());
            levelUp.Rewards.ForEach(Add);

            var order = new OpenOrbRequest { OrbId = "orb-leaf", Count = 3, PaymentMethod = OrbPayment.Currency, DefinitionVersion = (await Ask(RemoteCalls.GetOrbState, new RequestDTO())).DefinitionVersion };
            var orbs = (await Ask(RemoteCalls.OpenOrbs, order.AtAnyPrice(BankItemId.PowerCore, BankItemId.Coin))).Result!;
            Add(new BankItem(orbs.Cost!.Id, -orbs.Cost.Value));
            orbs.Rewards.ForEach(Add);
            await Ask(RemoteCalls.AcknowledgeOrbResult, new OrbOperationRequest { OperationId = order.OperationId });

            var turn = await Ask(RemoteCalls.RollPachinko, new PachinkoRequest().AtAnyPrice(BankItemId.PachinkoToken));
            Add(new BankItem(BankItemId.PachinkoToken, -1));
            if (turn.Prize is { } prize) Add(prize);
        }
        return account;

        void Add(BankItem item) => account[item.Id] = account.GetValueOrDefault(item.Id) + item.Value;

        async Task<TReply> Ask<TRequest, TReply>(RemoteCall<TRequest, TReply> call, TRequest request) where TRequest : RequestDTO
        {
            request.EnsureOperationId();
            var response = await UntilAnswered(async () =>
            {
                if (!overSocket) return await guest.Call(call, request);
                if (!guest.IsConnected) await guest.Connect();
                return await guest.Ask(call, request);
            });
            Interlocked.Increment(ref _answered);
            return response.Successful ? response.Payload! : throw new InvalidOperationException($"{call.Name} was refused: {response.Error}");
        }
    }

    private async Task<T> UntilAnswered<T>(Func<Task<T>> ask)
    {
        for (var tries = 0; ; tries++)
            try
            {
                var answer = await ask();
                if (tries > 0) Interlocked.Increment(ref _repeated);
                return answer;
            }
            catch (Exception error) when (error is HttpRequestException or WebSocketException or SocketException or IOException or OperationCanceledException)
            {
                // The server was killed; it comes back at the same place.
                await Task.Delay(TimeSpan.FromMilliseconds(10), TimeProvider.System);
            }
    }

    private static int Differences(Database books, Dictionary<string, long> account)
    {
        var player = account["player"];
        var held = books.All("select item, amount from wallet where player = ?1", row => (Item: row.GetString(0), Amount: row.GetInt64(1)), player);
        // How far he has come is no amount that answers add up to, nor is the time.
        return held.Count(entry => entry.Item is not (BankItemId.Level or BankItemId.ViewedProfileLevel) && !Ledger.IsTimer(entry.Item) && entry.Amount != account.GetValueOrDefault(entry.Item));
    }

    /// <summary>The game's own rules, but there is enough of everything for the whole trial.</summary>
    private string WriteRules()
    {
        var rules = new TrialRules(folder, content);
        rules.LetEverybodyPlay();
        rules.Give(TrialRules.Plenty, BankItemId.PowerCore, BankItemId.PachinkoToken);
        return rules.Folder;
    }
}
