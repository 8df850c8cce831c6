namespace Lorvex;

/// <summary>
/// A pine after the fire: a charred trunk that a shell has broken, stubs where its limbs were, some limbs with their twigs, and on those
/// that the fire only singed brown needles.
/// </summary>
sealed class BurntPine
{
    /// <summary>Where it runs, and how thick it is there.</summary>
    readonly record struct Limb(DetVec3[] Path, float[] Thick)
    {
        public float Length => DetVec3.Distance(Path[0], Path[^1]);
    }

    /// <summary>A picture of a spray of needles, grown out of a limb.</summary>
    readonly record struct Spray(DetVec3 Foot, DetVec3 Way, float Length, int Picture);

    // Metres between two whorls of limbs, and of the longest limb.
    const float Whorl = 0.75f;
    const float Longest = 2.3f;

    readonly Limb trunk;
    readonly List<Limb> limbs = [], stubs = [], twigs = [];
    readonly List<Spray> sprays = [];
    readonly Random random;

    /// <summary>How much of the torn wood is pale: what broke before the fire is black.</summary>
    readonly float pale;

    /// <param name="top">How thick it is where it broke, as a share of its foot.</param>
    /// <param name="crown">The share of its height from which on limbs were left to it; 1: none.</param>
    /// <param name="singed">It still has needles.</param>
    public BurntPine(float height, float radius, float top, float crown, bool singed, Random random)
    {
        this.random = random;
        pale = 0.25f + 0.75f * Draw();
        trunk = Trunk(height, radius, top);
        for (var up = 0.22f * height; up < height - 0.3f; up += Whorl * (0.6f + 0.7f * Draw()))
        {
            var share = up / height;
            var around = 2 * MathF.PI * Draw();
            for (var left = 2 + random.Next(3); left > 0; left--, around += 1.4f + 1.1f * Draw())
            {
                var whole = share > crown && Draw() < 0.75f;
                // the crown was widest below its middle
                var reach = Longest * (1.25f - share) * (0.55f + 0.6f * Draw());
                Grow(share, around, whole ? reach : 0.08f + 0.5f * Draw() * Draw(), whole, singed);
            }
        }

        float Draw() => LXField.Draw(random);
    }

    float Chance(float from, float to) => from + (to - from) * LXField.Draw(random);

    /// <summary>It leans the more the higher up: at the height of a man it stands where its collider does.</summary>
    Limb Trunk(float height, float radius, float top)
    {
        var steps = Math.Clamp((int)MathF.Ceiling(height / 1.2f), 5, 16);
        var leanX = Chance(-0.025f, 0.025f);
        var leanZ = Chance(-0.025f, 0.025f);
        var wobble = Chance(-0.2f, 0.2f);
        var path = new DetVec3[steps + 1];
        var thick = new float[steps + 1];
        for (var i = 0; i <= steps; i++)
        {
            var t = (float)i / steps;
            var lean = t * height * (1 + 3.5f * t);
            path[i] = new(leanX * lean + wobble * DetMath.Sin(2.2f * t), t * height, leanZ * lean + 0.6f * wobble * DetMath.Cos(1.7f * t));
            thick[i] = radius * (1 + (top - 1) * t) * (i == 0 ? 1.4f : 1);
        }
        return new(path, thick);
    }

