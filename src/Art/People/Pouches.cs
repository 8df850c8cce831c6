namespace Lorvex.Art;

/// <summary>Small bags and what is in them. They stand on their back: z points away from the wearer, their middle is the origin.</summary>
static class Pouches
{
    /// <summary>A sewn bag, filled out by what is in it, without its hidden back.</summary>
    static Shape Bag(float width, float height, float depth, float round = 0.010f) =>
        Solids.Cushion(new(width, height, depth * 2), round, 0.004f, 3)
        .Bend(p => p with { Z = MathF.Max(p.Z, -Sunk) }).Drop(p => p.Z < -Sunk * 0.99f);

    /// <summary>So far it reaches into what it hangs on, because that is round.</summary>
    const float Sunk = 0.014f;

    /// <summary>A lid that lies over the front with a strip to pull it by.</summary>
    static Shape Flap(float width, float height, float depth, float top) =>
        Solids.Strap(Solids.Curve(3, new(0, top - 0.002f, -0.002f), new(0, top + 0.003f, depth * 0.55f),
            new(0, top - 0.004f, depth + 0.004f), new(0, top - height, depth + 0.0065f)), width, 0.004f, Vector3.UnitY)
            .Add(Solids.Box(0.022f, 0.030f, 0.003f, 0.001f), new(0, top - height - 0.004f, depth + 0.009f)).Smooth(60);

    /// <summary>For two rifle magazines; open ones show them.</summary>
    public static Shape Magazine(bool open)
    {
        var bag = Bag(0.080f, open ? 0.122f : 0.150f, 0.044f);
        return open
            // an elastic strap over the front
            ? bag.Add(Solids.Cushion(new(0.083f, 0.018f, 0.094f), 0.004f, 0.003f, 1).Drop(p => p.Z < 0), new(0, 0.026f, 0))
            : bag.Add(Flap(0.080f, 0.060f, 0.044f, 0.075f));
    }

    /// <summary>Flat, for maps and papers.</summary>
    public static Shape Papers() => Bag(0.150f, 0.098f, 0.026f, 0.008f)
        .Add(Solids.Box(0.146f, 0.005f, 0.003f, 0.001f), new(0, 0.030f, 0.030f));

    public static Shape Utility() => Bag(0.150f, 0.125f, 0.058f, 0.016f).Add(Flap(0.148f, 0.050f, 0.058f, 0.062f));

    public static Shape Medical() => Bag(0.135f, 0.150f, 0.062f, 0.020f)
        .Add(Solids.Cushion(new(0.139f, 0.008f, 0.130f), 0.003f, 0.003f, 1).Drop(p => p.Z < 0), new(0, 0.02f, 0));

    public static Shape Grenade() => Bag(0.062f, 0.105f, 0.050f, 0.016f).Add(Flap(0.056f, 0.045f, 0.050f, 0.052f));

    /// <summary>A radio looks out of its bag, with a short antenna that stays out of his face.</summary>
    public static Shape Radio() => Bag(0.068f, 0.115f, 0.040f).Add(Solids.Box(0.058f, 0.050f, 0.032f, 0.004f), new(0, 0.074f, 0.020f))
        .Add(Solids.Cylinder(0.006f, 0.014f, 8).Turn(90, 0, 0), new(0.014f, 0.104f, 0.018f))
        .Add(Solids.Tube(Solids.Curve(2, new(-0.018f, 0.095f, 0.018f), new(-0.020f, 0.130f, 0.020f), new(-0.026f, 0.165f, 0.024f)),
            0.0052f, 6));

    /// <summary>A padded flap that hangs before the groin.</summary>
    public static Shape Apron() => Solids.Cushion(new(0.200f, 0.190f, 0.034f), 0.012f, 0.003f, 3).Drop(p => p.Z < -0.004f)
        .Bend(p => p with { X = p.X * float.Lerp(0.66f, 1, p.Y / 0.19f + 0.5f) })
        .Add(Solids.Box(0.15f, 0.020f, 0.003f, 0.001f), new(0, 0.062f, 0.019f));

