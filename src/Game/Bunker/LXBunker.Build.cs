using System.Globalization;

namespace Lorvex;

/// <summary>
/// The rooms are a model with marks in it: empty nodes whose names begin with "LX_" say where people stand, where lamps hang, where the
/// range lies. What depends on the player is built around them. Every machine builds its own, host and guests alike.
/// </summary>
public sealed partial class LXBunker
{
    const string ModelPath = "Lorvex/Bunker/bunker";
    const string TablePath = "Lorvex/Bunker/bunker_mats";
    const string Textures = "Lorvex/Bunker/Tex/";

    // Lamps hang so far below their marks, and shine so far and bright.
    public const float LampBelow = 0.35f;
    public const float LampRange = 7.5f;
    public const float LampBright = 1.5f;

    static readonly Color lampColor = new(1, 0.87f, 0.68f), ambient = new(0.34f, 0.33f, 0.3f), fireColor = new(1, 0.55f, 0.22f),
        dayColor = new(0.72f, 0.84f, 1);

    /// <summary>What people and bullets run into, by the beginning of its name.</summary>
    static readonly string[] solid = ["Shell", "Furniture", "Doors"];

    sealed partial class Memory
    {
        /// <summary>By name, in the world.</summary>
        public readonly Dictionary<string, Vector3> Marks = [];

        public Node? Root;

        public Material? Flag;
        public int FlagShown = -1;
    }

    /// <summary>Of the bunker that is there now.</summary>
    static Memory Now => Scenes.Own<Memory>();

    /// <summary>All that the rooms are made of, on any thread: building them then takes no time that a player would notice.</summary>
    internal static void Read()
    {
        if (Resources.Get<Model>(ModelPath) is not { } model) return;
        Parallel.ForEach(model.Parts, static part =>
        {
            if (solid.Any(part.Name.StartsWith)) part.Mesh?.Cook();
        });
        foreach (var coat in ReadCoats().Values) Picture(new Material("Worn"), coat.Picture);
        foreach (var (id, _) in Shown()) _ = LXWeaponList.Get(id)?.Kit;
    }

    public static void Build()
    {
        LXHitch.Mark("bunker : modèle");
        if (Resources.Get<Model>(ModelPath) is not { } model)
        {
            Log.Error($"[LX] bunker : modèle introuvable (Resources/{ModelPath})");
            return;
        }
        var root = Now.Root = model.Spawn();
        root.Name = "LX bunker";
        LXHitch.Mark("bunker : matières");
        Materials(root);
        LXHitch.Mark("bunker : collisions");
        Settle(root);
        Log.Info($"[LX] bunker : {Now.Marks.Count} repères");
        LightUp();

        LXHitch.Mark("bunker : drapeau / stand");
        Flag();
        Range();
        LXHitch.Mark("bunker : armurerie");
        Guarded("armurerie", MoveArmory);
        LXHitch.Mark("bunker : râteliers");
        Racks();
        LXHitch.Mark("bunker : panneaux");
        Guarded("panneaux", HangSigns);
        LXHitch.Mark("bunker : icônes");
        Icons();
        Sounds();
        LXHitch.Mark("bunker : prêt");
        StartShots();
    }

    /// <summary>Without it the rooms are still a home.</summary>
    static void Guarded(string what, Action step)
    {
        try
        {
            step();
        }
        catch (Exception error)
        {
            Log.Warn($"[LX] bunker : {what} : {error.Message}");
        }
    }

    static void Settle(Node node)
    {
        foreach (var child in node.Children.ToArray()) Settle(child);
        if (node.Name.StartsWith("LX_"))
        {
            Now.Marks[node.Name] = node.Position;
            return;
        }
        if (node.Get<MeshRenderer>() is { Mesh: { } mesh } && solid.Any(node.Name.StartsWith)) node.Add(new MeshCollider { Mesh = mesh });
    }

