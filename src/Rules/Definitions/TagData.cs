/*
 * Models a character's tags as one small class per TagType, each carrying a text.
 * TagConverter.Create maps a kind to its class, so a new TagType value needs both a subclass and a
 * case there.
 */
using Cowbell.Rules.Json;
using Cowbell.Rules.Texts;
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

public enum TagType { Trait = 0, Origin = 1, Domain = 2, Role = 3, Type = 4 }

/// <summary>A mark on a character by which levels and cards choose it: its role, where it comes from, and so on.</summary>
[JsonConverter(typeof(TagConverter))]
public abstract class TagData
{
    public abstract TagType Type { get; }
    public string Tag { get; set; } = "";

    /// <summary>
    /// A Tag of "Healer" looks up "Healer_TagName"; the result is kept out of the JSON.
    /// </summary>
    [JsonIgnore] public string TagName => DynamicTexts.Instance.GetText($"{Tag}_TagName", Tag);

    /// <summary>
    /// Kind and text must both match, with case counting. Equals and == still compare references,
    /// so two equal tags differ there.
    /// </summary>
    public bool IsEqual(TagData other) => Type == other.Type && Tag == other.Tag;
}

public sealed class TraitTag : TagData { public override TagType Type => TagType.Trait; }
public sealed class OriginTag : TagData { public override TagType Type => TagType.Origin; }
public sealed class DomainTag : TagData { public override TagType Type => TagType.Domain; }
public sealed class RoleTag : TagData { public override TagType Type => TagType.Role; }
public sealed class TypeTag : TagData { public override TagType Type => TagType.Type; }

public sealed class TagConverter : KindConverter<TagData, TagType>
{
    /// <summary>
    /// A number outside the enum throws here instead of yielding a tag without a class.
    /// </summary>
    protected override TagData Create(TagType kind) => kind switch
    {
        TagType.Trait => new TraitTag(),
        TagType.Origin => new OriginTag(),
        TagType.Domain => new DomainTag(),
        TagType.Role => new RoleTag(),
        TagType.Type => new TypeTag(),
        _ => throw new ArgumentOutOfRangeException(nameof(kind), kind, "No tag has this kind."),
    };
}
