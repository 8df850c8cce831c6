/*
 * Renders the menu's background as a small 3D scene and saves it as a JPEG. Make sets up a Photo
 * with eye, sun and sky, then the Add methods hand it meshes, each with a paint function that
 * answers with the surface at a point; only then is the picture taken, calmed, developed and
 * encoded. Land is the one height function that eye, grass, trees and soldiers stand on, so a
 * change to it moves them all. Sky builds on Glow, and both measure against the same sun
 * direction. Grass and trees draw from random numbers with fixed seeds, so an added or dropped
 * draw rearranges what follows it.
 */
namespace Lorvex.Art;

/// <summary>
/// What stands behind the menu: a patrol comes back over the fields, the sun low behind it. The left half stays calm, because
/// the menu lies there.
/// </summary>
static class Poster
{
    const int Width = 1920;
    const int Height = 1080;
    const string Soldier = "Lorvex/Soldier3/SK_AAA_Soldier";

    /// <summary>
    /// Points from the scene toward the sun: Glow and Sky take its dot product with the line of
    /// sight, which is greatest when looking straight at it.
    /// </summary>
    static readonly Vector3 sun = (Rotations.Euler(-8.5f, 27, 0) * Vector3.UnitZ).Normalised;
    static readonly Vector3 sunColor = new Vector3(1, 0.62f, 0.33f) * 5.2f;

    /// <summary>Where each walks, where he looks, how far he is in his step, and how he carries his rifle.</summary>
    static readonly (float X, float Z, float Heading, float Step, float Raise)[] patrol =
    [
        (0.98f, 3.1f, 194, 0.08f, 0), (2.75f, 5.6f, 203, 0.62f, 1), (1.05f, 8.8f, 190, 0.30f, 0), (3.9f, 11.5f, 199, 0.85f, 0),
        (2.35f, 15.5f, 192, 0.48f, 1), (4.5f, 22, 195, 0.15f, 0),
    ];

    [Recipes]
    static IEnumerable<Recipe> All() => [new("lorvex_menu", Make, 50)];

    static void Make(Work work)
    {
        // The eye is 1.12 above the land at the origin, so it follows when Land changes there.
        var photo = new Photo { Eye = new Vector3(0, Land(0, 0) + 1.12f, 0), Sun = sun, SunColor = sunColor, Sky = Sky, Glow = Glow,
            Haze = 0.0042f, Focus = 3.9f, Lens = 0.004f };
        AddLand(photo, work);
        AddGrass(photo, work);
        AddTrees(photo);
        AddPatrol(photo, work);
        var light = Darkroom.Calm(photo.Take(Width, Height, Rotations.Euler(-3.5f, 4, 0), 33, 6), Width, Height);
        work.Save(".jpg", TextureFile.Encode(Darkroom.Develop(light, Width, Height).ToTexture(), jpeg: true, 93));
    }

    // ---- the land ----

    static float Land(float x, float z)
    {
        // The broad hills fade in with distance: nothing at z 0, half at 10, full from 20 on.
        // Water repeats this term, so that its level follows the hills; change both together.
        var land = (Perlin.Noise(x * 0.05f + 3, z * 0.05f + 8) - 0.5f) * 1.3f * Math.Clamp(z / 20, 0, 1)
            + (Perlin.Noise(x * 0.3f, z * 0.3f + 4) - 0.5f) * 0.28f;
        land += (Perlin.Noise(x * 1.7f + 9, z * 1.7f) - 0.5f) * 0.10f + (Perlin.Noise(x * 6.1f, z * 6.1f + 2) - 0.5f) * 0.035f;
        // two ruts that lead toward the horizon
        var rut = x - 0.5f - 0.12f * z - 0.5f * MathF.Sin(z * 0.16f);
        // The track's centre line above is repeated in AddGrass, and without the sine in AddTrees.
        // Whoever moves the track has to move it there too.
        foreach (var side in (ReadOnlySpan<float>)[-0.85f, 0.85f])
        {
            var near = (rut - side) / 0.3f;
            // A hollow with a raised edge. In the middle of a rut near is 0 and the land sinks by
            // about 0.126; 0.4 to either side near * near is 1.8 and it rises by about 0.08.
            land += 0.10f * MathF.Exp(-(near * near - 1.8f) * (near * near - 1.8f)) - 0.13f * MathF.Exp(-near * near);
        }
        return land;
    }

