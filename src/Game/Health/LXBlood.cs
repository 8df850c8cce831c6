namespace Lorvex;

/// <summary>Where blood soaks in: a mark on a man's clothes where something went in or came out, a pool under who lies there.</summary>
public static class LXBlood
{
    // Of each kind; then the oldest goes.
    const int MostMarks = 40;
    const int MostPools = 24;

    // Metres that each reaches into what it lies on: clothes have folds, the ground has ruts.
    const float MarkDepth = 0.12f;
    const float PoolDepth = 0.4f;

    /// <summary>Metres across, where it went in and where it came out.</summary>
    static readonly Between entry = (0.045f, 0.065f), exit = (0.08f, 0.12f);

    /// <summary>Steeper than this, by the height of the normal, nothing lies on it.</summary>
    const float Steep = 0.55f;

    /// <summary>Phones have no picture of how far away everything is, that these could be laid on.</summary>
    internal static bool Soaks => !Engine.Headless && !Device.Mobile;

    sealed class Memory
    {
        public readonly Queue<Node> Marks = [], Pools = [];
    }

    static Memory Now => Scenes.Own<Memory>();

    static Material? woundLook, poolLook;
    static Texture? soft;

    static Material Look(bool pool) => pool
        ? poolLook ??= Wet("LX blood pool", new Color(0.24f, 0.012f, 0.008f, 0.95f), 0.86f)
        : woundLook ??= Wet("LX blood wound", new Color(0.3f, 0.02f, 0.012f, 0.9f), 0.75f);

    /// <summary>To be made ready before a battle: whoever is hit first mustn't hold it up.</summary>
    public static IEnumerable<Material> Stock() => Soaks ? [Look(false), Look(true)] : [];

    static Material Wet(string name, Color color, float gloss)
    {
        var material = (Material)new Material("Decal") { Name = name, Color = color, Texture = soft ??= (Texture)Soft().Keep() }.Keep();
        material.Set("_Glossiness", gloss);
        return material;
    }

    /// <summary>An uneven blot.</summary>
    static Texture Soft()
    {
        const int Across = 128;
        var picture = new Texture(Across, Across) { Name = "LX blood soft", Repeats = false };
        for (var i = 0; i < Across * Across; i++)
        {
            var at = new Vector2(i % Across + 0.5f, i / Across + 0.5f) / Across - new Vector2(0.5f);
            var coarse = Perlin.Noise(3 + 5 * at.X, 8 + 5 * at.Y);
            var fine = Perlin.Noise(8 + 13 * at.X, 3 + 13 * at.Y);
            picture.Pixels.AsSpan(i * 4, 3).Fill((byte)(255 * (0.75f + 0.25f * Perlin.Noise(3 + 20 * at.X, 3 + 20 * at.Y))));
            picture.Pixels[i * 4 + 3] = (byte)(255 * Math.Clamp(4 * (1 - 2 * at.Length() + 0.45f * coarse + 0.15f * fine - 0.3f), 0, 1)
                * Smooth.Step((0.5f - at.Length()) * 12));
        }
        return picture;
    }

    // ---- on people ----

    /// <summary>Something struck this part; where it went on, it left a larger mark.</summary>
    public static void Wound(LXBone part, Vector3 at, Vector3 way, bool exits)
    {
        // nobody has his own eyes in a mark on his chest
        if (!Soaks || LXSkin.Of(part.Owner) is not { } skin || part.Owner == LXHealth.Me?.Body.Skeleton) return;
        var bone = skin.BoneOf(part);
        way = way.Normalised;
        Spot(at, -way, entry.Pick(), pool: false, bone);
        if (exits && part.Shape.Ray(at + way * 0.6f, -way, 0.6f, out var hit)) Spot(hit.Point, way, exit.Pick(), pool: false, bone);
    }

    /// <summary>One of them, seen from where <paramref name="up"/> points.</summary>
    public static Node Spot(Vector3 at, Vector3 up, float size, bool pool, Node? parent = null)
    {
        var node = new Node(pool ? "LX blood pool" : "LX wound");
        node.SetPose(at, Rotations.Look(-up) * Rotations.Euler(0, 0, Rand.Range(0f, 360f)));
        node.Add(new Decal
        {
            Size = new Vector3(size, size * Rand.Range(0.75f, 1.1f), pool ? PoolDepth : MarkDepth),
            Material = Look(pool),
            Shadows = ShadowMode.Off,
        });
        if (parent) node.Parent = parent;
        var now = Now;
        Limit(pool ? now.Pools : now.Marks, node, pool ? MostPools : MostMarks);
        return node;
    }

    static void Limit(Queue<Node> all, Node newest, int most)
    {
        all.Enqueue(newest);
        while (all.Count > most) all.Dequeue().Destroy();
    }

    /// <summary>The machine is short of memory: only so many marks stay.</summary>
    public static void Trim(int keep)
    {
        var now = Now;
        while (now.Marks.Count > keep) now.Marks.Dequeue().Destroy();
        while (now.Pools.Count > keep) now.Pools.Dequeue().Destroy();
    }

    // ---- on the ground ----

    /// <summary>Below this point; none where there is nothing to lie on. A pool spreads to its size, dries and goes.</summary>
    public static Node? Ground(Vector3 above, float size, bool pool)
    {
        if (!Physics.Ray(above + Vector3.UnitY * 0.4f, -Vector3.UnitY, 3, out var hit, ~(1u << LXLayers.Soldiers),
            fits: static hit => hit.Body is null && hit.Normal.Y > Steep)) return null;
        var spot = Spot(hit.Point, hit.Normal, size, pool);
        if (pool) spot.Add<Spreading>();
        return spot;
    }

    sealed class Spreading : Component
    {
        // Seconds until it is as large as it gets, until it thins out, and that this takes.
        const float Spreads = 14;
        const float Stays = 45;
        const float Fades = 12;

        /// <summary>Share of its size with which it begins.</summary>
        const float First = 0.2f;

        /// <summary>Steps that can be told apart; all pools share them.</summary>
        const int Steps = 16;

        static readonly Overrides?[] thin = new Overrides?[Steps];

        readonly double born = Time.Now;
        Vector3 full;

        protected override void Wake()
        {
            full = Node.Get<Decal>()!.Size;
            // it must not be seen at its full size first
            Frame();
        }

        protected override void Frame()
        {
            var age = (float)(Time.Now - born);
            var spot = Node.Get<Decal>()!;
            // fast at first
            var share = First + (1 - First) * MathF.Sqrt(MathF.Min(age / Spreads, 1));
            spot.Size = full with { X = full.X * share, Y = full.Y * share };
            if (age < Stays) return;
            var step = (int)((age - Stays) / Fades * Steps);
            if (step >= Steps) Node.Destroy();
            else spot.Overrides = thin[step] ??= Thin(1 - step / (float)Steps);
        }

        static Overrides Thin(float left)
        {
            var values = new Overrides();
            var color = Look(pool: true).Color;
            values.Set("_Color", color.WithAlpha(color.A * left));
            return values;
        }
    }
}
