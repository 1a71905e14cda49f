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

    private readonly Dictionary<int, UIViewHolder> _views = (
        from field in typeof(UIViewName).GetFields(BindingFlags.Public | BindingFlags.Static)
        let id = (int)field.GetRawConstantValue()!
        where id != UIViewName.None
        select new UIViewHolder(id, field.Name, id >= FirstScreen ? ViewType.Screen : id >= FirstPopup ? ViewType.Popup : ViewType.Page))
        .GroupBy(view => view.ViewName).ToDictionary(
            same => same.Key, same => same.Count() == 1 ? same.First() : throw new InvalidOperationException($"In `UIViewName` the number {same.Key} belongs to {string.Join(" and ", same.Select(view => view.Name))}."));

    public IReadOnlyCollection<UIViewHolder> UIViews => _views.Values;

    /// <summary>Of some pages there are two; which one is shown stands in `game_configs.json`.</summary>
    public UIViewHolder? FindUIView(int viewId) =>
        _views.GetValueOrDefault(viewId) is { } view && Current.Find<Catalogue>()?.GameConfigs.ChosenPages.GetValueOrDefault(view.Name) is { } chosen ? view with { Name = chosen } : _views.GetValueOrDefault(viewId);

    public void Add(UIViewHolder view) => _views[view.ViewName] = view;
}