    /// <summary>Water stands below this in the ruts.</summary>
    static float Water(float x, float z) => (Perlin.Noise(x * 0.05f + 3, z * 0.05f + 8) - 0.5f) * 1.3f * Math.Clamp(z / 20, 0, 1) - 0.13f
        + (Perlin.Noise(x * 0.12f + 31, z * 0.12f) - 0.5f) * 0.12f;

    static void AddLand(Photo photo, Work work)
    {
        const int rows = 620;
        const int columns = 420;
        // The index array has room for exactly two triangles per cell, and the loop fills it to
        // the end.
        var mesh = new Mesh { Positions = new Vector3[rows * columns], Parts = [new int[(rows - 1) * (columns - 1) * 6]] };
        var at = 0;
        for (var row = 0; row < rows; row++)
            for (var column = 0; column < columns; column++)
            {
                // as fine as it is near
                var z = 0.7f * MathF.Pow(900, row / (rows - 1f));
                // z grows by about 1.1 percent with each row, from 0.7 to 630, with 21 halfway.
                // The rows widen with it, from about 5.5 to 1327, to fill the view at any
                // distance.
                var x = (column / (columns - 1f) - 0.5f) * (z * 2.1f + 4);
                mesh.Positions[row * columns + column] = new Vector3(x, Land(x, z), z);
                // A corner closes the cell behind it and to its left, which the first row and
                // column don't have.
                if (row == 0 || column == 0) continue;
                // a and c are the near corners, b and d the far ones. Both triangles run the same
                // way round, so both face up.
                var (a, b) = ((row - 1) * columns + column - 1, row * columns + column - 1);
                var (c, d) = ((row - 1) * columns + column, row * columns + column);
                foreach (var corner in (ReadOnlySpan<int>)[a, b, c, c, b, d]) mesh.Parts[0][at++] = corner;
            }
        mesh.RecalculateNormals();

        var mud = work.Texture("Lorvex/Ground/ground_a");
        var bumps = work.Texture("Lorvex/Ground/ground_a_n");
        var meadow = work.Texture("Lorvex/Ground/ground_d");
        photo.Add(mesh, Matrix4x4.Identity, _ => Paint);
        mesh.Destroy();

        Seen Paint(Vector3 at, Vector2 uv, ref Vector3 normal)
        {
            // The mesh has no texture coordinates, so the place on the ground serves: mud repeats
            // every 3 units, the meadow every 3.75.
            var place = new Vector2(at.X, at.Z) / 3;
            if (at.Y < Water(at.X, at.Z))
            {
                // The ground's normal is replaced by an almost level one, so that the bumps of the
                // mud below don't show in the water.
                var wave = (Perlin.Noise(at.X * 9, at.Z * 9) - 0.5f) * 0.012f;
                normal = new Vector3(wave, 1, wave).Normalised;
                return new Seen(new Vector3(0.012f, 0.010f, 0.008f), 1);
            }
            // Read without the colour curve, because these are directions: 0.5 means no tilt, and
            // the two channels lean the normal along x and z.
            var bump = Of(bumps, place, linear: true);
            normal = (normal + new Vector3(bump.X - 0.5f, 0, bump.Y - 0.5f) * 1.7f).Normalised;
            // The same noise decides in AddGrass where tufts grow, so they stand on the green.
            // Here green begins at 0.42 and is full at 0.62; there the limit lies between 0.38 and
            // 0.50.
            var green = Smooth.Step((Perlin.Noise(at.X * 0.22f + 5, at.Z * 0.22f + 1) - 0.42f) * 5);
            var soil = Vector3.Lerp(Of(mud, place).AsVector3() * 0.75f, Of(meadow, place * 0.8f).AsVector3(), green);
            return new Seen(soil, 0.25f * (1 - green));
        }
    }

