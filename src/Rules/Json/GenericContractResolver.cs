using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Cowbell.Rules.Json;

/// <summary>
/// What the game's records may leave unsaid about their JSON: a generic type can name an open generic converter;
/// a converter named on a family's base record answers for the base alone; and computed members, those that nobody
/// can set, stay out of the JSON, all but "Type", which names a record's kind.
/// </summary>
public sealed class GenericContractResolver : DefaultContractResolver
{
    protected override JsonConverter? ResolveContractConverter(Type objectType)
    {
        if (objectType.IsConstructedGenericType
            && objectType.GetCustomAttribute<JsonConverterAttribute>() is { ConverterType.IsGenericTypeDefinition: true } named)
        {
            var closed = named.ConverterType.MakeGenericType(objectType.GenericTypeArguments);
            return (JsonConverter)Activator.CreateInstance(closed, named.ConverterParameters)!;
        }

        var converter = base.ResolveContractConverter(objectType);
        return converter?.CanConvert(objectType) == true ? converter : null;
    }

    protected override JsonProperty CreateProperty(MemberInfo member, MemberSerialization memberSerialization)
    {
        var property = base.CreateProperty(member, memberSerialization);
        if (!property.Writable && property.PropertyName != "Type" && !property.HasMemberAttribute) property.Ignored = true;
        return property;
    }

    protected override IValueProvider CreateMemberValueProvider(MemberInfo member) =>
        member is PropertyInfo property ? new PropertyAccess(property) : new ReflectionValueProvider(member);

    // The library would compile a method for each kind of record only to make an empty one: at every start, for a few records each.
    protected override JsonContract CreateContract(Type objectType)
    {
        var contract = base.CreateContract(objectType);
        if (contract.DefaultCreator is not null && contract.CreatedType is { IsClass: true } made) contract.DefaultCreator = () => Activator.CreateInstance(made, nonPublic: true)!;
        return contract;
    }
}
