namespace Lorvex;

/// <summary>What stands and lies on the airfield: slabs, their paint, the great hangar, a tower, tanks.</summary>
sealed partial class Hostomel
{
    /// <summary>A model of "Lorvex/Models/Airfield", where it stands, and the circle it takes.</summary>
    readonly record struct Landmark(string Model, DetVec2 At, float Radius);

    static readonly Landmark[] airport =
    [
        new("hangar", new(548, 150), 32), new("tower", new(468, 238), 5),
        new("fuel_tank", new(400, -125), 6), new("fuel_tank", new(416, -125), 6), new("fuel_tank", new(432, -125), 6),
        new("fuel_tank", new(400, -141), 6), new("fuel_tank", new(416, -141), 6), new("fuel_tank", new(432, -141), 6),
    ];

    /// <summary>What all of it stands below.</summary>
    const string Airfield = "LX airport";

    /// <summary>The hangar's doors look at the middle of the apron.</summary>
    static readonly DetVec2 ApronMiddle = new(560, 60);

    // Metres of each surface above the field's level: none lies in another.
    const float RunwayLift = 0.02f;
    const float ApronLift = 0.024f;
    const float TaxiwayLift = 0.025f;
    const float PadLift = 0.026f;
    const float PaintLift = 0.05f;
    const float SootLift = 0.056f;

    public void HostoConcrete()
    {
        var parent = new Node(Airfield, Field.root);
        foreach (var (name, at, _) in airport)
        {
            if (LXModels.Get("Airfield/" + name) is not { } model) continue;
            var node = model.Spawn(parent);
            node.SetLocalPose(Field.World(at.X, at.Y, Field.y0), Rotations.Look(Field.Toward((ApronMiddle - at).Normalised)));
            node.Name = "LX " + name.Replace('_', ' ');
            node.Static = true;
        }

        var runway = new Slabs(Field, "LX runway", StainsAt);
        var apron = new Slabs(Field, "LX apron", StainsAt);
        runway.Band(RunS, RunN, 2 * RunwayHalf, RunwayLift);
        foreach (var taxiway in Taxiways)
            apron.Band(new(taxiway.Ua, taxiway.Va), new(taxiway.Ub, taxiway.Vb), 2 * TaxiwayHalf, TaxiwayLift);
        apron.Fan(Apron, ApronLift);
        foreach (var pad in HostoPads) apron.Band(pad - new DetVec2(PadHalf, 0), pad + new DetVec2(PadHalf, 0), 2 * PadHalf, PadLift);
        runway.Emit(parent, Slabs.Paving(Color.White), solid: true);
        apron.Emit(parent, Slabs.Paving(new(0.85f, 0.85f, 0.84f)), solid: true);
        PaintRunway(parent);
        HitConcrete();
        StrewApron(parent.Child("LX hangar")?.ToWorld ?? Matrix4x4.Identity);
    }

    /// <summary>Rockets and mortars: what they broke out of the plates. Only seen, and too flat to stumble over.</summary>
    void HitConcrete()
    {
        const int hits = 240;
        const float seenFrom = 160;
        if (LXField.Headless || Resources.Get<Model>("Lorvex/Private/concrete_rim") is not { } rim) return;
        var holes = new Scatter(Field);
        var random = new Random(7742);
        for (var i = 0; i < hits; i++)
        {
            var along = LXField.Draw(random);
            var aside = LXField.Draw(random);
            var size = 0.5f + 1.3f * LXField.Draw(random) * LXField.Draw(random);
            var at = i % 3 == 0 ? RunS + (RunN - RunS) * along + (RunN - RunS).Normalised.Side * (2 * RunwayHalf * (aside - 0.5f))
                : new DetVec2(385 + 370 * along, -110 + 335 * aside);
            if (OnConcrete(at, -1.3f * size) && !Field.NearProps(at.X, at.Y, 1.4f * size) && !Settlement.NearHouse(at.X, at.Y, size))
                holes.Add(rim, Matrix4x4.CreateScale(size, 0.5f + 0.5f * size, size) * Matrix4x4.CreateRotationY(MathF.Tau * along)
                    * Matrix4x4.CreateTranslation(Field.World(at.X, at.Y, Field.y0 + PaintLift)));
        }
        holes.Emit(Field.root, "LX concrete hits", shadows: true, seenFrom, farPictures: false);
    }

    /// <summary>The yellow line from the taxiway across the apron, and the one that planes are pulled into the hangar by.</summary>
    static readonly DetVec2[][] guides =
    [
        [new(695, 2), new(668, 22), new(640, 35), new(605, 42), new(482, 42), new(458, 34), new(440, 16), new(432, -20)],
        [new(582, 42), new(568, 50), new(560, 66), new(551, 118)],
    ];

    // Places for planes beside that line: along u, how far apart, and how long the line is that leads in.
    const int Stands = 5;
    const float StandFrom = 476;
    const float StandApart = 31;
    const float StandLong = 58;

    /// <summary>The strokes of digits, each from x y to x y, two wide and four tall.</summary>
    static readonly string[] digits = ["1014", "0424 2422 2202 0200 0020", "0424 2420 2000 0222", "0402 0222 2420",
        "2404 0402 0222 2220 2000"];