    static void AddGrass(Photo photo, Work work)
    {
        var random = new Random(12);
        string[] names = ["lx_grass_dry_a", "lx_grass_dry_b", "lx_grass_tall_a", "lx_grass_tall_b", "lx_grass_weeds_a", "lx_grass_short_a"];
        var tufts = names.Select(name => work.Model("Lorvex/Models/Nature/" + name)).ToArray();
        var picture = work.Texture("Lorvex/Nature/tufts");
        for (var i = 0; i < 5200; i++)
        {
            // The power crowds the tufts near the eye: a draw of 0.5 gives z 14.4, though they
            // reach to 61.3.
            var z = 1.3f + 60 * MathF.Pow(random.NextSingle(), 2.2f);
            var x = (random.NextSingle() - 0.5f) * (z * 1.7f + 2);
            var free = MathF.Abs(x - 0.5f - 0.12f * z - 0.5f * MathF.Sin(z * 0.16f));
            // Keeps a ragged strip of 1.5 to 2.5 on both sides of the track's middle bare, which
            // covers the ruts at 0.85. Skipped tries aren't repeated, so fewer than 5200 tufts
            // stand.
            if (free < 1.5f + random.NextSingle() || Perlin.Noise(x * 0.22f + 5, z * 0.22f + 1) < 0.38f + random.NextSingle() * 0.12f)
                continue;
            var tuft = tufts[random.Next(tufts.Length)];
            // Scaled and turned about its own root first and moved last; the other way round the
            // turn would swing it around the origin. It is sunk by 0.03 so that no root hangs over
            // uneven ground.
            var place = Matrix4x4.CreateScale(0.55f + random.NextSingle() * 0.6f)
                * Matrix4x4.CreateRotationY(random.NextSingle() * MathF.Tau) * Matrix4x4.CreateTranslation(x, Land(x, z) - 0.03f, z);
            var mesh = tuft.Parts.First(part => part.Mesh != null).Mesh!;
            photo.Add(mesh, place, _ => Paint, Blade);
        }

        Seen Paint(Vector3 at, Vector2 uv, ref Vector3 normal) => new(Of(picture, uv).AsVector3(), 0, 0.8f);
        // Whether the tuft is there at this point or the picture is see-through: the nearest
        // pixel's alpha has to be above 110 of 255. The remainder repeats the picture beyond 1,
        // but keeps a minus sign, so uv must not be negative.
        bool Blade(Vector2 uv) =>
            picture.Pixels[((int)(uv.Y * picture.Height) % picture.Height * picture.Width + (int)(uv.X * picture.Width) % picture.Width) * 4
                + 3] > 110;
    }

    // ---- what is left of the tree line ----