    /// <summary>No sun and no haze reach so deep.</summary>
    static void LightUp()
    {
        // the scene hasn't begun yet: its sun isn't among the lights that shine
        foreach (var light in World.All<Light>(inactive: true))
            if (light.Kind == LightKind.Sun) light.Enabled = false;
        var air = Surroundings.Scene;
        air.Sun = null;
        air.Fog = FogKind.None;
        air.AmbientSky = ambient;
        air.AmbientMiddle = ambient;
        air.AmbientGround = ambient;
        foreach (var (name, at) in Now.Marks)
            if (name.StartsWith("LX_lamp_")) Lamp("Bunker lamp", at - Vector3.UnitY * LampBelow, lampColor, LampBright, LampRange);
        if (Has("LX_fire"))
            Lamp("Bunker fire", Mark("LX_fire"), fireColor, 3.2f, 3.3f).Node.Add<Fire>();
        if (Has("LX_steam")) Boil(Mark("LX_steam"));
        if (Has("LX_day")) Lamp("Bunker daylight", Mark("LX_day"), dayColor, 2, 9);
    }

    static Light Lamp(string name, Vector3 at, Color color, float bright, float range) =>
        new Node(name, Now.Root) { Position = at }.Add(new Light { Color = color, Intensity = bright, Range = range });

    /// <summary>The kettle is always on.</summary>
    static void Boil(Vector3 spout)
    {
        var steam = LXVfx.Smoke(Now.Root!, spout, new(0.9f, 0.87f, 0.82f, 0.1f), new(0.95f, 0.92f, 0.88f, 0.05f));
        steam.Rate = 22;
        steam.Most = 60;
        steam.Warm = true;
        steam.Life = (1.1f, 2.4f);
        steam.Size = (0.08f, 0.15f);
        steam.Speed = (0.03f, 0.06f);
        steam.Shape = EmitShape.Point;
        steam.Drift = new(0, 0.2f, 0);
        steam.Noise = 0.06f;
    }

    /// <summary>It flickers.</summary>
    sealed class Fire : Component
    {
        float usual;

        protected override void Start() => usual = Get<Light>()!.Intensity;

        protected override void Frame() =>
            Get<Light>()!.Intensity = usual * (0.62f + 0.75f * Perlin.Noise((float)(Time.Now % 1000) * 4.3f, 0.5f));
    }

    // ---- the flag ----

    static void Flag()
    {
        var memory = Now;
        if (!Has("LX_flag")) return;
        var at = Mark("LX_flag");
        var intoRoom = (Mark("LX_flag_use", at - Vector3.UnitZ) - at).Flat;
        intoRoom = intoRoom.LengthSquared() < 0.01f ? -Vector3.UnitZ : intoRoom.Normalised;
        var cloth = new Node("Bunker flag", memory.Root)
        {
            Position = at + 0.04f * intoRoom, Rotation = Rotations.Look(-intoRoom), LocalScale = new(1.5f, 1, 1),
        }.Add<MeshRenderer>();
        memory.Flag = new Material("Standard") { Name = "Bunker flag", Color = new(0.86f, 0.84f, 0.8f), TwoSided = true };
        memory.Flag.Set("_Glossiness", 0.15f);
        cloth.Mesh = Cloth();
        cloth.Material = memory.Flag;
        cloth.Shadows = ShadowMode.Off;
        var rod = new Node("Bunker flag rod", memory.Root)
        {
            Position = at + 0.06f * intoRoom + 0.53f * Vector3.UnitY, Rotation = Rotations.Look(intoRoom) * Rotations.Euler(0, 0, 90),
            LocalScale = new(0.025f, 0.82f, 0.025f),
        }.Add<MeshRenderer>();
        rod.Mesh = Shapes.Cylinder;
        rod.Material = Finish("Bunker flag rod", new(0.75f, 0.6f, 0.25f), 0.8f, 0.55f);
        ShowFlag(Side);
    }

