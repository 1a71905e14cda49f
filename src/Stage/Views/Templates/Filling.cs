namespace Cowbell;

/// <summary>Fills rows, columns and grids with one view for each thing.</summary>
public static class Filling
{
    /// <summary>Shows each thing as a view of a class. Views that are there already are used again, what is left over is hidden.</summary>
    public static void Fill<T, TItem>(this Element container, IEnumerable<TItem> things, Action<T, TItem> set) where T : Component
    {
        var views = new List<T>();
        foreach (var child in container.Object.Children)
            if (child.Get<T>() is { } view) views.Add(view);

        var count = 0;
        foreach (var thing in things)
        {
            if (count == views.Count) views.Add(container.Stage.Views.Make<T>(container.Object, made => set(made, thing)));
            else
            {
                set(views[count], thing);
                views[count].Object.Shown = true;
            }
            count++;
        }
        for (; count < views.Count; count++) views[count].Object.Shown = false;
    }
}
