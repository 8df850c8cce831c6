/*
 * Makes one recipe for each kind of road sign in its list. When a recipe runs, it picks the
 * outline for that kind, extrudes it into a thin plate, adds a clamp and a leg to the same shape,
 * and saves it as one mesh with one steel material.
 */
namespace Lorvex.Art;

/// <summary>Boards on legs beside the roads. The game paints their faces, and makes them larger by 1.7.</summary>
static class Signs
{
    const float Tall = 1.3f;
    const float Board = 0.4f;
    const float Thin = 0.006f;

    [Recipes]
    static IEnumerable<Recipe> All() => new[] { "40", "50", "60", "90", "Give_Way", "the_main_road",
        "brick" }.Select(kind => new Recipe("Lorvex/Private/sign_" + kind, work =>
    {
        var outline = kind switch
        {
            "Give_Way" => [new(0, -Board * 0.46f), new(Board * 0.49f, Board * 0.41f), new(-Board * 0.49f, Board * 0.41f)],
            "the_main_road" => [new(0, -Board / 2), new(Board / 2, 0), new(0, Board / 2), new(-Board / 2, 0)],
            _ => Solids.Circle(Board / 2, 24),
        };
        var sign = Solids.Extrude(outline, Thin, 0.001f).Of("metal").Move(0, Tall - Board / 2, 0);
        // a clamp and the leg behind it
        sign.Add(Solids.Box(0.06f, 0.03f, 0.03f).Of("metal"), new Vector3(0, Tall - Board / 2, -0.012f));
        // The leg is as long as the board's centre is high, 1.3 - 0.2 = 1.1, and is raised by half
        // of that, so it runs from the ground to behind the middle of the board.
        sign.Add(Solids.Cylinder(0.014f, Tall - Board / 2, 8).Of("metal").Turn(90, 0, 0), new Vector3(0, (Tall - Board / 2) / 2, -0.018f));
        var steel = new Material("Standard") { Name = "metal sign", Color = new Color(0.42f, 0.43f, 0.44f) };
        steel.Set("_Glossiness", 0.35f);
        steel.Set("_Metallic", 0.3f);
        work.Save(new Model { Parts = [new() { Name = "sign_" + kind, Mesh = sign.ToMesh(), Materials = [steel] }] });
    }));
}
