namespace Lorvex.Art;

/// <summary>Armoured cars, front to +z, as they left the works: who lets them rust or burn paints them over. Wheels and turrets are parts of their own.</summary>
static class Vehicles
{
    public static readonly Dictionary<string, Action<House>> All = new() { ["veh_btr80"] = Carrier, ["veh_m1114"] = Humvee, ["veh_tigr"] = Tigr };

    /// <summary>A cross-section of a hull: how far forward, and its right half from below upwards.</summary>
    readonly record struct Rib(float Z, params Vector2[] Half);

    static void Hull(House car, string finish, params Rib[] ribs) =>
        car.Put(finish, Solids.Loft([.. ribs.Select(rib => (Vector3[])[.. rib.Half.Select(p => new Vector3(p, rib.Z)), .. rib.Half.Reverse().Select(p => new Vector3(-p.X, p.Y, rib.Z))])], crease: 12), loose: false);

    static void Wheels(House car, float radius, float wide, float track, params float[] axles)
    {
        for (var i = 0; i < axles.Length; i++)
            foreach (var side in new[] { -1, 1 })
            {
                var name = $"Wheel {i + 1}{(side < 0 ? 'L' : 'R')}";
                var (half, middle) = (wide / 2, new Vector3(side * track / 2, radius, axles[i]));
                var turn = Rotations.Euler(0, side * 90, 0);
                var tyre = Solids.Lathe(22, (radius * 0.56f, -half), (radius * 0.93f, -half), (radius, -half * 0.7f), (radius, half * 0.7f), (radius * 0.93f, half), (radius * 0.56f, half), (radius * 0.52f, half * 0.6f));
                car.Put(name + "|rubber", tyre.Turn(turn).Move(middle), loose: false);
                var rim = Solids.Lathe(14, (0, -half * 0.9f), (radius * 0.56f, -half * 0.9f), (radius * 0.56f, half * 0.6f), (radius * 0.3f, half * 0.45f), (radius * 0.22f, half * 0.95f), (0, half));
                car.Put(name + "|army green", rim.Turn(turn).Move(middle), loose: false);
                car.Pivots[name] = (middle, null);
            }
    }

    /// <summary>Eight wheels, a boat's bow, a small turret.</summary>
    static void Carrier(House car)
    {
        const string paint = "metal hull|army green";
        Rib At(float z, float low, float belly, float waist, float edge, float high, float roof) =>
            new(z, new(belly * 0.8f, low), new(belly, low + 0.12f), new(waist, edge), new(waist, edge + 0.1f), new(roof, high));
        Hull(car, paint,
            At(-3.7f, 0.95f, 0.85f, 1.15f, 1.2f, 1.55f, 0.9f), At(-3.45f, 0.55f, 0.85f, 1.35f, 1.2f, 1.9f, 1.0f), At(-2.6f, 0.5f, 0.85f, 1.45f, 1.2f, 2.0f, 1.05f),
            At(1.7f, 0.5f, 0.85f, 1.45f, 1.2f, 2.0f, 1.05f), At(2.35f, 0.5f, 0.85f, 1.4f, 1.2f, 1.95f, 1.0f), At(3.1f, 0.62f, 0.85f, 1.3f, 1.15f, 1.5f, 0.98f), At(3.78f, 0.98f, 0.8f, 1.05f, 1.08f, 1.24f, 0.9f));
        Wheels(car, 0.56f, 0.34f, 2.41f, 2.25f, 0.9f, -0.62f, -1.97f);
        car.Put("Turret|army green", Solids.Lathe(18, (0, -0.05f), (0.68f, -0.05f), (0.66f, 0.02f), (0.36f, 0.34f), (0, 0.36f)).Turn(-90, 0, 0).Move(0, 2.02f, 1.05f), loose: false);
        car.Rod("TurretPitch|army green", new(-0.08f, 2.2f, 1.35f), new(-0.08f, 2.22f, 2.55f), 0.035f);
        car.Rod("TurretPitch|army green", new(0.1f, 2.18f, 1.35f), new(0.1f, 2.2f, 1.95f), 0.02f);
        car.Pivots["Turret"] = (new(0, 2.02f, 1.05f), null);
        car.Pivots["TurretPitch"] = (new(0, 2.18f, 1.4f), "Turret");
        car.Stop(paint, new(0, 1.25f, 0), new(2.8f, 1.5f, 7.2f));
    }

    static void Humvee(House car)
    {
        const string paint = "metal hull|sand paint";
        Rib At(float z, float low, float wide, float high, float top) => new(z, new(wide * 0.9f, low), new(wide, low + 0.1f), new(wide, high), new(wide * top, high + 0.02f));
        Hull(car, paint, At(-2.4f, 0.65f, 1.05f, 1.12f, 0.98f), At(1.0f, 0.5f, 1.08f, 1.2f, 0.98f), At(2.3f, 0.6f, 1.0f, 1.05f, 0.97f), At(2.42f, 0.66f, 0.97f, 1.0f, 0.97f));
        Hull(car, paint, new(-2.2f, new(1.0f, 1.1f), new(0.98f, 1.2f)), new(-1.3f, new(1.05f, 1.1f), new(0.85f, 1.88f)), new(0.75f, new(1.05f, 1.1f), new(0.85f, 1.88f)), new(1.15f, new(1.05f, 1.1f), new(0.95f, 1.25f)));
        Wheels(car, 0.47f, 0.31f, 1.82f, 1.65f, -1.65f);
        car.Stop(paint, new(0, 1.15f, 0), new(2.1f, 1.2f, 4.8f));
    }

    static void Tigr(House car)
    {
        const string paint = "metal hull|army green";
        Rib At(float z, float low, float wide, float high, float top) => new(z, new(wide * 0.9f, low), new(wide, low + 0.1f), new(wide, high), new(wide * top, high + 0.02f));
        Hull(car, paint, At(-2.75f, 0.7f, 1.1f, 1.3f, 0.98f), At(1.2f, 0.55f, 1.14f, 1.4f, 0.98f), At(2.5f, 0.65f, 1.05f, 1.28f, 0.95f), At(2.65f, 0.72f, 1.0f, 1.2f, 0.95f));
        Hull(car, paint, new(-2.72f, new(1.1f, 1.3f), new(0.92f, 2.15f)), new(-2.5f, new(1.12f, 1.3f), new(0.92f, 2.2f)), new(0.8f, new(1.12f, 1.3f), new(0.92f, 2.2f)), new(1.35f, new(1.08f, 1.3f), new(0.95f, 1.42f)));
        Wheels(car, 0.52f, 0.34f, 1.84f, 1.7f, -1.6f);
        car.Stop(paint, new(0, 1.35f, 0), new(2.2f, 1.6f, 5.3f));
    }
}
