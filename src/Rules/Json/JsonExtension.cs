using System.Diagnostics.CodeAnalysis;
using Newtonsoft.Json;

namespace Cowbell.Rules.Json;

/// <summary>Deep copies of records.</summary>
public static class JsonExtension
{
    /// <summary>A copy that shares nothing with its source: written as JSON and read back.</summary>
    [return: NotNullIfNotNull(nameof(source))]
    public static T? CloneJson<T>(this T? source) where T : class =>
        source is null ? null : JsonConvert.DeserializeObject<T>(JsonConvert.SerializeObject(source, Serialization.Settings), Serialization.Settings)!;
}
