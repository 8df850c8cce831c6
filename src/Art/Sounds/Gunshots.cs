namespace Lorvex.Art;

/// <summary>
/// A family of guns as it is heard a few steps beside the shooter. <paramref name="Gas"/> is how long its pressure wave
/// pushes, in milliseconds, <paramref name="Weight"/> the tone (Hz) and <paramref name="Length"/> the duration of its
/// boom, <paramref name="Crack"/> that of a bullet faster than sound; the action is as loud as <paramref name="Action"/>
/// and home again after <paramref name="Cycle"/> seconds.
/// </summary>
sealed record Gun(string Key, int Shots, float Gas, float Weight, float Length, float Bright, float Crack, float Action, float Cycle,
    float Loudness, bool Quiet = false);

static class Gunshots
{
    const double Seconds = 1.8;

    static readonly Gun[] guns =
    [
        // key             shots gas weight length bright crack action cycle loudness
        new("ak",              6, 0.42f,  92, 1.00f, 0.95f, 0.8f, 1.0f, 0.062f,  -9),
        new("ak12",            6, 0.40f,  98, 0.92f, 1.05f, 0.8f, 0.8f, 0.056f,  -9),
        new("m4",              6, 0.36f, 112, 0.85f, 1.20f, 0.9f, 0.6f, 0.050f,  -9),
        new("acwi",            6, 0.37f, 106, 0.80f, 1.10f, 0.9f, 0.5f, 0.054f,  -9),
        new("sniper",          5, 0.60f,  76, 1.35f, 1.00f, 1.0f, 0.7f, 0.070f,  -8),
        new("sniper50",        4, 0.95f,  56, 1.75f, 0.95f, 1.1f, 0.0f, 0.000f,  -7),
        new("shotgun",         5, 0.85f,  68, 1.40f, 0.65f, 0.0f, 0.0f, 0.000f,  -8),
        new("vask_mgx5",       8, 0.55f,  82, 1.05f, 1.05f, 0.9f, 1.1f, 0.048f,  -8.5f),
        new("vask_ak",         5, 0.41f,  95, 0.95f, 1.00f, 0.8f, 0.9f, 0.058f,  -9),
        new("vask_mx16a4",     5, 0.35f, 108, 0.90f, 1.15f, 1.0f, 0.6f, 0.052f,  -9),
        new("vask_g3",         5, 0.56f,  80, 1.20f, 1.00f, 0.9f, 0.9f, 0.066f,  -8.5f),
        new("vask_mk14ebr",    5, 0.57f,  78, 1.25f, 1.05f, 0.9f, 0.7f, 0.064f,  -8.5f),
        new("vask_svd",        5, 0.61f,  74, 1.40f, 1.00f, 1.0f, 0.7f, 0.070f,  -8),
        new("vask_l96x",       4, 0.70f,  66, 1.55f, 1.00f, 1.1f, 0.0f, 0.000f,  -7.5f),
        new("vask_kar98k",     4, 0.66f,  70, 1.50f, 0.90f, 1.0f, 0.0f, 0.000f,  -8),
        new("vask_x18",        6, 0.24f, 150, 0.60f, 1.10f, 0.3f, 0.8f, 0.042f, -11),
        new("vask_m1911",      5, 0.30f, 128, 0.70f, 0.80f, 0.0f, 0.9f, 0.052f, -11),
        new("vask_viper357",   5, 0.38f, 118, 0.80f, 1.15f, 0.6f, 0.0f, 0.000f, -10),
        new("vask_dgl50",      5, 0.48f,  98, 0.95f, 1.00f, 0.6f, 0.9f, 0.060f,  -9),
        new("vask_mps5",       6, 0.25f, 140, 0.58f, 0.95f, 0.3f, 0.7f, 0.046f, -11),
        new("vask_pdw90",      6, 0.24f, 135, 0.55f, 1.25f, 0.7f, 0.6f, 0.040f, -11),
        new("vask_strikerv",   6, 0.30f, 125, 0.62f, 0.80f, 0.0f, 0.7f, 0.036f, -11),
        new("vask_kxg12",      5, 0.82f,  70, 1.35f, 0.70f, 0.0f, 0.0f, 0.000f,  -8),
        new("vask_drake12",    5, 0.80f,  72, 1.30f, 0.70f, 0.0f, 0.9f, 0.068f,  -8),
        new("vask_asval",      6, 0.30f, 120, 0.70f, 0.40f, 0.0f, 1.3f, 0.044f, -18, Quiet: true),
        new("socom",           6, 0.30f, 130, 0.65f, 0.55f, 0.3f, 0.9f, 0.050f, -17, Quiet: true),
        new("silru",           6, 0.32f, 115, 0.72f, 0.50f, 0.3f, 1.2f, 0.060f, -17, Quiet: true),
        new("silbig",          5, 0.45f,  90, 0.95f, 0.60f, 0.5f, 0.8f, 0.066f, -15, Quiet: true),
        new("silp",            5, 0.22f, 150, 0.50f, 0.40f, 0.0f, 0.9f, 0.042f, -20, Quiet: true),
    ];

    [Recipes]
    internal static IEnumerable<Recipe> All() =>
        guns.SelectMany(gun => Sounds.Variants(gun.Key, 1, gun.Shots, random => Shot(gun, random)));

    public static Track Shot(string key, Random random) => Shot(guns.First(gun => gun.Key == key), random);

    static Track Shot(Gun gun, Random random)
    {
        float About(float value, float spread = 0.08f) => value * (1 + spread * (random.NextSingle() * 2 - 1));

        // the bullet's own crack runs ahead of the blast
        var fire = new Track(0.45);
        fire.Crack(0.0002, 0.00022 + gun.Gas * 0.0001, gun.Crack * About(1.1f));
        var at = gun.Crack > 0.5f ? 0.0045 : 0.0004;

        // the pressure wave, the gas that roars after it, and the weight of both
        var length = About(gun.Length);
        if (!gun.Quiet) fire.Blast(at, About(gun.Gas) * 0.001, 1.3f);
        fire.Add(Track.Noise(0.4, random).Burst(gun.Quiet ? 0.0008 : 0.0001, 0.0075 * length)
            .LowPass(t => 600 + 11000 * gun.Bright * Math.Exp(-t / (0.01 * length))), at, 0.85f);
        fire.Add(Track.Noise(0.4, random).Burst(0.002, 0.03 * length).Band(gun.Weight * 1.7f, About(1100 * gun.Bright)), at,
            gun.Quiet ? 0.45f : 1.4f);
        fire.Thump(at, gun.Weight * 2.3f, About(gun.Weight, 0.04f), 0.028 * length, gun.Quiet ? 0.2f : 0.5f);

        // the ground beside the shooter throws it up again
        fire.Add(fire.Copy().LowPass(4000), random.Between(0.0022, 0.0052), 0.38f);
        fire.Drive(gun.Quiet ? 1.5f : 3).Soften(3800 * gun.Bright);

        // the action: back against its stop, then home
        var shot = new Track(Seconds).Add(fire);
        if (gun.Action > 0)
        {
            var home = About(gun.Cycle, 0.04f);
            shot.Strike(home * 0.45, Matter.Steel, gun.Action * 0.24f, random, 1.5f, 0.8f);
            shot.Strike(home, Matter.Steel, gun.Action * 0.34f, random, 1.1f);
            shot.Strike(home + 0.004, Matter.Sheet, gun.Action * 0.1f, random, 0.45f);
        }

        shot.Add(new Echoes(random).Of(fire, Seconds), 0, 1.65f);
        return shot.Finish(gun.Loudness, 0.6);
    }
}
