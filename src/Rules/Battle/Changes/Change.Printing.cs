/*
 * Writes a change and its descendants depth first into one StringBuilder, each parent ahead of its
 * children, with a hook for details between the braces.
 */
using System.Text;

namespace Cowbell.Rules.Battle.Changes;

// The tree as text, for whoever wants to see what a step did.
public abstract partial class Change
{
    public string PrettyPrint()
    {
        var text = new StringBuilder();
        Print(text, "", isLast: false);
        return text.ToString();
    }

    protected virtual void AppendPrettyPrintInfo(StringBuilder text) { }

    private void Print(StringBuilder text, string indent, bool isLast)
    {
        text.Append(indent).Append("+- ").Append(GetType().Name).Append(" (").Append(Status).Append("){");
        AppendPrettyPrintInfo(text);
        text.Append("}\n");

        // A bar runs down only while siblings follow; below a last child come three blanks.
        indent += isLast ? "   " : "|  ";
        for (var i = 0; i < SubChanges.Count; i++)
            SubChanges[i].Print(text, indent, i == SubChanges.Count - 1);
    }
}
