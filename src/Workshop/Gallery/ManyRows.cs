/*
 * Fills a scroll list with Count rows whenever it is enabled; a row works out its rank, name and
 * points from its index alone.
 */
using System.Globalization;

namespace Cowbell.Workshop.Gallery;

/// <summary>A list of five hundred, of which only those in sight exist.</summary>
public sealed class ManyRows : Component
{
    public const int Count = 500;

    private ScrollList _list = null!;

    public ScrollList List => _list;

    protected override void Enabled() => _list.Fill<ManyRow>(Count, static (row, index) => row.Show(index));
}

/// <summary>One of many.</summary>
public sealed class ManyRow : Component
{
    private static readonly string[] _names = ["چوپان دشت", "آقا رضا", "گاو صندوق", "بزن‌بهادر", "کدخدا", "ننه مرغ"];

    private Label _rank = null!, _name = null!, _points = null!;

    public void Show(int index)
    {
        _rank.Text = (index + 1).ToString(CultureInfo.InvariantCulture);
        _name.Text = _names[index % _names.Length];
        // Falls by 137 a row and stays positive: the last index, 499, gives 90,000 - 68,363 =
        // 21,637.
        _points.Text = (90_000 - index * 137).ToString("N0", CultureInfo.InvariantCulture);
    }
}
