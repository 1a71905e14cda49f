/*
 * Finds by reflection which public members of a class a template can set, under the names that
 * templates use, and writes values to them. Find and NamesOf both read a table that Of builds for
 * a type on first use and then keeps in a static cache; Set writes through the member that was
 * found.
 */
using System.Collections.Concurrent;
using System.Reflection;
using System.Text.RegularExpressions;

namespace Cowbell;

/// <summary>
/// What a template may write on an object of a class: its public properties and fields, `line-height` for `LineHeight`, `on` for `IsOn`.
/// </summary>
internal sealed partial class Member
{
    private static readonly ConcurrentDictionary<Type, Dictionary<string, Member>> _known = new();

    private readonly MemberInfo _info;

    private Member(MemberInfo info) => _info = info;

    public Type Type => _info is PropertyInfo property ? property.PropertyType : ((FieldInfo)_info).FieldType;

    public static Member? Find(Type type, string name) => Of(type).GetValueOrDefault(name);

    public static IEnumerable<string> NamesOf(Type type) => Of(type).Keys;

    public void Set(object target, object? value)
    {
        if (_info is PropertyInfo property) property.SetValue(target, value);
        else ((FieldInfo)_info).SetValue(target, value);
    }

    private static Dictionary<string, Member> Of(Type type) => _known.GetOrAdd(type, static type =>
    {
        var members = new Dictionary<string, Member>();
        // Goes from the class towards its bases and stops before Component, whose own members stay
        // out. TryAdd keeps the first find, so a member declared again in a derived class hides
        // the one of its base.
        for (var level = type; level != null && level != typeof(Component) && level != typeof(object); level = level.BaseType)
            foreach (var member in level.GetMembers(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly))
                if (member is PropertyInfo { SetMethod.IsPublic: true } || member is FieldInfo { IsInitOnly: false })
                    members.TryAdd(Written(member.Name), new Member(member));
        return members;
    });

    internal static string Written(string name)
    {
        // `IsOn` becomes `On` and then `on`; `Island` stays whole, as no capital follows its `Is`.
        if (name.StartsWith("Is", StringComparison.Ordinal) && name.Length > 2 && char.IsUpper(name[2])) name = name[2..];
        return WordStart().Replace(name, "-$0").ToLowerInvariant();
    }

    [GeneratedRegex("(?<=[a-z0-9])[A-Z]")]
    private static partial Regex WordStart();
}
