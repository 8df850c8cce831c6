namespace Lorvex;

/// <summary>
/// A vehicle of a battle: jeep, truck, tank or helicopter. The host drives it; on other machines it is a copy that follows the host's.
/// It owns what it is made of, each in a file of its own: <see cref="Drivetrain"/>, <see cref="Turret"/>, <see cref="Seats"/>.
/// </summary>
[Order(LXOrder.Vehicles)]
public sealed partial class LXCar : Component, IStrikable, IBlastable
{
    // Places in Seats: the gunner's is one only where there is a gun.
    public const int Driver = 0;
    public const int Gunner = 1;

    sealed class Memory
    {
        public readonly List<LXCar> Cars = [];
    }

    /// <summary>All that are there, wrecks and copies too, in the order in which they came.</summary>
    public static List<LXCar> Cars => Scenes.Own<Memory>().Cars;

    public LXVehKind Kind = LXVehKind.All[0];

    /// <summary>0 Ukraine, 1 Russia.</summary>
    public int Team = -1;

    /// <summary>A copy of the host's.</summary>
    public bool Puppet;

    /// <summary>What is left on it for forward bases; only the host counts.</summary>
    public int Supplies;

    public Body Body = null!;

    /// <summary>Its body without turret and wheels, in its own space.</summary>
    public Bounds BodyBox { get; private set; }

    public Drivetrain Drivetrain { get; private set; } = null!;

    /// <summary>None on a vehicle without a gun.</summary>
    public LXTurret? Turret { get; private set; }

    /// <summary>None for what drives.</summary>
    public LXRotors? Rotors { get; private set; }

    public LXSeat[] Seats { get; private set; } = [];

    public Harm Harm { get; }

    /// <summary>Shot to pieces: nobody drives it any more.</summary>
    public bool Wrecked { get; internal set; }

    public LXCar() => Harm = new(this);

    /// <summary>When somebody last drove it, aimed its gun, got in or got out.</summary>
    public double LastUsed;

    /// <summary>Somebody drives it who isn't there: a test, a film.</summary>
    public bool Testing;

    public bool Armed => Turret != null;

    public float Speed => Body ? Body.Velocity.Length() : 0;
    public float SpeedKmh => Speed * 3.6f;

    /// <summary>None where nobody hears and sees it.</summary>
    CarNoise? noise;

    CarSpray? spray;

    // ---- coming and going ----

    /// <summary>Puts one on the ground, upright and turned like this. None if it has no model.</summary>
    public static LXCar? Spawn(string kind, Vector3 at, Quaternion rotation, int team, bool puppet = false)
    {
        var of = LXVehKind.Get(kind);
        if (LXModels.Get(of.ModelFor(team)) is not { } model) return null;
        // built where nothing is turned: so all of a kind measure the same
        var node = new Node("LX car " + of.Id, active: false);
        var car = node.Add(new LXCar { Kind = of, Team = team, Puppet = puppet, Supplies = of.Supplies, LastUsed = Time.Now });
        car.BuildFrom(model);
        node.SetPose(at, Rotations.Euler(0, rotation.ToEuler().Y, 0));
        node.Active = true;
        return car;
    }

    /// <summary>The first of a kind is measured for long: better before the battle than in it.</summary>
    internal static void Rehearse(LXVehKind kind, int side)
    {
        if (LXModels.Get(kind.ModelFor(side)) is not { } model) return;
        var car = new Node("LX measured " + kind.Id, active: false).Add(new LXCar { Kind = kind, Team = side });
        car.BuildFrom(model);
        car.Node.DestroyNow();
    }

    protected override void SwitchedOn() => Cars.Add(this);

    protected override void SwitchedOff()
    {
        Cars.Remove(this);
        noise?.Stop();
        Rotors?.Stop();
    }

    protected override void Destroyed() => EmptyAll();

    /// <summary>The vehicle that a solid thing is part of.</summary>
    public static LXCar? Of(Collider? solid) => solid ? solid!.Owner as LXCar : null;

    // ---- how it is driven ----

    /// <summary>-1..1, and the brake.</summary>
    public void Drive(float throttle, float steering, bool brake)
    {
        Drivetrain.Throttle = Math.Clamp(throttle, -1, 1);
        Drivetrain.Steering = Math.Clamp(steering, -1, 1);
        Drivetrain.Braking = brake;
        LastUsed = Time.Now;
    }

    protected override void Step()
    {
        if (Puppet || !Body) return;
        if (Rotors != null)
        {
            Rotors.Step();
            return;
        }
        Calm();
        Ram();
        Drivetrain.Step();
        Recover();
    }

    void IStrikable.Struck(in Hit hit, Vector3 direction, float energy, LXSoldierBody? shooter)
    {
        if (!Puppet) Harm.Struck(LXBullets.JoulesOf(energy));
    }

    void IBlastable.Blast(Vector3 centre, float power, float onArmour, LXBrain? by) => Harm.Blast(centre, power, by, onArmour);

    protected override void Frame()
    {
        if (!Puppet) Turret?.Frame(Time.Delta);
        Drivetrain.Frame(Time.Delta);
        Rotors?.Frame(Time.Delta);
        noise?.Frame(Time.Delta);
        spray?.Frame();
    }

    protected override void Late() => HoldRiders();
}
