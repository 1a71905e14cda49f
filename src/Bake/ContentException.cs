using System.Xml;

namespace Cowbell.Bake;

/// <summary>A content file that cannot be read, with the place and what should stand there.</summary>
sealed class ContentException(int line, int column, string expected, string found) : Exception($"expected {expected}, found {found}")
{
    public int Line => line;
    public int Column => column;
    public string Expected => expected;
    public string Found => found;

    public ContentException(IXmlLineInfo place, string expected, string found) : this(place.LineNumber, place.LinePosition, expected, found) { }
}
