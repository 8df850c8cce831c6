namespace Lorvex;

/// <summary>
/// How men live in trenches: they sleep in shelters, lay boards on the mud, hang nets over their heads and pile bags where they shoot. What
/// stops a bullet or a foot stands on every machine, and so does every name; the rest where somebody looks.
/// </summary>
sealed class Furnishing : FieldWork
{
    // Metres of a duckboard with the gap behind it, and between two nets over a line.
    const float BoardLong = 1.75f;
    const float NetsApart = 26;

    /// <summary>Half the opening between the bags before a fire step, and half the length of a pile.</summary>
    const float Opening = 1.3f;

    const float PileHalf = 0.85f;

    /// <summary>Where a bunk stands in a shelter: so far to the side. It is as long as a man.</summary>
    const float BunkAside = 0.9f;

    static readonly Vector3 bunkSize = new(0.72f, 0.5f, 1.9f);

    // Metres from one heap of earth to the next, and from one lot of boxes on the edge to the next.
    const float HeapsApart = 7;
    const float BoxesApart = 30;

    /// <summary>The first kinds are hardly longer than wide.</summary>
    const int ShortHeaps = 5;

    // Metres from the middle of a trench to its wall's top, from there to the boxes on the edge, and how high one is.
    const float Rim = TrenchWorks.HalfBottom + TrenchWorks.Wall;
    const float BoxesAside = Rim + 0.4f;
    const float BoxTall = 0.2f;

    readonly Node parent;

    /// <summary>The small ones lie in shade anyway: their shadows would cost more than all of them.</summary>
    readonly Scatter things, tall, inside;

    readonly Random random = new(5117);

    /// <summary>For what is only seen: no place depends on it.</summary>
    readonly Random crooked = new(5131);

    readonly Dictionary<string, Model> earthy = [];

    public Furnishing(LXField on) : base(on)
    {
        parent = new("LX trench kit", Field.root);
        things = new(on);
        tall = new(on);
        inside = new(on);
    }

    public void Emit()
    {
        foreach (var (at, way) in Field.Trenches.dugShelters) FurnishShelter(at, way);
        PileBags();
        HangNets();
        HeapUp();
        StackBoxes();
        if (!LXField.Headless)
            foreach (var (number, line) in Field.Trenches.dugLines.Index())
                LayBoards(line, new Random(5117 + number));
        things.Emit(parent, "LX trench things", shadows: false, farPictures: false);
        tall.Emit(parent, "LX trench roofs", shadows: true, farPictures: false);
        inside.Emit(parent, "LX shelter things", shadows: false, indoors: TrenchWorks.SeenIn, farPictures: false);
        Log.Info($"[LX] tranchées du pack : {Field.Trenches.kitInst.Count} pièces et accessoires, "
            + $"{things.Count + tall.Count + inside.Count} objets, {Field.Trenches.Audit.Count} points de contrôle");
    }

    // ---- shelters ----

    void FurnishShelter(DetVec2 at, DetVec2 way)
    {
        var ground = Field.Trenches.FloorAt(at) + TrenchWorks.HandDepth;
        var floor = Field.Trenches.FloorAt(at) - TrenchWorks.RoomDeeper;
        var loose = Field.Trenches.Loose(at);
        if (Named(TrenchWorks.RoofKind, "roof", at, way, ground, loose) is { } roof)
        {
            Put("roof", roof);
            Field.Trenches.RoofCollider(parent, Field.World(roof.At.X, roof.At.Y, roof.Height), roof.Way);
        }
        if (Named(TrenchWorks.PropKind, "bunk", at - way.Side * BunkAside, way, floor, loose) is { } bunk)
        {
            Solid("LX trench bunk", bunk.At, bunk.Height, Rotations.Look(Field.Toward(bunk.Way)), bunkSize);
            Put("bunk", bunk, into: inside);
        }
        if (!LXField.Headless && !Field.Fine.Filled(at)) HangLamp(at - way * 0.5f);
        for (var kind = 1; kind <= 2; kind++)
        {
            var name = $"kit_Ammunition_box_0{kind}";
            var skew = 80 + 20 * LXField.Draw(random);
            if (Named(TrenchWorks.PropKind, name, at + way.Side * 0.9f + way * (1.1f * kind - 1.7f), way, floor, loose) is { } box)
                Put(name, box, skew, into: inside);
        }
    }

    void HangLamp(DetVec2 at)
    {
        var below = Field.Trenches.FloorAt(at) + TrenchWorks.HandDepth;
        Put("lantern", at, below + 0.05f, Quaternion.Identity, into: inside);
        var lamp = new Node("LX lantern", parent) { LocalPosition = Field.World(at.X, at.Y, below - 0.3f) }.Add<Light>();
        lamp.Color = new Color(1, 0.62f, 0.3f);
        lamp.Intensity = 3.6f;
        lamp.Range = 4.6f;
    }

