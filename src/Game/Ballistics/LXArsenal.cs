namespace Lorvex;

/// <summary>Spent cases that lie there as files of their own: two of them, which every calibre makes larger or smaller.</summary>
static class LXArsenal
{
    public sealed record Shell(Mesh Mesh, Material Material);

    /// <summary>
    /// What stands in a calibre's name, whose case it throws out, and how many times as large. The first that fits counts.
    /// </summary>
    static readonly (string Calibre, string Case, Vector3 Scale)[] calibres =
    [
        ("gauge", Rifle, new(2, 2, 1.5f)),
        ("9×19", Pistol, Vector3.One),
        ("5.45", Rifle, new(1.04f, 1.04f, 0.87f)),
        (".45", Pistol, new(1.2f, 1.2f, 1.21f)),
        ("5.56", Rifle, Vector3.One),
        ("7.62×39", Rifle, new(1.17f, 1.17f, 0.87f)),
        ("7.62×54", Rifle, new(1.27f, 1.27f, 1.2f)),
        (".338", Rifle, new(1.5f, 1.5f, 1.55f)),
        (".408", Rifle, new(1.7f, 1.7f, 1.7f)),
        (".50", Rifle, new(2.1f, 2.1f, 2.2f)),
        ("14.5", Rifle, new(2.8f, 2.8f, 2.53f)),
        ("", Rifle, Vector3.One),
    ];

    const string Rifle = "ar";
    const string Pistol = "smg";

    static readonly Dictionary<string, Shell?> shells = [];
    static Shell? hull;

    /// <summary>None where there is no such file, and for what leaves no case behind.</summary>
    public static Shell? ShellFor(LXWeaponDef weapon, out Vector3 scale)
    {
        scale = Vector3.One;
        if (weapon.Launcher || weapon.Caliber.Contains("PG-7")) return null;
        var (calibre, name, size) = Array.Find(calibres, row => weapon.Caliber.Contains(row.Calibre));
        scale = size;
        if (Load(name) is not { } shell) return null;
        return calibre == "gauge" ? hull ??= Hull(shell) : shell;
    }

    /// <summary>Of a shotgun: red plastic.</summary>
    static Shell Hull(Shell brass)
    {
        var plastic = (Material)new Material("Standard") { Name = "LX shotgun hull", Color = new(0.7f, 0.12f, 0.1f) }.Keep();
        plastic.Set("_Metallic", 0.1f);
        plastic.Set("_Glossiness", 0.45f);
        return brass with { Material = plastic };
    }

    static Shell? Load(string name)
    {
        if (shells.TryGetValue(name, out var shell)) return shell;
        try
        {
            if (Resources.Get<byte[]>($"Lorvex/Shells/{name}_mesh") is { } file)
            {
                var picture = Resources.Get<Texture>($"Lorvex/Shells/{name}_tex");
                var brass = new Material("Standard") { Name = "LX shell " + name, Texture = picture };
                brass.Set("_Metallic", 0.8f);
                brass.Set("_Glossiness", 0.58f);
                var mesh = Read(file);
                mesh.Name = "LX shell " + name;
                shell = new((Mesh)mesh.Keep(), (Material)brass.Keep());
            }
        }
        catch (Exception error) when (error is EndOfStreamException or OverflowException)
        {
            Log.Warn($"[LX] douille {name} : {error.Message}");
        }
        return shells[name] = shell;
    }

    /// <summary>Numbers of corners and indices; places, normals, uv; the triangles. Little-endian.</summary>
    internal static Mesh Read(byte[] file)
    {
        using var reader = new BinaryReader(new MemoryStream(file));
        var corners = reader.ReadInt32();
        var numbers = reader.ReadInt32();
        var whole = corners >= 0 && numbers >= 0 && 8 + 32L * corners + 4L * numbers <= file.Length;
        if (!whole) throw new EndOfStreamException("it ends too early");
        var mesh = new Mesh
        {
            Positions = Many(corners, Place), Normals = Many(corners, Place),
            Uv = Many(corners, () => new Vector2(reader.ReadSingle(), reader.ReadSingle())), Parts = [Many(numbers, reader.ReadInt32)],
        };
        if (Array.Exists(mesh.Parts[0], corner => (uint)corner >= (uint)corners)) throw new EndOfStreamException("a corner is missing");
        mesh.Changed();
        return mesh;

        Vector3 Place() => new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());

        static T[] Many<T>(int count, Func<T> read)
        {
            var all = new T[count];
            foreach (ref var one in all.AsSpan()) one = read();
            return all;
        }
    }
}
