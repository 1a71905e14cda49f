namespace Cowbell.Workshop;

/// <summary>The workshop's own pages and controls, which players never get.</summary>
internal static class WorkshopViews
{
    /// <summary>A game that is installed brings only its own: then these come again.</summary>
    public static void AddTo(Stage stage) => stage.Views.Add(Path.Combine(AppContext.BaseDirectory, "Views"), typeof(WorkshopViews).Assembly);
}