    // ---- on the parapet ----

    /// <summary>On both sides of whoever shoots, and where somebody could look along a trench.</summary>
    void PileBags()
    {
        foreach (var step in Field.Trenches.fireSteps)
            foreach (var side in (float[])[-1, 1])
            {
                var along = step.Ahead.Side * side;
                var at = step.At + step.Ahead * (TrenchWorks.StepHalf + TrenchWorks.Wall + 0.3f) + along * (Opening + PileHalf);
                // round the corner another trench may begin
                if (!Field.Trenches.NearDug(at + along * PileHalf, Rim + 0.4f)) Pile(at, step.Ahead, seen: true);
            }
        foreach (var (at, outward) in Field.Trenches.BagsAtBends()) Pile(at, outward, !Field.Trenches.scannedBags);

        void Pile(DetVec2 at, DetVec2 faces, bool seen)
        {
            var height = Field.HeightAt(at.X, at.Y);
            var turn = Rotations.Look(Field.Toward(faces));
            var pile = LXMeasures.Piles[(int)MathF.Abs(at.X * 3 + at.Y * 7) % LXMeasures.Piles.Length];
            foreach (var (bottom, top, length) in pile.Blocks())
                Solid("LX sandbags", at, height + bottom, turn, new(length, top - bottom, LXMeasures.Sandbag.Z));
            if (seen) Put(pile.Name, at, height, turn);
        }
    }

    void HangNets()
    {
        var random = new Random(5119);
        foreach (var line in Field.Trenches.dugLines)
            for (var s = 5 + 8 * LXField.Draw(random); s < LXField.LengthOf(line)
                - 5; s += NetsApart * (0.7f + 0.6f * LXField.Draw(random)))
            {
                var at = LXField.Along(line, s, out var way);
                if (Field.Trenches.NearEnd(at, TrenchWorks.RampLength + 3) || Field.Trenches.NearStep(at, 4.5f)) continue;
                var (left, right) = (at + way.Side * 1.75f, at - way.Side * 1.75f);
                var height = MathF.Max(Field.HeightAt(left.X, left.Y), Field.HeightAt(right.X, right.Y));
                if (Named(TrenchWorks.NetKind, "kit_Camo_net", at, way, height, Field.Trenches.Loose(line)) is { } net)
                    Put("kit_Camo_net", net, 10 * LXField.Draw(crooked) - 5);
            }
    }

    /// <summary>What a spade throws out lies in heaps, not where men shoot over it.</summary>
    void HeapUp()
    {
        var random = new Random(5121);
        foreach (var line in Field.Trenches.dugLines)
            foreach (var side in (float[])[-1, 1])
                for (var s = 2.5f + 2 * LXField.Draw(random); s < LXField.LengthOf(line)
                    - 2.5f; s += HeapsApart * (0.6f + 0.8f * LXField.Draw(random)))
                {
                    var at = LXField.Along(line, s, out var way);
                    var heap = 1 + random.Next(9);
                    var aside = 2.1f + 0.5f * LXField.Draw(random);
                    var high = 0.75f + 0.45f * LXField.Draw(random);
                    var place = at + way.Side * (side * aside);
                    if (!MayHeap(place, way * (heap > ShortHeaps ? 1.8f : 0.8f))) continue;
                    var name = $"kit_Dirt_mound_{heap:00}";
                    var height = Field.HeightAt(place.X, place.Y) - 0.05f;
                    if (Named(TrenchWorks.MoundKind, name, place, way, height, Field.Trenches.Loose(line)) is { } mound)
                        Put(name, mound, 6 * LXField.Draw(crooked) - 3 + 180 * crooked.Next(2), high);
                }
    }

    bool MayHeap(DetVec2 place, DetVec2 half) => !Field.Trenches.NearEnd(place, 3.5f) && !Field.Trenches.NearDug(place, 1.9f)
        && !Field.Trenches.NearDug(place + half, 1.9f) && !Field.Trenches.NearDug(place - half, 1.9f)
        && !Field.Settlement.NearHouse(place.X, place.Y, 2) && !Field.Settlement.OnRoad(place.X, place.Y, 2)
        && !Field.Trenches.NearStep(place, 3.5f);