    /// <summary>Hand microphone of a radio with its coiled wire.</summary>
    public static Shape Speaker() => Solids.Cushion(new(0.048f, 0.070f, 0.056f), 0.007f, 0.001f, 1).Drop(p => p.Z < 0)
        .Add(Solids.Tube([.. Enumerable.Range(0, 30)
            .Select(i => new Vector3(0.008f * MathF.Cos(i * 1.6f) - i * 0.0012f, -0.035f - i * 0.0058f,
                0.012f + 0.006f * MathF.Sin(i * 1.6f)))], 0.0022f, 4));

    /// <summary>Cloth badge as wide as three fingers, in strips, so that it can lie around an arm.</summary>
    public static Shape Patch() =>
        Solids.Strap([.. Enumerable.Range(0, 7).Select(i => new Vector3((i / 6f - 0.5f) * 0.070f, 0, 0.0015f))], 0.048f, 0.008f,
            Vector3.UnitZ).Drop(p => p.Z < -0.0024f);

    /// <summary>What looks out of an open pouch: the lower ends of two curved rifle magazines, one behind the other.</summary>
    public static Shape AkMagazine()
    {
        // front edge and back edge of the curve, floor plate on top
        Vector2[] outline = [new(-0.033f, -0.03f), new(0.030f, -0.03f), new(0.027f, 0.012f), new(0.022f, 0.036f), new(0.024f, 0.041f),
            new(-0.034f, 0.056f), new(-0.037f, 0.050f), new(-0.035f, 0.012f)];
        var one = Solids.Extrude(outline, 0.0235f, 0.003f).Drop(p => p.Y < -0.028f).Smooth(35);
        return new Shape().Add(one, new(0, 0, 0.012f)).Add(one, new(0.002f, -0.006f, 0.034f));
    }
}

/// <summary>What is fixed to helmets and headphones.</summary>
static class HelmetParts
{
    /// <summary>Night vision goggles, turned up out of the way.</summary>
    public static Shape NightVision()
    {
        var tube = Solids.Lathe(16, (0, -0.036f), (0.014f, -0.036f), (0.017f, -0.030f), (0.017f, 0.006f), (0.020f, 0.010f),
            (0.021f, 0.036f), (0.017f, 0.038f), (0.016f, 0.032f), (0, 0.031f));
        return TurnedUp(new Shape().Add(tube, new(0.034f, 0, 0)).Add(tube, new(-0.034f, 0, 0))
            .Add(Solids.Box(0.060f, 0.018f, 0.026f, 0.003f), new(0, 0.014f, -0.008f))
            .Add(Solids.Box(0.022f, 0.050f, 0.016f, 0.003f), new(0, 0.030f, -0.030f)));
    }

    /// <summary>What they see through.</summary>
    public static Shape NightGlass()
    {
        var lens = Solids.Lathe(16, (0.0165f, 0.0325f), (0.010f, 0.0350f), (0, 0.0358f));
        return TurnedUp(new Shape().Add(lens, new(0.034f, 0, 0)).Add(lens, new(-0.034f, 0, 0)));
    }

    static Shape TurnedUp(Shape goggles) => goggles.Turn(-62, 0, 0).Move(0, 1.815f, 0.180f);

    /// <summary>A small torch on the left rail.</summary>
    public static Shape Lamp() => Solids.Lathe(8, (0, -0.030f), (0.008f, -0.030f), (0.009f, 0.012f), (0.0125f, 0.020f), (0.0125f, 0.034f),
        (0.010f, 0.036f), (0, 0.033f)).Move(-0.134f, 1.768f, 0.045f);

