using System.Globalization;

namespace Lorvex;

/// <summary>
/// A pack of scanned timber, debris and wire that a build may carry in "Lorvex/Private/Megascans". Its "manifest" has a line for each
/// model: name | category | size in metres | how far it reaches below the ground | not read | name of its pictures. Without it
/// everything looks as our own art has it.
/// </summary>
public static class Scans
{
    const string Folder = "Lorvex/Private/Megascans/";

    /// <param name="Size">Metres along the axes of the model.</param>
    /// <param name="Ground">Metres that it reaches below the line on which it stands.</param>
    public sealed record Scan(string Name, string Category, Vector3 Size, float Ground, string Pictures)
    {
        /// <summary>The way that its face looks along z: 1 or -1.</summary>
        public float FaceZ { get; internal set; } = 1;

        internal Model? Model;
        internal bool Tried;
    }

    sealed class Memory
    {
        public List<Scan>? All;
        public readonly Dictionary<string, Material> Materials = [];
    }

    static Memory Now => LXTrenchField.Now.Belongings.Own<Memory>();

    /// <summary>Is there a pack with anything in it?</summary>
    public static bool Load()
    {
        var memory = Now;
        if (memory.All != null) return memory.All.Count > 0;
        if (Resources.Get<string>(Folder + "manifest") is not { } manifest)
        {
            memory.All = [];
            Log.Info("[LX] Megascans : pack absent (version sans packs privés)");
            return false;
        }
        var all = memory.All = Read(manifest);
        Log.Info(
            $"[LX] Megascans : {all.DistinctBy(static scan => scan.Name).Count()} modèles, "
            + $"{all.DistinctBy(static scan => scan.Category).Count()} catégories");
        return all.Count > 0;
    }

    /// <summary>Lines that make no sense are passed over.</summary>
    internal static List<Scan> Read(string manifest)
    {
        var scans = new List<Scan>();
        foreach (var line in manifest.Split('\n', StringSplitOptions.TrimEntries))
        {
            var fields = line.Split('|', StringSplitOptions.TrimEntries);
            if (fields.Length < 6 || line[0] == '#' || fields[2].Split(' ') is not { Length: >= 3 } size) continue;
            if (Number(size[0]) is { } x && Number(size[1]) is { } y && Number(size[2]) is { } z)
                scans.Add(new(fields[0], fields[1], new(x, y, z), Number(fields[3]) ?? 0, fields[5]));
        }
        return scans;

        static float? Number(string text) => float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number)
            ? number : null;
    }

    /// <summary>One of some categories whose model there is; none after four misses.</summary>
    /// <param name="light">The lighter model will do. Phones always take it.</param>
    public static Scan? Pick(Random random, bool light, params ReadOnlySpan<string> categories)
    {
        var choice = new List<Scan>();
        foreach (var category in categories) choice.AddRange(Now.All!.Where(scan => scan.Category == category));
        for (var tries = 4; tries > 0 && choice.Count > 0; tries--)
        {
            var scan = choice[random.Next(choice.Count)];
            if (ModelOf(scan, light) != null) return scan;
            choice.Remove(scan);
        }
        return null;
    }

    static Model? ModelOf(Scan scan, bool light)
    {
        if (scan.Tried) return scan.Model;
        scan.Tried = true;
        var file = (light || Device.Mobile ? Resources.Get<Model>($"{Folder}{scan.Name}_lod1") : null)
            ?? Resources.Get<Model>(Folder + scan.Name);
        if (file == null || Whole(file) is not { } mesh) return null;
        var area = 0.0;
        foreach (var part in mesh.Parts)
            for (var i = 0; i + 2 < part.Length; i += 3)
            {
                var (a, b, c) = (mesh.Positions[part[i]], mesh.Positions[part[i + 1]], mesh.Positions[part[i + 2]]);
                area += Vector3.Cross(b - a, c - a).Z;
            }
        scan.FaceZ = area < 0 ? -1 : 1;
        Log.Info($"[LX] Megascans {scan.Name} : face {(area < 0 ? "-z" : "+z")}");
        scan.Model = new Model { Name = scan.Name,
            Parts = [new() { Mesh = mesh, Materials = [MaterialOf(scan.Pictures.Length > 0 ? scan.Pictures : scan.Name)] }] };
        return scan.Model;
    }

    /// <summary>The first mesh of a model, as it stands in it.</summary>
    internal static Mesh? Whole(Model model)
    {
        var at = model.Parts.FindIndex(static part => part.Mesh != null);
        if (at < 0) return null;
        var mesh = model.Parts[at].Mesh!;
        var place = Matrix4x4.Identity;
        for (var i = at; i > 0 && model.Parts[i] is var part; i = part.Parent)
            place *= Matrix4x4.CreateScale(part.Scale) * Matrix4x4.CreateFromQuaternion(part.Rotation)
                * Matrix4x4.CreateTranslation(part.Position);
        return place.IsIdentity ? mesh : Mesh.Combine((mesh, place));
    }

    /// <summary>Nothing but that, in its own materials: in some people's models what is seen hangs below an empty part.</summary>
    internal static Model? Plain(Model model)
    {
        if (Whole(model) is not { } mesh) return null;
        var materials = model.Parts.Find(static part => part.Mesh != null)!.Materials;
        return new Model { Name = model.Name, Parts = [new() { Mesh = mesh, Materials = materials }] };
    }

    static Material MaterialOf(string pictures)
    {
        var materials = Now.Materials;
        if (materials.TryGetValue(pictures, out var known) && known) return known;
        var material = new Material("Standard") { Name = "mega_" + pictures,
            Texture = Resources.Get<Texture>($"{Folder}{pictures}_albedo") };
        if (Resources.Get<Texture>($"{Folder}{pictures}_normal") is { } bumps) material.Set("_BumpMap", bumps);
        material.Set("_Glossiness", 0.2f);
        if (Resources.Get<Texture>($"{Folder}{pictures}_mask") is { } mask)
        {
            material.Set("_MetallicGlossMap", mask);
            material.Set("_OcclusionMap", mask);
            material.Set("_Glossiness", 0.85f);
            material.Set("_OcclusionStrength", 0.8f);
        }
        material.Set("_Outdoors", 1);
        return materials[pictures] = material;
    }
}
