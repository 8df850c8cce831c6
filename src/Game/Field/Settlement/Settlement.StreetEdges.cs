namespace Lorvex;

/// <summary>What makes a road a street: kerbs along it, and around shell holes what they lifted out of its asphalt. Only seen.</summary>
sealed partial class Settlement
{
    // Metres from the edge of the asphalt to its kerb, to the middle of the footpath, and how wide that is.
    const float KerbAside = 0.12f;
    const float FootpathAside = 1.15f;
    const float FootpathWide = 1.1f;

    // Metres that kerb stones are sunk in, at most, and of three of them, and from which on nobody tells them from the road.
    const float KerbSunk = 0.09f;
    const float KerbLong = 3;
    const float EdgesSeenFrom = 75;

    /// <summary>Metres between two places that may be strewn with bricks and boards.</summary>
    const float LitterApart = 5.5f;

    /// <summary>Nothing tall grows so many metres beside a street.</summary>
    internal float PavedBeside => Field.Plan.Asphalt ? FootpathAside + FootpathWide / 2 : 0;

    internal void EdgeStreets()
    {
        if (LXField.Headless || !Field.Plan.Asphalt) return;
        var kerbs = new Scatter(Field);
        var strewn = new Scatter(Field);
        var tall = new Scatter(Field);
        var random = new Random(7741);
        if (Resources.Get<Model>("Lorvex/Private/kerb") is { } kerb) LayKerbs(kerbs, kerb, random);
        if (Resources.Get<Model>("Lorvex/Private/asphalt_rim") is { } rim)
            foreach (var (at, radius, _) in Trenches.craters)
                if (OnRoad(at.X, at.Y, -0.4f * radius))
                    tall.Add(rim, Matrix4x4.CreateScale(radius, 0.6f + 0.4f * radius, radius)
                        * Matrix4x4.CreateRotationY(LXField.Draw(random) * MathF.Tau) * Matrix4x4.CreateTranslation(Field.World(at.X, at.Y,
                            Field.y0 + 0.06f)));
        if (Resources.Get<Model>("Lorvex/Private/litter") is { } litter) StrewLitter(strewn, litter, random);
        kerbs.Emit(Field.root, "LX street edges", shadows: false, EdgesSeenFrom, farPictures: false);
        Planting.loose.AddRange(strewn.Emit(Field.root, "LX litter", shadows: false, EdgesSeenFrom, farPictures: false));
        tall.Emit(Field.root, "LX broken asphalt", shadows: true, EdgesSeenFrom, farPictures: false);
    }

    void LayKerbs(Scatter edges, Model kerb, Random random)
    {
        for (var road = 0; road < Field.Plan.Roads.Length; road++)
        {
            var (width, line) = Field.Plan.Roads[road];
            foreach (var side in new[] { -1, 1 })
                for (var s = KerbLong / 2; s < LXField.LengthOf(line); s += KerbLong)
                {
                    var at = Beside(line, s, side * (width / 2 + KerbAside));
                    LXField.Along(line, s, out var way);
                    // tanks turned here, or a shell came down
                    if (LXField.Draw(random) < 0.07f || Torn(at, 1.9f) > 0.2f || Trenches.NearDug(at, TrenchRim + 1)
                        || Crosses(road, at)) continue;
                    edges.Add(kerb, Matrix4x4.CreateFromQuaternion(Rotations.FromTo(Vector3.UnitX, Field.Toward(way)))
                        * Matrix4x4.CreateTranslation(Field.OnGround(at.X, at.Y) - Vector3.UnitY * (KerbSunk * LXField.Draw(random))));
                }
        }
    }

    /// <summary>Most of it fell out of houses.</summary>
    void StrewLitter(Scatter edges, Model litter, Random random)
    {
        const float besideWalls = 0.85f;
        const float elsewhere = 0.2f;
        for (var u = Field.uMin + 20; u < Field.uMax - 20; u += LitterApart)
            for (var v = Field.WallFrom; v < Field.WallTo; v += LitterApart)
            {
                var at = new DetVec2(u + LitterApart * LXField.Draw(random), v + LitterApart * LXField.Draw(random));
                var chance = LXField.Draw(random);
                var turn = MathF.Tau * LXField.Draw(random);
                if (chance > (NearWalls(at, 7) ? besideWalls : elsewhere) || NearWalls(at, 1)
                    || Field.HeightAt(at.X, at.Y) < Field.y0 - 0.15f) continue;
                edges.Add(litter, Matrix4x4.CreateScale(0.85f + 0.3f * chance) * Matrix4x4.CreateRotationY(turn)
                    * Matrix4x4.CreateTranslation(Field.OnGround(at.X, at.Y) + Vector3.UnitY * (OnRoad(at.X, at.Y, 0) ? 0.06f : 0)));
            }
    }

    /// <summary>Does another road pass there?</summary>
    bool Crosses(int road, DetVec2 at)
    {
        for (var other = 0; other < Field.Plan.Roads.Length; other++)
            if (other != road && Field.Plan.Roads[other] is var (width, line)
                && DistanceTo(line, at) < width / 2 + KerbLong / 2) return true;
        return false;
    }
}
