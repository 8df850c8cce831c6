namespace Lorvex;

/// <summary>Trenches dressed with scanned things, where a build has them: see <see cref="LXScans"/>.</summary>
sealed class ScannedTrenches(LXField on, Scatter things) : FieldWork(on)
{
    static float WallShare => Device.Mobile ? 0.08f : 0.12f;

    readonly Random random = new(9973);
    int walls, props, ladders, bags, wire;

    /// <returns>How many bags lie on the parapets: ours aren't needed there.</returns>
    public int Dress()
    {
        foreach (var line in Trenches.dugLines)
        {
            var length = LengthOf(line);
            foreach (var side in (float[])[-1, 1]) LineWalls(line, length, side);
            Litter(line, length);
            LeanLadders(line, length);
        }
        PileBags();
        if (!Device.Mobile)
            foreach (var u in (float[])[F0 + 24, F1 - 24])
                LayWire(u);
        Log.Info($"[LX] tranchées Megascans : {wire} barbelés, {walls} parois, {props} objets, {ladders} échelles, "
            + $"{bags} sacs sur le parapet (part des parois {WallShare * 100:0} %)");
        return bags;
    }

    /// <summary>One or two in a row, then a few gaps.</summary>
    void LineWalls(DetVec2[] line, float length, float side)
    {
        var left = 0;
        var wall = false;
        for (var s = 1.2f + 2 * Draw(random); s < length - 1.2f;)
        {
            if (left-- <= 0)
            {
                wall = Draw(random) < WallShare;
                left = wall ? random.Next(2) : random.Next(5) + 1;
            }
            if (!wall || LXScans.Pick(random, true, "wall_wood", "wall_wood_low") is not { } scan)
            {
                s += 2 + 1.5f * Draw(random);
                continue;
            }
            var stretched = 0.92f + 0.16f * Draw(random);
            var half = stretched * scan.Size.X / 2;
            var at = Along(line, MathF.Min(s + half, length - 0.5f), out var way);
            var aside = way.Side * side;
            if (Trenches.NearEnd(at, half + 6.4f) || !Trenches.Lined(at, way, aside))
            {
                left = 0;
                s = s + 1.2f;
                continue;
            }
            Wall(scan, at, aside, stretched);
            s += 0.97f * 2 * half;
        }
    }

    void Wall(LXScans.Scan scan, DetVec2 at, DetVec2 aside, float stretched)
    {
        var floor = HeightAt(at.X, at.Y);
        var deep = Math.Clamp(HeightAt(at.X + aside.X * 1.95f, at.Y + aside.Y * 1.95f) - floor, 0.8f, 2.4f);
        var share = scan.Category == "wall_wood_low" && scan.Size.Y < 0.8f ? 0.5f : 1;
        var tall = Math.Clamp(deep * share / MathF.Max(scan.Size.Y, 0.3f), 0.7f, 1.9f);
        // the top leans against the earth
        var turn =
            Rotations.Look(Toward(-aside) * scan.FaceZ) * Rotations.Euler(-(6 + 3 * Draw(random)) * scan.FaceZ, 3 * Draw(random) - 1.5f, 0);
        Add(scan, World(at.X, at.Y, floor - tall * scan.Ground - 0.07f) + Toward(aside) * (0.64f + MathF.Min(scan.Size.Z, 1.2f) / 2), turn,
            stretched, tall);
        if (walls++ % 23 == 0 && Trenches.RevetSpots.Count < 14)
            Trenches.RevetSpots.Add(("mega_" + scan.Category, World(at.X, at.Y, floor + deep / 2) + 0.64f * Toward(aside), Toward(-aside)));
    }

    /// <summary>What fell down, and what was dropped.</summary>
    void Litter(DetVec2[] line, float length)
    {
        for (var s = 3f; s < length - 3; s += 6 + 7 * Draw(random))
        {
            var at = Along(line, s, out var way);
            if (Draw(random) > 0.3f || Trenches.NearEnd(at, 7)) continue;
            var aside = Draw(random) < 0.5f ? -way.Side : way.Side;
            var scan = Draw(random) < 0.55f ? LXScans.Pick(random, false, "debris_cloth", "stick", "beam_metal")
                : LXScans.Pick(random, false, "rock_scatter", "debris_rock");
            if (scan == null) continue;
            var place = at + aside * (0.8f - MathF.Min(scan.Size.Z, 0.7f) / 2);
            Add(scan, World(place.X, place.Y, HeightAt(place.X, place.Y) - 0.02f - scan.Ground),
                Facing(way) * Rotations.Euler(0, 30 * Draw(random) - 15, 0));
            props++;
        }
    }

    void LeanLadders(DetVec2[] line, float length)
    {
        const float lean = 18;
        for (var s = 8f; s < length - 8 && LXScans.Pick(random, false, "ladder") is { } scan; s += 16 + 18 * Draw(random))
        {
            var at = Along(line, s, out var way);
            var aside = Draw(random) < 0.5f ? -way.Side : way.Side;
            if (Trenches.NearDug(at + aside * 2.25f, 1.6f)) continue;
            // its length lies along x
            var up = Rotations.Look(Toward(way)) * Rotations.Euler(0, 0, 90 + lean * DetVec2.Dot(aside, way.Side));
            Add(scan, World(at.X, at.Y, HeightAt(at.X, at.Y)) + 0.35f * Toward(aside) + up * Vector3.UnitX * (scan.Size.X / 2), up);
            ladders++;
        }
    }

    void PileBags()
    {
        foreach (var (at, outward) in Trenches.BagsAtBends())
        {
            if (LXScans.Pick(random, false, "sandbag_barrier") is not { } scan) break;
            Add(scan, World(at.X, at.Y, HeightAt(at.X, at.Y) - 0.05f - scan.Ground),
                Rotations.Look(Toward(outward)) * Rotations.Euler(0, 10 * Draw(random) - 5, 0));
            bags++;
        }
    }

    void LayWire(float u)
    {
        for (var v = vMin + 20; v < vMax - 20 && LXScans.Pick(random, true, "barbed_wire") is { } scan;)
        {
            var place = new DetVec2(u + 3 * (Draw(random) - 0.5f), v + scan.Size.X / 2);
            if (!InTrench(World(place.X, place.Y, 0), 1.5f) && !Settlement.NearHouse(place.X, place.Y, 3))
            {
                Add(scan, World(place.X, place.Y, HeightAt(place.X, place.Y) - scan.Ground),
                    Facing(new(0, 1)) * Rotations.Euler(0, 10 * Draw(random) - 5, 0));
                wire++;
            }
            // gaps where shells fell
            v += 0.95f * scan.Size.X + (Draw(random) < 0.25f ? 3 + 5 * Draw(random) : 0);
        }
    }

    /// <summary>Their length lies along x.</summary>
    Quaternion Facing(DetVec2 way) => Rotations.Look(Toward(-way.Side));

    void Add(LXScans.Scan scan, Vector3 at, Quaternion turn, float wide = 1, float tall = 1) =>
        things.Add(scan.Model!, Matrix4x4.CreateScale(wide, tall, 1) * Matrix4x4.CreateFromQuaternion(turn)
            * Matrix4x4.CreateTranslation(at));
}
