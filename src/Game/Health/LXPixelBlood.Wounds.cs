namespace Lorvex;

/// <summary>Who bleeds drips; who dies leaves a pool.</summary>
public sealed partial class LXPixelBlood
{
    // Seconds between two drops of a wound, and those that a dead man still drips.
    const float DripSeconds = 0.35f;
    const float DeadDrips = 6;

    // Seconds after a death when its pool begins to show, and until it is as wide as it gets.
    const float PoolAfter = 0.6f;
    const float PoolSpreads = 14;

    /// <summary>Metres across in the end; much of it lies under him.</summary>
    static readonly Between PoolSize = (1.2f, 1.6f);

    sealed class Dying(LXBrain who, double since)
    {
        public readonly LXBrain Who = who;
        public readonly double Since = since;
        public double NextDrip = since;
        public bool Pooled;

        /// <summary>Where the stains around his pool spread.</summary>
        public Hit? Under;

        public double NextStain = since + PoolAfter;
    }

    readonly HashSet<LXBrain> alive = [];
    readonly List<Dying> dying = [];
    double nextDrip, nextLook;

    void Bleed()
    {
        if (Time.Now >= nextLook)
        {
            nextLook = Time.Now + 0.2;
            NoteDeaths();
        }
        if (Time.Now >= nextDrip)
        {
            nextDrip = Time.Now + DripSeconds;
            foreach (var soldier in LXBrain.All) DripWounds(soldier);
        }
        for (var i = dying.Count - 1; i >= 0; i--)
            if (!Drain(dying[i]))
                dying.RemoveAt(i);
    }

    static void DripWounds(LXBrain soldier)
    {
        if (!soldier.Alive || LXHealth.BleedMaskOf(soldier) is not (> 0 and var zones) || FromEye(soldier.Here) > SeenWound) return;
        for (var zone = 0; zone < LXHealth.Zones; zone++)
            if ((zones >> zone & 1) != 0 && LXHealth.BoneOf(soldier.Body.Skeleton, zone) is { } part && part)
                Drip(part.Lost && part.Joint ? part.Joint!.WorldAnchor : part.Node.Position);
    }

    void NoteDeaths()
    {
        alive.RemoveWhere(static soldier => !soldier);
        foreach (var soldier in LXBrain.All)
        {
            if (soldier.Alive) alive.Add(soldier);
            else if (alive.Remove(soldier) && soldier.Body && soldier.Body.Skeleton && FromEye(soldier.Here) < SeenDeath)
            {
                dying.Add(new(soldier, Time.Now));
                Impact(soldier.Here + Vector3.UnitY * 0.1f, Vector3.UnitY, Rand.OnSphere, 26);
            }
        }
    }

    /// <summary>False when nothing more comes of him.</summary>
    bool Drain(Dying one)
    {
        var age = (float)(Time.Now - one.Since);
        if (!one.Who || one.Who.Alive || !one.Who.Body.Skeleton || age > PoolSpreads) return false;
        Stamp(one, age);
        if (age > DeadDrips) return true;
        if (Time.Now >= one.NextDrip)
        {
            // less and less
            one.NextDrip = Time.Now + 0.05 + 0.2 * age / DeadDrips;
            for (var i = 0; i < 3; i++) Drip(one.Who.Here + Rand.InSphere * 0.15f);
        }
        if (LXBlood.Soaks && !one.Pooled && age > PoolAfter && one.Who.Body.Skeleton.Pelvis.Rigid.Velocity.Length() < 0.5f)
            one.Pooled = LXBlood.Ground(one.Who.Here + Vector3.UnitY * 0.3f, PoolSize.Pick(), pool: true) != null;
        return true;
    }

    /// <summary>Stains around him, wider and wider: all of a pool where none soaks in.</summary>
    void Stamp(Dying one, float age)
    {
        if (Time.Now < one.NextStain) return;
        one.NextStain = Time.Now + 0.3;
        if (one.Under == null && Physics.Ray(one.Who.Here + Vector3.UnitY * 0.3f, -Vector3.UnitY, 3, out var hit,
            LXLayers.Ground)) one.Under = hit;
        if (one.Under is not { } ground) return;
        var wide = 0.12f + 0.48f * MathF.Min(age / 12, 1);
        for (var i = 0; i < 4; i++)
        {
            var aside = Rand.InDisc * wide;
            stains.Add(ground.Point + new Vector3(aside.X, 0, aside.Y), Vector3.UnitY, Rand.Range(0.025f, 0.055f));
        }
    }
}