    /// <summary>1 x 1, seen from -z: it hangs from its upper edge and falls into folds.</summary>
    static Mesh Cloth()
    {
        const int across = 32;
        const int down = 10;
        var positions = new List<Vector3>();
        var uv = new List<Vector2>();
        var triangles = new List<int>();
        for (var row = 0; row <= down; row++)
            for (var column = 0; column <= across; column++)
            {
                var (u, v) = ((float)column / across, 1 - (float)row / down);
                var fold = (1.15f - v) * (0.013f * MathF.Sin(u * 21 + v * 1.5f) + 0.008f * MathF.Sin(u * 47 + 1 - v * 2));
                positions.Add(new(u - 0.5f, v - 0.5f - 0.012f * (1 - v) * MathF.Sin(u * 9), -0.018f * (1 - v) - fold));
                uv.Add(new(u, v));
                if (row == down || column == across) continue;
                var corner = row * (across + 1) + column;
                triangles.AddRange([corner, corner + 1, corner + across + 2, corner, corner + across + 2, corner + across + 1]);
            }
        var mesh = new Mesh { Name = "flag", Positions = [.. positions], Uv = [.. uv], Parts = [[.. triangles]] };
        mesh.RecalculateNormals();
        mesh.RecalculateTangents();
        mesh.Changed();
        return mesh;
    }

    static void ShowFlag(int side)
    {
        var memory = Now;
        if (!memory.Flag || memory.FlagShown == side) return;
        memory.Flag.Texture = LXEmote.FlagTex(side);
        memory.FlagShown = side;
    }

    // ---- materials ----

    /// <summary>How the table coats a material of the model.</summary>
    readonly record struct Coat(string Picture, Color Color, float Metal, float Gloss);

    /// <summary>Copies of the model's own, with the looks that the table gives them; what has no row stays as it is.</summary>
    static void Materials(Node under)
    {
        var coats = ReadCoats();
        var made = new Dictionary<Material, Material>();
        foreach (var renderer in under.GetAllBelow<MeshRenderer>(inactive: true))
            renderer.Materials = [.. renderer.Materials.Select(Restyled)];

        Material? Restyled(Material? own)
        {
            if (!own || !coats.TryGetValue(own.Name, out var coat)) return own;
            if (made.TryGetValue(own, out var known)) return known;
            var material = made[own] = own.Copy();
            material.Name = $"Bunker {own.Name}";
            material.Color = coat.Color;
            material.Set("_Metallic", coat.Metal);
            material.Set("_Glossiness", coat.Gloss);
            Picture(material, coat.Picture);
            return material;
        }
    }

    static void Picture(Material material, string name)
    {
        if (name == "" || Resources.Get<Texture>(Textures + name) is not { } picture) return;
        material.Texture = picture;
        if (Resources.Get<Texture>($"{Textures}{name}_normal") is { } bumps) material.Set("_BumpMap", bumps);
    }

    /// <summary>Rows "material|picture|red,green,blue|metal|gloss"; what can't be read keeps its usual value.</summary>
    static Dictionary<string, Coat> ReadCoats()
    {
        var table = Resources.Get<string>(TablePath) ?? "";
        const float glossiest = 0.85f;
        var coats = new Dictionary<string, Coat>();
        foreach (var line in table.Split('\n'))
        {
            if (line.Trim().Split('|') is not { Length: >= 5 } fields) continue;
            var color = fields[2].Split(',') is { Length: 3 } parts
                ? new Color(Number(parts[0], 0.8f), Number(parts[1], 0.8f), Number(parts[2], 0.8f)) : new Color(0.8f, 0.8f, 0.8f);
            coats[fields[0]] = new(fields[1], color, Math.Clamp(Number(fields[3], 0), 0, 1),
                Math.Clamp(Number(fields[4], 0.3f), 0, glossiest));
        }
        return coats;

        static float Number(string text, float usual) =>
            float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : usual;
    }

    // ---- marks ----

    internal static Vector3 Mark(string name, Vector3 otherwise = default) => Now.Marks.GetValueOrDefault(name, otherwise);
    internal static bool Has(string name) => Now.Marks.ContainsKey(name);
}
