namespace Lorvex;

/// <summary>What stands and lies on the airfield: slabs, their paint, the great hangar, a tower, tanks.</summary>
sealed partial class Settlement
{
    /// <summary>The models of "Lorvex/Models/Airfield", where they stand, and the circle they take.</summary>
    static readonly (string Model, DetVec2 At, float Radius)[] airport =
    [
        ("hangar", new(548, 150), 32), ("plane_wreck", new(583, 104), 25), ("tower", new(468, 238), 5),
        ("fuel_tank", new(400, -125), 6), ("fuel_tank", new(416, -125), 6), ("fuel_tank", new(432, -125), 6),
        ("fuel_tank", new(400, -141), 6), ("fuel_tank", new(416, -141), 6), ("fuel_tank", new(432, -141), 6),
    ];

    /// <summary>The hangar's doors look at the middle of the apron.</summary>
    static readonly DetVec2 ApronMiddle = new(560, 60);

    /// <summary>Metres of each surface above the field's level: none lies in another.</summary>
    const float RunwayLift = 0.02f, ApronLift = 0.024f, TaxiwayLift = 0.026f, PadLift = 0.028f, PaintLift = 0.045f;

    internal void HostoConcrete()
    {
        var parent = new Node("LX airport", root);
        foreach (var (name, at, _) in airport)
        {
            if (LXModels.Get("Airfield/" + name) is not { } model) continue;
            var node = model.Spawn(parent);
            node.SetLocalPose(World(at.X, at.Y, y0),
                Rotations.Look(Toward(name == "plane_wreck" ? new(-0.35f, -0.94f) : (ApronMiddle - at).Normalised)));
            (node.Name, node.Static) = ("LX " + name, true);
            LXMapLayout.Add(node, name switch { "hangar" => "HANGAR", "tower" => "TOWER", "plane_wreck" => "WRECK", _ => "TANK" },
                name.Replace('_', ' '));
        }

        var (runway, apron) = (new Slabs(Field, "LX runway"), new Slabs(Field, "LX apron"));
        runway.Band(RunS, RunN, 2 * RunwayHalf, RunwayLift);
        foreach (var taxiway in Taxiways)
            apron.Band(new(taxiway.Ua, taxiway.Va), new(taxiway.Ub, taxiway.Vb), 2 * TaxiwayHalf, TaxiwayLift);
        apron.Fan(Apron, ApronLift);
        foreach (var pad in HostoPads) apron.Band(pad - new DetVec2(PadHalf, 0), pad + new DetVec2(PadHalf, 0), 2 * PadHalf, PadLift);
        var concrete = Paving(Color.White);
        LXMapLayout.AddRef(runway.Emit(parent, concrete, solid: true), "CONCRETE", "runway");
        LXMapLayout.AddRef(apron.Emit(parent, concrete, solid: true), "CONCRETE", "apron");
        RegisterAirfield();
        PaintRunway(parent);
    }

    void PaintRunway(Node parent)
    {
        var (way, length) = ((RunN - RunS).Normalised, DetVec2.Distance(RunS, RunN));
        var (white, yellow) = (new Slabs(Field, "LX runway paint"), new Slabs(Field, "LX taxi paint"));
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
        LXMapLayout.AddRef(white.Emit(parent, Paving(new(1.32f, 1.32f, 1.26f)), solid: false), "CONCRETE", "runway paint");
        LXMapLayout.AddRef(yellow.Emit(parent, Paving(new(1.25f, 1, 0.32f)), solid: false), "CONCRETE", "taxi paint");

        void Line(Slabs paint, float s0, float aside0, float s1, float aside1, float wide) =>
            paint.Band(RunS + way * s0 + way.Side * aside0, RunS + way * s1 + way.Side * aside1, wide, PaintLift);
    }

    static Material Paving(Color color)
    {
        var material = new Material("Standard") { Name = "concrete", Color = color,
            Texture = Resources.Get<Texture>("Lorvex/Ground/slabs") };
        material.Set("_BumpMap", Resources.Get<Texture>("Lorvex/Ground/slabs_n"));
        material.Set("_Glossiness", 0.1f);
        return material;
    }

    /// <summary>Level surfaces at a height of their own, put together to one mesh.</summary>
    sealed class Slabs(LXField field, string name)
    {
        /// <summary>Metres that a picture covers.</summary>
        const float Tile = 7;

        readonly List<Vector3> corners = [];
        readonly List<int> triangles = [];

        public void Band(DetVec2 from, DetVec2 to, float wide, float lift)
        {
            var aside = (to - from).Normalised.Side * (wide / 2);
            Fan([from - aside, to - aside, to + aside, from + aside], lift);
        }

        /// <summary>About its middle, whichever way round the corners are given.</summary>
        public void Fan(DetVec2[] outline, float lift)
        {
            var (first, middle) = (corners.Count, outline.Aggregate(DetVec2.Zero, (sum, corner) => sum + corner) / outline.Length);
            corners.Add(field.World(middle.X, middle.Y, field.y0 + lift));
            foreach (var corner in outline) corners.Add(field.World(corner.X, corner.Y, field.y0 + lift));
            for (var k = 0; k < outline.Length; k++)
            {
                var (a, b) = (first + 1 + k, first + 1 + (k + 1) % outline.Length);
                triangles.AddRange(Vector3.Cross(corners[a] - corners[first], corners[b] - corners[first]).Y > 0 ? [first, a, b]
                    : [first, b, a]);
            }
        }

        public Node Emit(Node parent, Material material, bool solid)
        {
            var node = new Node(name, parent) { Static = true };
            if (Headless && !solid) return node;
            var mesh = new Mesh
            {
                Name = name, Positions = [.. corners], Normals = [.. corners.Select(_ => Vector3.UnitY)],
                Uv = [.. corners.Select(corner => new Vector2(corner.X, corner.Z) / Tile)], Parts = [[.. triangles]],
            };
            mesh.Changed();
            if (solid) node.Add<MeshCollider>().Mesh = mesh;
            if (Headless) return node;
            var renderer = node.Add<MeshRenderer>();
            (renderer.Mesh, renderer.Material, renderer.Shadows) = (mesh, material, ShadowMode.Off);
            return node;
        }
    }
}
