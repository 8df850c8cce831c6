/*
 * Builds lamp posts and wire poles, and gathers them with wrecks, masts and stairs from other
 * classes in one table from name to builder. Things walks that table, gives each builder a fresh
 * House to fill and saves the result under the entry's name. Pole serves two entries, upright and
 * leaning, through its flag.
 */
namespace Lorvex.Art;

/// <summary>What is left beside roads that were fought over.</summary>
static class Street
{
    public static readonly Dictionary<string, Action<House>> All = new()
    {
        ["car_burnt"] = Cars.Saloon, ["lamp_post"] = Lamp, ["pole"] = street => Pole(street, false),
        ["pole_leaning"] = street => Pole(street, true), ["mast"] = street => Apron.Mast(street, false),
        ["mast_fallen"] = street => Apron.Mast(street, true), ["stairs"] = Apron.Stairs, ["tractor"] = Cars.Tractor,
    };

    const string Stone = "concrete blocks|concrete";
    const string Steel = "metal post|iron";
    const string Rust = "metal post|rust";

    static void Lamp(House street)
    {
        street.Put(Stone, Solids.Lathe(10, (0, -0.8f), (0.15f, -0.8f), (0.09f, 7.2f), (0, 7.2f)).Turn(-90, 0, 0), loose: false);
        street.Rod(Steel, new(0, 7, 0), new(0, 7.9f, 1.3f), 0.035f, 6);
        street.Beam(Steel, new(0, 7.88f, 1.2f), new(0, 7.95f, 1.85f), 0.24f, 0.12f);
        street.Stop(Stone, new(0, 3.6f, 0), new(0.24f, 7.2f, 0.24f));
    }

    /// <summary>Wood on a concrete foot, three insulators; wires go from one to the next.</summary>
    static void Pole(House street, bool leans)
    {
        // The lean turns about the origin, at ground level. At applies the same turn to each
        // fitting, so whatever is placed through it stays on the pole.
        var turn = Rotations.Euler(leans ? 9 : 0, 0, leans ? 5 : 0);
        var top = 8.4f;
        Vector3 At(float x, float y, float z = 0) => turn * new Vector3(x, y, z);
        street.Put("wood pole|timber", Solids.Lathe(9, (0, -0.2f), (0.14f, -0.2f), (0.1f, top), (0, top)).Turn(-90, 0, 0).Turn(turn),
            loose: false);
        foreach (var z in new[] { -0.17f, 0.17f }) street.Beam(Stone, At(0, -0.9f, z), At(0, 1.5f, z), 0.16f, 0.14f, Vector3.UnitX);
        street.Beam(Rust, At(-0.75f, top - 0.4f, 0.1f), At(0.75f, top - 0.4f, 0.1f), 0.06f, 0.08f);
        // The middle insulator sits on the tip of the pole, the outer two on the crossarm, 0.35
        // lower and 0.1 forward.
        foreach (var x in new[] { -0.65f, 0, 0.65f })
            street.Put("glass insulator|white iron", Solids.Lathe(8, (0, 0), (0.045f, 0), (0.05f, 0.06f), (0.03f, 0.12f), (0, 0.14f))
                .Turn(-90, 0, 0).Turn(turn).Move(At(x, x == 0 ? top : top - 0.35f, x == 0 ? 0 : 0.1f)));
        street.Stop("wood pole", At(0, top / 2), new(0.24f, top, 0.24f), turn);
        if (!leans) return;
        // torn wires hang to the ground
        foreach (var x in new[] { -0.65f, 0.65f })
        {
            var last = At(x, top - 0.25f, 0.1f);
            foreach (var (y, z) in new[] { (5f, 0.95f), (2.6f, 1.25f), (1.2f, 1.5f), (0.45f, 1.75f), (0.12f, 2.1f), (0.05f, 2.6f),
                (0.04f, 3.3f), (0.04f, 3.9f) })
            {
                // on the ground it still wants to roll up
                var next = new Vector3(x * (1 + z * 0.3f) + 0.3f * MathF.Max(z - 1.9f, 0) * MathF.Max(z - 1.9f, 0), y, z);
                street.Beam("metal wire|charred", last, next, 0.014f, 0.014f, ends: false);
                last = next;
            }
        }
    }
}
