namespace Cowbell;

/// <summary>
/// Why something stays that no program calls or reads; `check` names whatever has no such reason. Each project in this folder has it.
/// A type can say it for some of its members: <c>[Kept("Says what it answers.", nameof(EventID))]</c>.
/// </summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Method | AttributeTargets.Property | AttributeTargets.Field, AllowMultiple = true)]
internal sealed class KeptAttribute(string reason, params string[] members) : Attribute
{
    public string Reason => reason;

    public IReadOnlyList<string> Members => members;
}
