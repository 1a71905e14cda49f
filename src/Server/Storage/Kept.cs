using Cowbell.Rules.Json;
using Microsoft.Data.Sqlite;
using Newtonsoft.Json;

namespace Cowbell.Server.Storage;

/// <summary>Reads the records that rows hold as text. Disks forget, bits flip: whoever looks at many goes on without the one that is torn.</summary>
internal static class Kept
{
    /// <summary>Null for what can't be read.</summary>
    public static T? Read<T>(string text) where T : class
    {
        try
        {
            return Serialization.Deserialize<T>(text);
        }
        catch (Exception error) when (error is JsonException or FormatException or OverflowException or ArgumentException or InvalidCastException)
        {
            return null;
        }
    }

    /// <summary>How somebody looks in lists. Without his face he is still there, and is paid; he gets it back with the next change of his record, or at night.</summary>
    public static User ReadFace(SqliteDataReader row, int face, long holder) => Read<User>(row.GetString(face)) ?? new User { Id = Id(holder), DisplayName = "", Avatar = new() };

    public static string Id(long holder) => holder < 0 ? Residents.Id(holder) : PlayerStore.Id(holder);
}