    static void AddTrees(Photo photo)
    {
        var random = new Random(31);
        Seen Bark(Vector3 at, Vector2 uv, ref Vector3 normal) =>
            new(new Vector3(0.030f, 0.025f, 0.020f) * (0.6f + Perlin.Noise(at.X * 14, at.Y * 3) * 0.9f));
        for (var i = 0; i < 46; i++)
        {
            var along = i / 45f;
            // The row runs from (-52, 34) to (40, 84), each tree a little off it, and leaves a gap
            // where the track passes.
            var (x, z) = (float.Lerp(-52, 40, along) + random.NextSingle() * 1.5f, float.Lerp(34, 84, along) + random.NextSingle() * 2.5f);
            if (MathF.Abs(x - 0.5f - 0.12f * z) < 4) continue;
            // Two of three on average stand, 8 to 16 tall and with branches; the others are bare
            // stumps of 3 to 11 with a splintered end.
            var standing = random.Next(3) > 0;
            var tall = (standing ? 8 : 3) + random.NextSingle() * 8;
            Branch(new Vector3(x, Land(x, z) - 0.3f, z),
                new Vector3(random.NextSingle() * 0.16f - 0.08f, 1, random.NextSingle() * 0.16f - 0.08f), tall, 0.16f + tall * 0.012f,
                standing ? 2 : 0, !standing);
        }

        // a bent tube with smaller ones on it; shelled ones end in a splinter
        void Branch(Vector3 from, Vector3 way, float length, float thick, int further, bool shelled)
        {
            // Corners per ring and pieces along the length: trunks and boughs are round enough to
            // be seen close, the last twigs are three-sided to save triangles.
            var (around, pieces) = further > 0 ? (7, 7) : shelled ? (7, 4) : (3, 3);
            var mesh = new Mesh { Positions = new Vector3[(pieces + 1) * around], Parts = [new int[pieces * around * 6]] };
            var at = from;
            var corner = 0;
            way = way.Normalised;
            for (var i = 0; i <= pieces; i++)
            {
                var turn = Rotations.FromTo(Vector3.UnitY, way);
                // Thins evenly to 18 percent of the thickness at the end.
                var radius = thick * (1 - 0.82f * i / pieces);
                for (var k = 0; k < around; k++)
                {
                    var (sin, cos) = MathF.SinCos(k * MathF.Tau / around);
                    // Only the last ring of a shelled trunk is torn: each of its corners is pushed
                    // along the trunk by up to five times the thickness.
                    var splinter = i == pieces && shelled ? random.NextSingle() * thick * 5 : 0;
                    mesh.Positions[i * around + k] = at + turn * new Vector3(cos * radius, splinter, sin * radius);
                    // The last ring has no piece after it, so it gets corners but no faces.
                    if (i == pieces) continue;
                    var (a, b) = (i * around + k, i * around + (k + 1) % around);
                    foreach (var one in (ReadOnlySpan<int>)[a, a + around, b, b, a + around, b + around]) mesh.Parts[0][corner++] = one;
                }
                // Two from each ring but the lowest two, so six rings give 12. A standing tree
                // thus has 12 boughs with 12 twigs each, 157 meshes with the trunk; one more level
                // would multiply that by about twelve.
                if (further > 0 && i >= 2)
                    for (var k = 0; k < 2; k++)
                    {
                        // Leans about 40 degrees away from the parent, to a random side of it.
                        var aside = turn * (Rotations.Euler(0, random.NextSingle() * 360, 0) * new Vector3(0.75f, 0.9f, 0));
                        Branch(at, aside, length * (0.16f + 0.2f * random.NextSingle()) * (further == 2 ? 1 : 1.3f),
                            radius * 0.42f, further - 1, false);
                    }
                at += way * (length / pieces);
                // Bends only after the step, so that each ring sits square to the way that follows
                // it. The small upward share draws the branch toward the light.
                way = (way + new Vector3(random.NextSingle() - 0.5f, 0.12f, random.NextSingle() - 0.5f) * 0.22f).Normalised;
            }
            mesh.RecalculateNormals();
            photo.Add(mesh, Matrix4x4.Identity, _ => Bark);
            mesh.Destroy();
        }
    }

    // ---- the patrol ----

    static readonly string[] worn = ["BalaclavaA", "ShirtA", "PantsA", "BootsA", "GlovesA", "VestA", "VestPresetA_AKMag", "WarBeltPresetA",
        "HelmetA", "HelmetCoverA", "HeadPhonesA"];

    /// <summary>Which picture and which tape belong to a slot, by how its name begins.</summary>
    static readonly (string Slot, string Picture, string Tape)[] cloths =
    [
        ("eye", "eye", ""), ("m_arms", "arms", ""), ("m_head", "face", ""), ("uv2", "shirt_mm14", "ua_shirt"),
        ("uv3", "pants_mm14", "ua_pants"), ("uv4", "vest_mm14", ""),
        ("uv5", "pouch_mm14", ""), ("uv6", "head_mm14", "ua_head"), ("uv7", "gloves_tan", ""),
        ("akmag", "akmag", ""), ("", "pouch_mm14", ""),
    ];

