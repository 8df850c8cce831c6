namespace Lorvex;

/// <summary>What people have behind their houses: a shed, wood for the winter, washing on the line. Cover, all of it.</summary>
sealed partial class Settlement
{
    /// <summary>Large ones first: each yard has one of those, in a corner.</summary>
    static readonly string[] yardBuildings = ["shed", "hayrick", "shed", "woodpile", "shed"],
        yardThings = ["privy", "woodpile", "scrap", "washing", "kennel"];

    /// <summary>Metres from the wall that a ladder leans on.</summary>
    const float LadderFoot = 0.75f;

    /// <summary>What is put into one yard, and what must stay free there.</summary>
    /// <param name="at">A place by metres to the right of the house's middle and before it.</param>
    /// <param name="back">Half the width of the yard behind the house, and how far its fence and the house's wall lie behind the
    /// middle.</param>
    /// <returns>A ladder leans on the house.</returns>
    bool FillYard(Node parent, Plot plot, Random random, Func<float, float, DetVec2> at, (float Half, float Fence, float Wall) back,
        List<(DetVec2 At, float Radius)> free)
    {
        var side = LXField.Draw(random) < 0.5f ? -1 : 1;
        var deep = back.Fence - back.Wall;
        Put(yardBuildings[random.Next(yardBuildings.Length)], side * (back.Half - 2.5f), -back.Fence + 2.1f, plot.Front);
        var first = random.Next(yardThings.Length);
        Put(yardThings[first], -side * (back.Half - 1.1f), -back.Fence + 1.2f, plot.Front);
        Put(yardThings[(first + 1 + random.Next(2)) % yardThings.Length], -side * (back.Half - 1.6f), -back.Wall - deep * 0.35f,
            plot.Front.Side * side);
        if (LXField.Draw(random) < 0.6f) Put(yardThings[(first + 3) % yardThings.Length], (LXField.Draw(random) - 0.5f) * back.Half,
            -back.Wall - deep * 0.45f, plot.Front);
        return LXField.Draw(random) < 0.5f
            && Put("ladder", (LXField.Draw(random) - 0.5f) * back.Half, -back.Wall - LadderFoot, plot.Front);

        bool Put(string name, float right, float ahead, DetVec2 front)
        {
            var kind = Array.Find(LXMeasures.Yard, kind => kind.Name == name)!;
            var place = at(right, ahead);
            var radius = MathF.Max(kind.Size.X, kind.Size.Z) / 2;
            if (!MayFence(place, place, plot) || Field.Trenches.NearDug(place, radius + ClearOfTrench)
                || Field.Trenches.craters.Exists(hole => DetVec2.Distance(hole.At, place) < hole.Radius + radius)
                || free.Exists(other => DetVec2.Distance(other.At, place) < other.Radius + radius)) return false;
            free.Add((place, radius));
            PutInYard(parent, kind, place, front);
            return true;
        }
    }

    void PutInYard(Node parent, LXMeasures.Building kind, DetVec2 place, DetVec2 front)
    {
        var radius = MathF.Min(kind.Size.X, kind.Size.Z) / 2;
        for (var u = -radius; u <= radius; u += LXField.PropCell / 2)
            for (var v = -radius; v <= radius; v += LXField.PropCell / 2)
                Field.propCells.Add(LXField.CellAt(place.X + u, place.Y + v, LXField.PropCell));
        var stand = Field.World(place.X, place.Y, Field.Around(place.X, place.Y, radius).Low);
        Field.Remember(stand, front.X);
        if (LXModels.Get("Yard/" + kind.Name) is not { } model) return;
        var node = model.Spawn(parent);
        node.SetLocalPose(stand, Rotations.Look(Field.Toward(front)));
        node.Static = true;
    }
}
