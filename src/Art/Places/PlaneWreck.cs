namespace Lorvex.Art;

/// <summary>
/// A heavy transport plane that burnt where it stood: it lies on its belly, the middle is melted down to the ribs, one wing has come down,
/// and
/// the fin stands over all of it. One can run through the hold. Nose to +z.
/// </summary>
static class PlaneWreck
{
    // Metres of the hull from nose to tail, its widest half, where the floor of the hold lies, and how far apart the ribs are.
    const float Long = 46;
    const float Half = 3.3f;
    const float Floor = 0.75f;
    const float Ribs = 1.15f;

    const int Around = 28;

    const string White = "metal skin|plane white";
    const string Blue = "metal skin|plane blue";
    const string Inner = "metal skin|plane inside";
    const string Bare = "metal ribs|iron";

    /// <summary>Half the width and height of the hull so many metres behind the nose, and the height of its middle.</summary>
    static (float Half, float Middle) HullAt(float s)
    {
        var nose = MathF.Sqrt(Math.Clamp(1 - MathF.Pow(1 - s / 8, 2), 0.02f, 1)) is var round && s < 8 ? round : 1;
        var tail = Paints.Smooth(28, Long + 6, s);
        return (Half * nose * (1 - 0.85f * tail), 3.1f - 0.5f * (1 - nose) + 2.3f * tail);
    }

    static Vector3 At(float s, float angle, float sink = 0)
    {
        var (half, middle) = HullAt(s);
        var (sin, cos) = MathF.SinCos(angle);
        // a little flat below, where the hold's floor lies
        return new(sin * (half - sink), middle + MathF.Max(cos * (half - sink), -middle + 0.1f), Long / 2 - s);
    }

    /// <summary>How high the skin still stands there.</summary>
    static float Left(float s)
    {
        var torn = Noise.Rough(s * 0.5f, 3, 3) * 2.6f + Noise.Rough(s * 2.3f, 7, 2) * 0.8f;
        return s < 13 ? 20 : s < 27 ? 1.5f + 6 * MathF.Pow(MathF.Abs(s - 20) / 7, 3) + torn : s < 29 ? 5.2f + torn : 20;
    }

    public static void Build(House plane)
    {
        plane.Soot = at => 0.75f * Paints.Smooth(13, 4, MathF.Abs(Long / 2 - at.Z - 20) + Noise.Rough(at * 0.3f, 3) * 6);
        Skin(plane);
        Hold(plane);
        Wings(plane);
        Tail(plane);
    }

    static void Skin(House plane)
    {
        // short steps where the nose is round
        float[] steps = [0, 0.12f, 0.4f, 0.9f, 1.6f, .. Enumerable.Range(0, 46).Select(i => 2.5f + i * 0.95f)];
        var skins = new Dictionary<string, Shape>();
        for (var k = 0; k + 1 < steps.Length; k++)
            for (var i = 0; i < Around; i++)
            {
                var s = steps[k];
                var next = steps[k + 1];
                var (a, b) = (i * MathF.Tau / Around, (i + 1) * MathF.Tau / Around);
                var middle = At((s + next) / 2, (a + b) / 2);
                // splinters went through the rest
                if (middle.Y > Left(s) || middle.Y > 1.5f && Noise.At((int)(s * 10), i, 5) < 0.035f) continue;
                // behind, the ramp lies on the ground
                if (s > 35 && middle.Y < 4.2f && s < 43) continue;
                var cockpit = s is > 2 and < 3.3f && (i is > 0 and < 5 || i is > 22 and < 27);
                Side(cockpit ? "metal skin|dark iron" : middle.Y is > 2.5f and < 3.2f ? Blue : White, At(s, a), At(s, b), At(next, b),
                    At(next, a));
                Side(Inner, At(s, a, 0.16f), At(next, a, 0.16f), At(next, b, 0.16f), At(s, b, 0.16f));
            }
        foreach (var (finish, skin) in skins) plane.Put(finish, skin.Weld(0.001f).Smooth(50), loose: false);

        void Side(string finish, Vector3 a, Vector3 b, Vector3 c, Vector3 d)
        {
            var skin = skins.TryGetValue(finish, out var known) ? known : skins[finish] = new Shape().Use("");
            skin.Quad(skin.Corner(a), skin.Corner(b), skin.Corner(c), skin.Corner(d));
        }

        for (var s = 2f; s < 35; s += Ribs)
        {
            var stands = Left(s) + plane.Chance(0, s is > 13 and < 28 ? 2.6f : 0.2f);
            for (var i = 0; i < Around; i++)
            {
                var (a, b) = (At(s, i * MathF.Tau / Around, 0.2f), At(s, (i + 1) * MathF.Tau / Around, 0.2f));
                if ((a.Y + b.Y) / 2 < stands && a.Y + b.Y > 1)
                    plane.Beam(Bare, a, b, 0.07f, 0.16f, new Vector3(a.X, a.Y - HullAt(s).Middle, 0));
            }
        }
        // sides in short walls, the roof where there is one
        for (var s = 2f; s < 35; s += 3)
        {
            var (half, middle) = HullAt(s + 1.5f);
            var top = MathF.Min(Left(s + 1.5f), middle + half * 0.75f);
            foreach (var side in new[] { -1, 1 })
                if (top > 1.2f) plane.Stop(White, new(side * half * 0.97f, top / 2, Long / 2 - s - 1.5f), new(0.3f, top, 3));
            if (Left(s + 1.5f) > middle + half) plane.Stop(White, new(0, middle + half * 0.92f, Long / 2 - s - 1.5f),
                new(half * 1.5f, 0.3f, 3));
        }
        plane.Stop(White, new(0, 2.6f, Long / 2 - 1), new(HullAt(1).Half * 1.7f, 4.4f, 1.6f));
    }

