using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Wire;
using Cowbell.Server.Players;

namespace Cowbell.Server.Calls;

/// <summary>The orbs. So far the free one charges; opening comes with its pages.</summary>
internal static class Orbs
{
    public static void AddTo(CallTable calls) => calls.Read(RemoteCalls.GetOrbState, (player, _) => State(player));

    public static OrbResponse State(Player player) => new()
    {
        DefinitionVersion = OrbDefinition.Instance.Version,
        Timed = TimedOrbDefinition.Instance.IsActive ? Timed(player) : null,
    };

    private static TimedOrbStatus Timed(Player player)
    {
        var definition = TimedOrbDefinition.Instance;
        var now = DateTimePro.UnixNow;
        var charges = (int)Math.Clamp((now - player.Record.TimedOrbSince) / definition.IntervalSeconds, 0, definition.MaxCharges);
        return new TimedOrbStatus
        {
            OrbId = definition.OrbId,
            Charges = charges,
            MaxCharges = definition.MaxCharges,
            IntervalSeconds = definition.IntervalSeconds,
            NextChargeAt = charges == definition.MaxCharges ? 0 : player.Record.TimedOrbSince + (charges + 1) * definition.IntervalSeconds,
            ServerTime = now,
        };
    }
}
