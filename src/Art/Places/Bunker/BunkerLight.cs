using System.Collections.Concurrent;

namespace Lorvex.Art;

/// <summary>
/// What lamps can't do while the game runs: their light comes back from walls, floor and blankets and fills the rooms. Each room gets a
/// picture of its own: red where the finish came off, green how much light arrives by such ways, blue where dirt settled.
/// </summary>
sealed class BunkerLight
{
    // A lamp as the game makes it: its place below the mark, how bright, how far.
    const float Below = LXBunker.LampBelow;
    const float Bright = LXBunker.LampBright;
    const float Range = LXBunker.LampRange;

    // Rays from each place into the room. Four by four neighbours share one even spread of them, and then their light.
    const int Looks = 16;
    const int Neighbours = 4;

    /// <summary>As much light from all sides as the game gives to what has no such picture.</summary>
    const float Full = 0.085f;

    /// <summary>Light doesn't end after it was thrown back once.</summary>
    const float Again = 1.35f;

    sealed class Lit(BunkerRoom room, int size)
    {
        public readonly BunkerRoom Room = room;
        public readonly int Size = size;
        public readonly Vector3[] Places = new Vector3[size * size], Normals = new Vector3[size * size];
        public readonly float[] Sent = new float[size * size], Arrives = new float[size * size];
        public readonly bool[] Used = new bool[size * size];
    }

    readonly List<Lit> rooms = [];
    readonly List<(Lit Room, string Finish, Corner A, Corner B, Corner C)> faces = [];
    readonly Vector3[] lamps;
    readonly Rays rays;

    public BunkerLight(IReadOnlyList<BunkerRoom> all, IEnumerable<Vector3> marks)
    {
        lamps = [.. marks.Select(mark => mark - Vector3.UnitY * Below)];
        Parallel.ForEach(all, room => room.Whole.Unwrap(room.Map, gap: 4, care: part => part.StartsWith("Shell") ? 1
            : part.StartsWith("Furn")
            ? 0.8f : 0.55f));
        foreach (var room in all)
        {
            var lit = new Lit(room, room.Map / 2);
            rooms.Add(lit);
            foreach (var (part, triangles) in room.Whole.Parts)
                for (var i = 0; i < triangles.Count; i += 3)
                    faces.Add((lit, part.Split('|')[1], room.Whole.Corners[triangles[i]], room.Whole.Corners[triangles[i + 1]],
                        room.Whole.Corners[triangles[i + 2]]));
        }
        // bulbs hang in their own light
        var solid = faces.Where(face => BunkerFinishes.GlowOf(face.Finish) < 3).ToList();
        faces = solid;
        rays = new Rays(solid.Select(face => (face.A.Position, face.B.Position, face.C.Position)));
        Parallel.ForEach(rooms, Shine);
        foreach (var lit in rooms) Gather(lit);
    }

    /// <summary>What each place sends back of the light that comes straight from lamps.</summary>
    void Shine(Lit lit)
    {
        var size = lit.Size;
        var bright = new float[lit.Size * lit.Size];
        var finishes = lit.Room.Whole.Parts.Keys.Select(static part => (Part: part, Finish: part.Split('|')[1])).ToDictionary(
            static one => one.Part, static one => (Bright: BunkerFinishes.Brightness(one.Finish), Glow: BunkerFinishes.GlowOf(one.Finish)));
        lit.Room.Whole.Cover(size, size, (pixel, at, part) =>
        {
            lit.Places[pixel] = at.Position;
            lit.Normals[pixel] = at.Normal;
            lit.Used[pixel] = true;
            (bright[pixel], lit.Sent[pixel]) = finishes[part];
        });
        Parallel.ForEach(Partitioner.Create(0, bright.Length, size * 8), range =>
        {
            for (var i = range.Item1; i < range.Item2; i++)
                if (lit.Used[i] && lit.Sent[i] == 0)
                    lit.Sent[i] = bright[i] * Straight(lit.Places[i], lit.Normals[i]);
        });
    }

    float Straight(Vector3 at, Vector3 normal)
    {
        var sum = 0f;
        foreach (var lamp in lamps)
        {
            var way = lamp - at;
            var far = way.LengthSquared() / (Range * Range);
            var metres = way.Length();
            var facing = Vector3.Dot(way, normal) / metres;
            if (far >= 1 || facing <= 0) continue;
            if (rays.Find(at + normal * 0.01f, way / metres, out _, out _, metres - 0.12f, any: true) < metres - 0.12f) continue;
            // as lamps fade in the game
            sum += Bright * facing * (1 - far * far) * (1 - far * far) / (1 + 25 * far);
        }
        return sum;
    }

    void Gather(Lit lit) => Parallel.ForEach(Partitioner.Create(0, lit.Sent.Length, lit.Size * 4), range =>
    {
        for (var i = range.Item1; i < range.Item2; i++)
        {
            if (!lit.Used[i] || lit.Normals[i] == Vector3.Zero) continue;
            var turn = Rotations.FromTo(Vector3.UnitY, lit.Normals[i]);
            var from = lit.Places[i] + lit.Normals[i] * 0.01f;
            var sum = 0f;
            const int all = Looks * Neighbours * Neighbours;
            for (var look = i / lit.Size % Neighbours * Neighbours + i % lit.Size % Neighbours; look < all; look += Neighbours * Neighbours)
            {
                var height = MathF.Sqrt(1 - (look + 0.5f) / all);
                var (sin, cos) = MathF.SinCos(look * 2.399963f);
                var flat = MathF.Sqrt(1 - height * height);
                var far = rays.Find(from, turn * new Vector3(cos * flat, height, sin * flat), out var face, out var place, 30);
                if (face >= 0) sum += SentFrom(faces[face], place) * Paints.Smooth(0, 0.05f, far);
            }
            lit.Arrives[i] = sum / Looks;
        }
    });

