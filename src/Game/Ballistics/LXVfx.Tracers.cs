namespace Lorvex;

/// <summary>Tracers: a streak of light that flies as its bullet does. They are only seen: bullets are the business of LXBullets.</summary>
public static partial class LXVfx
{
    sealed class Streak
    {
        public LineRenderer Line = null!;
        public Vector3 Pos, Vel;
        public float Drag, Age;
    }

    // Seconds after which it begins to glow, and those that the eye sees as one streak.
    const float Lights = 0.02f;
    const float Blur = 0.014f;

    const float BurnSeconds = 2.5f;

    sealed partial class Memory
    {
        public readonly List<Streak> Streaks = [];
        public readonly Stack<Streak> BurntOut = [];
    }

    static Material? glow;

    public static void Tracer(Vector3 muzzle, Vector3 velocity, LXWeaponDef weapon)
    {
        if (Engine.Headless) return;
        var now = Now;
        if (!now.BurntOut.TryPop(out var streak) || !streak.Line)
        {
            if (!glow)
            {
                glow = (Material)new Material("Line") { Name = "LX tracer" }.Keep();
                glow.Set("_Glow", 9);
            }
            streak = new Streak { Line = new Node("LX tracer", Root).Add<LineRenderer>() };
            streak.Line.Material = glow;
            streak.Line.Shadows = ShadowMode.Off;
            streak.Line.Points = new Vector3[2];
            streak.Line.StartWidth = 0.012f;
            streak.Line.EndWidth = 0.03f;
        }
        streak.Pos = muzzle;
        streak.Vel = velocity;
        streak.Drag = weapon.Drag;
        streak.Age = 0;
        streak.Line.StartColor = weapon.Tracer.WithAlpha(0);
        streak.Line.EndColor = weapon.Tracer;
        now.Streaks.Add(streak);
    }

    static void FlyTracers(float seconds)
    {
        if (seconds <= 0) return;
        var now = Now;
        for (var i = now.Streaks.Count - 1; i >= 0; i--)
        {
            var streak = now.Streaks[i];
            var from = streak.Pos;
            streak.Vel = streak.Vel * MathF.Exp(-streak.Vel.Length() * streak.Drag * seconds) + Physics.Gravity * seconds;
            streak.Pos += streak.Vel * seconds;
            streak.Age += seconds;
            var way = streak.Pos - from;
            var ends = Physics.Ray(from, way, way.Length(), out var hit, LXLayers.Solid);
            if (ends) streak.Pos = hit.Point;
            streak.Line.Points[0] = streak.Pos - streak.Vel * MathF.Min(Blur, streak.Age);
            streak.Line.Points[1] = streak.Pos;
            streak.Line.Enabled = streak.Age > Lights;
            // it is seen once more where it ended
            if (!ends && streak.Age < BurnSeconds) continue;
            streak.Line.Enabled = false;
            now.Streaks.RemoveAt(i);
            now.BurntOut.Push(streak);
        }
    }
}