    void Grow(float share, float around, float length, bool whole, bool singed)
    {
        var (at, thick) = On(trunk, share);
        var way = new DetVec3(DetMath.Cos(around), whole ? Chance(0, 0.45f) : Chance(-0.15f, 0.25f), DetMath.Sin(around)).Normalised;
        if (!whole)
        {
            thick = MathF.Min(thick * 0.5f, 0.035f + 0.02f * length);
            stubs.Add(new([at, at + way * length], [thick, thick * 0.6f]));
            return;
        }
        thick = MathF.Min(thick * 0.5f, 0.02f + 0.022f * length);
        // it hangs under its own weight; some are broken and hang by their fibres
        var across = DetVec3.Cross(way, DetVec3.Up).Normalised * Chance(-0.3f, 0.3f);
        var droop = Chance(0, 1) < 0.3f ? Chance(1.1f, 1.6f) : Chance(0.35f, 0.75f);
        DetVec3 Bent(float t) => at + (way * (t * (1 - 0.3f * droop * t)) + across * (t * t) - DetVec3.Up * (droop * t * t)) * length;
        var limb = new Limb([at, Bent(0.33f), Bent(0.66f), Bent(1)], [thick, thick * 0.8f, thick * 0.55f, thick * 0.25f]);
        limbs.Add(limb);
        for (var i = 0; i < 4; i++)
        {
            var (foot, bears) = On(limb, 0.35f + 0.16f * i);
            var aside = DetVec3.Cross(way, DetVec3.Up).Normalised * (i % 2 == 0 ? 1 : -1);
            var outward = (way * 0.8f + aside * Chance(0.5f, 0.9f) - DetVec3.Up * Chance(0.1f, 0.9f)).Normalised;
            var reach = length * Chance(0.16f, 0.34f);
            twigs.Add(new([foot, foot + outward * reach], [bears * 0.5f, 0.004f]));
            if (singed && share > 0.6f && Chance(0, 1) < 0.75f) sprays.Add(new(foot, outward, Chance(0.6f, 0.95f), random.Next(4)));
        }
        if (singed && share > 0.6f) sprays.Add(new(Bent(0.85f), (way - DetVec3.Up * droop).Normalised, Chance(0.7f, 1), random.Next(4)));
    }

    static (DetVec3 Place, float Thick) On(Limb limb, float share)
    {
        var at = Math.Clamp(share, 0, 0.9999f) * (limb.Path.Length - 1);
        var i = (int)at;
        return (limb.Path[i] + (limb.Path[i + 1] - limb.Path[i]) * (at - i),
            limb.Thick[i] + (limb.Thick[i + 1] - limb.Thick[i]) * (at - i));
    }

    // ---- what is seen ----

    /// <summary>Its first part is wood, its second needles. Colours of wood: how thick it is there, and how much of it is torn.</summary>
    public Mesh Shape()
    {
        var near = new Flesh(this, far: false).Mesh;
        near.Rougher = new Flesh(this, far: true).Mesh;
        return near;
    }

    sealed class Flesh
    {
        readonly List<Vector3> positions = [], normals = [];
        readonly List<Vector4> colors = [];
        readonly List<Vector2> uvs = [];
        readonly List<int> wood = [], needles = [];

        /// <summary>Metres of the shortest stub that is.</summary>
        const float SeenFromAfar = 0.3f;

        public readonly Mesh Mesh;

        public Flesh(BurntPine pine, bool far)
        {
            Tube(pine.trunk, far ? 5 : 9, far ? 3 : 1, bark: true);
            Splinters(pine.trunk, pine.pale, far);
            foreach (var limb in pine.limbs) Tube(limb, far ? 3 : 5, far ? 3 : 1);
            foreach (var stub in pine.stubs)
                if (!far || stub.Length > SeenFromAfar)
                    Tube(stub, far ? 3 : 4, 1, closed: !far);
            if (!far)
                foreach (var twig in pine.twigs)
                    Tube(twig, 3, 1);
            for (var i = 0; i < pine.sprays.Count; i += far ? 2 : 1) Needles(pine.sprays[i], far ? 1.4f : 1);
            Mesh = new Mesh { Name = "LX burnt pine", Positions = [.. positions], Normals = [.. normals],
                Colors = [.. colors], Uv = [.. uvs],
                Parts = needles.Count > 0 ? [[.. wood], [.. needles]] : [[.. wood]] };
            Mesh.RecalculateTangents();
            Mesh.Changed();
        }

        int Corner(DetVec3 place, DetVec3 normal, Vector2 uv, Vector4 color)
        {
            positions.Add(place);
            normals.Add(normal);
            uvs.Add(uv);
            colors.Add(color);
            return positions.Count - 1;
        }

