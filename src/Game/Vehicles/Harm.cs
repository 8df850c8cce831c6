namespace Lorvex;

/// <summary>What a vehicle can take, and its end: its crew is thrown out, it bursts, burns, and is gone after a minute.</summary>
public sealed class Harm(LXCar car)
{
    // Kilograms from which it is armour, and how much more that takes.
    const float Armoured = 8000;
    const float ArmourFactor = 3;

    // Of a blast at power 1: what it costs at its centre, as far as it is felt, and how its force fades.
    const float BlastDamage = 160;
    const float BlastReach = 5;
    const float Fades = 1.3f;

    /// <summary>The least power that counts for its reach.</summary>
    const float LeastPower = 0.3f;

    // Newton seconds at power 1 for the light car; how much farther than its harm a blast pushes; and metres below it from where it does:
    // so it lifts.
    const float BlastPush = 9000;
    const float PushesOn = 1.5f;
    const float FromBelow = 0.6f;

    /// <summary>Of its own last explosion.</summary>
    const float LastBlast = 1.5f;

    const float WreckStays = 60;

    internal LXBrain? LastHitBy { get; private set; }

    /// <summary>100 when it is whole.</summary>
    public float Health { get; private set; } = 100;

    /// <summary>The host says how it is.</summary>
    internal void Hear(float health) => Health = health;

    float Armour => car.Kind.Mass > Armoured ? ArmourFactor : 1;

    /// <summary>What a bullet costs that goes through armour, as those of mounted guns do.</summary>
    public static float OfBullet(float joules) => joules / 2000 * 0.8f;

    /// <summary>By a rifle's bullet: nobody knows whose was the last.</summary>
    public void Struck(float joules) => Damage(OfBullet(joules) / Armour, null);

    public void Blast(Vector3 centre, float power, LXBrain? by, float onArmour = 1)
    {
        if (car.Puppet || car.Wrecked) return;
        var nearest = Vector3.Transform(centre - car.Node.Position, car.Node.Rotation.Inverted);
        nearest = car.Node.PointToWorld(Vector3.Clamp(nearest, car.BodyBox.Min, car.BodyBox.Max));
        var away = Vector3.Distance(nearest, centre);
        var reach = MathF.Max(power, LeastPower) * BlastReach;
        if (away > reach) return;
        Damage(onArmour * power * BlastDamage * MathF.Pow(1 - away / reach, Fades) / MathF.Sqrt(Armour), by);
        if (!car.Body) return;
        car.BlownAt = Time.Now;
        var way = (car.Node.PointToWorld(car.BodyBox.Centre) - centre + new Vector3(0, FromBelow, 0)).Normalised;
        var push = power * BlastPush * MathF.Sqrt(car.Kind.MassShare) * (1 - away / (reach * PushesOn));
        car.Body.AddForceAt(way * push, nearest, Push.Impulse);
    }

    public void Damage(float amount, LXBrain? by)
    {
        if (amount <= 0 || car.Wrecked || car.Puppet) return;
        if (by) LastHitBy = by;
        Health = MathF.Max(Health - amount, 0);
        if (Health > 0) return;
        var thrownOut = car.Riders;
        car.EmptyAll(thrown: true);
        Wreck();
        LXCombat.Detonate(car.Node.Position + new Vector3(0, 1.2f, 0), LastHitBy ? LastHitBy!.Body : null, LastBlast);
        Log.Info($"[LX] véhicule {car.Kind.Id} détruit ({thrownOut} à bord)");
    }

    /// <summary>Its end by a drone that hunts what nobody uses: who hit it before has no part in that.</summary>
    internal void Hunted()
    {
        LastHitBy = null;
        Damage(Health, null);
    }

    double wreckedAt;

    /// <summary>Seconds.</summary>
    internal float WreckedFor => (float)(Time.Now - wreckedAt);

    /// <summary>On every machine.</summary>
    /// <param name="ago">Seconds for which it has burnt already.</param>
    public void Wreck(float ago = 0)
    {
        if (car.Wrecked) return;
        car.Wrecked = true;
        wreckedAt = Time.Now - ago;
        Health = 0;
        if (!Engine.Headless)
        {
            LXScorch.Spoil(car.Node, byFire: true);
            LXWreckFire.Begin(car, ago);
        }
        if (car.Puppet) return;
        car.Drivetrain.LoseTyres();
        car.Node.DestroyAfter(WreckStays);
    }
}
