using SkiaSharp;

namespace Cowbell;

/// <summary>Where the frames of a stage are seen.</summary>
public interface IEasel
{
    /// <summary>Whether a frame can go on with the last one at little cost.</summary>
    bool Keeps { get; }

    /// <summary>Begins a frame on an empty picture of the window's present size.</summary>
    SKCanvas Begin();

    /// <summary>Lets the graphics card begin with what was drawn so far.</summary>
    void HandOver();

    /// <summary>Begins a frame on the last one, of which only these parts are drawn anew; without any it is merely shown again.</summary>
    /// <param name="isEmpty">There is none to go on with: all must be drawn.</param>
    SKCanvas Resume(IReadOnlyList<SKRectI> parts, out bool isEmpty);
}
