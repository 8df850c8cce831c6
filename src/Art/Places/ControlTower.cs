/*
 * Builds a square tower with four alike sides: a brick shaft, a wider cab with panes, and a flat
 * roof with aerials. Build goes round the sides and lets Face set a wall with its windows, then
 * fills the inside with dark blocks and adds door, step and aerials. Last it empties tower.Solids
 * and puts three plain boxes in with Stop, so this has to stay behind all the drawing.
 */
namespace Lorvex.Art;

/// <summary>It looks over the whole field, but nobody gets in: the door is bricked up, and rubble fills the stairs.</summary>
static class ControlTower
{
    // Half the width of the shaft, of the cab and of the roof; where the cab and the roof begin, and where the roof ends.
    const float Shaft = 2.5f;
    const float Cab = 3.75f;
    const float Roof = 4;
    const float CabFrom = 18;
    const float RoofFrom = 20.8f;
    const float Top = 21.2f;

    const string Brick = "brick walls|silicate";
    const string Sheet = "metal cab|dark iron";
    const string Dark = "concrete core|tar";

    public static void Build(House tower)
    {
        const float wall = 0.3f;
        const float sheet = 0.12f;
        for (var side = 0; side < 4; side++)
        {
            // stairs wound up behind these windows
            Opening[] windows = [.. Enumerable.Range(0, 4).Select(i => new Opening(Shaft, 3.9f + i * 4.1f - side * 0.9f, 0.8f, 1.1f, 1))];
            // The sills climb by 4.1 and drop by 0.9 from side to side: 3.9, 8.0, 12.1 and 16.2 on
            // side 0, but 1.2 to 13.5 on side 3.
            Face(side, Shaft, -House.Foundation, CabFrom, wall, Brick, windows, "white trim", 0.5f);
            Opening[] panes = [.. Enumerable.Range(0, 3).Select(i => new Opening(Cab + (i - 1) * 2.4f, CabFrom + 0.8f, 2.2f, 1.7f, 2))];
            // Three panes 2.4 apart, with the middle one at the centre of the wall.
            Face(side, Cab, CabFrom, RoofFrom, sheet, Sheet, panes, "iron", 0.45f);
        }
        // Fills the shaft right up to the inner face of its walls, so the windows show darkness
        // instead of the far side.
        Box(Dark, Shaft - wall, 0, CabFrom);
        Box(Dark, Cab - 0.5f, CabFrom, RoofFrom);
        Box("concrete roof|concrete", Roof, RoofFrom, Top);
        // Sticks out 3 cm from the wall on the +z side, below that side's first window at 3.9.
        tower.Block("brick walls|brick", new(-0.55f, 0, Shaft - 0.05f), new(0.55f, 2.1f, Shaft + 0.03f));
        tower.Block("concrete steps|concrete", new(-0.9f, -House.Foundation, Shaft), new(0.9f, 0.12f, Shaft + 0.8f));
        foreach (var (x, z, tall) in new[] { (-2.5f, -2f, 5f), (2.4f, 1.5f, 3.4f), (0.4f, -2.8f, 2.2f) })
            tower.Rod("metal aerials|iron", new(x, Top, z), new(x, Top + tall, z), 0.03f, 6);
        // Reaches 0.5 to both sides of the second aerial at x = 2.4 and has to move with it.
        tower.Beam("metal aerials|white iron", new(1.9f, Top + 1.2f, 1.5f), new(2.9f, Top + 1.2f, 1.5f), 0.1f, 0.5f);

        // three blocks, whatever the walls are made of
        tower.Solids.Clear();
        // The boxes share their edge heights, CabFrom and RoofFrom, so there is no gap between
        // them.
        Stop(Brick, Shaft, -House.Foundation, CabFrom);
        Stop(Sheet, Cab, CabFrom, RoofFrom);
        Stop("concrete roof", Roof, RoofFrom, Top);

        void Box(string finish, float half, float from, float to) => tower.Block(finish, new(-half, from, -half), new(half, to, half));

        // Stop wants a middle and full sizes, where Block above takes two corners.
        void Stop(string finish, float half, float from, float to) =>
            tower.Stop(finish, new(0, (from + to) / 2, 0), new(2 * half, to - from, 2 * half));

        // Side 0 looks to +z and runs toward -x; each further side is turned by 90 degrees, so the
        // walls meet at the corners.
        void Face(int side, float half, float low, float high, float thick, string finish, Opening[] openings, string frame, float broken)
        {
            var turn = Rotations.Euler(0, side * 90, 0);
            var along = turn * -Vector3.UnitX;
            var outward = turn * Vector3.UnitZ;
            var from = outward * half - along * half;
            var to = outward * half + along * half;
            tower.Wall(new(from.X, from.Z), new(to.X, to.Z), low, high, thick, finish, Dark, finish, openings);
            // Middle is measured from the start of the wall, but the point here is its centre, so
            // half is taken off: the first pane has 1.35 - 3.75 = -2.4.
            foreach (var one in openings)
                tower.Window(outward * half + along * (one.Middle - half) + new Vector3(0, one.Sill, 0), along, outward, one, thick, frame,
                    false, broken);
        }
    }
}
