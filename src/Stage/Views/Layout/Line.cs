using System.Numerics;

namespace Cowbell;

/// <summary>Children beside each other, the first at the right.</summary>
public sealed class Row : Line
{
    /// <summary>Begins at the left: the opponent's side.</summary>
    public bool Mirror { get; set; }

    private protected override int Along => 0;

    private protected override bool Backwards => !Mirror;

    private protected override Vector2 Usual => new(Mirror ? 0 : 1, 0.5f);
}

/// <summary>Children below each other, flush right.</summary>
public sealed class Column : Line
{
    private protected override int Along => 1;

    private protected override bool Backwards => false;

    private protected override Vector2 Usual => new(1, 0);
}

/// <summary>Children one after the other with even gaps.</summary>
public abstract class Line : Element
{
    public float Gap { get; set; }

    /// <summary>0 for sideways, 1 for down.</summary>
    private protected abstract int Along { get; }

    /// <summary>Whether the first child stands at the far end.</summary>
    private protected abstract bool Backwards { get; }

    /// <summary>Where the children stand when nobody says it.</summary>
    private protected abstract Vector2 Usual { get; }

    protected override Vector2 MeasureContent(Vector2 room) => Divide(room);

    protected override void PlaceContent(Vector2 room, Vector2 middle)
    {
        var total = Divide(room);
        int along = Along, across = 1 - along;
        var align = new Vector2(Align.X ?? Usual.X, Align.Y ?? Usual.Y);
        var begin = middle[along] - room[along] / 2 + (room[along] - total[along]) * align[along];
        var at = Backwards ? begin + total[along] : begin;
        foreach (var child in Flowing)
        {
            var size = child.Wanted;
            var place = Vector2.Zero;
            place[along] = Backwards ? at - size[along] / 2 : at + size[along] / 2;
            place[across] = middle[across] + (room[across] - size[across]) * (align[across] - 0.5f);
            child.Place(place, size);
            if (size[along] > 0) at += (size[along] + Gap) * (Backwards ? -1 : 1);
        }
    }

    /// <summary>Decides how large everybody is: first those who know it, then those who share the rest. Returns the size of all together.</summary>
    private Vector2 Divide(Vector2 room)
    {
        int along = Along, across = 1 - along;
        float taken = 0, widest = 0, shares = 0;
        var count = 0;
        foreach (var child in Flowing)
        {
            var share = PartOf(child);
            if (share > 0 && !float.IsNaN(room[along])) { shares += share; count++; continue; }
            var given = ShareOf(child, room);
            given[along] = float.NaN;
            child.Wanted = child.Measure(given);
            // What is as large as nothing, such as an empty text, has no gap either.
            if (child.Wanted[along] > 0) count++;
            taken += child.Wanted[along];
            widest = Math.Max(widest, child.Wanted[across]);
        }
        taken += Gap * Math.Max(0, count - 1);
        if (shares > 0)
        {
            var rest = Math.Max(0, room[along] - taken);
            foreach (var child in Flowing)
            {
                var share = PartOf(child);
                if (share <= 0) continue;
                var given = ShareOf(child, room);
                given[along] = rest * share / shares;
                child.Wanted = child.Measure(given);
                widest = Math.Max(widest, child.Wanted[across]);
            }
            taken += rest;
        }
        var total = Vector2.Zero;
        total[along] = taken;
        total[across] = widest;
        return total;
    }

    private float PartOf(Element child) => (Along == 0 ? child.Width : child.Height).Share;
}
