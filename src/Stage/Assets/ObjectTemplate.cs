using System.Runtime.CompilerServices;

namespace Cowbell;

/// <summary>A view that is known by its address, `views/HomePage`, and can be made any number of times.</summary>
public sealed class ObjectTemplate
{
    private static readonly ConditionalWeakTable<SceneObject, ObjectTemplate> _origins = [];

    private readonly Views _views;

    /// <exception cref="ViewException">There is no such view, or it has faults.</exception>
    public ObjectTemplate(Views views, string address)
    {
        _views = views;
        Name = address[(address.LastIndexOf('/') + 1)..];
        Model = views.MakeApart(Name);
        _origins.Add(Model, this);
    }

    public string Name { get; }

    /// <summary>One that was made but never put into a scene: it tells what all others are like.</summary>
    public SceneObject Model { get; }

    /// <summary>Makes a living one.</summary>
    /// <param name="setUp">Called before it is switched on.</param>
    public SceneObject Make(SceneObject parent, Action<SceneObject>? setUp = null) => _views.Make(Name, parent, setUp);

    /// <summary>Makes a living one and gives the component of which the model's is an example.</summary>
    public static T Make<T>(T example, SceneObject parent, Action<T>? setUp = null) where T : Component =>
        (_origins.TryGetValue(example.Object, out var template) ? template : throw new ArgumentException($"This {typeof(T).Name} belongs to no template."))
            .Make(parent, setUp is null ? null : thing => setUp(thing.Get<T>()!)).Get<T>()!;
}