    void PaintApron(Slabs white, Slabs yellow)
    {
        foreach (var guide in guides)
            for (var i = 1; i < guide.Length; i++) yellow.Band(guide[i - 1], guide[i], 0.3f, PaintLift);
        for (var stand = 0; stand < Stands; stand++)
        {
            var at = new DetVec2(StandFrom + StandApart * stand, guides[0][3].Y);
            var stop = at - new DetVec2(0, StandLong);
            yellow.Band(at, stop, 0.3f, PaintLift);
            yellow.Band(stop - new DetVec2(3, 0), stop + new DetVec2(3, 0), 0.5f, PaintLift);
            // who taxies toward the line from its place reads the number
            foreach (var stroke in digits[stand].Split(' '))
                white.Band(Corner(stroke, 0), Corner(stroke, 2), 0.35f, PaintLift);

            DetVec2 Corner(string stroke, int k) => at + new DetVec2(2 + 0.9f * (stroke[k] - '0'), -12 + 0.9f * (stroke[k + 1] - '0'));
        }
        var middle = Apron.Aggregate(DetVec2.Zero, (sum, corner) => sum + corner) / Apron.Length;
        const float inset = 0.965f;
        const float piece = 2;
        for (var i = 0; i < Apron.Length; i++)
        {
            var from = middle + (Apron[i] - middle) * inset;
            var way = middle + (Apron[(i + 1) % Apron.Length] - middle) * inset - from;
            var pieces = MathF.Ceiling(way.Length / piece);
            // what leads onto the apron has lines of its own
            for (var k = 0; k < pieces; k++)
                if (!OnRunways(from + way * ((k + 0.5f) / pieces), piece))
                    white.Band(from + way * (k / pieces), from + way * ((k + 1) / pieces), 0.3f, PaintLift);
        }
    }

    void PaintRunway(Node parent)
    {
        var way = (RunN - RunS).Normalised;
        var length = DetVec2.Distance(RunS, RunN);
        var white = new Slabs(Field, "LX runway paint");
        var yellow = new Slabs(Field, "LX taxi paint");
        for (var s = 40f; s < length - 40; s += 30) Line(white, s, 0, s + 15, 0, 0.9f);
        foreach (var side in new[] { -1, 1 }) Line(white, 0, side * 16, length, side * 16, 0.6f);
        foreach (var start in new[] { 8, length - 26 })
            for (var bar = -6; bar <= 6; bar++)
                if (bar != 0)
                    Line(white, start, 2.3f * bar, start + 18, 2.3f * bar, 1.1f);
        foreach (var pad in HostoPads)
        {
            white.Band(pad + new DetVec2(-4, -3), pad + new DetVec2(4, -3), 1, PaintLift);
            white.Band(pad + new DetVec2(-4, 3), pad + new DetVec2(4, 3), 1, PaintLift);
            white.Band(pad + new DetVec2(0, -3), pad + new DetVec2(0, 3), 1, PaintLift);
            for (var k = 0; k < 24; k++)
                white.Band(pad + new DetVec2(8.5f, 0).Turned(15 * k), pad + new DetVec2(8.5f, 0).Turned(15 * (k + 1)), 0.6f, PaintLift);
        }
        foreach (var taxiway in Taxiways) yellow.Band(new(taxiway.Ua, taxiway.Va), new(taxiway.Ub, taxiway.Vb), 0.4f, PaintLift);
        PaintApron(white, yellow);
        white.Emit(parent, Slabs.Paving(new(1.32f, 1.32f, 1.26f)), solid: false);
        yellow.Emit(parent, Slabs.Paving(new(1.25f, 1, 0.32f)), solid: false);

        void Line(Slabs paint, float s0, float aside0, float s1, float aside1, float wide) =>
            paint.Band(RunS + way * s0 + way.Side * aside0, RunS + way * s1 + way.Side * aside1, wide, PaintLift);
    }

    /// <summary>Spilled oil, rubber where planes came down, mud that was driven there.</summary>
    static Vector4 StainsAt(DetVec2 at)
    {
        var (u, v) = at;
        var wide = Perlin.Noise(0.021f * u + 4, 0.021f * v + 9);
        var spots = Perlin.Noise(0.11f * u + 1, 0.11f * v + 7);
        var light = 0.58f + 0.55f * Clamp01(4 * (wide - 0.5f) + 0.5f) - 0.4f * Clamp01(5 * (spots - 0.6f));
        // tyres that touched down
        var way = (RunN - RunS).Normalised;
        var length = DetVec2.Distance(RunS, RunN);
        var along = DetVec2.Dot(at - RunS, way);
        var aside = DetVec2.Dot(at - RunS, way.Side);
        along = MathF.Min(along, length - along);
        light *= 1 - 0.4f * Clamp01(2 - MathF.Abs(aside) / 4) * Clamp01((along - 40) / 40) * Clamp01((330 - along) / 150);
        var mud = Clamp01(5 * (Perlin.Noise(0.045f * u + 31, 0.045f * v + 2) - 0.54f));
        return new Vector4(Vector3.Lerp(Vector3.One, new(0.82f, 0.7f, 0.56f), mud) * light, 1);
    }
}
