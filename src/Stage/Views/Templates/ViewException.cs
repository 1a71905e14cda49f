using System.Xml;

namespace Cowbell;

/// <summary>Says what is wrong in a template or the stylesheet, where, and what was probably meant.</summary>
public sealed class ViewException(IReadOnlyList<string> faults) : Exception(string.Join(Environment.NewLine, faults))
{
    public IReadOnlyList<string> Faults { get; } = faults;
}

/// <summary>A text, picture or sound that is named and isn't there. A page goes on with what stands in for it.</summary>
internal sealed class MissingException(string message, object standIn) : FormatException(message)
{
    public object StandIn { get; } = standIn;
}

/// <summary>Gathers faults, so that one look at a template tells all of them.</summary>
internal sealed class FaultList
{
    private readonly List<string> _faults = [];
    private bool _broken;

    public IReadOnlyList<string> All => _faults;

    /// <param name="bearable">The page can be shown all the same.</param>
    public void Add(string file, IXmlLineInfo at, string fault, bool bearable = false)
    {
        _broken |= !bearable;
        var line = $"{file}({at.LineNumber},{at.LinePosition}): {fault}";
        if (!_faults.Contains(line)) _faults.Add(line);
    }

    public void Throw()
    {
        if (_broken) throw new ViewException(_faults);
    }

    /// <summary>"; did you mean 'top'?", or nothing where nothing is near.</summary>
    public static string Guess(string wrong, IEnumerable<string> known)
    {
        var (nearest, distance) = ("", Math.Max(2, wrong.Length / 3) + 1);
        foreach (var name in known)
        {
            var steps = Distance(wrong.ToUpperInvariant(), name.ToUpperInvariant());
            if (steps < distance) (nearest, distance) = (name, steps);
        }
        return nearest.Length > 0 ? $"; did you mean '{nearest}'?" : "";
    }

    /// <summary>Letters to change, add, leave out or swap with their neighbour.</summary>
    private static int Distance(string a, string b)
    {
        var steps = new int[a.Length + 1, b.Length + 1];
        for (var i = 0; i <= a.Length; i++)
            for (var j = 0; j <= b.Length; j++)
            {
                if (i == 0 || j == 0) { steps[i, j] = i + j; continue; }
                steps[i, j] = Math.Min(Math.Min(steps[i - 1, j], steps[i, j - 1]) + 1, steps[i - 1, j - 1] + (a[i - 1] == b[j - 1] ? 0 : 1));
                if (i > 1 && j > 1 && a[i - 1] == b[j - 2] && a[i - 2] == b[j - 1]) steps[i, j] = Math.Min(steps[i, j], steps[i - 2, j - 2] + 1);
            }
        return steps[a.Length, b.Length];
    }
}
