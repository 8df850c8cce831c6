namespace Lorvex;

/// <summary>How men live in trenches: they sleep in shelters, lay boards on the mud, hang nets over their heads and pile bags where they shoot.</summary>
public sealed partial class LXField
{
    /// <summary>Metres of a duckboard with the gap behind it, and between two nets over a line.</summary>
    const float BoardLong = 1.75f, NetsApart = 26;

    /// <summary>Half the opening between the bags before a fire step, and their size: along the parapet, up and across.</summary>
    const float Opening = 1.3f;

    static readonly Vector3 bagsSize = new(1.7f, 0.5f, 0.4f);

    /// <summary>Where a bunk stands in a shelter: so far to the side. It is as long as a man.</summary>
    const float BunkAside = 0.9f;

    static readonly Vector3 bunkSize = new(0.72f, 0.5f, 1.9f);

    /// <summary>What stops a bullet or a foot stands on every machine, the rest where somebody looks.</summary>
    void Furnish(Node parent)
    {
        var (things, random) = (new Scatter(this), new Random(5117));
        foreach (var (at, way) in dugShelters)
        {
            var (bunk, turn) = (at - way.Side * BunkAside, Rotations.Look(Toward(way)));
            Solid("LX trench bunk", bunk, HeightAt(at.X, at.Y), turn, bunkSize);
            Put("bunk", bunk, HeightAt(at.X, at.Y), turn);
            HangLamp(at - way * 0.5f);
            for (var kind = 1; kind <= 2; kind++)
                Put($"kit_Ammunition_box_0{kind}", at + way.Side * 0.9f + way * (1.1f * kind - 1.7f), HeightAt(at.X, at.Y), turn * Rotations.Euler(0, 80 + 20 * Draw(random), 0));
        }
        foreach (var step in fireSteps)
            foreach (var side in (float[])[-1, 1])
            {
                var (at, turn) = (step.At + step.Ahead * (StepHalf + Wall + 0.3f) + step.Ahead.Side * (side * (Opening + bagsSize.X / 2)), Rotations.Look(Toward(step.Ahead)));
                // round the corner another trench may begin
                if (NearDug(at + step.Ahead.Side * (side * bagsSize.X / 2), HalfBottom + Wall + 0.4f)) continue;
                Solid("LX sandbags", at, HeightAt(at.X, at.Y), turn, bagsSize);
                Put("bags", at, HeightAt(at.X, at.Y), turn);
            }
        if (!Headless)
            foreach (var line in dugLines)
            {
                LayBoards(line);
                HangNets(line);
            }
        things.Emit(parent, "LX trench things", shadows: true, farPictures: false);
        Log.Info($"[LX] tranchées creusées meublées : {things.Count} objets");

        void Put(string name, DetVec2 at, float height, Quaternion turn)
        {
            if (!Headless && Resources.Get<Model>(TrenchModels + name) is { } model)
                things.Add(model, Matrix4x4.CreateFromQuaternion(turn) * Matrix4x4.CreateTranslation(World(at.X, at.Y, height)));
        }

        void HangLamp(DetVec2 at)
        {
            if (Headless) return;
            var below = FloorAt(at) + HandDepth;
            Put("lantern", at, below + 0.05f, Quaternion.Identity);
            var lamp = new Node("LX lantern", parent) { LocalPosition = World(at.X, at.Y, below - 0.3f) }.Add<Light>();
            (lamp.Color, lamp.Intensity, lamp.Range) = (new Color(1, 0.66f, 0.34f), 1.1f, 3.8f);
        }

        void Solid(string name, DetVec2 at, float height, Quaternion turn, Vector3 size)
        {
            var node = new Node(name, parent) { Static = true };
            node.SetLocalPose(World(at.X, at.Y, height + size.Y / 2), turn);
            node.Add<BoxCollider>().Size = size;
        }

        // some in a row, then mud again
        void LayBoards(DetVec2[] line)
        {
            var (run, length) = (random.Next(4), LengthOf(line));
            for (var s = 1.2f; s < length - 1; s += BoardLong)
            {
                if (run == 0) run = Draw(random) < 0.55f ? 3 + random.Next(6) : -2 - random.Next(5);
                run -= Math.Sign(run);
                var at = Along(line, s, out var way);
                if (run < 0 || dugEnds.Exists(end => DetVec2.Distance(end, at) < RampLength)) continue;
                var (low, high) = (HeightAt(at.X - way.X * 0.8f, at.Y - way.Y * 0.8f), HeightAt(at.X + way.X * 0.8f, at.Y + way.Y * 0.8f));
                var climb = MathF.Atan2(high - low, 1.6f) * Angles.ToDegrees;
                Put($"kit_Wooden_floor_planks_0{1 + random.Next(2)}", at, (low + high) / 2, Rotations.Look(Toward(way)) * Rotations.Euler(-climb, 6 * Draw(random) - 3, 0));
            }
        }

        void HangNets(DetVec2[] line)
        {
            var length = LengthOf(line);
            for (var s = 5 + 8 * Draw(random); s < length - 5; s += NetsApart * (0.7f + 0.6f * Draw(random)))
            {
                var at = Along(line, s, out var way);
                if (dugEnds.Exists(end => DetVec2.Distance(end, at) < RampLength + 3) || fireSteps.Exists(step => DetVec2.Distance(step.At, at) < 4.5f)) continue;
                var (left, right) = (at + way.Side * 1.75f, at - way.Side * 1.75f);
                Put("kit_Camo_net", at, MathF.Max(HeightAt(left.X, left.Y), HeightAt(right.X, right.Y)), Rotations.Look(Toward(way)));
            }
        }
    }
}
