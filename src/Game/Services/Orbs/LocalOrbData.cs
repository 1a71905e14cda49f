using Cowbell.Game.Economy;
using Newtonsoft.Json;

namespace Cowbell.Game.Services.Orbs;

/// <summary>What must not be lost when the game is closed between the order of an orb and the look into it.</summary>
internal sealed class LocalOrbData
{
    private const int MostRemembered = 128;

    private static readonly Journal<LocalOrbData> _journal = new("orb-operations");

    /// <summary>The order that is under way. It is written down before it is sent, and forgotten when the player has seen what it brought.</summary>
    [JsonProperty] public OpenOrbRequest? PendingRequest { get; private set; }

    /// <summary>Animals whose fragments are complete and whom the player hasn't met yet.</summary>
    [JsonProperty] public List<string> RecruitmentQueue { get; private set; } = [];

    /// <summary>Openings whose prizes this game knows of, the oldest first.</summary>
    [JsonProperty] public List<string> ProcessedOperations { get; private set; } = [];

    /// <summary>Whose it is.</summary>
    [JsonIgnore] public string? Account { get; private set; }

    /// <summary>That of the player who is here.</summary>
    public static LocalOrbData Open()
    {
        var data = _journal.All is [var kept, ..] ? kept : new LocalOrbData();
        data.Account = Journal.Account;
        // Who asks is written in at each start: it is nobody's business who reads the file.
        if (data.PendingRequest is { } request) request.DeviceId = new RequestDTO().DeviceId;
        return data;
    }

    public void Begin(OpenOrbRequest request)
    {
        PendingRequest = request;
        Save();
    }

    /// <summary>An order has come to its end, whatever that was.</summary>
    public void End(string? operation)
    {
        if (PendingRequest?.OperationId != operation) return;
        PendingRequest = null;
        Save();
    }

    /// <returns>False for one that is known.</returns>
    public bool Remember(string operation)
    {
        if (ProcessedOperations.Contains(operation)) return false;
        ProcessedOperations.Add(operation);
        if (ProcessedOperations.Count > MostRemembered) ProcessedOperations.RemoveAt(0);
        return true;
    }

    public void Save()
    {
        // Whoever has left is told anew: the server keeps what was opened until he has seen it.
        if (Account != Journal.Account) return;
        _journal.Write(new LocalOrbData { PendingRequest = PendingRequest is null ? null : PendingRequest with { DeviceId = null }, RecruitmentQueue = RecruitmentQueue, ProcessedOperations = ProcessedOperations });
    }
}
