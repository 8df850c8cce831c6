namespace Lorvex;

/// <summary>
/// What a held soldier is told: he does it as if a player led him. Whoever holds one calls <see cref="Drive"/> in every frame; on a
/// film set <see cref="HeldBots"/> does.
/// </summary>
public sealed class BotCtl
{
    public enum Posture { Standing, Crouched, Kneeling }

    // Metres: a point of his way counts as reached; so far he looks ahead while he walks; the height of eyes.
    const float Reached = 1.1f;
    const float LooksAhead = 20;
    const float EyesAt = 1.2f;

    /// <summary>Seconds between two pulls of the trigger.</summary>
    static readonly Between pulls = (0.12f, 0.35f);

    /// <summary>He follows his own mind.</summary>
    public bool Free = true;

    /// <summary>Where he looks, aims and shoots.</summary>
    public Vector3 Face;

    public bool Aim, Fire;

    /// <summary>Kneeling, he gets up to walk.</summary>
    public Posture Stance;

    /// <summary>Where he goes.</summary>
    public readonly List<Vector3> Path = [];

    /// <summary>To which of its points.</summary>
    public int Next;
    public bool Run;

    double nextPull;

    /// <summary>None of his own stands before his muzzle.</summary>
    bool clear = true;

    /// <summary>Eyes go over the ground at which one points.</summary>
    public static Vector3 Over(Vector3 ground) => ground + Vector3.UnitY * EyesAt;

    /// <summary>Metres: whoever is sent into a wall goes to where one can stand beside it.</summary>
    const float BesideWalls = 2.5f;

    /// <summary>From now on he goes this way.</summary>
    public void Follow(IEnumerable<Vector3> way, bool run)
    {
        Path.Clear();
        foreach (var point in way) Path.Add(Nav.Nearest(point, BesideWalls, out var free) ? free : point);
        Next = 0;
        Run = run;
        Free = false;
    }

    public void Stop() => Follow([], Run);

    /// <summary>He stops his own business, looks there, and waits for more.</summary>
    public void LookAt(Vector3 point)
    {
        Face = point;
        Free = false;
    }

    /// <summary>Every frame, for as long as he isn't free: whoever isn't driven stands and never hits.</summary>
    public void Drive(LXBrain soldier)
    {
        soldier.PlayerControlled = true;
        if (Fire && Time.Now >= nextPull) Pull(soldier);
        var (way, ahead, hurries) = NextStep(soldier);
        var moving = way != Vector3.Zero;
        var shoots = Aim || Fire;
        var kneels = Stance == Posture.Kneeling && !moving;
        soldier.Input = new LXInput
        {
            Move = way,
            AimPoint = moving && !shoots ? Over(soldier.Here + ahead * LooksAhead) : Face,
            Run = hurries,
            // who is made to kneel has no hands for his weapon: a shooter crouches, and that brings him down on a knee as well
            Crouch = Stance == Posture.Crouched || kneels && shoots,
            Aim = shoots,
            Fire = Fire && clear,
            // asked for any longer, it would take out the fresh magazine
            Reload = Fire && soldier is { Reloading: false, Body.Rifle.Loaded: < 1 },
        };
        soldier.ForceKneel = kneels && !shoots;
        if (shoots) soldier.Body.Rifle?.Aim(Face, 1);
    }

    void Pull(LXBrain soldier)
    {
        nextPull = Time.Now + pulls.Pick();
        var muzzle = soldier.Body.Rifle is { } weapon && weapon ? weapon.Muzzle : soldier.Here;
        clear = !soldier.Aim.FriendInLine(muzzle, (Face - muzzle).Normalised, Vector3.Distance(Face, muzzle));
        if (clear) soldier.TriggerPulled = Time.Now;
    }

    /// <summary>
    /// Toward the next point as a man goes who has eyes: around walls, over what is low, and past others. Both directions are flat and 1
    /// long; none when he is where he should be, or has just reached a point.
    /// </summary>
    (Vector3 Way, Vector3 Ahead, bool Hurries) NextStep(LXBrain soldier)
    {
        var here = soldier.Here;
        if (Next < Path.Count && (Path[Next] - here).Flat.Length() < Reached)
        {
            Next++;
            return default;
        }
        if (Next >= Path.Count)
        {
            soldier.Route.Rest();
            return default;
        }
        var pace = Run ? soldier.Body.RunSpeed : soldier.Body.WalkSpeed;
        var steps = new LXOrders { Speed = pace };
        soldier.Route.Steer(Path[Next], ref steps);
        var ahead = (steps.MoveTo - here).Flat.Normalised;
        soldier.Route.Avoid(ref steps);
        // out of a trench nobody walks
        return ((steps.MoveTo - here).Flat.Normalised, ahead, Run || steps.Speed > pace);
    }

    /// <summary>He has his own mind again.</summary>
    public static void Release(LXBrain soldier)
    {
        soldier.PlayerControlled = false;
        soldier.ForceKneel = false;
        soldier.Input = default;
    }
}
