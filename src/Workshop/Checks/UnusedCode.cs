using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;
using System.Runtime.Serialization;

namespace Cowbell.Workshop.Checks;

/// <summary>
/// Follows compiled code from a program's `Main` through every call, and so knows what nobody uses. What the framework, the reader of
/// JSON or a search among all classes calls isn't named anywhere: it sets out from there as well. Whatever else shall stay says why:
/// <code>[Kept("Templates ask for it by its name.")]</code>
/// </summary>
public sealed class UnusedCode
{
    private readonly HashSet<Assembly> _ours;
    private readonly List<Type> _types;
    private readonly HashSet<MethodId> _reached = [];
    private readonly Queue<MethodBase> _open = [];

    /// <summary>Who may answer when a method is called: those that override it, or carry out what an interface asks.</summary>
    private readonly Dictionary<MethodId, List<MethodBase>> _answering = [];

    /// <summary>A method as it was written, whatever types it is used with.</summary>
    private readonly record struct MethodId(Module Module, int Token)
    {
        public static MethodId Of(MethodBase method) => new(method.Module, method.MetadataToken);
    }

    /// <param name="ours">The program and its libraries, as far as we write them.</param>
    public UnusedCode(MethodInfo main, IEnumerable<Assembly> ours)
    {
        _ours = [.. ours];
        _types = [.. _ours.SelectMany(static assembly => assembly.GetTypes())];
        foreach (var type in _types.Where(static type => !type.IsInterface)) FindAnswering(type);
        FollowAll(_types.SelectMany(CodeReader.MethodsOf).Where(IsFound).Prepend(main));
        var kept = _types.SelectMany(CodeReader.MethodsOf).Where(IsKept).ToLookup(static method => (method.DeclaringType!, NameOf(method)));
        UsedAfterAll = [.. kept.Where(alike => !IsKept(alike.Key.Item1, null) && alike.All(method => _reached.Contains(MethodId.Of(method)))).Select(static alike => alike.First())];
        FollowAll(kept.SelectMany(static alike => alike));
    }

    /// <summary>Members with a reason to stay although nobody uses them, that are used.</summary>
    public IReadOnlyList<MethodBase> UsedAfterAll { get; }

    /// <summary>What somebody wrote and nobody calls; of a property, what reads it.</summary>
    public IEnumerable<MethodInfo> Methods =>
        from type in _types
        where !IsMadeByCompiler(type) && !type.IsSubclassOf(typeof(Delegate))
        from method in type.GetMethods(CodeReader.Everything)
        where !method.IsAbstract && !IsMadeByCompiler(method) && !_reached.Contains(MethodId.Of(method)) && (!method.IsSpecialName || IsReader(method))
        select method;

    private void FollowAll(IEnumerable<MethodBase> from)
    {
        foreach (var method in from) Reach(method);
        while (_open.TryDequeue(out var method)) Follow(method);
    }

    private void Reach(MethodBase method)
    {
        if (_ours.Contains(method.Module.Assembly) && !method.DeclaringType!.IsArray && _reached.Add(MethodId.Of(method)))
            _open.Enqueue(method.Module.ResolveMethod(method.MetadataToken)!);
    }

    private void Follow(MethodBase method)
    {
        foreach (var answering in _answering.GetValueOrDefault(MethodId.Of(method)) ?? []) Reach(answering);
        // A record that compares or prints itself makes no use of what it holds.
        if (IsMadeByCompiler(method) && !IsMadeByCompiler(method.DeclaringType!) && !method.Name.Contains('<', StringComparison.Ordinal)) return;
        // What waits or yields has its code in a class of its own.
        if (method.GetCustomAttribute<StateMachineAttribute>() is { } machine)
            foreach (var part in CodeReader.MethodsOf(machine.StateMachineType)) Reach(part);
        foreach (var step in CodeReader.Read(method))
            if (step.Kind == OperandType.InlineMethod) Reach(CodeReader.FindCalled(method, step.Number));
    }

    private void FindAnswering(Type type)
    {
        foreach (var method in type.GetMethods(CodeReader.Everything))
            if (method.GetBaseDefinition() is var first && first != method) Add(first, method);
        foreach (var map in type.GetInterfaces().Select(type.GetInterfaceMap))
            foreach (var (asked, answering) in map.InterfaceMethods.Zip(map.TargetMethods))
                if (answering is not null) Add(asked, answering);

        void Add(MethodInfo asked, MethodInfo answering)
        {
            if (_ours.Contains(asked.Module.Assembly))
            {
                if (!_answering.TryGetValue(MethodId.Of(asked), out var all)) _answering[MethodId.Of(asked)] = all = [];
                all.Add(answering);
            }
            else if (!IsMadeByCompiler(type)) Reach(answering);
        }
    }

    /// <summary>Whether it is called without being named: by templates and JSON, which make and fill things, or by the server's tables.</summary>
    private static bool IsFound(MethodBase method) =>
        method is ConstructorInfo && !IsMadeByCompiler(method.DeclaringType!) && (method.IsStatic || method.GetParameters().Length == 0)
        || method.IsSpecialName && method.Name.StartsWith("set_", StringComparison.Ordinal)
        || method.IsDefined(typeof(OnSerializingAttribute)) || method.IsDefined(typeof(OnDeserializedAttribute))
        || method.Name.StartsWith("ShouldSerialize", StringComparison.Ordinal)
        || method is { Name: "AddTo", IsStatic: true };

    private static bool IsKept(MethodBase method) =>
        IsKept(method, null) || IsKept(method.DeclaringType!, NameOf(method))
        || method.IsSpecialName && method.DeclaringType!.GetProperties(CodeReader.Everything).Any(property => property.GetMethod == method && IsKept(property, null));

    /// <summary>As it was written: a property's readers and writers are called like it.</summary>
    private static string NameOf(MethodBase method) =>
        method.IsSpecialName && method.Name.IndexOf('_', StringComparison.Ordinal) is > 0 and var end ? method.Name[(end + 1)..] : method.Name;

    /// <param name="part">Of a type, the member in question.</param>
    internal static bool IsKept(MemberInfo member, string? part) => member.CustomAttributes.Any(kept =>
        kept.AttributeType.FullName == typeof(KeptAttribute).FullName
        && kept.ConstructorArguments[1].Value is IReadOnlyCollection<CustomAttributeTypedArgument> members
        && (members.Count == 0 || members.Any(named => (string?)named.Value == part)));

    private static bool IsReader(MethodInfo method) => method.Name.StartsWith("get_", StringComparison.Ordinal) && method.Name != "get_EqualityContract";

    private static bool IsMadeByCompiler(MemberInfo member) =>
        member.Name.Contains('<', StringComparison.Ordinal) || member.IsDefined(typeof(CompilerGeneratedAttribute)) && member is not MethodInfo { IsSpecialName: true }
        || member is Type { DeclaringType: { } outer } && IsMadeByCompiler(outer);
}
