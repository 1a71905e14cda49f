using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// Draws a stage: every branch with an order of its own is a group, the groups are sorted, and within a group parents come
/// before their children and elder children before younger.
/// </summary>
internal sealed class Painter
{
    /// <summary>So many drawings are worth telling the graphics card about.</summary>
    private const int Portion = 200;

    private readonly DrawGroups _groups = new();
    private readonly Sheet _sheet = new();
    private int _drawn;

    /// <param name="traces">Who keeps account of what is drawn, if somebody does.</param>
    /// <param name="handOver">Lets whoever makes the pixels begin with what was drawn so far, while the rest is still being drawn.</param>
    /// <param name="forget">Called when all that was drawn so far is hidden.</param>
    public void Paint(SceneObject root, SKCanvas canvas, Traces? traces = null, Action? handOver = null, Action? forget = null)
    {
        (_sheet.Canvas ??= new Paper(canvas)).Use(canvas, traces);
        _sheet.Canvas.ForgetBy(forget);
        var clean = canvas.Save();
        // The first group is the ground on which all others stand: few drawings, but much work.
        _drawn = Portion;
        foreach (var group in _groups.Of(root))
        {
            _drawn += Paint(_sheet, group.Branch, group.Matrix, group.Alpha);
            if (_drawn < Portion) continue;
            handOver?.Invoke();
            _drawn = 0;
        }
        _sheet.Canvas.RestoreToCount(clean);
    }

    /// <summary>What comes next in this frame is drawn on another canvas.</summary>
    public void GoOn(SKCanvas canvas) => _sheet.Canvas.Use(canvas, _sheet.Canvas.Traces);

    /// <inheritdoc cref="Paper.Wipe"/>
    public void Wipe() => _sheet.Canvas.Wipe();

    /// <summary>Draws a branch, but for those in it that have an order of their own.</summary>
    /// <returns>How many drawings that took.</returns>
    internal static int Paint(Sheet sheet, SceneObject thing, Matrix3x2 above, float alpha)
    {
        alpha *= thing.Opacity;
        if (!thing.Active || thing.Unseen || alpha <= 0) return 0;
        var drawn = 0;
        var matrix = thing.Local * above;

        var components = thing.Components;
        for (var i = 0; i < components.Count; i++)
            if (components[i].Draws) drawn += Draw(sheet, components[i], matrix, alpha, over: false);
        var children = thing.Children;
        for (var i = 0; i < children.Count; i++)
            if (children[i].DrawOrder is null) drawn += Paint(sheet, children[i], matrix, alpha);
        for (var i = components.Count - 1; i >= 0; i--)
            if (components[i].Draws) drawn += Draw(sheet, components[i], matrix, alpha, over: true);
        return drawn;
    }

    private static int Draw(Sheet sheet, Component component, Matrix3x2 matrix, float alpha, bool over)
    {
        sheet.Canvas.Traces?.Turn(component);
        sheet.MoveTo(matrix);
        sheet.Alpha = alpha;
        try
        {
            if (over) component.DrawOverOn(sheet);
            else component.DrawOn(sheet);
        }
        catch (Exception error)
        {
            // What can't draw itself leaves a hole; the picture goes on.
            component.Fail(FrameStage.Draw, error);
        }
        return 1;
    }
}
