using SkiaSharp;

namespace Cowbell;

/// <summary>One line: its place in the text's box, and its letters.</summary>
readonly record struct TextLine(float Top, float Height, float Baseline, int First, int Count);

/// <summary>Where one letter begins and ends, in reading direction.</summary>
struct TextStep
{
    public char Letter;
    public int Source, Line;
    public float Lead, Trail;

    public readonly bool IsEmpty => Lead == Trail;
}

// Carets and selection. Places are counted as in the string that was set, boxes from the text's upper left corner.
public sealed partial class TypesetText
{
    private readonly TextStep[] _steps;

    /// <summary>The caret, a box without width: beside the letter before it, where typing goes on.</summary>
    public SKRect CaretAt(int place)
    {
        int before = -1, after = -1;
        for (var i = 0; i < _steps.Length; i++)
        {
            if (_steps[i].Source < 0) continue;
            if (_steps[i].Source < place) before = i;
            else if (after < 0) after = i;
        }
        var followsOn = before >= 0 && (after < 0 || _steps[after].Line == _steps[before].Line);
        var step = _steps[followsOn ? before : after];
        var x = followsOn ? step.Trail : step.Lead;
        return new SKRect(x, _lines[step.Line].Top, x, _lines[step.Line].Top + _lines[step.Line].Height);
    }

    /// <summary>The caret's place nearest to a point.</summary>
    public int PlaceAt(float x, float y)
    {
        var line = 0;
        while (line < _lines.Length - 1 && y >= _lines[line].Top + _lines[line].Height) line++;
        var (first, end) = (_lines[line].First, _lines[line].First + _lines[line].Count);
        // The space at which a line wraps belongs to no place that one could point at.
        if (line < _lines.Length - 1) while (end > first + 1 && char.IsWhiteSpace(_steps[end - 1].Letter)) end--;

        var place = _steps[first].Source;
        var nearest = float.PositiveInfinity;
        for (var i = first; i < end; i++)
        {
            if (_steps[i].Source < 0 || (_steps[i].IsEmpty && i > first)) continue;
            Try(_steps[i].Lead, _steps[i].Source);
            Try(_steps[i].Trail, After(i));
        }
        return place;

        void Try(float edge, int candidate)
        {
            if (Math.Abs(edge - x) >= nearest) return;
            (nearest, place) = (Math.Abs(edge - x), candidate);
        }

        // Marks and half-spaces stay with their letter.
        int After(int i)
        {
            var source = _steps[i].Source + 1;
            while (++i < end && (_steps[i].IsEmpty || _steps[i].Source < 0)) source = Math.Max(source, _steps[i].Source + 1);
            return source;
        }
    }

    /// <summary>The boxes that mark a selection; more than one a line where directions change.</summary>
    public IReadOnlyList<SKRect> Selection(int from, int to)
    {
        if (from >= to) return [];
        var boxes = new List<SKRect>();
        foreach (var step in _steps.Where(x => x.Source >= from && x.Source < to && !x.IsEmpty).OrderBy(x => x.Line).ThenBy(x => Math.Min(x.Lead, x.Trail)))
        {
            var line = _lines[step.Line];
            var box = new SKRect(Math.Min(step.Lead, step.Trail), line.Top, Math.Max(step.Lead, step.Trail), line.Top + line.Height);
            if (boxes.Count > 0 && boxes[^1].Top == box.Top && box.Left <= boxes[^1].Right + 0.1f) boxes[^1] = SKRect.Union(boxes[^1], box);
            else boxes.Add(box);
        }
        return boxes;
    }
}
