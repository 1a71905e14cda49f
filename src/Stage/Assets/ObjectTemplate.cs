namespace Cowbell;

/// <summary>A view that is known by its address, `views/HomePage`, and can be made any number of times.</summary>
public sealed class ObjectTemplate
{
    private readonly Views _views;

    /// <exception cref="ViewException">There is no such view, or it has faults.</exception>
    public ObjectTemplate(Views views, string address)
    {
        _views = views;
        Name = address[(address.LastIndexOf('/') + 1)..];
        Model = views.MakeApart(Name);
    }

    public string Name { get; }

    /// <summary>One that was made but never put into a scene: it tells what all others are like.</summary>
    public SceneObject Model { get; }

    /// <summary>Makes a living one.</summary>
    /// <param name="setUp">Called before it is switched on.</param>
    public SceneObject Make(SceneObject parent, Action<SceneObject>? setUp = null) => _views.Make(Name, parent, setUp);
}
