namespace Lorvex;

/// <summary>Puts on the ground what the plans have placed.</summary>
sealed partial class Settlement
{
    // Metres that a house is sunk below the lowest ground around it, and a block of flats below the field's level or its ground.
    const float Sunk = 0.7f;
    const float BlockSunk = 0.15f;
    const float OnGroundSunk = 0.03f;

    public void PlaceHouses()
    {
        if (village.Count == 0) return;
        var parent = new Node("LX village", Field.root);
        // those at the bases keep their place free before all others, but have the last numbers
        foreach (var plot in village.OrderBy(AtBase))
        {
            var (low, _) = Field.Around(plot.At.X, plot.At.Y, 0.7f * RadiusOf(plot.House));
            var house = Place(plot, parent, MathF.Min(low, Field.y0) + plot.House.Numbers.GetValueOrDefault("Foot") - Sunk);
            if (Field.Plan.Editable) LXMapLayout.Add(house, "HOUSE", plot.House.Name);
        }
    }

    public void PlaceTown()
    {
        if (town.Count == 0) return;
        var parent = new Node("LX town", Field.root);
        foreach (var plot in town)
        {
            var block = Place(plot, parent, plot.OnGround ? Field.HeightAt(plot.At.X, plot.At.Y) - OnGroundSunk : Field.y0 - BlockSunk);
            if (Field.Plan.Editable) LXMapLayout.Add(block, "BLDG", plot.House.Name);
        }
    }

    Node Place(Plot plot, Node parent, float height)
    {
        var node = plot.House.Spawn(parent);
        node.Name = plot.House.Name;
        node.SetLocalPose(Field.World(plot.At.X, plot.At.Y, height), Rotations.Look(Field.Toward(plot.Front)));
        node.Static = true;
        Field.Remember(node.LocalPosition, plot.Front.X);
        return node;
    }
}
