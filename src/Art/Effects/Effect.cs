namespace Lorvex.Art;

/// <summary>
/// One effect on the bench: systems of particles below one root, which is the first of them. +z is where it goes: out of the muzzle,
/// away from the wall, up into the sky.
/// </summary>
/// <param name="work">Which one.</param>
/// <param name="plumes">Metres over which thrown earth fades into the ground.</param>
sealed class Effect(Work work, float plumes = 0.03f)
{
    readonly Model model = new();
    readonly Dictionary<string, Material> materials = [];

    static readonly Color Gone = new(1, 1, 1, 0);

    /// <summary>All at once, once. What differs is set on what comes back.</summary>
    public Particles Add(string name, string sheet, Between count)
    {
        var root = model.Parts.Count == 0;
        var particles = new Particles
        {
            Materials = [MaterialOf(sheet)], Bursts = [new Burst(0, count)], Rate = 0, Loops = false, Duration = 1,
            Most = (int)count.Most + 1, ShapeSize = new(0.01f),
            Turn = (0, 360), PicksPicture = sheet != "fire", Columns = sheet switch { "dot" or "spark" => 1, "fire" => 4, _ => 2 },
            Rows = sheet switch { "dot" or "spark" => 1, "fire" => 4, _ => 2 },
        };
        model.Parts.Add(new Model.Part { Name = root ? Path.GetFileName(work.Path) : name, Parent = root ? -1 : 0, Particles = particles });
        return particles;
    }

    /// <summary>Smoke and dust that slows down in the air, grows and thins out.</summary>
    public Particles Puffs(string name, Between count, Color color, Color other, Between life, Between speed, Between size,
        float grows, float spread)
    {
        var puffs = Add(name, "smoke", count);
        puffs.Color = color;
        puffs.OtherColor = other;
        puffs.Life = life;
        puffs.Speed = speed;
        puffs.Size = size;
        puffs.Angle = spread;
        puffs.Spin = (-25, 25);
        puffs.Drag = 3.2f;
        puffs.SizeOverLife = new((0, 0.35f), (0.15f, 1), (1, grows));
        puffs.ColorOverLife = new((0, new Color(1, 1, 1, 0.6f)), (0.08f, Color.White), (0.45f, new Color(1, 1, 1, 0.55f)), (1, Gone));
        return puffs;
    }

    /// <summary>Pictures drawn out along their way, standing on the ground they come from: earth, water, flames.</summary>
    public Particles Jets(string name, string sheet, Between count, Color color, Color other, Between life, Between speed, Between size,
        float length, float spread)
    {
        var jets = Add(name, sheet, count);
        jets.Look = ParticleLook.Stretched;
        jets.Length = length;
        jets.Color = color;
        jets.OtherColor = other;
        jets.Life = life;
        jets.Speed = speed;
        jets.Size = size;
        jets.Angle = spread;
        jets.Drag = 2.5f;
        jets.SizeOverLife = new((0, 0.4f), (0.3f, 1), (1, 1.5f));
        jets.ColorOverLife = new((0, Color.White), (0.45f, Color.White), (1, Gone));
        return jets;
    }

    /// <summary>Crumbs, chips, drops: small, thrown, and down again.</summary>
    public Particles Bits(string name, string sheet, Between count, Color color, Color other, Between speed, Between size, float spread)
    {
        var bits = Add(name, sheet, count);
        bits.Color = color;
        bits.OtherColor = other;
        bits.Speed = speed;
        bits.Size = size;
        bits.Angle = spread;
        bits.Life = (0.5f, 1.1f);
        bits.Spin = (-900, 900);
        bits.Gravity = 1;
        bits.Drag = 0.6f;
        bits.ColorOverLife = new((0, Color.White), (0.8f, Color.White), (1, Gone));
        bits.Sorted = false;
        return bits;
    }

    public Particles Sparks(string name, Between count, Between speed, float spread)
    {
        var sparks = Add(name, "spark", count);
        sparks.Look = ParticleLook.Stretched;
        sparks.LengthBySpeed = 0.007f;
        sparks.Life = (0.12f, 0.5f);
        sparks.Speed = speed;
        sparks.Size = (0.004f, 0.01f);
        sparks.Angle = spread;
        sparks.Gravity = 1;
        sparks.Drag = 2;
        sparks.Sorted = false;
        // steel glows white for a moment, then orange
        sparks.Color = new Color(0.95f, 0.55f, 0.24f);
        sparks.ColorOverLife = new((0, Color.White), (0.25f, new Color(0.85f, 0.62f, 0.42f)), (1, new Color(0.6f, 0.25f, 0.1f, 0)));
        return sparks;
    }

    /// <param name="up">It stands on the ground and goes up, however it is turned out.</param>
    public void Save(bool up = false)
    {
        // the game doesn't turn what stands on the ground: its own z is turned up here
        if (up)
            foreach (var part in model.Parts)
            {
                var particles = part.Particles!;
                particles.ShapeTurn = new(-90, 0, 0);
                particles.ShapeAt = new(particles.ShapeAt.X, particles.ShapeAt.Z, -particles.ShapeAt.Y);
            }
        work.Save(model);
    }

    Material MaterialOf(string sheet)
    {
        if (materials.TryGetValue(sheet, out var known)) return known;
        var burns = sheet is "fire" or "flame" or "tongue" or "star" or "spark";
        var material = materials[sheet] = new Material("Particle") { Name = sheet,
            Texture = work.Texture(Sheets.Folder + (sheet == "spark" ? "dot" : sheet)) };
        material.Set("_Lit", burns ? 0 : 1);
        material.Set("_Glow", sheet switch { "spark" => 14, "tongue" or "star" => 5, "fire" or "flame" => 2.4f, _ => 1 });
        material.Set("_Soft", sheet switch { "smoke" => 0.7f, "fire" or "flame" => 0.4f, "earth" => plumes, _ => 0.03f });
        return material;
    }
}

static class Tints
{
    public static Color Thin(this Color color, float alpha) => color with { A = alpha };
}
