namespace Lorvex;

/// <summary>Rolls of barbed wire before the front lines. They stop nobody who has time.</summary>
public sealed partial class LXField
{
    /// <summary>Half the length of a line of wire, and how long one roll of it is, in metres.</summary>
    const float WireReach = 188, RollLong = 3.85f;

    /// <summary>The u of each line.</summary>
    readonly List<float> wires = [];

    partial void Wire(float u)
    {
        wires.Add(u);
        // no tree grows through it, whoever draws it
        for (var v = -WireReach; v < WireReach; v += PropCell) Occupy(World(u, v, y0));
    }

    partial void BarbEmit()
    {
        if (Headless || wires.Count == 0 || Resources.Get<Model>("Lorvex/Private/barb_long") is not { } roll) return;
        var (random, rolls) = (new Random(99), new Scatter(this));
        foreach (var line in wires)
            for (var at = -WireReach; at + RollLong <= WireReach; at += RollLong)
            {
                var (v, u) = (at + RollLong / 2 + 0.4f * (Draw(random) - 0.5f), line + 0.5f * (Draw(random) - 0.5f));
                // gaps where people pass
                if (OnRoad(u, v, 2) || NearHouse(u, v, 2) || InTrench(World(u, v, 0), 1.5f)) continue;
                var low = MathF.Min(HeightAt(u, v), MathF.Min(HeightAt(u, v - 0.45f * RollLong), HeightAt(u, v + 0.45f * RollLong)));
                var turn = Rotations.Look(V) * Rotations.Euler(0, 6 * (Draw(random) - 0.5f), 0);
                rolls.Add(roll, Matrix4x4.CreateScale(0.5f) * Matrix4x4.CreateFromQuaternion(turn)
                    * Matrix4x4.CreateTranslation(World(u, v, low - 0.05f)));
            }
        rolls.Emit(new Node("LX barbed wire", root), "LX barbed wire", shadows: false);
        Log.Info($"[LX] barbelés : {rolls.Count} rouleaux ({RollLong:0.0} m chacun)");
    }
}
