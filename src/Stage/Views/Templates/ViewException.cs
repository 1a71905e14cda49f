using System.Xml;

namespace Cowbell;

/// <summary>Says what is wrong in a template or the stylesheet, where, and what was probably meant.</summary>
public sealed class ViewException(IReadOnlyList<string> faults) : Exception(string.Join(Environment.NewLine, faults))
{
    public IReadOnlyList<string> Faults { get; } = faults;
}

/// <summary>Gathers faults, so that one look at a template tells all of them.</summary>
internal sealed class FaultList
{
    private readonly List<string> faults = [];

    public IReadOnlyList<string> All => faults;

    public void Add(string file, IXmlLineInfo at, string fault)
    {
        var line = $"{file}({at.LineNumber},{at.LinePosition}): {fault}";
        if (!faults.Contains(line)) faults.Add(line);
    }

    public void Throw()
    {
        if (faults.Count > 0) throw new ViewException(faults);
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

    private static int Distance(string a, string b)
    {
        var row = Enumerable.Range(0, b.Length + 1).ToArray();
        for (var i = 1; i <= a.Length; i++)
        {
            var corner = row[0]++;
            for (var j = 1; j <= b.Length; j++)
                (corner, row[j]) = (row[j], Math.Min(Math.Min(row[j], row[j - 1]) + 1, corner + (a[i - 1] == b[j - 1] ? 0 : 1)));
        }
        return row[^1];
    }
}
