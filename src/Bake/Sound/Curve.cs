using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Bake.Sound;

/// <summary>A value that moves in time: straight lines between points, level outside them. Written as a number or as [[second, value], …].</summary>
[JsonConverter(typeof(Reader))]
sealed class Curve(double[] times, double[] values)
{
    public static Curve Level(double value) => new([0], [value]);

    /// <summary>The same curve with all values turned into another measure.</summary>
    public Curve Select(Func<double, double> change) => new(times, [.. values.Select(change)]);

    public double At(double time)
    {
        if (time <= times[0]) return values[0];
        for (var i = 1; i < times.Length; i++)
            if (time < times[i])
                return values[i - 1] + (values[i] - values[i - 1]) * (time - times[i - 1]) / (times[i] - times[i - 1]);
        return values[^1];
    }

    private sealed class Reader : JsonConverter<Curve>
    {
        public override Curve ReadJson(JsonReader reader, Type type, Curve? existing, bool hasExisting, JsonSerializer serializer)
        {
            var token = JToken.Load(reader);
            if (token is JValue { Type: JTokenType.Integer or JTokenType.Float }) return Level((double)token);
            var points = token is JArray { Count: > 0 } ? token.ToObject<double[][]>()! : [];
            if (points.Length == 0 || points.Any(p => p.Length != 2)) throw token.Fault("a number or [[second, value], …]");
            return new([.. points.Select(p => p[0])], [.. points.Select(p => p[1])]);
        }

        public override void WriteJson(JsonWriter writer, Curve? value, JsonSerializer serializer) => throw new NotSupportedException();
    }
}
