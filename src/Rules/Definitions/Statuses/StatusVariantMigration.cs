/*
 * Maps a fixed-strength status to its full or minor kind by comparing its written values with
 * known strengths. Convert returns other statuses untouched, and an unmatched one together with an
 * error text. A full match is normalized in place, while ToMinor builds a new object, so callers
 * must go on with the returned status.
 */
using Cowbell.Rules.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Rules.Definitions.Statuses;

/// <summary>
/// Statuses of fixed strength once had free values. This finds the full or the minor kind that an old definition means,
/// and leaves alone, with a reason, what means neither.
/// </summary>
public static class StatusVariantMigration
{
    public static (StatusData Status, string? Error) Convert(StatusData source)
    {
        if (source is not StatusFixedData status) return (source, null);
        if (status is StatusOffenseUp { FocusIncrease: 50, DamageIncrease: 80 or 100 } tooStrong)
        {
            tooStrong.Parameters = (50, 50);
            tooStrong.NormalizeFixedValue();
        }

        // Speed statuses skip the comparison below: whatever value they carry is normalized, with
        // no error.
        if (status.Type is StatusType.SpeedUp or StatusType.SpeedDown)
        {
            status.NormalizeFixedValue();
            return (status, null);
        }

        // A single value is doubled to fit the same test as a pair: 5 on Regeneration becomes (5,
        // 5) and turns minor, whereas a pair of (25, 50) is no minor.
        var written = status is StatusPairData pair ? pair.Parameters : (status.Value, status.Value);
        var (minor, minorLevel) = status.Type switch
        {
            StatusType.OffenseUp => (StatusType.MinorOffenseUp, 25),
            StatusType.OffenseDown => (StatusType.MinorOffenseDown, 25),
            StatusType.DefenseDown => (StatusType.MinorDefenseDown, 25),
            StatusType.DefenseUp => (StatusType.MinorDefenseUp, 25),
            StatusType.Regeneration => (StatusType.MinorRegeneration, 5),
            _ => (StatusType.None, 0),
        };
        if (minor != StatusType.None && written == (minorLevel, minorLevel)) return (ToMinor(status, minor), null);
        if (written == (status.FixedValue, status.FixedValue))
        {
            status.NormalizeFixedValue();
            return (status, null);
        }

        return (status, $"{status.Type}: {status.GetMigrationError()}. Preserved without choosing a variant.");
    }

    private static StatusFixedData ToMinor(StatusFixedData source, StatusType minor)
    {
        var status = (StatusFixedData)minor.ToStatusData();
        // Populating overwrites the new status with the source's serialized members, so
        // normalizing must come after it.
        Serialization.Populate(JObject.FromObject(source, Serialization.Serializer), status);
        status.NormalizeFixedValue();
        return status;
    }
}
