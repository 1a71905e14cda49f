using System.Globalization;
using System.Reflection;

namespace Cowbell.Rules.Core;

/// <summary>One thing that is known about a member of an enumeration.</summary>
public sealed record MetaData(string Key, object? Value);

/// <summary>What is known about a member of an enumeration, by key.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class MetadataAttribute : Attribute
{
    private readonly List<MetaData> _metaList = [];

    public string Name
    {
        get => GetMeta<string>(nameof(Name));
        set => _metaList.Add(new MetaData(nameof(Name), value));
    }

    public string Description
    {
        get => GetMeta<string>(nameof(Description));
        set => _metaList.Add(new MetaData(nameof(Description), value));
    }

    /// <summary>The first entry of a key; its absence is an error.</summary>
    public T GetMeta<T>(string key)
    {
        var value = _metaList.First(meta => meta.Key == key).Value;
        if (typeof(T) == typeof(string)) return (T)value!;
        var text = Convert.ToString(value, CultureInfo.InvariantCulture)!;
        object parsed = default(T) switch
        {
            double => double.Parse(text, CultureInfo.InvariantCulture),
            int => int.Parse(text, CultureInfo.InvariantCulture),
            uint => uint.Parse(text, CultureInfo.InvariantCulture),
            byte => byte.Parse(text, CultureInfo.InvariantCulture),
            bool => bool.Parse(text),
            TimeSpan => TimeSpan.Parse(text, CultureInfo.InvariantCulture),
            _ => throw new NotSupportedException("Type not supported"),
        };
        return (T)parsed;
    }
}

public static class MetadataExtension
{
    /// <summary>What is known about a member; one that says nothing is at least called by its name.</summary>
    public static MetadataAttribute GetMetadata(this Enum? value)
    {
        if (value is null)
        {
            LogManager.LogError("Enum value is null, it should not be null in GetMetaData");
            return new MetadataAttribute { Name = "" };
        }

        var name = value.ToString();
        if (value.GetType().GetField(name)?.GetCustomAttribute<MetadataAttribute>() is { } found) return found;
        LogManager.LogError("Cant find MetadataAttribute for enum value: " + name);
        return new MetadataAttribute { Name = name };
    }
}