    /// <summary>Ammunition within reach of whoever stands below.</summary>
    void StackBoxes()
    {
        var random = new Random(5127);
        foreach (var line in Field.Trenches.dugLines)
            for (var s = 3 + BoxesApart * LXField.Draw(random); s < LXField.LengthOf(line)
                - 3; s += BoxesApart * (0.6f + 0.8f * LXField.Draw(random)))
            {
                var at = LXField.Along(line, s, out var way);
                var side = LXField.Draw(random) < 0.5f ? -1 : 1;
                var boxes = 1 + random.Next(2);
                var place = at + way.Side * (side * BoxesAside);
                if (Field.Trenches.NearEnd(place, TrenchWorks.RampLength) || Field.Trenches.NearDug(place, BoxesAside - 0.1f)
                    || Field.Settlement.OnRoad(place.X, place.Y, 1) || Field.Trenches.NearStep(place, 4.5f)
                    || Field.Trenches.kitInst.Exists(other => other.Kind == TrenchWorks.MoundKind
                    && DetVec2.Distance(other.At, place) < 2.4f))
                    continue;
                for (var i = 0; i < boxes; i++)
                {
                    var name = $"kit_Ammunition_box_0{i + 1}";
                    var skew = 30 * LXField.Draw(random) - 15;
                    var height = Field.HeightAt(place.X, place.Y) + i * BoxTall;
                    if (Named(TrenchWorks.PropKind, name, place, way, height, Field.Trenches.Loose(line)) is { } box)
                        Put(name, box, 90 + skew, into: tall);
                }
            }
    }

    // ---- underfoot ----

    /// <summary>Some in a row, then mud again.</summary>
    void LayBoards(DetVec2[] line, Random random)
    {
        var run = random.Next(4);
        var length = LXField.LengthOf(line);
        for (var s = 1.2f; s < length - 1; s += BoardLong)
        {
            if (run == 0) run = LXField.Draw(random) < 0.55f ? 3 + random.Next(6) : -2 - random.Next(5);
            run -= Math.Sign(run);
            var at = LXField.Along(line, s, out var way);
            if (run < 0 || Field.Trenches.NearEnd(at, TrenchWorks.RampLength) || Field.Fine.Filled(at)) continue;
            var (low, high) = (Field.HeightAt(at.X - way.X * 0.8f, at.Y - way.Y * 0.8f),
                Field.HeightAt(at.X + way.X * 0.8f, at.Y + way.Y * 0.8f));
            var climb = MathF.Atan2(high - low, 1.6f) * Angles.ToDegrees;
            Put($"kit_Wooden_floor_planks_0{1 + random.Next(2)}", at, (low + high) / 2,
                Rotations.Look(Field.Toward(way)) * Rotations.Euler(-climb, 6 * LXField.Draw(random) - 3, 0));
        }
    }

    // ---- how a thing comes to stand there ----

    /// <summary>Where something stands, and where it looks.</summary>
    readonly record struct Spot(DetVec2 At, DetVec2 Way, float Height);

    /// <summary>Where it stands in the end; none where the map maker doesn't want it.</summary>
    Spot? Named(string kind, string model, DetVec2 at, DetVec2 way, float height, bool loose) =>
        Field.Trenches.Place(kind, model, at, way, height, loose) switch
        {
            { Gone: true } => null,
            { Moved: { } moved } => new(moved.To, way.Turned(moved.Turned), height + moved.Raised),
            _ => new(at, way, height),
        };

    /// <param name="skew">Degrees that it is turned out of its way.</param>
    void Put(string name, Spot spot, float skew = 0, float stretch = 1, Scatter? into = null) =>
        Put(name, spot.At, spot.Height, Rotations.Look(Field.Toward(spot.Way)) * Rotations.Euler(0, skew, 0), stretch, into);

    /// <param name="into">None: the small ones below, the tall ones where the sun throws their shadows.</param>
    void Put(string name, DetVec2 at, float height, Quaternion turn, float stretch = 1, Scatter? into = null)
    {
        if (LXField.Headless || Earthy(name) is not { } model) return;
        (into ?? (name is "roof" or "kit_Camo_net" || Array.Exists(LXMeasures.Piles, pile => pile.Name == name) ? tall : things)).Add(model,
            Matrix4x4.CreateScale(1, stretch, 1) * Matrix4x4.CreateFromQuaternion(turn)
                * Matrix4x4.CreateTranslation(Field.World(at.X, at.Y, height)));
    }

    void Solid(string name, DetVec2 at, float height, Quaternion turn, Vector3 size)
    {
        var node = new Node(name, parent) { Static = true };
        node.SetLocalPose(Field.World(at.X, at.Y, height + size.Y / 2), turn);
        node.Add<BoxCollider>().Size = size;
    }

    /// <summary>A model of the trenches; its earth looks like the ground here.</summary>
    Model? Earthy(string name)
    {
        if (earthy.TryGetValue(name, out var known)
            || Resources.Get<Model>(TrenchWorks.TrenchModels + name) is not { Parts: [{ Mesh: { } mesh } part] }) return known;
        var materials = part.Materials.Select(material => material?.Name == "earth" ? Field.mix : material);
        return earthy[name] = new Model { Name = name, Parts = [new() { Mesh = mesh, Materials = [.. materials] }] };
    }
}
