namespace Lorvex;

/// <summary>
/// A wreck burns: bright for half a minute, then it smokes on. All wrecks of a map lean the same way, on every machine, as the wind
/// blows there.
/// </summary>
public sealed class LXWreckFire : Component
{
    // Seconds: until then at full strength, and out.
    const float FireFull = 30;
    const float FireOut = 50;
    const float SmokeFull = 40;
    const float SmokeOut = 56;
    const float LastSmoke = 14;

    // Flames a second at its front and on its roof, and how many there are at once.
    const float FrontFlames = 14;
    const float RoofFlames = 9;
    const int MostFlames = 60;

    // Seconds in which the smoke grows to its full strength, and its share of that at first.
    const float SmokeGrows = 3;
    const float FirstSmoke = 0.6f;

    /// <summary>How its puffs grow, and how they thin out.</summary>
    static readonly Curve grows = new((0, 0.45f), (0.4f, 1.3f), (1, 2.6f));

    static readonly Gradient thins = new((0, new Color(1, 1, 1, 0)), (0.08f, new Color(0.99f, 0.99f, 0.99f)),
        (0.55f, new Color(0.92f, 0.92f, 0.92f, 0.75f)), (1, new Color(0.85f, 0.85f, 0.85f, 0)));

    // By how much this machine can show: the share of the flames, puffs and embers a second, and seconds that a puff is seen at most.
    static readonly float[] burning = [0.45f, 0.7f, 1], smokes = [2.5f, 4, 7], embers = [0, 3, 6], smokeLives = [7, 9, 12];

    /// <summary>Puffs that are there at once.</summary>
    static readonly int[] mostSmoke = [30, 50, 110];

    /// <summary>So many burn at once.</summary>
    static readonly int[] most = [2, 3, 5];

    static readonly Between firstPop = (4, 12), nextPops = (5, 14);

    static readonly Color orange = new(1, 0.55f, 0.22f), soot = new(0.07f, 0.065f, 0.06f, 0.92f), ash = new(0.17f, 0.16f, 0.15f, 0.85f);

    sealed class Memory
    {
        public readonly List<LXWreckFire> All = [];
    }

    static Memory Now => Scenes.Own<Memory>();

    LXCar car = null!;
    (Particles Piece, float Rate)[] fire = [];
    Particles smoke = null!;
    Light? glow;
    double born, popAt;
    int pops;
    bool dying;

    static int Level => Math.Clamp(LXPerfMode.Level, 0, 2);

    /// <summary>Fires keep their strength unless the player himself said how much he wants to see.</summary>
    static float Share => LXPerfMode.Custom ? LXPerfMode.CustomFx : 1;

    /// <summary>Metres a second.</summary>
    static Vector3 Wind
    {
        get
        {
            var hash = 17;
            foreach (var letter in LXScenes.CurrentMap) hash = unchecked(hash * 31 + letter);
            return Rotations.Euler(0, (hash & int.MaxValue) % 360, 0).Forward * 1.8f;
        }
    }

    /// <summary>Seconds after which nobody sees it burst any more.</summary>
    const float BurstsFor = 3;

    /// <param name="ago">Seconds since it began.</param>
    public static void Begin(LXCar car, float ago)
    {
        var node = new Node("LX wreck fire " + car.Kind.Id);
        node.SetPose(car.Node.Position, car.Node.Rotation);
        node.Add(new LXWreckFire { car = car, born = Time.Now - ago });
    }