    static void Hold(House plane)
    {
        const float wide = 2.75f;
        var front = Long / 2 - 4;
        var back = Long / 2 - 35;
        plane.Beam("metal floor|plane inside", new(0, Floor - 0.06f, front), new(0, Floor - 0.06f, back), wide * 2, 0.12f);
        plane.Stop("metal floor", new(0, Floor / 2 - 0.4f, (front + back) / 2), new(wide * 2, Floor + 0.8f, front - back));
        foreach (var x in new[] { -1.5f, 0, 1.5f })
            plane.Beam(Bare, new(x, Floor + 0.01f, front), new(x, Floor + 0.01f, back), 0.12f, 0.03f);
        // the ramp, and the gaps torn into the sides
        plane.Beam("metal floor|plane inside", new(0, Floor - 0.08f, back + 0.05f), new(0, -0.25f, back - 4.4f), wide * 1.9f, 0.14f);
        plane.Stop("metal floor", new(0, (Floor - 0.3f) / 2 - 0.18f, back - 2.2f), new(wide * 1.9f, 0.2f, 4.6f),
            Rotations.Look(new(0, -Floor - 0.25f, -4.4f)));
        // what it carried, and what became of it
        foreach (var (x, s, size) in new[] { (-1.5f, 9f, 1.25f), (1.3f, 12.5f, 1.5f), (-1.2f, 31f, 1.3f), (1.6f, 24f, 1.1f) })
        {
            var z = Long / 2 - s;
            plane.Block(s > 14 && s < 28 ? "metal crates|rust" : "metal crates|army green", new(x - size / 2, Floor, z - size * 0.8f),
                new(x + size / 2, Floor + size, z + size * 0.8f), solid: true);
        }
        for (var i = 0; i < 70; i++)
        {
            var at = new Vector3(plane.Chance(-4.8f, 4.8f), 0, Long / 2 - plane.Chance(13, 29));
            at.Y = MathF.Abs(at.X) < wide ? Floor + 0.05f : 0.05f;
            var way = new Vector3(plane.Chance(-1, 1), plane.Chance(0, 0.5f), plane.Chance(-1, 1)) * plane.Chance(0.3f, 1.3f);
            plane.Beam(i % 3 == 0 ? "metal skin|rust" : Bare, at, at + way, plane.Chance(0.05f, 0.7f), 0.03f);
        }
    }

    /// <summary>A wing as a body between sections: where, how deep, how thick.</summary>
    static void Wing(House plane, Vector3 root, Vector3 tip, Vector3 chordRoot, Vector3 chordTip, float thickRoot, float thickTip,
        string finish)
    {
        var up = Vector3.Cross(chordRoot, tip - root).Normalised;
        if (up.Y < 0 && MathF.Abs(up.Y) > 0.3f) up = -up;
        Vector3[] Section(Vector3 at, Vector3 chord, float thick) => [.. new[] { (0f, 0f), (0.08f, 0.4f), (0.3f, 0.5f), (0.65f, 0.32f),
            (1, 0.02f), (0.65f, -0.3f), (0.3f, -0.45f), (0.08f, -0.35f) }.Select(p => at + chord * p.Item1 + up * thick * p.Item2)];
        List<Vector3[]> rings = [.. Enumerable.Range(0, 9).Select(i =>
            Section(Vector3.Lerp(root, tip, i / 8f), Vector3.Lerp(chordRoot, chordTip, i / 8f),
            thickRoot + (thickTip - thickRoot) * i / 8))];
        var body = Solids.Loft(rings, crease: 40);
        // whichever way it was drawn, its outside is outside
        var inside =
            body.Corners.Average(corner => Vector3.Dot(corner.Normal, corner.Position - (root + tip) / 2 - (chordRoot + chordTip) / 4)) < 0;
        plane.Put(finish, inside ? body.Flip() : body, loose: false);
    }

