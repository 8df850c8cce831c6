/*
 * Stores the settings of particles as JSON in a part's extras and reads them back. Both directions
 * walk the same list of public fields, found by reflection, and the local Write and Read turn one
 * value at a time into JSON and back by its type. Just what differs from a new Particles is
 * written, so changing a default there also changes what existing files mean. ReadParticles needs
 * the model's parts to have their Particles already, since children are stored as part names.
 */
using System.Reflection;
using System.Text.Json.Nodes;

namespace Lorvex.Platform;

public static partial class ModelFile
{
    // every public setting of particles that differs from the usual, by its name; pictures and meshes travel as glTF's own
    static readonly FieldInfo[] particleFields = [.. typeof(Particles).GetFields(BindingFlags.Public | BindingFlags.Instance)
        .Where(field => field.Name is not (nameof(Particles.Materials) or nameof(Particles.Mesh) or nameof(Particles.Overrides)))];

    static JsonObject WriteParticles(Particles particles, Model model)
    {
        var json = new JsonObject();
        // Values are compared as JSON, so arrays and curves with equal contents count as equal
        // even when they are different objects.
        var usual = new Particles();
        foreach (var field in particleFields)
        {
            var now = Write(field.GetValue(particles));
            var before = Write(field.GetValue(usual));
            if (!JsonNode.DeepEquals(now, before)) json[field.Name] = now;
        }
        return json;

        // A type added here needs its counterpart in Read below, with its numbers in the same
        // order. A curve from 0 to 1 becomes [[0,0],[1,1]], a Between of 2 and 5 becomes [2,5].
        // First throws when a child belongs to no part of the model.
        JsonNode? Write(object? value) => value switch
        {
            null => null,
            float number => number,
            int number => number,
            bool yes => yes,
            Enum word => word.ToString(),
            Vector3 v => Json(v),
            Color c => Json(c.ToVector()),
            Between(var least, var most) => new JsonArray(least, most),
            Curve curve => new JsonArray([.. curve.Keys.ToArray().Select(key => new JsonArray(key.At, key.Value))]),
            Gradient gradient => new JsonArray(
                [.. gradient.Keys.ToArray().Select(key => new JsonArray(key.At, key.Color.R, key.Color.G, key.Color.B, key.Color.A))]),
            Burst[] bursts => new JsonArray(
                [.. bursts.Select(burst => new JsonArray(burst.At, burst.Count.Least, burst.Count.Most, burst.Times, burst.Every))]),
            Particles[] children =>
                new JsonArray([.. children.Select(child => (JsonNode?)model.Parts.First(part => part.Particles == child).Name)]),
            _ => throw new NotSupportedException($"particles can't be written with a {value.GetType().Name}"),
        };
    }

    static void ReadParticles(JsonObject json, Particles into, Model model)
    {
        // A name missing from the JSON leaves the field as it is in the given object, and names
        // that match no field are passed over. Nullable types are unwrapped, as Read knows the
        // plain ones.
        foreach (var field in particleFields)
            if (json[field.Name] is { } value)
                field.SetValue(into, Read(value, Nullable.GetUnderlyingType(field.FieldType) ?? field.FieldType));

        object? Read(JsonNode value, Type type)
        {
            if (type.IsEnum) return Enum.Parse(type, value.GetValue<string>());
            if (type == typeof(bool)) return value.GetValue<bool>();
            // Children whose part isn't found, or has no particles, drop out of the list. Where
            // several parts share a name, the first one counts.
            if (type == typeof(Particles[]))
                return ((JsonArray)value).Select(name => model.Parts.Find(part => part.Name == name!.GetValue<string>())?.Particles)
                    .OfType<Particles>().ToArray();
            // Here and for gradients and bursts, an entry with the wrong count of numbers becomes
            // a default one in place of an error.
            if (type == typeof(Curve))
                return new Curve([.. ((JsonArray)value).Select(key => Floats(key) is [var at, var v] ? (at, v) : default)]);
            if (type == typeof(Gradient))
                return new Gradient([.. ((JsonArray)value).Select(key => Floats(key) is [var at, var r, var g, var b, var a]
                    ? (at, new Color(r, g, b, a)) : default)]);
            if (type == typeof(Burst[]))
                return ((JsonArray)value).Select(burst => Floats(burst) is [var at, var least, var most, var times, var every]
                    ? new Burst(at, (least, most), (int)times, every) : default).ToArray();
            var n = Floats(value);
            if (type == typeof(float)) return n[0];
            if (type == typeof(int)) return (int)n[0];
            if (type == typeof(Between)) return new Between(n[0], n[1]);
            // What is left is taken as a colour of four numbers; a field of some new type would
            // end up here too.
            return type == typeof(Vector3) ? new Vector3(n[0], n[1], n[2]) : new Color(n[0], n[1], n[2], n[3]);
        }
    }
}
