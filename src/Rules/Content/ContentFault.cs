namespace Cowbell.Rules.Content;

/// <summary>One thing that is wrong in the content: where, what was expected, and what stands there.</summary>
public sealed record ContentFault(string File, string? Id, string Field, string Expected, string? Found)
{
    /// <summary>Keeps the broken record out of the game; null where it can be played all the same.</summary>
    public Action? Refuse { get; init; }

    public override string ToString() =>
        $"{File}: {(string.IsNullOrEmpty(Id) ? "" : Id + ": ")}{Field}: expected {Expected}, found {(string.IsNullOrEmpty(Found) ? "nothing" : Found)}";
}

/// <summary>A question put to the whole content. Every package has a list of its own; `check` asks them all.</summary>
public sealed record ContentCheck(string Name, Func<GameContent, IEnumerable<ContentFault>> Find);
