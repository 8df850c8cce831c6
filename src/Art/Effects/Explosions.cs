namespace Lorvex.Art;

/// <summary>
/// Explosions. A shell in soft ground is a black fountain with a flash at its foot; in the air it is a ball of fire that turns to
/// a dirty cloud.
/// </summary>
static class Explosions
{
    const string Folder = "LXVfx/Explosions/Explosions VFX/";

    /// <param name="Tall">Metres up to which earth and smoke go.</param>
    /// <param name="Fire">How much of it burns.</param>
    sealed record Blast(string Name, float Tall, float Fire, bool Air = false);

    static readonly Blast[] blasts =
    [
        new("Generic/Particles/VFX_Explosion_Generic_Small", 3, 0.45f), new("Generic/Particles/VFX_Explosion_Generic", 6, 1.2f),
        new("Grenade/Particles/VFX_Explosion_Grenade", 4, 0), new("Artillery/Particles/VFX_Explosion_Artillery", 15, 0.2f),
        new("Artillery/Particles/VFX_Explosion_Artillery_Large", 20, 0.35f),
        new("Generic/Particles/VFX_Explosion_Generic_Small_Aerial", 3, 0.8f, true),
        new("Grenade/Particles/VFX_Explosion_Grenade_Aerial", 3.4f, 0.2f, true),
        new("Generic/Particles/VFX_Explosion_Generic_Large_Aerial", 9, 1, true),
    ];

    [Recipes]
    static IEnumerable<Recipe> All() => blasts.Select(blast => new Recipe(Folder + blast.Name, work =>
    {
        // the taller its spikes are, the harder a line they would end in
        var effect = new Effect(work, plumes: 0.04f * blast.Tall);
        Flash(effect, blast);
        if (blast.Air) Cloud(effect, blast);
        else Fountain(effect, blast);
        effect.Save(up: true);
    }));

    static readonly Color Gone = new(1, 1, 1, 0);
    static readonly Color Black = new(0.15f, 0.122f, 0.097f), Earth = new(0.29f, 0.24f, 0.19f), Dust = new(0.43f, 0.38f, 0.31f),
        Soot = new(0.33f, 0.3f, 0.265f), Grey = new(0.5f, 0.47f, 0.43f);

    static void Flash(Effect effect, Blast blast)
    {
        var tall = blast.Tall;
        var wide = MathF.Sqrt(blast.Tall);
        var flash = effect.Add("Flash", "star", 3);
        flash.Life = (0.05f, 0.09f);
        flash.Speed = 0.5f;
        flash.Size = (wide * 0.9f, wide * 1.7f);
        flash.Color = new Color(1, 0.88f, 0.7f, 0.9f);
        flash.ShapeAt = new(0, 0, blast.Air ? 0 : wide * 0.2f);
        flash.ColorOverLife = new((0, Color.White), (1, new Color(1, 0.8f, 0.55f, 0)));
        flash.Shine = 5 + 7 * wide;
        flash.ShineRange = 7 + 7 * wide;

        var sparks = effect.Sparks("Sparks", 10 + 3 * tall, (wide * 2, wide * 10), blast.Air ? 180 : 72);
        sparks.Life = (0.25f, 1);
        sparks.Size = (0.004f * wide, 0.009f * wide);
        sparks.LengthBySpeed = 0.007f;
        sparks.Color = new Color(1, 0.5f, 0.2f, 0.8f);
        if (blast.Fire == 0) return;

        // torn pieces of flame, each burning out by itself; below thrown up soil they die first, or they would glow in it like eyes
        var block = effect.Add("Block", "fire", (3 + 11 * wide) * blast.Fire);
        block.Shape = blast.Air ? EmitShape.Sphere : EmitShape.HalfSphere;
        block.ShapeSize = new(wide * 0.14f);
        block.Life = (0.12f, (blast.Air ? 0.3f : 0.12f) + 0.4f * blast.Fire);
        block.Speed = (wide * 0.8f, wide * 5);
        block.Size = (wide * 0.28f, wide * 0.62f);
        block.Drag = 4.5f;
        block.Spin = (-80, 80);
        block.Color = new Color(1, 0.95f, 0.85f);
        block.OtherColor = new Color(0.88f, 0.78f, 0.7f);
        block.SizeOverLife = new((0, 0.5f), (0.25f, 1.1f), (1, 1.5f));
        block.ColorOverLife = new((0, Color.White), (0.7f, new Color(0.9f, 0.8f, 0.8f, 0.85f)), (1, Gone));
        if (!blast.Air && blast.Fire < 0.4f) return;
        // tongues that stand up; what burns for longer borrows their picture
        var thin = effect.Add("Block Thin", "flame", 1 + 10 * blast.Fire);
        thin.Turn = (-25, 25);
        thin.Shape = EmitShape.Cone;
        thin.ShapeSize = new(wide * 0.15f);
        thin.Life = (0.4f, 0.8f);
        thin.Speed = (wide, wide * 4);
        thin.Size = (wide * 0.2f, wide * 0.42f);
        thin.Drag = 4;
        thin.Angle = 30;
        thin.Drift = new(0, 1, 0);
        thin.SizeOverLife = new((0, 0.6f), (0.3f, 1), (1, 0.7f));
        thin.ColorOverLife = new((0, Color.White), (0.6f, new Color(1, 0.85f, 0.8f, 0.7f)), (1, Gone));
    }

