namespace Cowbell;

/// <summary>What is going on with a control; looks and texts follow it.</summary>
[Flags]
public enum LookState { None = 0, Pressed = 1, On = 2, Disabled = 4 }

/// <summary>The states in which a shape is seen: "pressed", "!disabled", "on !pressed"; every word must hold.</summary>
public readonly record struct LookCondition(LookState Must, LookState MustNot)
{
    public bool Holds(LookState state) => (state & Must) == Must && (state & MustNot) == 0;
}
