/*
 * Makes a side's flag and hangs it between a soldier's two hands. FlagTex paints the bands and
 * FlagOf keeps one material per side, which all cloths of that side share. HoldFlag builds a cloth
 * with a mesh of its own when the act has none, then at each call lets Hang place the corners,
 * Shade work out the normals from them, and tells the mesh that it changed.
 */
namespace Lorvex;

/// <summary>His side's flag, held up by two corners.</summary>
public sealed partial class LXEmote
{
    const int Columns = 4;
    /// <summary>
    /// Six rows divide evenly into two bands as well as three.
    /// </summary>
    const int Rows = 6;

    // from the bottom up
    static readonly Color[][] bands =
    [
        [new(1, 0.84f, 0), new(0, 0.34f, 0.72f)],
        [new(0.84f, 0.17f, 0.12f), new(0, 0.22f, 0.65f), Color.White],
    ];

    /// <summary>A side's flag, new with each call: blue over yellow, or white, blue and red.</summary>
    public static Texture FlagTex(int side)
    {
        var flag = new Texture(Columns, Rows) { Name = $"flag {side}", Filter = TextureFilter.Nearest, Repeats = false, MipMaps = false };
        var own = bands[side == 0 ? 0 : 1];
        for (var i = 0; i < Columns * Rows; i++)
        {
            // Whole numbers, from left to right: pixel 9 is in row 2, and with three bands 2 * 3 /
            // 6 = 1 gives the middle one. Dividing the bands by the rows first would give 0
            // everywhere.
            var color = own[i / Columns * own.Length / Rows];
            flag.Pixels[i * 4] = (byte)MathF.Round(color.R * 255);
            flag.Pixels[i * 4 + 1] = (byte)MathF.Round(color.G * 255);
            flag.Pixels[i * 4 + 2] = (byte)MathF.Round(color.B * 255);
            flag.Pixels[i * 4 + 3] = 255;
        }
        return flag;
    }

    static readonly Material?[] flags = new Material?[2];

    /// <summary>
    /// The side must be 0 or 1, as it is an index here; HoldFlag clamps it. A kept material that is
    /// no longer alive is made anew.
    /// </summary>
    internal static Material FlagOf(int side)
    {
        if (flags[side] is { } made && made) return made;
        var material = new Material("Standard") { Name = $"flag {side}", Texture = (Texture)FlagTex(side).Keep() };
        material.Set("_Glossiness", 0.1f);
        return flags[side] = (Material)material.Keep();
    }

    // ---- in somebody's hands ----

    // Cells of the cloth, across and down, and its corners on each face.
    const int Across = 12;
    const int Down = 6;
    /// <summary>
    /// 13 * 7 = 91 corners. The back's follow the front's, so a corner's twin is always Face
    /// further on.
    /// </summary>
    const int Face = (Across + 1) * (Down + 1);

    /// <summary>
    /// Positions and normals are still zero here; HoldFlag fills them before it returns.
    /// </summary>
    static Node Cloth(int side)
    {
        var mesh = new Mesh { Name = "LX flag", Positions = new Vector3[2 * Face], Normals = new Vector3[2 * Face],
            Uv = new Vector2[2 * Face] };
        var corners = new List<int>();
        for (var i = 0; i <= Across; i++)
            for (var j = 0; j <= Down; j++)
            {
                var (a, u, v) = (Corner(i, j), (float)i / Across, 1 - (float)j / Down);
                mesh.Uv[a] = new(u, v);
                // Mirrored, so that from behind the picture isn't the wrong way round.
                mesh.Uv[a + Face] = new(1 - u, v);
                // The last column and row have corners, but no cell begins there.
                if (i == Across || j == Down) continue;
                var b = a + Down + 1;
                // Two triangles for the front and two for the back, wound the other way so that
                // each faces its own side: for a = 0 they are 0, 7, 1 and 1, 7, 8, then 91, 92, 98
                // and 92, 99, 98.
                corners.AddRange([a, b, a + 1, a + 1, b, b + 1, a + Face, a + 1 + Face, b + Face, a + 1 + Face, b + 1 + Face, b + Face]);
            }
        mesh.Parts = [[.. corners]];
        var cloth = new Node("LX flag cloth");
        cloth.Add(new MeshRenderer { Mesh = mesh, Material = FlagOf(side) });
        return cloth;
    }

    static void HoldFlag(LXSkin skin, LXBrain soldier, Act act, Quaternion facing, float since)
    {
        if (!act.Props) act.Props = Cloth(Math.Clamp(soldier.Team, 0, 1));
        var mesh = act.Props!.Get<MeshRenderer>()!.Mesh!;
        Hang(mesh.Positions, skin.HeldBy(0), skin.HeldBy(1), facing.Forward, since);
        // Only after Hang: the normals follow from where the corners are now.
        Shade(mesh.Positions, mesh.Normals);
        mesh.Changed();
    }

    /// <summary>From each corner's neighbours; it makes no garbage.</summary>
    static void Shade(Vector3[] places, Vector3[] normals)
    {
        for (var i = 0; i <= Across; i++)
            for (var j = 0; j <= Down; j++)
            {
                // At an edge the missing neighbour is replaced by the corner itself; the shorter
                // difference does no harm, as only its direction counts.
                var aside = places[Corner(Math.Min(i + 1, Across), j)] - places[Corner(Math.Max(i - 1, 0), j)];
                var down = places[Corner(i, Math.Min(j + 1, Down))] - places[Corner(i, Math.Max(j - 1, 0))];
                var normal = Vector3.Cross(aside, down).Normalised;
                normals[Corner(i, j)] = normal;
                normals[Corner(i, j) + Face] = -normal;
            }
    }

    /// <summary>
    /// Numbered down each column first: Corner(2, 3) is 2 * 7 + 3 = 17. The triangles in Cloth
    /// count on this order.
    /// </summary>
    static int Corner(int across, int down) => across * (Down + 1) + down;

    /// <summary>It sags between the hands, falls open, and the wind plays with what hangs free.</summary>
    static void Hang(Vector3[] places, Vector3 left, Vector3 right, Vector3 ahead, float since)
    {
        const float Least = 0.5f;
        const float Shape = 0.62f;
        const float Sag = 0.04f;
        // Hands a metre apart give a drop of 0.62; at half a metre 0.31 would be too little and
        // 0.5 holds. It unrolls from nothing within 0.9 seconds.
        var drop = MathF.Max(Least, Shape * Vector3.Distance(left, right)) * Smooth.Step(since / 0.9f);
        for (var i = 0; i <= Across; i++)
        {
            var f = (float)i / Across;
            // The sine is zero at both hands, so only what lies between them sags, by 0.04 at most
            // in the middle.
            var top = Vector3.Lerp(left, right, f) - Vector3.UnitY * (Sag * MathF.Sin(f * MathF.PI));
            for (var j = 0; j <= Down; j++)
            {
                var o = (float)j / Down;
                // It swings by 0.006 at the upper edge and 0.026 at the lower one; f and o shift
                // the phase, so the cloth ripples instead of swaying as one board.
                var wave = 0.02f * (o + 0.3f) * MathF.Sin(3.1f * since + 5 * f + 2 * o);
                var at = top - Vector3.UnitY * (drop * o) + ahead * (0.05f + 0.03f * o + wave);
                places[Corner(i, j)] = at;
                places[Corner(i, j) + Face] = at;
            }
        }
    }
}
