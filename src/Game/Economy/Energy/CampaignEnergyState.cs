using System.Globalization;

namespace Cowbell.Game.Economy.Energy;

/// <summary>The newest that the server has said about energy and levels, and by how much its clock differs. Times given are the engine's, since its start.</summary>
public sealed class CampaignEnergyState
{
    private readonly Dictionary<string, CampaignEnergyNodeStatus> _nodes = [];
    private double? _serverOffsetSeconds;

    public CampaignEnergyStatus? Status { get; private set; }

    public bool IsEnabled => Status is { Enabled: true };

    /// <summary>In Unix seconds; 0 before the server has said anything.</summary>
    public long GetServerNow(double localNowSeconds) => _serverOffsetSeconds is { } offset ? (long)(localNowSeconds + offset) : 0;

    public CampaignEnergyNodeStatus? GetNode(string? campaign, int level) => IsEnabled ? _nodes.GetValueOrDefault(GetNodeKey(campaign, level)) : null;

    /// <summary>Takes a status over, unless a newer one is known.</summary>
    public bool TryApply(CampaignEnergyStatus? status, double localNowSeconds)
    {
        if (!IsNewer(status, Status)) return false;
        Status = status;
        _serverOffsetSeconds = status!.ServerTS - localNowSeconds;
        if (!status.Enabled) _nodes.Clear();
        ApplyNodes(status.Nodes);
        return true;
    }

    public void ApplyNodes(IEnumerable<CampaignEnergyNodeStatus>? nodes)
    {
        foreach (var node in nodes ?? []) ApplyNode(node);
    }

    public void ApplyNode(CampaignEnergyNodeStatus? node)
    {
        if (!string.IsNullOrEmpty(node?.Campaign)) _nodes[GetNodeKey(node.Campaign, node.Level)] = node;
    }

    public void UseAttempt(string? campaign, int level)
    {
        if (GetNode(campaign, level) is { Remaining: > 0 } node) ApplyNode(node with { Remaining = node.Remaining - 1 });
    }

    public void Clear()
    {
        _nodes.Clear();
        (Status, _serverOffsetSeconds) = (null, null);
    }

    /// <summary>Replies overtake each other. Of two made under the same rules the higher state counts.</summary>
    public static bool IsNewer(CampaignEnergyStatus? incoming, CampaignEnergyStatus? cached)
    {
        if (incoming is null || cached is null) return incoming is not null;
        return incoming.DefinitionVersion != cached.DefinitionVersion || !incoming.Enabled || !cached.Enabled || incoming.StateVersion >= cached.StateVersion;
    }

    public static string GetNodeKey(string? campaign, int level) => string.Create(CultureInfo.InvariantCulture, $"{campaign}/{level}");
}
