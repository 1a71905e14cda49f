namespace Cowbell.Rules.Definitions;

/// <summary>A whole table of texts, as the server sends it.</summary>
[Kept("Texts are replaced, and never taken away.", nameof(ClearData))]
public abstract class StringTableStorage : DefinitionObject
{
    public string Data { get; set; } = "";

    public void ClearData() => Data = "";
}

/// <summary>The texts that the game composes while it runs.</summary>
public sealed class DynamicStringTables : StringTableStorage
{
    public override string ObjectName => "dynamic_texts";
}

/// <summary>The labels of the screens.</summary>
public sealed class StaticStringTables : StringTableStorage
{
    public override string ObjectName => "static_texts";
}