    static float SentFrom(in (Lit Room, string Finish, Corner A, Corner B, Corner C) face, Vector2 place)
    {
        var uv = face.A.Uv * (1 - place.X - place.Y) + face.B.Uv * place.X + face.C.Uv * place.Y;
        var (x, y) = ((int)(uv.X * face.Room.Size), (int)(uv.Y * face.Room.Size));
        return face.Room.Sent[Math.Clamp(y, 0, face.Room.Size - 1) * face.Room.Size + Math.Clamp(x, 0, face.Room.Size - 1)];
    }

    /// <summary>The picture of a room. After it, the pictures that repeat come first on its corners, this one second.</summary>
    public Texture Finish(BunkerRoom room)
    {
        var lit = rooms.First(one => one.Room == room);
        var light = new Painting(lit.Size);
        for (var i = 0; i < lit.Arrives.Length; i++) light.Pixels[i] = new(MathF.Min(lit.Arrives[i] * Again / Full, 1));
        light.Spread([.. lit.Used], 3);
        Soften(light, lit);
        var map = new Painting(room.Map).Bake(room.Whole, (at, part) =>
            new Vector4(Lost(room, at, part), light.Sample(at.Uv.X, at.Uv.Y).X, Dirt(room, at, part), 1), 3);
        room.Whole.Change(corner => corner with { Uv = corner.Uv2 / HouseFinishes.Repeat, Uv2 = corner.Uv });
        return map.ToTexture(room.Name, linear: true);
    }

    /// <summary>Neighbours' looks become one, without light from another piece of the picture.</summary>
    static void Soften(Painting light, Lit lit)
    {
        var before = light.Copy();
        for (var i = 0; i < lit.Used.Length; i++)
        {
            if (!lit.Used[i]) continue;
            var sum = 0f;
            var count = 0f;
            for (var dy = -2; dy <= 2; dy++)
                for (var dx = -2; dx <= 2; dx++)
                {
                    var (x, y) = (i % lit.Size + dx, i / lit.Size + dy);
                    if (x < 0 || y < 0 || x >= lit.Size || y >= lit.Size) continue;
                    var other = y * lit.Size + x;
                    if (!lit.Used[other] || Vector3.Dot(lit.Normals[i], lit.Normals[other]) < 0.8f
                        || Vector3.DistanceSquared(lit.Places[i], lit.Places[other]) > 0.06f) continue;
                    sum += before.Pixels[other].X;
                    count++;
                }
            light.Pixels[i] = new(sum / count);
        }
    }

    // ---- what people did to it ----

    static float Lost(BunkerRoom room, Corner at, string part)
    {
        var p = at.Position;
        var patch = Noise.Rough(at.Position * 1.1f, 5);
        var lost = 0.2f + patch * 0.62f;
        // damp rises in the walls
        if (part.StartsWith("Shell") && MathF.Abs(at.Normal.Y) < 0.5f) lost += 0.3f * Paints.Smooth(0.35f, 0, p.Y);
        foreach (var (touched, reach) in room.Touched)
            if (Vector3.DistanceSquared(p, touched) < reach * reach * 2.5f)
                lost += 0.42f * Paints.Smooth(1, 0.2f, Vector3.Distance(p, touched) / reach + Noise.Rough(p * 5, 2) * 0.5f);
        return lost;
    }

    static float Dirt(BunkerRoom room, Corner at, string part)
    {
        var p = at.Position;
        var dirt = 0.18f + Noise.Rough(p * 1.6f + new Vector3(5), 4) * 0.5f;
        var shell = part.StartsWith("Shell");
        // boots kick it against the walls; smoke of lamps and of tobacco lies under the ceiling
        if (MathF.Abs(at.Normal.Y) < 0.5f) dirt += (p.Y < 0.6f ? 0.55f * Paints.Smooth(0.3f, 0, p.Y + Noise.Rough(p * 3, 2) * 0.2f) : 0)
            + (shell ? 0.22f * Paints.Smooth(room.Tall - 0.5f, room.Tall, p.Y) : 0);
        // water once ran down here
        if (shell && MathF.Abs(at.Normal.Y) < 0.5f)
            dirt += 0.5f * MathF.Max(0, Noise.Rough(new Vector3(p.X * 3.5f, p.Y * 0.3f, p.Z * 3.5f), 3) - 0.1f);
        // in the corners of the floor nobody sweeps
        if (at.Normal.Y > 0.7f && p.Y < 0.02f)
        {
            var edge = MathF.Min(MathF.Min(p.X - room.MinX, room.MaxX - p.X), MathF.Min(p.Z - room.MinZ, room.MaxZ - p.Z));
            if (edge < 1) dirt += 0.4f * Paints.Smooth(0.5f, 0, edge + Noise.Rough(p * 2.5f, 3) * 0.4f);
            var nearest = float.MaxValue;
            foreach (var (from, to) in room.Trodden)
            {
                var way = to - from;
                var here = new Vector2(p.X, p.Z) - from;
                nearest = MathF.Min(nearest, (here - way * Math.Clamp(Vector2.Dot(here, way) / way.LengthSquared(), 0, 1)).Length());
            }
            if (nearest < 2.1f) dirt += 0.5f * Paints.Smooth(0.95f, 0.1f, nearest + Noise.Rough(p * 2.2f, 4) * 1.1f);
        }
        return dirt;
    }
}