    static void AddPatrol(Photo photo, Work work)
    {
        var model = work.Model(Soldier);
        var walk = work.Model("Lorvex/Move/walk_forward").Clips[0];
        var rifle = work.Model("Lorvex/Weapons/ak74l");
        // In the order of cloths, because the index found there picks the paint here. Made once,
        // so that all men share the loaded pictures.
        var paints = cloths.Select(cloth =>
        {
            var picture = work.Texture($"Lorvex/Soldier3/tex/{cloth.Picture}");
            var tape = cloth.Tape == "" ? null : work.Texture($"Lorvex/Soldier3/tape/tape_{cloth.Tape}");
            return (Photo.Paint)((Vector3 at, Vector2 uv, ref Vector3 normal) =>
            {
                var color = Of(picture, uv);
                if (tape == null) return new Seen(color.AsVector3(), 0.1f);
                var mask = Of(tape, uv, linear: true);
                // The head's tape mask lies in the alpha channel, the others' in red and green. It
                // is read linear, as an amount and not a colour.
                var taped = cloth.Tape.EndsWith("head") ? mask.W : MathF.Max(mask.X, mask.Y);
                return new Seen(Vector3.Lerp(color.AsVector3(), new Vector3(0.86f, 0.52f, 0.01f), taped), 0.1f + taped * 0.2f);
            });
        }).ToArray();

        foreach (var man in patrol)
        {
            var soldier = model.Spawn(Node.Apart("patrol"));
            soldier.SetPose(new Vector3(man.X, Land(man.X, man.Z), man.Z), Rotations.Euler(0, man.Heading, 0));
            var rig = new Rig(soldier);
            // Fits the walk to this skeleton: a bone's name loses what stands before its first
            // colon, so "a:Hips" becomes "Hips", and a name without one stays whole, as IndexOf
            // gives -1. Positions are emptied, so the clip brings none of its own.
            var here = new Clip { Name = "walk", Length = walk.Length, FrameRate = walk.FrameRate, Loops = true, Tracks =
                [.. walk.Tracks.Select(track => track with { Bone = track.Bone[(track.Bone.IndexOf(':') + 1)..], Positions = [] })] };
            rig.Pose(here, man.Step * walk.Length);
            // After the pose, whose arms it overrides and whose chest it measures from, and before
            // Bake, which has to see the finished arms.
            Carry(rig, soldier, rifle, photo, man.Raise);
            foreach (var piece in soldier.GetAllBelow<SkinnedRenderer>(inactive: true))
            {
                // Names run garment, two underscores, slot: "ShirtA__uv2" is worn and painted with
                // shirt_mm14. A worn piece needs both halves. The first slot that fits wins, so
                // the empty one, which fits everything, has to stay last in cloths.
                var names = piece.Node.Name.Split("__");
                if (!worn.Contains(names[0])) continue;
                var mesh = piece.Bake();
                photo.Add(mesh, piece.Node.ToWorld, _ => paints[Array.FindIndex(cloths, cloth => names[1].StartsWith(cloth.Slot))]);
                mesh.Destroy();
            }
        }
    }

