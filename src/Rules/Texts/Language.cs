namespace Cowbell.Rules.Texts;

/// <summary>The languages that the texts are written in, each with its code.</summary>
public enum Language
{
    [Metadata(Name = "en")] English = 0,
    [Metadata(Name = "fa")] Persian = 1,
}

public static class LanguageExtension
{
    /// <summary>The head of a language's column in a table that travels: "Persian(fa)".</summary>
    public static string GetColumn(this Language language) => $"{language}({language.GetMetadata().Name})";
}
