namespace Lorvex;

/// <summary>
/// What vehicles' guns throw out beside their fire: cases that fly over their shields and are gone after a moment, and with every third
/// shot of them all a streak of light along its line of fire. They are only seen.
/// </summary>
public sealed class LXMountedFx : Component
{
    // Of each there are so many: a new one takes the place of the oldest.
    const int MostCases = 40;
    const int MostTracers = 12;

    const int TracerEvery = 3;

    // Metres from the muzzle back to where a case leaves the gun, and beside its barrel; and metres a second to the side, up and back.
    const float PortBehind = 1;
    const float PortAside = 0.15f;
    const float CaseBack = 0.5f;

    static readonly Between casesAside = (2.5f, 4), casesUp = (1.5f, 3);

    /// <summary>Metres.</summary>
    static readonly Vector3 caseSize = new(0.016f, 0.05f, 0.016f);

    const double CaseSeconds = 2.5;

    // Degrees a second that a case turns at most, and what is left of that and of its speed when it bounces.
    const float Turns = 900;
    const float TurnsOn = 0.4f;
    const float BouncesOn = 0.3f;

    // Of a streak: metres a second, metres, and metres up to which it is seen.
    const float Speed = 900;
    const float Length = 14;
    const float Reach = 1200;

    sealed class Case
    {
        public required Node Node;
        public Vector3 Velocity, Turning;
        public double Until;
    }

    sealed class Streak
    {
        public required LineRenderer Line;
        public Vector3 From, Way;
        public double Fired;
        public float Length;
    }

    sealed class Memory
    {
        public readonly LXMountedFx Fx = new Node("LX mounted guns").Add<LXMountedFx>();
    }

    static Material? brass, glow;

    readonly Queue<Case> cases = [];
    readonly Queue<Streak> streaks = [];
    int shots;

    public static void Shot(Vector3 muzzle, Vector3 way, LXWeaponDef gun)
    {
        if (Engine.Headless) return;
        var fx = Scenes.Own<Memory>().Fx;
        fx.ThrowCase(muzzle, way, gun);
        if (++fx.shots % TracerEvery == 0) fx.Trace(muzzle, way, gun);
    }

    /// <summary>To the right.</summary>
    void ThrowCase(Vector3 muzzle, Vector3 way, LXWeaponDef gun)
    {
        var thrown = cases.Count < MostCases ? new Case { Node = MakeCase() } : cases.Dequeue();
        cases.Enqueue(thrown);
        var aside = Vector3.Cross(Vector3.UnitY, way);
        aside = aside.LengthSquared() < 0.1f ? Vector3.UnitX : aside.Normalised;
        thrown.Node.SetPose(muzzle - way * PortBehind + aside * PortAside, Rotations.Look(way) * Rotations.Euler(90, 0, 0));
        thrown.Node.LocalScale = caseSize * (gun == LXGunMount.Kpvt ? 1.3f : 1);
        thrown.Node.Active = true;
        thrown.Velocity = aside * casesAside.Pick() + Vector3.UnitY * casesUp.Pick() - way * CaseBack;
        thrown.Turning = Rand.InSphere * Turns;
        thrown.Until = Time.Now + CaseSeconds;
    }

    Node MakeCase()
    {
        if (!brass)
        {
            brass = (Material)new Material("Standard") { Name = "brass", Color = new(0.78f, 0.58f, 0.25f) }.Keep();
            brass.Set("_Metallic", 0.8f);
            brass.Set("_Glossiness", 0.6f);
        }
        var seen = new Node("LX case", Node);
        seen.Add(new MeshRenderer { Mesh = Shapes.Cylinder, Material = brass, Shadows = ShadowMode.Off });
        return seen;
    }

    void Trace(Vector3 muzzle, Vector3 way, LXWeaponDef gun)
    {
        const float beyondMuzzle = 0.5f;
        var streak = streaks.Count < MostTracers ? new Streak { Line = MakeLine() } : streaks.Dequeue();
        streaks.Enqueue(streak);
        streak.From = muzzle;
        streak.Way = way;
        streak.Fired = Time.Now;
        streak.Length = Physics.Ray(muzzle + way * beyondMuzzle, way, Reach, out var hit, LXLayers.Solid) ? hit.Distance + beyondMuzzle
            : Reach;
        streak.Line.StartColor = gun.Tracer;
        streak.Line.EndColor = gun.Tracer.WithAlpha(0.2f);
        // until it flies nothing is seen of it, least of all where the last one ended
        Array.Fill(streak.Line.Points, muzzle);
        streak.Line.Enabled = true;
    }

    LineRenderer MakeLine()
    {
        if (!glow)
        {
            glow = (Material)new Material("Line") { Name = "LX tracer" }.Keep();
            glow.Set("_Glow", 3);
        }
        return new Node("LX tracer", Node).Add(new LineRenderer
        {
            Material = glow,
            Shadows = ShadowMode.Off,
            Points = new Vector3[2],
            StartWidth = 0.07f,
            EndWidth = 0.03f,
        });
    }

    protected override void Frame()
    {
        foreach (var one in cases)
            if (one.Node.Active) Fly(one, Time.Delta);
        foreach (var streak in streaks)
        {
            if (!streak.Line.Enabled) continue;
            var flown = (float)(Time.Now - streak.Fired) * Speed;
            streak.Line.Enabled = flown <= streak.Length;
            streak.Line.Points[0] = streak.From + streak.Way * MathF.Max(flown - Length, 0);
            streak.Line.Points[1] = streak.From + streak.Way * flown;
        }
    }

    static void Fly(Case one, float seconds)
    {
        if (Time.Now > one.Until)
        {
            one.Node.Active = false;
            return;
        }
        one.Velocity += Physics.Gravity * seconds;
        var way = one.Velocity * seconds;
        var at = one.Node.Position + way;
        if (way.Y < 0 && Physics.Ray(one.Node.Position, way, way.Length() + 0.02f, out var hit, LXLayers.Solid))
        {
            at = hit.Point + hit.Normal * 0.01f;
            one.Velocity = Vector3.Reflect(one.Velocity, hit.Normal) * BouncesOn;
            one.Turning *= TurnsOn;
        }
        var turned = one.Turning * seconds;
        one.Node.SetPose(at, one.Node.Rotation * Rotations.Euler(turned.X, turned.Y, turned.Z));
    }
}
