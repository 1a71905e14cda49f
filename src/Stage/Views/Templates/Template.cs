using System.Reflection;

namespace Cowbell;

/// <summary>A page or control, read and checked: makes living copies of itself.</summary>
internal sealed class Template(TemplateNode root, int count, IReadOnlyList<ViewPart> views, IReadOnlyList<string> missing)
{
    /// <summary>What it names and nobody has: texts, pictures, sounds.</summary>
    public IReadOnlyList<string> Missing => missing;

    /// <summary>Makes all objects and components, then binds the fields of each view in it, inner ones first.</summary>
    public SceneObject Make()
    {
        var things = new SceneObject[count];
        var made = root.Make(null, things);
        foreach (var view in views) view.Finish(things);
        return made;
    }
}

/// <summary>One object of a template with its components and what is written on them.</summary>
internal sealed record TemplateNode(int Number, string Name, Type[] Components)
{
    public List<Setting> Settings { get; } = [];

    public List<TemplateNode> Children { get; } = [];

    public SceneObject Make(SceneObject? parent, SceneObject[] things)
    {
        var thing = things[Number] = new SceneObject(Name, parent);
        foreach (var type in Components) thing.Add((Component)Activator.CreateInstance(type)!);
        foreach (var setting in Settings) setting.Apply(thing);
        foreach (var child in Children) child.Make(thing, things);
        return thing;
    }
}

/// <summary>A value for a member of an object (−1) or of one of its components.</summary>
internal readonly record struct Setting(int Target, Member Member, object? Value)
{
    public void Apply(SceneObject thing) => Member.Set(Target < 0 ? thing : thing.Components[Target], Value);
}

/// <summary>A view class within a template: its fields, and what was written on it, which is set when the fields stand.</summary>
internal sealed class ViewPart(int number, int component)
{
    private readonly List<(FieldInfo Field, int[] Numbers)> _fields = [];

    public List<Setting> Settings { get; } = [];

    public void Bind(FieldInfo field, int[] numbers) => _fields.Add((field, numbers));

    /// <summary>What an array or list holds; null for anything else.</summary>
    public static Type? ItemOf(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.IsGenericType && type.GetGenericTypeDefinition() is var kind && (kind == typeof(List<>) || kind == typeof(IReadOnlyList<>)) ? type.GetGenericArguments()[0]
        : null;

    public void Finish(SceneObject[] things)
    {
        var view = things[number].Components[component];
        foreach (var (field, numbers) in _fields) field.SetValue(view, Find(field.FieldType, numbers, things));
        foreach (var setting in Settings) setting.Apply(things[number]);
    }

    private static object? Find(Type type, int[] numbers, SceneObject[] things)
    {
        if (ItemOf(type) is not { } item) return Part(type, things[numbers[0]]);
        var all = Array.CreateInstance(item, numbers.Length);
        for (var i = 0; i < numbers.Length; i++) all.SetValue(Part(item, things[numbers[i]]), i);
        return type.IsInstanceOfType(all) ? all : Activator.CreateInstance(type, all);
    }

    private static object Part(Type type, SceneObject thing)
    {
        if (type == typeof(SceneObject)) return thing;
        foreach (var component in thing.Components)
            if (type.IsInstanceOfType(component)) return component;
        throw new InvalidOperationException($"'{thing.Name}' lost its {type.Name}.");
    }
}
