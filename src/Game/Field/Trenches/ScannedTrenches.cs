namespace Lorvex;

/// <summary>Trenches dressed with scanned things, where a build has them: see <see cref="Scans"/>.</summary>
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
            var length = LXField.LengthOf(line);
            foreach (var side in (float[])[-1, 1]) LineWalls(line, length, side);
            Litter(line, length);
            LeanLadders(line, length);
        }
        PileBags();
        if (!Device.Mobile)
            foreach (var u in (float[])[Field.F0 + 24, Field.F1 - 24])
                LayWire(u);
        Log.Info($"[LX] tranchées Megascans : {wire} barbelés, {walls} parois, 0 caillebotis, {props} objets, {ladders} échelles, "
            + $"{bags} sacs sur le parapet (part des parois {WallShare * 100:0} %)");
        return bags;
    }

    /// <summary>One or two in a row, then a few gaps.</summary>
    void LineWalls(DetVec2[] line, float length, float side)
    {
        var left = 0;
        var wall = false;
        for (var s = 1.2f + 2 * LXField.Draw(random); s < length - 1.2f;)
        {
            if (left-- <= 0)
            {
                wall = LXField.Draw(random) < WallShare;
                left = wall ? random.Next(2) : random.Next(5) + 1;
            }
            if (!wall || Scans.Pick(random, true, "wall_wood", "wall_wood_low") is not { } scan)
            {
                s += 2 + 1.5f * LXField.Draw(random);
                continue;
            }
            var stretched = 0.92f + 0.16f * LXField.Draw(random);
            var half = stretched * scan.Size.X / 2;
            var at = LXField.Along(line, MathF.Min(s + half, length - 0.5f), out var way);
            var aside = way.Side * side;
            if (Trenches.NearEnd(at, half + 6.4f) || !Trenches.Lined(at, way, aside, half))
            {
                left = 0;
                s += 1.2f;
                continue;
            }
            Wall(scan, at, aside, stretched);
            s += 0.97f * 2 * half;
        }
    }

    void Wall(Scans.Scan scan, DetVec2 at, DetVec2 aside, float stretched)
    {
        var floor = Field.HeightAt(at.X, at.Y);
        var deep = Math.Clamp(Field.HeightAt(at.X + aside.X * 1.95f, at.Y + aside.Y * 1.95f) - floor, 0.8f, 2.4f);
        var share = scan.Category == "wall_wood_low" && scan.Size.Y < 0.8f ? 0.5f : 1;
        var tall = Math.Clamp(deep * share / MathF.Max(scan.Size.Y, 0.3f), 0.7f, 1.9f);
        // the top leans against the earth
        var turn =
            Rotations.Look(Field.Toward(-aside) * scan.FaceZ) * Rotations.Euler(-(6 + 3 * LXField.Draw(random)) * scan.FaceZ,
            3 * LXField.Draw(random) - 1.5f, 0);
        Add(scan, Field.World(at.X, at.Y, floor - tall * scan.Ground - 0.07f)
            + Field.Toward(aside) * (0.64f + MathF.Min(scan.Size.Z, 1.2f) / 2), turn,
            stretched, tall);
        if (walls++ % 23 == 0 && Trenches.RevetSpots.Count < 14)
            Trenches.RevetSpots.Add(("mega_" + scan.Category, Field.World(at.X, at.Y, floor + deep / 2) + 0.64f * Field.Toward(aside),
                Field.Toward(-aside)));
    }

    /// <summary>What fell down, and what was dropped.</summary>
    void Litter(DetVec2[] line, float length)
    {
        for (var s = 3f; s < length - 3; s += 6 + 7 * LXField.Draw(random))
        {
            var at = LXField.Along(line, s, out var way);
            if (LXField.Draw(random) > 0.3f || Trenches.NearEnd(at, 7)) continue;
            var aside = LXField.Draw(random) < 0.5f ? -way.Side : way.Side;
            var scan = LXField.Draw(random) < 0.55f ? Scans.Pick(random, false, "debris_cloth", "stick", "beam_metal")
                : Scans.Pick(random, false, "rock_scatter", "debris_rock");
            if (scan == null) continue;
            var deep = MathF.Min(scan.Size.Z, 0.7f);
            var place = at + aside * (0.8f - deep / 2);
            // no corner hangs in the air
            var ground = Field.HeightAt(place.X, place.Y);
            foreach (var along in (float[])[-0.45f, 0.45f])
                foreach (var across in (float[])[-0.45f, 0.45f])
                {
                    var corner = place + way * (along * scan.Size.X) + aside * (across * deep);
                    ground = MathF.Min(ground, Field.HeightAt(corner.X, corner.Y));
                }
            Add(scan, Field.World(place.X, place.Y, ground - 0.02f - scan.Ground),
                Facing(way) * Rotations.Euler(0, 30 * LXField.Draw(random) - 15, 0));
            props++;
        }
    }

    void LeanLadders(DetVec2[] line, float length)
    {
        const float lean = 18;
        for (var s = 8f; s < length - 8 && Scans.Pick(random, false, "ladder") is { } scan; s += 16 + 18 * LXField.Draw(random))
        {
            var at = LXField.Along(line, s, out var way);
            var aside = LXField.Draw(random) < 0.5f ? -way.Side : way.Side;
            if (Trenches.NearDug(at + aside * 2.25f, 1.6f)) continue;
            // its length lies along x; the top leans against the earth
            var up = Rotations.Look(Field.Toward(way)) * Rotations.Euler(0, 0, 90 - lean * DetVec2.Dot(aside, way.Side));
            Add(scan, Field.World(at.X, at.Y, Field.HeightAt(at.X, at.Y)) + 0.35f * Field.Toward(aside)
                + up * new Vector3(scan.Size.X / 2, -scan.Size.Y / 2, 0), up);
            ladders++;
        }
    }

    void PileBags()
    {
        foreach (var (at, outward) in Trenches.BagsAtBends())
        {
            if (Scans.Pick(random, false, "sandbag_barrier") is not { } scan) break;
            Add(scan, Field.World(at.X, at.Y, Field.HeightAt(at.X, at.Y) - 0.05f - scan.Ground),
                Rotations.Look(Field.Toward(outward)) * Rotations.Euler(0, 10 * LXField.Draw(random) - 5, 0));
            bags++;
        }
    }

    void LayWire(float u)
    {
        for (var v = Field.vMin + 20; v < Field.vMax - 20 && Scans.Pick(random, true, "barbed_wire") is { } scan;)
        {
            var place = new DetVec2(u + 3 * (LXField.Draw(random) - 0.5f), v + scan.Size.X / 2);
            if (!Field.InTrench(Field.World(place.X, place.Y, 0), 1.5f) && !Settlement.NearHouse(place.X, place.Y, 3))
            {
                Add(scan, Field.World(place.X, place.Y, Field.HeightAt(place.X, place.Y) - scan.Ground),
                    Facing(new(0, 1)) * Rotations.Euler(0, 10 * LXField.Draw(random) - 5, 0));
                wire++;
            }
            // gaps where shells fell
            v += 0.95f * scan.Size.X + (LXField.Draw(random) < 0.25f ? 3 + 5 * LXField.Draw(random) : 0);
        }
    }

    /// <summary>Their length lies along x.</summary>
    Quaternion Facing(DetVec2 way) => Rotations.Look(Field.Toward(-way.Side));

    void Add(Scans.Scan scan, Vector3 at, Quaternion turn, float wide = 1, float tall = 1) =>
        things.Add(scan.Model!, Matrix4x4.CreateScale(wide, tall, 1) * Matrix4x4.CreateFromQuaternion(turn)
            * Matrix4x4.CreateTranslation(at));
}
