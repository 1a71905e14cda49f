using SkiaSharp;

namespace Cowbell;

/// <summary>What a stage knows of the host that shows it.</summary>
public sealed partial class Stage
{
    /// <summary>The graphics memory that pictures may live in; null where the processor draws.</summary>
    public GRContext? Graphics { get; internal set; }
}
