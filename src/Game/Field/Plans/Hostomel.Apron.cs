namespace Lorvex;

/// <summary>What the fight for the airfield has left on its concrete: masts, burnt tractors, soot, weeds. All of it is only seen.</summary>
sealed partial class Hostomel
{
    /// <summary>
    /// What was pushed close to the great hangar's walls, where nobody walks: a model of "Lorvex/Models/Street", metres from its middle to
    /// the right and toward its gate, and degrees.
    /// </summary>
    static readonly (string Model, float Aside, float Ahead, float Heading)[] atHangar =
    [
        ("tractor", -25.2f, 25.3f, 92), ("tractor", 34.1f, -6, 3), ("stairs", 34, 9, 0), ("stairs", 27, 25.2f, 268),
        ("stairs", 9, -21.4f, 90),
    ];

    // Metres between two masts, and from the concrete that they light; so many of them still stand.
    const float MastsApart = 60;
    const float MastAside = 4;
    static readonly MapPlan.Share standing = new(2, 3);

    /// <param name="hangar">Its pose.</param>
    void StrewApron(in Matrix4x4 hangar)
    {
        if (LXField.Headless) return;
        var pushed = new Scatter(Field);
        foreach (var (name, aside, ahead, heading) in atHangar)
            if (LXModels.Get("Street/" + name) is { } model)
                pushed.Add(model, Matrix4x4.CreateRotationY(heading * Angles.ToRadians)
                    * Matrix4x4.CreateTranslation(aside, ApronLift, ahead) * hangar);
        pushed.Emit(Field.root, "LX apron things", shadows: true);
        RaiseMasts();
        BurnConcrete();
        WeedJoints();
    }

    /// <summary>Around the apron and beside the long taxiway.</summary>
    void RaiseMasts()
    {
        if (LXModels.Get("Street/mast") is not { } mast || LXModels.Get("Street/mast_fallen") is not { } fallen) return;
        var masts = new Scatter(Field);
        var random = new Random(7744);
        var taxiway = Taxiways[0];
        DetVec2[][] lines = [[.. Apron, Apron[0]], [new(taxiway.Ua, taxiway.Va), new(taxiway.Ub, taxiway.Vb)]];
        var number = 0;
        foreach (var line in lines)
            for (var s = MastsApart / 2; s < LXField.LengthOf(line); s += MastsApart)
            {
                var at = LXField.Along(line, s, out var way);
                var out_ = way.Side * (Settlement.InPoly(Apron, at + way.Side * MastAside) ? -1 : 1);
                at += out_ * (line == lines[0] ? MastAside : TaxiwayHalf + MastAside);
                if (OnRunways(at, 2) || Settlement.NearHouse(at.X, at.Y, 2) || Settlement.OnRoad(at.X, at.Y, 1)) continue;
                masts.Add(standing.Takes(number++) ? mast : fallen, Matrix4x4.CreateFromQuaternion(Rotations.Look(Field.Toward(-out_))
                    * Rotations.Euler(0, 20 * LXField.Draw(random) - 10, 0)) * Matrix4x4.CreateTranslation(Field.OnGround(at.X, at.Y)));
            }
        masts.Emit(Field.root, "LX masts", shadows: true);
    }

    /// <summary>Where vehicles and planes burnt out.</summary>
    void BurnConcrete()
    {
        const int fires = 90;
        const float seenFrom = 420;
        if (Resources.Get<Model>("Lorvex/Private/soot") is not { } soot) return;
        var burnt = new Scatter(Field);
        var random = new Random(7745);
        for (var i = 0; i < fires; i++)
        {
            var at = i % 2 == 0
                ? RunS + (RunN - RunS) * LXField.Draw(random) + (RunN - RunS).Normalised.Side * (30 * LXField.Draw(random) - 15)
                : new DetVec2(385 + 370 * LXField.Draw(random), -110 + 335 * LXField.Draw(random));
            Burn(at, 1.5f + 5 * LXField.Draw(random) * LXField.Draw(random));
        }
        burnt.Emit(Field.root, "LX soot", shadows: false, seenFrom, farPictures: false);

        void Burn(DetVec2 at, float reach)
        {
            if (OnConcrete(at, -0.8f * reach))
                burnt.Add(soot, Matrix4x4.CreateScale(reach, 1, reach * (0.7f + 0.5f * LXField.Draw(random)))
                    * Matrix4x4.CreateRotationY(MathF.Tau * LXField.Draw(random))
                    * Matrix4x4.CreateTranslation(Field.World(at.X, at.Y, Field.y0 + SootLift)));
        }
    }

    /// <summary>Metres from one joint between the plates of the airfield to the next, along x and z.</summary>
    const float Plate = 3.5f;

    /// <summary>Weeds take the joints first.</summary>
    void WeedJoints()
    {
        const int rows = 16_000;
        var kinds = Planting.LowGrass;
        if (kinds.Count == 0) return;
        var weeds = new Scatter(Field);
        var random = new Random(7743);
        for (var row = Planting.PhoneScatter ? rows / 4 : rows; row > 0; row--)
        {
            var at = Field.World(360 + 1510 * LXField.Draw(random), -140 + 400 * LXField.Draw(random), 0);
            var alongZ = random.Next(2) == 0;
            if (alongZ) at.X = MathF.Round(at.X / Plate) * Plate;
            else at.Z = MathF.Round(at.Z / Plate) * Plate;
            for (var left = 3 + random.Next(9); left > 0; left--)
            {
                at += (alongZ ? Vector3.UnitZ : Vector3.UnitX) * (0.2f + 0.5f * LXField.Draw(random));
                var size = 0.25f + 0.6f * LXField.Draw(random) * LXField.Draw(random);
                var kind = kinds[random.Next(kinds.Count)];
                var turn = MathF.Tau * LXField.Draw(random);
                Field.ToUV(at, out var u, out var v);
                if (!OnConcrete(new(u, v), -0.6f) || Perlin.Noise(0.03f * u + 3, 0.03f * v + 8) < 0.38f) continue;
                weeds.Add(kind, Matrix4x4.CreateScale(size * 0.7f, size, size * 0.7f) * Matrix4x4.CreateRotationY(turn)
                    * Matrix4x4.CreateTranslation(at with { Y = Field.y0 }));
            }
        }
        Planting.grasses.AddRange(weeds.Emit(Field.meadow, "LX weeds", shadows: false, Planting.GrassFarthest));
    }
}
