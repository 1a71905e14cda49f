namespace Cowbell.Rules.Texts;

/// <summary>The languages that the texts are written in, each with its code.</summary>
public enum Language
{
    [Metadata(Name = "en")] English = 0,
    [Metadata(Name = "fa")] Persian = 1,
}