    /// <summary>Both hands on the rifle, across the chest or half raised.</summary>
    static void Carry(Rig rig, Node soldier, Model rifle, Photo photo, float raise)
    {
        var chest = rig["Spine2"]!;
        var forward = soldier.Rotation;
        // Only whether raise is above 0 counts; values between 0 and 1 make no half-way pose.
        var turn = forward * (raise > 0 ? Rotations.Euler(14, -28, 0) : Rotations.Euler(38, -52, 0));
        // The rifle is placed first, from the chest and in the direction the man faces, and the
        // hands are then brought to it. Raised, it lies 0.12 higher than when carried low.
        var grip = chest.Position + forward * (raise > 0 ? new Vector3(0.13f, 0.02f, 0.30f) : new Vector3(0.14f, -0.10f, 0.27f));
        var place = Matrix4x4.CreateFromQuaternion(turn) * Matrix4x4.CreateTranslation(grip);
        Reach("Right", grip + turn * new Vector3(0.015f, -0.05f, -0.02f));
        Reach("Left", grip + turn * (rifle.Points["Support"] + new Vector3(-0.02f, -0.02f, -0.03f)));

        // A mesh with more surfaces than the part has materials uses the last one for the rest. A
        // missing material gives no paint.
        foreach (var part in rifle.Parts)
            if (part.Mesh is { } mesh)
                photo.Add(mesh, place, number => part.Materials[Math.Min(number, part.Materials.Length - 1)] is { } material
                    ? PaintOf(material) : null);

        // The wrist stops 0.085 short of the target, on the line from the elbow to it. Each solve
        // moves the elbow and with it that line, so it is repeated three times, each starting from
        // the last elbow.
        void Reach(string side, Vector3 target)
        {
            var upper = rig[side + "Arm"]!;
            var lower = rig[side + "ForeArm"]!;
            var hand = rig[side + "Hand"]!;
            // Mirrors the elbow's direction and the curl of the fingers for the left side.
            var sign = side == "Left" ? -1 : 1;
            // what is held lies in the palm, a little beyond the wrist
            for (var i = 0; i < 3; i++)
                Limb.Reach(upper, lower, hand, target - (target - lower.Position).Normalised * 0.085f,
                    forward * new Vector3(sign * 0.7f, -1, -0.25f));
            // After the arm is solved, the hand is laid in line with the forearm. The fingers then
            // curl relative to it, and joints the skeleton lacks are passed over.
            hand.Rotation = lower.Rotation;
            foreach (var finger in (ReadOnlySpan<string>)["Index", "Middle", "Ring", "Pinky"])
                for (var joint = 1; joint <= 3; joint++)
                    if (rig[$"{side}Hand{finger}{joint}"] is { } bone)
                        bone.LocalRotation = Rotations.Euler(0, 0, -sign * 52);
        }
    }

    static Photo.Paint PaintOf(Material material)
    {
        var picture = material.Texture;
        // Made linear, because Of gives linear light too and the two are multiplied. Without a
        // picture the tint alone is the colour.
        var tint = material.Color.ToLinear().AsVector3();
        return (Vector3 at, Vector2 uv, ref Vector3 normal) => new Seen(picture ? Of(picture, uv).AsVector3() * tint : tint, 0.5f);
    }

    // ---- the sky ----

    static Vector3 Glow(Vector3 way)
    {
        var up = MathF.Max(way.Y, 0);
        var toward = MathF.Max(Vector3.Dot(way, sun), 0);
        // 1 at the horizon and below, half at a height of 0.126: what keeps the warm colours low.
        var low = MathF.Exp(-up * 5.5f);
        var sky = Vector3.Lerp(new Vector3(0.13f, 0.155f, 0.19f), new Vector3(0.50f, 0.36f, 0.25f), low);
        sky += new Vector3(1, 0.50f, 0.20f) * (1.1f * MathF.Pow(toward, 14) * low + 0.28f * MathF.Pow(toward, 3) * low);
        // The high power leaves only a small bright spot: about 4 degrees from the sun it is down
        // to half.
        return sky + new Vector3(1, 0.72f, 0.42f) * (3.0f * MathF.Pow(toward, 300));
    }

    /// <summary>With heavy clouds, lit from below where the sun is, and smoke.</summary>
    static Vector3 Sky(Vector3 way)
    {
        var sky = Glow(way);
        var toward = MathF.Max(Vector3.Dot(way, sun), 0);
        var low = MathF.Exp(-MathF.Max(way.Y, 0) * 5.5f);
        if (way.Y > 0.01f)
        {
            // Lays the clouds on a flat ceiling, so they crowd together toward the horizon. The
            // added 0.10 keeps the division from running away there.
            var plane = new Vector2(way.X, way.Z) / (way.Y + 0.10f);
            var mass = Noise.Rough(plane.X * 0.55f + 3, plane.Y * 0.8f + 1, 5) * 0.75f;
            // No cloud below a height of 0.036 and full cover from 0.107, so the cover has no hard
            // lower edge.
            var thick = Smooth.Step((mass + 0.18f) * 2.1f) * Math.Clamp(way.Y * 14 - 0.5f, 0, 1);
            // Thin parts catch the most sunlight, thick ones stay dark.
            var edge = 1 - thick;
            var cloud = new Vector3(0.10f, 0.105f, 0.12f) + new Vector3(0.9f, 0.40f, 0.16f)
                * (MathF.Pow(toward, 4) * (0.25f + 1.6f * edge) * low * 1.6f) + new Vector3(0.10f, 0.07f, 0.05f) * edge;
            sky = Vector3.Lerp(sky, cloud, thick * 0.92f);
        }
        // Last, so that the smoke stands in front of the clouds.
        return Smoke(way, sky, toward);
    }

