namespace Cowbell;

/// <summary>Why something stays that no program calls or reads; `check` names whatever has no such reason. Each project in this folder has it.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Method | AttributeTargets.Property)]
internal sealed class KeptAttribute(string reason) : Attribute
{
    public string Reason => reason;
}
