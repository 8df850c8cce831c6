using System.Runtime.CompilerServices;

namespace Lorvex;

/// <summary>What works is warm, as thermal sights see: engines and all that hangs on them, wrecks, and weapons that have shot.</summary>
public sealed class LXWarmth : Component
{
    const double Pause = 0.5;

    // Seconds until an engine is warm, and until it is cold again; the same of a wreck and of a barrel.
    const float Warms = 40;
    const float Cools = 240;
    const float Barrel = 60;

    /// <summary>Rounds that make a weapon as warm as it gets.</summary>
    const int HotAfter = 45;

    // A living man is 1: bodywork hides most of an engine's warmth, tyres and tracks are warm by themselves.
    const float Body = 0.55f;
    const float Wheels = 0.75f;
    const float Wreck = 1;
    const float Weapon = 0.9f;

    /// <summary>Steps that can be told apart: all that are equally warm are drawn together.</summary>
    const int Degrees = 20;

    static readonly Overrides?[] states = new Overrides?[Degrees + 1];

    sealed class Warm
    {
        public float Now;
        public int Shots;
    }

    // goes with what is warm
    readonly ConditionalWeakTable<Component, Warm> known = [];

    double next;

    protected override void Frame()
    {
        if (Time.Now < next && next - Time.Now <= Pause) return;
        next = Time.Now + Pause;
        foreach (var car in World.All<LXCar>())
        {
            var warm = known.GetOrCreateValue(car);
            var runs = car.Wrecked || car.DriverBrain;
            warm.Now = Smooth.Toward(warm.Now, runs ? 1 : 0, (float)Pause / (runs ? Warms : Cools));
            foreach (var part in car.Node.GetAllBelow<MeshRenderer>())
                Show(part, warm.Now * (car.Wrecked ? Wreck : LXDrivetrain.IsWheel(part.Node) ? Wheels : Body));
        }
        foreach (var soldier in LXBrain.All)
            if (soldier.Body && soldier.Body.Rifle is { } weapon && weapon)
            {
                var warm = known.GetOrCreateValue(weapon);
                var shot = Math.Max(weapon.ShotsFired - warm.Shots, 0);
                if (shot == 0 && warm.Now == 0) continue;
                warm.Now = Math.Clamp(warm.Now + (float)shot / HotAfter - (float)Pause / Barrel, 0, 1);
                warm.Shots = weapon.ShotsFired;
                foreach (var part in weapon.Node.GetAllBelow<MeshRenderer>()) Show(part, warm.Now * Weapon);
            }
    }

    static void Show(MeshRenderer part, float heat)
    {
        var step = (int)MathF.Round(heat * Degrees);
        var state = states[step];
        if (state == null) (states[step] = state = new()).Set("_LXHeat", step / (float)Degrees);
        // a track that turns has values of its own
        if (part.Overrides == null || Array.IndexOf(states, part.Overrides) >= 0) part.Overrides = step == 0 ? null : state;
        else part.Overrides.Set("_LXHeat", step / (float)Degrees);
    }
}