    /// <summary>Columns of smoke far off, bent by the wind: heading in degrees, width, darkness.</summary>
    static readonly (float Heading, float Wide, float Dark)[] fires = [(-3, 0.030f, 0.9f), (13, 0.022f, 0.75f),
        (41, 0.034f, 0.8f), (-24, 0.026f, 0.7f)];

    static Vector3 Smoke(Vector3 way, Vector3 sky, float toward)
    {
        var heading = MathF.Atan2(way.X, way.Z);
        var height = way.Y;
        if (height < -0.01f) return sky;
        foreach (var (place, wide, dark) in fires)
        {
            // The column leans further the higher it gets: at a height of 0.2 by 0.152, or about 9
            // degrees, before the noise sways it.
            var bent = place * Angles.ToRadians + height * 0.5f + height * height * 1.3f
                + (Perlin.Noise(height * 9 + place, 3) - 0.5f) * 0.05f;
            // Spreads as it rises, from 0.35 of the given width at the horizon to 1.45 at a height
            // of 0.2.
            var width = wide * (0.35f + height * 5.5f);
            var off = (heading - bent) / width;
            // Out here the falloff alone is at -2.4, so the costly noise is spared.
            if (MathF.Abs(off) > 2.2f) continue;
            var puffs = Noise.Rough(heading * 26 + place, height * 20, 4, 0, 5);
            var thick = Math.Clamp(1.25f - off * off * 0.75f + puffs * 1.1f - height * 2.2f, 0, 1) * dark;
            // Brighter toward greater headings, so each column has a lit and a dark side.
            var side = Math.Clamp(0.5f + off * 0.45f + puffs, 0, 1);
            var smoke = new Vector3(0.045f, 0.042f, 0.042f) + new Vector3(0.55f, 0.26f, 0.11f) * (side * MathF.Pow(toward, 3) * 0.5f);
            sky = Vector3.Lerp(sky, smoke, Smooth.Step(thick));
        }
        return sky;
    }

    // ---- textures ----

    static readonly float[] toLight = [.. Enumerable.Range(0, 256).Select(i => new Color(i / 255f, 0, 0).ToLinear().X)];

    /// <summary>A texture's colour as light, its four nearest pixels mixed.</summary>
    static Vector4 Of(Texture texture, Vector2 uv, bool linear = false)
    {
        // Pixel centres lie at halves: with a width of 4, uv.X 0.5 gives 1.5, an even mix of
        // pixels 1 and 2.
        var (x, y) = (uv.X * texture.Width - 0.5f, uv.Y * texture.Height - 0.5f);
        // Floor and not a plain cast: uv 0 gives -0.5, which has to become -1 for the weights to
        // stay between 0 and 1. At then wraps it, so pictures repeat without a seam.
        var (left, low) = ((int)MathF.Floor(x), (int)MathF.Floor(y));
        return Vector4.Lerp(Vector4.Lerp(At(0, 0), At(1, 0), x - left), Vector4.Lerp(At(0, 1), At(1, 1), x - left), y - low);

        Vector4 At(int right, int up)
        {
            var (column, row) = (Noise.Wrap(left + right, texture.Width), Noise.Wrap(low + up, texture.Height));
            var i = (row * texture.Width + column) * 4;
            var pixels = texture.Pixels;
            // Colours are turned to light before they are mixed; alpha is an amount and is only
            // divided.
            return linear ? new Vector4(pixels[i], pixels[i + 1], pixels[i + 2], pixels[i + 3]) / 255
                : new Vector4(toLight[pixels[i]], toLight[pixels[i + 1]], toLight[pixels[i + 2]], pixels[i + 3] / 255f);
        }
    }
}