    static void Fountain(Effect effect, Blast blast)
    {
        var tall = blast.Tall;
        var wide = MathF.Sqrt(blast.Tall);
        // how fast it must start to come so high
        var lift = MathF.Sqrt(2 * 9.81f * tall);

        // spikes of earth stand for a moment, then sink back into the smoke
        var spikes = effect.Jets("Spikes", "earth", 10 + tall * 0.9f, Black, Earth, (0.5f, 0.95f), (lift * 0.4f, lift * 1.3f),
            (tall * 0.17f, tall * 0.36f), 2, 33);
        spikes.Gravity = 0.1f;
        spikes.Drag = 2.2f;
        spikes.ShapeAt = new(0, 0, tall * 0.14f);
        spikes.SizeOverLife = new((0, 0.25f), (0.2f, 0.9f), (1, 1.3f));
        // the flash is seen first, and they come out of it
        spikes.ColorOverLife = new((0, Gone), (0.03f, Gone), (0.1f, Color.White), (0.55f, Color.White), (1, Gone));

        var column = effect.Puffs("Column", 22 + tall * 1.6f, Black.Thin(0.97f), Earth.Thin(0.92f), (1.3f, 3.4f),
            (lift * 0.08f, lift * 0.82f), (0.35f + tall * 0.11f, 0.55f + tall * 0.21f), 2.1f, 10);
        column.Drag = 1.3f;
        column.Gravity = 0.55f;
        column.ShapeSize = new(wide * 0.18f);

        var clods = effect.Bits("Clods", "chips", 26 + tall * 4, Black * 0.8f, Earth, (lift * 0.4f, lift * 1.2f),
            (0.05f, 0.1f + wide * 0.045f), 34);
        clods.Life = (1.2f, 2.2f + tall * 0.08f);
        clods.Drag = 0.15f;

        // the blast sweeps dust off the ground all round
        var ring = effect.Puffs("Ring", 18 + tall, Dust.Thin(0.5f), (Dust * 1.15f).Thin(0.34f), (1.8f, 4.6f), (wide * 1.4f, wide * 5.2f),
            (wide * 0.3f, wide * 0.6f), 2.4f, 0);
        ring.Shape = EmitShape.Circle;
        ring.ShapeSize = new(wide * 0.25f);
        ring.Drag = 2;
        ring.Drift = new(0.3f, 0.25f, 0.1f);

        // smoke goes on rising out of the hole: the cloud stands on a stem until the wind bends it away
        var stem = effect.Puffs("Stem", 12 + tall, Earth.Thin(0.62f), Soot.Thin(0.5f), (3.5f, 6.5f), (0, lift * 0.5f),
            (0.4f + tall * 0.08f, 0.6f + tall * 0.15f), 1.7f, 5);
        stem.Drag = 1.5f;
        stem.ShapeSize = new(wide * 0.12f);
        stem.Drift = new(0.45f, 0.12f + wide * 0.05f, 0.1f);
        stem.DriftVaries = new(0.04f);
        stem.ColorOverLife = new((0, Gone), (0.08f, Color.White), (0.5f, new Color(1, 1, 1, 0.75f)), (1, Gone));

        Linger(effect, blast, new(0, 0, tall * 0.3f), Soot, Grey);
    }

    static void Cloud(Effect effect, Blast blast)
    {
        var tall = blast.Tall;
        var wide = MathF.Sqrt(blast.Tall);
        var burst = effect.Puffs("Burst", 14 + tall * 2, Soot.Thin(0.9f), Grey.Thin(0.7f), (0.8f, 2), (wide * 0.3f, wide * 3),
            (0.35f + tall * 0.13f, 0.6f + tall * 0.25f), 1.8f, 0);
        burst.Shape = EmitShape.Sphere;
        burst.ShapeSize = new(wide * 0.2f);
        burst.Drag = 3.4f;
        var splinters = effect.Jets("Splinters", "earth", 9, Soot.Thin(0.7f), Grey.Thin(0.5f), (0.25f, 0.6f), (wide * 2, wide * 5),
            (tall * 0.08f, tall * 0.15f), 2, 0);
        splinters.Shape = EmitShape.Sphere;
        Linger(effect, blast, Vector3.Zero, Soot * 1.3f, Grey * 1.2f);
    }

    /// <summary>What the wind takes along.</summary>
    static void Linger(Effect effect, Blast blast, Vector3 at, Color dark, Color light)
    {
        var tall = blast.Tall;
        var wide = MathF.Sqrt(blast.Tall);
        // many that overlap and are whirled about: one torn cloud, not a row of balls
        var smoke = effect.Puffs("Smoke", 22 + tall, dark.Thin(0.72f), light.Thin(0.5f), (4, 8.5f), (wide * 0.1f, wide * 0.95f),
            (0.6f + tall * 0.17f, 0.9f + tall * 0.32f), 2.1f, 0);
        smoke.Shape = EmitShape.Sphere;
        smoke.ShapeSize = new(tall * 0.13f);
        smoke.ShapeAt = at;
        smoke.Drift = new(0.7f, 0.35f + wide * 0.14f, 0.15f);
        smoke.DriftVaries = new(0.04f + tall * 0.012f);
        smoke.Drag = 1.2f;
        smoke.Noise = 0.12f + wide * 0.17f;
        smoke.NoiseDensity = 1.1f / wide;
        smoke.Spin = (-12, 12);
        smoke.ColorOverLife = new((0, Gone), (0.06f, Color.White), (0.35f, new Color(1, 1, 1, 0.7f)), (1, Gone));
    }
}