    static void Wings(House plane)
    {
        // the left one broke at its root and lies with its tip on the ground
        var root = new Vector3(-2.6f, 5.4f, 6.5f);
        var tip = new Vector3(-27, 0.5f, -3.5f);
        Wing(plane, root, tip, new(0, -0.5f, -7.5f), new(0, -0.05f, -2.6f), 1.1f, 0.35f, White);
        for (var i = 0; i < 6; i++)
        {
            var at = Vector3.Lerp(root, tip, (i + 0.5f) / 6);
            var deep = 7.5f - 4.9f * (i + 0.5f) / 6;
            plane.Stop(White, at - new Vector3(0, 0.25f, deep / 2), new(deep * 0.95f, 0.7f - i * 0.06f, Vector3.Distance(root, tip) / 6),
                Rotations.Look(tip - root));
        }
        // of the right one the stump is left
        Wing(plane, new(2.6f, 5.3f, 6.5f), new(9.5f, 4.6f, 3.6f), new(0, -0.3f, -7.3f), new(0, -0.4f, -5), 1.1f, 0.8f, "metal skin|rust");
        plane.Beam(Bare, new(9, 4.5f, 2), new(12.6f, 3.6f, 0.6f), 0.2f, 0.3f);
        plane.Beam(Bare, new(9, 4.4f, 0.3f), new(11.2f, 3.1f, -0.8f), 0.15f, 0.25f);
        // engines: two fell with the wing, one rolled away on the other side
        foreach (var (x, z, yaw) in new[] { (-9.5f, 5.5f, 8f), (-17f, 1.8f, -14f), (12.5f, 6f, 55f) })
        {
            var turn = Rotations.Euler(0, yaw, 0);
            var engine = Solids.Lathe(20, (0, -2.3f), (0.35f, -2.2f), (0.62f, -1.6f), (1.15f, -1.2f), (1.32f, 0.3f), (1.28f, 1.7f),
                (1.12f, 1.8f), (1.05f, 1.2f), (0.2f, 1.1f), (0, 1.5f));
            plane.Put(yaw > 20 ? "metal engine|rust" : "metal engine|plane white", engine.Turn(turn).Move(x, 1.05f, z), loose: false);
            plane.Stop("metal engine", new(x, 1.1f, z), new(2.1f, 2.2f, 3.6f), turn);
        }
    }

    /// <summary>Of another plane only this is left: it stands on a piece of the hull, and is seen from everywhere.</summary>
    public static void Fin(House plane)
    {
        plane.Soot = at => 0.8f * Paints.Smooth(4.5f, 0, at.Y + Noise.Rough(at * 0.5f, 3) * 3);
        var hull = Solids.Lathe(20, (1.45f, -3), (1.32f, -0.4f), (0.85f, 3), (0.78f, 3), (1.24f, -0.4f), (1.37f, -3), (1.45f, -3));
        plane.Put(White, hull.Turn(0, 0, 14).Move(0, 0.95f, 0), loose: false);
        plane.Stop(White, new(0, 0.95f, 0), new(2.3f, 2.3f, 5.8f));
        Wing(plane, new(0, 1.7f, 2.4f), new(1.3f, 9.2f, -1.2f), new(0, 0.1f, -5.2f), new(0, 0, -2.3f), 0.6f, 0.25f, White);
        Wing(plane, new(0.9f, 1.1f, 0.8f), new(3.4f, 0.25f, 0.2f), new(0, 0, -2.6f), new(0, 0, -1.6f), 0.35f, 0.2f, Blue);
    }

    static void Tail(House plane)
    {
        var foot = new Vector3(0, 6.2f, Long / 2 - 35);
        Wing(plane, foot, foot + new Vector3(0.35f, 8.6f, -6.4f), new(0, 0.2f, -9), new(0, 0, -4.6f), 0.9f, 0.4f, White);
        foreach (var side in new[] { -1, 1 })
            Wing(plane, new(side * 0.6f, 6, Long / 2 - 39), new(side * 8.5f, side < 0 ? 6.9f : 5.2f, Long / 2 - 43.5f), new(0, 0, -5.2f),
                new(0, 0, -2.4f), 0.6f, 0.25f, side < 0 ? White : Blue);
        plane.Stop(White, new(0, 5.6f, Long / 2 - 40.5f), new(2.6f, 2.4f, 10));
        // a strut holds up what fire left of it
        foreach (var x in new[] { -1.1f, 1.1f })
        {
            plane.Rod(Bare, new(x, -0.3f, Long / 2 - 36), new(x * 0.8f, 4.6f, Long / 2 - 36), 0.14f);
            plane.Stop(Bare, new(x, 2.2f, Long / 2 - 36), new(0.3f, 4.6f, 0.3f));
        }
    }
}
