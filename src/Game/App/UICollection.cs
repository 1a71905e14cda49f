using System.Reflection;

namespace Cowbell.Game.App;

/// <summary>A page fills the screen, a popup lies over a page, a screen is a world of its own: the battle.</summary>
public enum ViewType { Page = 0, Popup = 1, Screen = 2 }

/// <summary>What a number opens: the class and template of this name.</summary>
public sealed record UIViewHolder(int ViewName, string Name, ViewType ViewType);

/// <summary>The table of all views. <see cref="UIViewName"/> fills it; trials add their own.</summary>
public sealed class UICollection
{
    private const int FirstPopup = 1001, FirstScreen = 2000;

    private readonly Dictionary<int, UIViewHolder> _views = [];

    public UICollection()
    {
        foreach (var field in typeof(UIViewName).GetFields(BindingFlags.Public | BindingFlags.Static))
        {
            var id = (int)field.GetRawConstantValue()!;
            if (id != UIViewName.None && !_views.TryAdd(id, new UIViewHolder(id, field.Name, TypeOf(id))))
                throw new InvalidOperationException($"`UIViewName` gives {_views[id].Name} and {field.Name} the same number, {id}.");
        }
    }

    public IReadOnlyCollection<UIViewHolder> UIViews => _views.Values;

    /// <summary>Of some pages there are two; which one is shown stands in `game_configs.json`.</summary>
    public UIViewHolder? FindUIView(int viewId)
    {
        if (!_views.TryGetValue(viewId, out var view)) return null;
        var chosen = Current.Find<Catalogue>()?.GameConfigs.ChosenPages.GetValueOrDefault(view.Name);
        return chosen is null ? view : view with { Name = chosen };
    }

    public void Add(UIViewHolder view) => _views[view.ViewName] = view;

    private static ViewType TypeOf(int id) => id >= FirstScreen ? ViewType.Screen : id >= FirstPopup ? ViewType.Popup : ViewType.Page;
}
