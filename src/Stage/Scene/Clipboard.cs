namespace Cowbell;

/// <summary>What was copied last. A window puts the system's own in its place.</summary>
public class Clipboard
{
    public virtual string Text { get; set; } = "";
}
