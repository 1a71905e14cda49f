using SkiaSharp;

namespace Cowbell;

/// <summary>The address of a picture, such as "win/ribbon".</summary>
public readonly record struct ArtName(string Address)
{
    public override string ToString() => Address;
}
