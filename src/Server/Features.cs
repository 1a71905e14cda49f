using System.Reflection;

namespace Cowbell.Server;

/// <summary>Finds what features bring with them, so that nobody keeps a list of them.</summary>
internal static class Features
{
    /// <summary>Has each class that has a method `AddTo` for such a table add what is its own.</summary>
    public static void AddTo<T>(T table) where T : class
    {
        foreach (var feature in typeof(Features).Assembly.GetTypes())
            if (feature.GetMethod(nameof(AddTo), BindingFlags.Public | BindingFlags.Static | BindingFlags.DeclaredOnly, [typeof(T)]) is { } addTo)
                addTo.CreateDelegate<Action<T>>()(table);
    }
}
