/*
 * Builds two tents from bent canvas and tubes and saves them as two parts of one model, both under
 * a single material. Ridge and Hoops each set out a cross-section from the ground at -x to the
 * ground at +x, Canvas draws it out along z, and Door adds the opening to that same shape and
 * hands it back. The canvas sags between the poles and not at them, so ropes and hoops use the
 * same bay positions as Canvas.
 */
namespace Lorvex.Art;

/// <summary>What stands over a forward base: Ukraine's ridge tent and Russia's hooped one, both of wet canvas.</summary>
static class Tents
{
    // Along z, in metres, and how many stretches of canvas hang between the poles.
    const float Long = 6;
    /// <summary>
    /// Poles stand at both ends too: three bays mean four of them, at z = -3, -1, 1 and 3.
    /// </summary>
    const int Bays = 3;

    /// <summary>
    /// Rings of canvas to a bay. With 4 the sag runs 0, 0.5, 1, 0.5, 0, and the three bays share 13
    /// rings.
    /// </summary>
    const int Steps = 4;

    static readonly Vector4 olive = new(0.15f, 0.16f, 0.095f, 1), green = new(0.1f, 0.125f, 0.085f, 1),
        shadow = new(0.012f, 0.012f, 0.01f, 1);

    [Recipes]
    static IEnumerable<Recipe> All() =>
    [
        new("Lorvex/Tents/tents_free", static work =>
        {
            var canvas = new Material("Standard") { Name = "canvas", Texture = work.Texture("Lorvex/Surfaces/concrete") };
            canvas.Set("_Glossiness", 0.05f);
            work.Save(new Model
            {
                Parts = [new() { Name = "MAIN", Mesh = Ridge().ToMesh(), Materials = [canvas] },
                    new() { Name = "Cylinder", Mesh = Hoops().ToMesh(), Materials = [canvas] }],
            });
        }),
    ];

    static Shape Ridge()
    {
        Vector2[] outline = [new(-2.3f, 0), new(-2.25f, 0.6f), new(-2.15f, 1.2f), new(-1.1f, 1.95f), new(0, 2.7f), new(1.1f, 1.95f),
            new(2.15f, 1.2f), new(2.25f, 0.6f), new(2.3f, 0)];
        var tent = Canvas(outline, olive);
        // ropes from the eaves to pegs
        foreach (var side in (float[])[-1, 1])
            for (var bay = 0; bay <= Bays; bay++)
            {
                var z = (bay / (float)Bays - 0.5f) * Long;
                // The upper end repeats the eaves point (2.15, 1.2) of the outline; change both
                // together or the rope comes off the canvas.
                tent.Add(Line(new(side * 2.15f, 1.2f, z), new(side * 3.3f, 0.02f, z + 0.15f * side), 0.012f, new(0.3f, 0.27f, 0.2f, 1)));
            }
        return Door(tent, 2.05f);
    }

    static Shape Hoops()
    {
        Vector2[] outline = [.. Enumerable.Range(0, 13).Select(static i =>
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 12);
            // In floats the sine of pi falls just below zero, and a fractional power would turn
            // that into NaN, hence the Max. The power makes the walls steeper: one step from the
            // foot the sine is 0.26, and the height 0.91 m instead of 0.65.
            return new Vector2(-2.3f * cos, 2.5f * MathF.Pow(MathF.Max(sin, 0), 0.75f));
        })];
        var tent = Canvas(outline, green);
        // the hoops show through the canvas
        for (var bay = 0; bay <= Bays; bay++)
        {
            var z = (bay / (float)Bays - 0.5f) * Long;
            tent.Add(Solids.Tube([.. outline.Select(at => new Vector3(at.X * 1.01f, at.Y * 1.01f, z))], 0.035f, 6, false)
                .Of("canvas").Tint(green * 0.75f));
        }
        return Door(tent, 1.95f);
    }

    /// <summary>It sags where nothing holds it.</summary>
    static Shape Canvas(Vector2[] outline, Vector4 color)
    {
        var rings = new List<Vector3[]>();
        for (var i = 0; i <= Bays * Steps; i++)
        {
            var hang = MathF.Pow(MathF.Sin(i * MathF.PI / Steps), 2);
            var z = (i / (float)(Bays * Steps) - 0.5f) * Long;
            // The drop grows with height: about 9 cm at the 2.7 m ridge in the middle of a bay,
            // nothing at the foot, which stays on the ground.
            rings.Add([.. outline.Reverse().Select(at => new Vector3(at.X * (1 - 0.02f * hang), at.Y - 0.09f * hang * at.Y / 2.6f, z))]);
        }
        return Solids.Loft(rings, crease: 35).Of("canvas").Change(corner => corner with
        {
            Uv = new((corner.Position.X + corner.Position.Y) / 2, corner.Position.Z / 2),
            // mud at the foot, sun and rain on top
            Color = color * (0.75f + 0.2f * corner.Position.Y / 2.6f
                + 0.25f * (Perlin.Noise(corner.Position.X * 2 + 5, corner.Position.Z * 2 + corner.Position.Y) - 0.5f)),
        });
    }

    /// <summary>Open toward +z, its flaps tied back.</summary>
    static Shape Door(Shape tent, float tall)
    {
        // No hole is cut here: a dark sheet across the end at z = 3 passes for the opening, and
        // the flaps cover its edges at x = 0.65.
        tent.Add(Solids.Box(1.3f, tall, 0.03f, 0.002f).Of("canvas").Tint(shadow), new Vector3(0, tall / 2, Long / 2));
        foreach (var side in (float[])[-1, 1])
            tent.Add(Solids.Cushion(new(0.2f, tall, 0.16f), 0.07f, 0.03f).Of("canvas").Tint(olive * 0.9f),
                new Vector3(side * 0.72f, tall / 2, Long / 2 + 0.05f));
        return tent;
    }

    static Shape Line(Vector3 from, Vector3 to, float thick, Vector4 color) => Solids.Tube([from, to], thick, 4, false)
        .Of("canvas").Tint(color);
}