    /// <summary>Headphones that go under any helmet are held together behind the neck.</summary>
    public static Shape NeckBand() =>
        new Shape()
        .AddBoth(Solids.Strap(Solids.Curve(3, new(0.106f, 1.694f, -0.012f), new(0.104f, 1.676f, -0.050f), new(0.078f, 1.656f, -0.094f),
            new(0, 1.648f, -0.112f)), 0.003f, 0.012f, Vector3.UnitY));

    /// <summary>A microphone before the mouth, held by the left ear cup.</summary>
    public static Shape Boom() =>
        Solids.Tube(Solids.Curve(4, new(-0.112f, 1.672f, 0.030f), new(-0.104f, 1.636f, 0.070f), new(-0.070f, 1.622f, 0.110f),
            new(-0.034f, 1.624f, 0.131f)), 0.0026f, 5)
        .Add(Solids.Cushion(new(0.020f, 0.013f, 0.013f), 0.005f, 0, 1), new(-0.027f, 1.624f, 0.134f));
}

/// <summary>Bands around head and hips.</summary>
static class Straps
{
    /// <summary>From both sides of the helmet under the chin.</summary>
    public static Shape Chin()
    {
        var shape = new Shape();
        var path = new List<Vector3>();
        foreach (var (x, y, z) in (ReadOnlySpan<(float, float, float)>)[(0.094f, 1.722f, 0.022f), (0.086f, 1.680f, 0.030f),
            (0.075f, 1.640f, 0.044f), (0.052f, 1.604f, 0.074f), (0.024f, 1.582f, 0.100f)])
            path.Add(Onto(new(x, y, z)));
        path.Add(Onto(new(0, 1.577f, 0.106f)));
        shape.AddBoth(Solids.Strap([.. Solids.Curve(2, [.. path]).Select(Onto)], 0.003f, 0.015f, Vector3.UnitZ));
        shape.AddBoth(Solids.Strap([Onto(new(0.090f, 1.700f, -0.060f)), Onto(new(0.080f, 1.665f, -0.005f)),
            Onto(new(0.075f, 1.640f, 0.040f))], 0.003f, 0.013f, Vector3.UnitZ));
        return shape.Smooth(50);
    }

    /// <summary>From one end of a pair of goggles around the back of the head.</summary>
    public static Shape Goggles() =>
        new Shape().AddBoth(Solids.Strap([.. Solids.Curve(3, new(0.086f, 1.704f, 0.014f), new(0.088f, 1.710f, -0.030f),
            new(0.066f, 1.718f, -0.078f), new(0, 1.722f, -0.104f)).Select(Onto)], 0.003f, 0.020f, Vector3.UnitY)).Smooth(50);

    /// <summary>Just outside of a masked face.</summary>
    static Vector3 Onto(Vector3 p)
    {
        for (var i = 0; i < 8; i++) p -= Fields.Slope(q => Headgear.Balaclava(q), p, 0.003f) * (Headgear.Balaclava(p) - 0.0028f);
        return p;
    }

    /// <summary>A wide belt around the hips, over trousers and shirt.</summary>
    public static Shape Belt()
    {
        const int Sides = 28;
        var rings = new List<Vector3[]>();
        foreach (var (height, off) in (ReadOnlySpan<(float, float)>)[(0.968f, -0.012f), (0.974f, 0.013f),
            (1.026f, 0.013f), (1.032f, -0.012f)])
            rings.Add([.. Enumerable.Range(0, Sides).Select(i =>
            {
                var (at, turn) = Vest.On(p => Cloth.Seat(new(MathF.Abs(p.X), p.Y, p.Z)), i * 360f / Sides,
                    Math.Clamp(height, 0.98f, 1.01f));
                return new Vector3(at.X, height, at.Z) + turn.Forward * off;
            })]);
        // the buckle
        var (front, _) = Vest.On(p => Cloth.Seat(new(MathF.Abs(p.X), p.Y, p.Z)), 0, 1.0f);
        return Solids.Loft(rings, caps: false).Add(Solids.Box(0.062f, 0.044f, 0.010f, 0.003f), front + new Vector3(0, 0, 0.017f));
    }
}