        /// <param name="skip">Of its rings, so many are one.</param>
        /// <param name="bark">As wide as the whole picture, twice around.</param>
        void Tube(Limb limb, int sides, int skip, bool bark = false, bool closed = false)
        {
            var (last, first) = (limb.Path.Length - 1, positions.Count);
            var rings = 0;
            var v = 0f;
            for (var i = 0; ; i = Math.Min(i + skip, last), rings++)
            {
                var along = (limb.Path[Math.Min(i + 1, last)] - limb.Path[Math.Max(i - 1, 0)]).Normalised;
                var (side, other) = Across(along);
                if (i > 0) v += 0.45f * DetVec3.Distance(limb.Path[i], limb.Path[Math.Max(i - skip, 0)]);
                for (var j = 0; j <= sides; j++)
                {
                    var angle = 2 * MathF.PI * (j % sides) / sides;
                    var outward = side * DetMath.Cos(angle) + other * DetMath.Sin(angle);
                    var thick = limb.Thick[i] * (bark ? 0.94f + 0.14f * Perlin.Noise(0.7f * (j % sides), 0.9f * i) : 1);
                    Corner(limb.Path[i] + outward * thick, outward, new((bark ? 2f : 1) * j / sides, v), new(thick, 0, 0, 1));
                    if (i == last || j == sides) continue;
                    var corner = positions.Count - 1;
                    wood.AddRange([corner, corner + sides + 1, corner + 1, corner + 1, corner + sides + 1, corner + sides + 2]);
                }
                if (i == last) break;
            }
            if (!closed) return;
            var end = first + rings * (sides + 1);
            for (var j = 1; j < sides - 1; j++) wood.AddRange([end, end + j + 1, end + j]);
        }

        static (DetVec3 Side, DetVec3 Other) Across(DetVec3 along)
        {
            var side = DetVec3.Cross(along, MathF.Abs(along.Y) > 0.9f ? new(0, 0, 1) : DetVec3.Up).Normalised;
            return (side, DetVec3.Cross(side, along));
        }

        /// <summary>Long fibres stand up around the break, most of them on the side to which it didn't fall.</summary>
        void Splinters(Limb trunk, float pale, bool far)
        {
            var top = trunk.Path[^1];
            var thick = trunk.Thick[^1];
            var torn = new Vector4(thick, pale, 0, 1);
            var charred = new Vector4(thick, pale * 0.35f, 0, 1);
            var count = far ? 4 : 9;
            for (var i = 0; i < count; i++)
            {
                var (from, to) = (2 * MathF.PI * i / count, 2 * MathF.PI * (i + 1) / count);
                var (a, b) = (Rim(from), Rim(to));
                var outward = (a + b).Normalised;
                var tall = thick * (0.5f + 3.4f * MathF.Pow(0.5f + 0.5f * DetMath.Cos(from + thick * 40), 2) * (i % 2 == 0 ? 1 : 0.45f));
                var tip = top + outward * (thick * 0.75f) + DetVec3.Up * tall;
                // its bark, then the torn face
                var row = positions.Count;
                var foot = DetVec3.Up * (thick * 0.25f);
                Corner(top + a - foot, a.Normalised, new(2f * i / count, 0), new(thick, 0, 0, 1));
                Corner(tip, outward, new(2f * (i + 0.5f) / count, tall), charred);
                Corner(top + b - foot, b.Normalised, new(2f * (i + 1) / count, 0), new(thick, 0, 0, 1));
                Corner(top + a, -outward, new(0.1f * i, 0), torn);
                Corner(top + b, -outward, new(0.1f * i + 0.1f, 0), torn);
                Corner(tip, -outward, new(0.1f * i, tall), torn);
                Corner(top - DetVec3.Up * (thick * 0.3f), DetVec3.Up, new(0.05f, 0.05f), charred);
                wood.AddRange([row, row + 1, row + 2, row + 3, row + 4, row + 5, row + 3, row + 6, row + 4]);
            }

            DetVec3 Rim(float angle) => new DetVec3(DetMath.Cos(angle), 0, DetMath.Sin(angle)) * thick;
        }

        void Needles(Spray spray, float larger)
        {
            var (side, up) = Across(spray.Way);
            side = (side + up * (spray.Picture - 1.5f)).Normalised;
            var length = spray.Length * larger;
            var corner = new Vector2(spray.Picture % 2, spray.Picture / 2) / 2;
            var light = (new DetVec3(spray.Foot.X, 0, spray.Foot.Z).Normalised + DetVec3.Up * 0.6f).Normalised;
            var row = positions.Count;
            foreach (var (u, v) in ((float, float)[])[(0, 0), (1, 0), (1, 1), (0, 1)])
                Corner(spray.Foot + spray.Way * (length * v) + side * (length * (u - 0.5f)), light,
                    corner + new Vector2(0.004f + u * 0.492f, 0.004f + v * 0.492f), Vector4.One);
            needles.AddRange([row, row + 3, row + 2, row, row + 2, row + 1]);
        }
    }
}
