using System.Globalization;
using System.Numerics;
using Cowbell.Game.Tutorial.Highlight;

namespace Cowbell.Game.Pages.Parts;

/// <summary>A red star on something that waits for the player: with how many things it has, or just there. While a lesson keeps him from there, it calls nobody.</summary>
public sealed class NotifBadge : Component
{
    private const double FadeTime = 0.2;
    private const int MostCounted = 999, TwoDigits = 99;
    private const float WideSize = 66, WidestSize = 74, Inside = 13, Quiet = 0.6f;

    private float _usualSize;

    /// <param name="isQuiet">Where many stand side by side, what only invites is a small star without a word.</param>
    public void Show(Badge badge, bool isQuiet = false)
    {
        isQuiet &= !badge.IsPrize;
        Object.Scale = new Vector2(isQuiet ? Quiet : 1);
        Object.Shown = badge.IsShown;
        var label = Object.Get<Label>()!;
        // What can be taken is green everywhere.
        label.Tone = Stage.Views.Style.Tones[badge.IsPrize ? "leaf" : "red"];
        var size = Math.Max(_usualSize, isQuiet ? 0 : badge.Count switch { > MostCounted => WidestSize, > TwoDigits => WideSize, _ => 0 });
        label.Width = label.Height = size;
        label.Pad = badge.Count > TwoDigits ? new Edges(0, Inside, 0, Inside) : default;
        // It grows away from what it marks: a name or a price stands right beside it.
        var more = size - _usualSize;
        (label.X, label.Y) = (label.Left is null ? more : -more, label.Top is null ? more : -more);
        label.Text = isQuiet ? "" : badge.Count switch
        {
            null => "!",
            > MostCounted => $"{MostCounted}+",
            { } count => count.ToString(CultureInfo.InvariantCulture),
        };
    }

    protected override void Created() => _usualSize = Object.Get<Label>()!.Width.Units ?? WideSize;

    protected override void Update()
    {
        var seen = HighlightController.TryGetInstance?.Bars(Object) == true ? 0 : 1;
        if (Object.Opacity != seen) Object.Opacity = Math.Clamp(Object.Opacity + (seen > 0 ? 1 : -1) * (float)(Clock.Frame.Step / FadeTime), 0, 1);
    }
}