    protected override void Wake()
    {
        var memory = Now;
        while (memory.All.Count >= most[Level])
        {
            memory.All[0].GoOut();
            memory.All.RemoveAt(0);
        }
        memory.All.Add(this);

        var box = car.BodyBox;
        var middle = box.Centre with { Y = 0 };
        var level = Level;
        var wind = Wind;
        var age = (float)(Time.Now - born);
        if (age < BurstsFor) LXVfx.VehicleBlast(Node.Position, Node.PointToWorld(middle with { Y = box.Max.Y * 0.8f }));
        var top = box.Max.Y;
        var wide = Math.Clamp(box.Size.X, 1.2f, 4);
        var along = Math.Clamp(box.Size.Z, 2, 12);
        fire = [Flames(0.62f, 0.28f, new(wide * 0.55f, 0.3f, along * 0.25f), 1, FrontFlames)];
        if (level > 0)
            fire = [.. fire, Flames(0.7f, -0.08f, new(wide * 0.5f, 0.3f, along * 0.22f), 0.8f, RoofFlames),
                (LXVfx.Embers(Node, middle with { Y = top - 0.3f }, new(wide * 0.6f, 0.2f, along * 0.4f),
                wind * 0.8f + new Vector3(0, 1.2f, 0)), embers[level])];
        smoke = LXVfx.Smoke(Node, middle with { Y = top + 0.2f }, soot, ash);
        smoke.SizeOverLife = grows;
        smoke.ColorOverLife = thins;
        smoke.Rate = smokes[level];
        smoke.Life = (0.75f * smokeLives[level], smokeLives[level]);
        smoke.Size = (1.8f, 3.2f);
        smoke.Warm = age >= BurstsFor;
        smoke.Duration = Math.Clamp(age, BurstsFor, smokeLives[level]);
        smoke.Drift = wind + new Vector3(0, 2.4f, 0);
        smoke.Speed = (0.4f, 1.2f);
        smoke.Most = mostSmoke[level];
        smoke.Shape = EmitShape.Box;
        smoke.ShapeSize = new(wide * 0.5f, 0.2f, along * 0.4f);
        smoke.Play();
        if (level > 0)
        {
            glow = new Node("LX wreck glow", Node) { LocalPosition = middle + new Vector3(0, top + 0.6f, along * 0.15f) }
                .Add(new Light { Color = orange, Range = 10 });
        }
        pops = level > 0 ? Rand.Range(2, 4) : 1;
        popAt = Time.Now + firstPop.Pick();

        // so high and so far ahead, as shares of its height and length
        (Particles, float) Flames(float high, float ahead, Vector3 room, float size, float rate)
        {
            var at = middle + new Vector3(0, float.Lerp(box.Min.Y, top, high), ahead * along);
            var flames = LXVfx.Flames(Node, at, room, size, new Vector3(0, 1.7f, 0) + 0.35f * wind);
            flames.Life = (0.7f, 1.4f);
            flames.Size = (0.7f * size, 1.5f * size);
            flames.Most = MostFlames;
            return (flames, rate * burning[level]);
        }
    }

    protected override void Destroyed() => Now.All.Remove(this);

    protected override void Late()
    {
        if (dying) return;
        var age = (float)(Time.Now - born);
        if (age > SmokeOut || !car)
        {
            GoOut();
            return;
        }
        Node.SetPose(car.Node.Position, car.Node.Rotation);
        var burns = Math.Clamp(1 - (age - FireFull) / (FireOut - FireFull), 0, 1);
        foreach (var (piece, rate) in fire) piece.Rate = rate * burns * Share;
        var grown = FirstSmoke + (1 - FirstSmoke) * MathF.Min(age / SmokeGrows, 1);
        smoke.Rate = smokes[Level] * Share * grown
            * (1 - 0.9f * Math.Clamp((age - SmokeFull) / (SmokeOut - SmokeFull), 0, 1));
        if (glow)
        {
            var flicker = 0.35f * Perlin.Noise((float)(Time.Now * 7 % 4096), (float)(born % 97)) + 0.15f * (float)Math.Sin(Time.Now * 23);
            glow!.Intensity = (0.65f + flicker) * burns * 2.4f;
        }

        // what is left inside goes off now and then
        if (pops < 1 || age > 35 || Time.Now < popAt) return;
        pops--;
        popAt = Time.Now + nextPops.Pick();
        var place = Node.PointToWorld(new(Rand.Range(-0.6f, 0.6f), car.BodyBox.Max.Y - 0.4f, Rand.Range(-1.2f, 1.2f)));
        LXVfx.Pop(place);
        LXAudio.Explosion(place, heavily: false);
    }

    /// <summary>Its last smoke drifts away.</summary>
    void GoOut()
    {
        if (dying) return;
        dying = true;
        foreach (var (piece, _) in fire) piece.Stop();
        smoke.Stop();
        if (glow) glow!.Enabled = false;
        Node.DestroyAfter(LastSmoke);
    }
}
