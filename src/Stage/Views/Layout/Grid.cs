/*
 * Gives all children cells of one shared size, filled row by row. Divide derives cell size,
 * columns and rows from the room and the children's own wishes. Measuring turns these into a
 * total, and placing divides again for the final room, so no result is kept between the two.
 */
using System.Numerics;

namespace Cowbell;

/// <summary>Children in equal cells, row by row from the upper right.</summary>
public sealed class Grid : Element
{
    /// <summary>How many stand beside each other; 0 for as many as there is room for.</summary>
    public int Columns { get; set; }

    /// <summary>Room between cells, sideways and down.</summary>
    public Vector2 Gap { get; set; }

    /// <summary>Begins at the upper left.</summary>
    public bool Mirror { get; set; }

    protected override Vector2 MeasureContent(Vector2 room)
    {
        var (cell, columns, rows) = Divide(room);
        return (cell + Gap) * new Vector2(columns, rows) - (rows > 0 ? Gap : Vector2.Zero);
    }

    protected override void PlaceContent(Vector2 room, Vector2 middle)
    {
        var (cell, columns, rows) = Divide(room);
        var total = (cell + Gap) * new Vector2(columns, rows) - Gap;
        var align = new Vector2(Align.X ?? (Mirror ? 0 : 1), Align.Y ?? 0);
        var corner = middle - room / 2 + (room - total) * align;
        var place = 0;
        foreach (var child in Flowing)
        {
            var (row, column) = Math.DivRem(place++, columns);
            // Counting runs from the left, so it is flipped: of 3 columns, the first child gets
            // column 2.
            if (!Mirror) column = columns - 1 - column;
            child.Place(corner + (cell + Gap) * new Vector2(column, row) + cell / 2, child.Measure(ShareOf(child, cell)));
        }
    }

    private (Vector2 Cell, int Columns, int Rows) Divide(Vector2 room)
    {
        var count = 0;
        var cell = Vector2.Zero;
        var shares = false;
        foreach (var child in Flowing)
        {
            count++;
            shares |= child.Width.Share > 0;
            cell = Vector2.Max(cell, child.Measure(new Vector2(float.NaN, float.NaN)));
        }
        // Columns need one gap fewer than their number, so the room is lent one: room 320, cell
        // 100, gap 10 gives 330.5 / 110, thus 3. An open width puts all in one row.
        var columns = Columns > 0 ? Columns
            : float.IsNaN(room.X) || cell.X <= 0 ? Math.Max(1, count)
            : Math.Max(1, (int)((room.X + Gap.X + 0.5f) / (cell.X + Gap.X)));
        // One child with a share of the width stretches every column.
        if (shares && !float.IsNaN(room.X)) cell.X = (room.X - Gap.X * (columns - 1)) / columns;
        return (cell, columns, (count + columns - 1) / columns);
    }
}
