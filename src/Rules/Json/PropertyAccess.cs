using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Cowbell.Rules.Json;

/// <summary>
/// Reads and writes one property of a family of records, by the property's own methods. By itself the JSON library writes two new methods for
/// each property, and compiling thousands of them was a large part of every start.
/// </summary>
internal sealed class PropertyAccess(PropertyInfo property) : IValueProvider
{
    /// <summary>One for each kind of value; all references are alike. Naming them here has them compiled beforehand.</summary>
    private static readonly Type[] _ways =
    [
        typeof(Way<object, object>), typeof(Way<object, int>), typeof(Way<object, long>), typeof(Way<object, ulong>), typeof(Way<object, float>), typeof(Way<object, double>),
        typeof(Way<object, bool>), typeof(Way<object, int?>), typeof(Way<object, long?>), typeof(Way<object, float?>), typeof(Way<object, bool?>),
    ];

    private IValueProvider? _way;

    public object? GetValue(object target) => (_way ??= Find()).GetValue(target);

    public void SetValue(object target, object? value) => (_way ??= Find()).SetValue(target, value);

    private IValueProvider Find()
    {
        var (record, value) = (property.DeclaringType!, property.PropertyType);
        // Its methods take a number for a name, too.
        var passed = value.IsEnum ? value.GetEnumUnderlyingType() : value;
        var isKnown = !record.IsValueType && (!passed.IsValueType || _ways.Any(way => way.GenericTypeArguments[1] == passed));
        if (!isKnown) return new DynamicValueProvider(property);
        var way = (Way)Activator.CreateInstance(typeof(Way<,>).MakeGenericType(record, passed))!;
        way.Begin(property);
        return way;
    }

    private abstract class Way : IValueProvider
    {
        private PropertyInfo _property = null!;
        private Type? _names;

        public virtual void Begin(PropertyInfo property) => (_property, _names) = (property, property.PropertyType.IsEnum ? property.PropertyType : null);

        public object? GetValue(object target)
        {
            try
            {
                var value = Get(target);
                return _names is null ? value : Enum.ToObject(_names, value!);
            }
            catch (Exception error)
            {
                throw new JsonSerializationException($"Error getting value from '{_property.Name}' on '{target.GetType()}'.", error);
            }
        }

        public void SetValue(object target, object? value)
        {
            try
            {
                Set(target, value);
            }
            catch (Exception error)
            {
                throw new JsonSerializationException($"Error setting value to '{_property.Name}' on '{target.GetType()}'.", error);
            }
        }

        protected abstract object? Get(object target);

        protected abstract void Set(object target, object? value);
    }

    private sealed class Way<TRecord, TValue> : Way
    {
        private Func<TRecord, TValue>? _get;
        private Action<TRecord, TValue>? _set;

        public override void Begin(PropertyInfo property)
        {
            base.Begin(property);
            _get = property.GetGetMethod(nonPublic: true)?.CreateDelegate<Func<TRecord, TValue>>();
            _set = property.GetSetMethod(nonPublic: true)?.CreateDelegate<Action<TRecord, TValue>>();
        }

        protected override object? Get(object target) => _get!((TRecord)target);

        protected override void Set(object target, object? value) => _set!((TRecord)target, (TValue)value!);
    }
}
