namespace Lorvex;

/// <summary>Vehicles that were hit: cover for whoever lies behind them. Some burnt out, some only rust.</summary>
sealed partial class Settlement
{
    /// <param name="Heading">Degrees from +u toward +v.</param>
    public readonly record struct Wreck(DetVec2 At, float Heading, LXMeasures.Building Kind, bool Burnt);

    /// <summary>Burnt ones have scorched the ground around them.</summary>
    public readonly List<Wreck> stripWrecks = [];

    /// <summary>Keeps a place free for a wreck and levels it; false where something else is.</summary>
    public bool AddWreck(DetVec2 at, float heading, LXMeasures.Building kind, bool burnt)
    {
        var radius = kind.Size.Z / 2 + 0.6f;
        if (OnRoad(at.X, at.Y, kind.Size.X / 2 + 1.2f) || NearHouse(at.X, at.Y, radius + 1.5f) || Field.NearBase(at, 36)
            || Field.Plan.Bare?.Invoke(at, radius) == true
            || Field.InTrench(Field.World(at.X, at.Y, 0), radius) || Trenches.NearDug(at, radius + 1)
            || NearPoint(at, radius + 3)) return false;
        LevelCircle(at, radius);
        for (var u = -radius; u <= radius; u++)
            for (var v = -radius; v <= radius; v++)
                if (u * u + v * v <= radius * radius)
                    Field.propCells.Add(LXField.CellAt(at.X + u, at.Y + v, LXField.PropCell));
        stripWrecks.Add(new Wreck(at, heading, kind, burnt));
        return true;
    }

    /// <summary>A box a little smaller than the hull, whose corners are round.</summary>
    internal static void MakeSolid(Node wreck, LXMeasures.Building kind)
    {
        var size = kind.Size * new Vector3(0.92f, 0.9f, 0.95f);
        wreck.Add(new BoxCollider { Center = new(0, size.Y / 2, 0), Size = size });
    }

    internal void PlaceWrecks()
    {
        if (stripWrecks.Count == 0) return;
        var parent = new Node("LX wrecks", Field.root);
        foreach (var wreck in stripWrecks)
        {
            // no two lie alike
            var chance = (int)MathF.Round(7 * wreck.At.X + 13 * wreck.At.Y);
            var pitch = (chance % 3 - 1) * 1.5f;
            var roll = wreck.Burnt ? 1.2f * (chance % 7 - 3) : 2.5f * (chance % 5 - 2);
            var turn = Rotations.Look(Field.Toward(new DetVec2(1, 0).Turned(wreck.Heading))) * Rotations.Euler(pitch, 0, roll);
            var (low, _) = Field.Around(wreck.At.X, wreck.At.Y, 0.4f * wreck.Kind.Size.Z);
            var at = Field.World(wreck.At.X, wreck.At.Y, low - 0.05f);
            Field.Remember(at, wreck.Heading);

            var node = new Node($"LX wrecked vehicle {wreck.Kind.Name}", parent) { Static = true };
            node.SetLocalPose(at, turn);
            MakeSolid(node, wreck.Kind);
            if (!LXField.Headless && LXModels.Get(wreck.Kind.Name) is { } model) Show(model, wreck, node);
            LXMapLayout.Add(node, "WRECK", wreck.Kind.Name + (wreck.Burnt ? " burnt" : ""));
        }
        Log.Info($"[LX] Andriïvka vivante : {stripWrecks.Count} épaves posées");

        static void Show(Model model, Wreck wreck, Node under)
        {
            var shown = model.Spawn(under);
            foreach (var solid in shown.GetAllBelow<Collider>(inactive: true)) solid.Enabled = false;
            shown.LocalPosition = new Vector3(0, -LXScorch.Spoil(shown, wreck.Burnt), 0);
        }
    }
}
