/*
 * Builds pipes, cable runs, a fuse box and hanging bulbs as extension methods on BunkerRoom. Pipe
 * and Cables follow points given by the caller, Fuses stands at the foot of a wall and measures
 * from the floor, and Bulb hangs down from a point on the ceiling. All of them pass through the
 * room's current stand. Bulb alone changes Stuff, and leaves it at Details.
 */
namespace Lorvex.Art;

/// <summary>What runs along walls and ceilings, and hangs from them.</summary>
static partial class BunkerThings
{
    /// <summary>A pipe with flanges and brackets, in the world.</summary>
    public static void Pipe(this BunkerRoom room, string finish, float radius, params Vector3[] path)
    {
        // The points are world coordinates only when this is called outside any Stand. Fewer than
        // two points build nothing.
        for (var i = 0; i + 1 < path.Length; i++)
        {
            var (from, to) = (path[i], path[i + 1]);
            var way = (to - from).Normalised;
            var length = Vector3.Distance(from, to);
            // Half a radius more at both ends closes the corner where two pieces meet.
            room.Rod(finish, from - way * radius * 0.5f, to + way * radius * 0.5f, radius, 10);
            // The flange goes on the far end of each piece, so bends and the end of the path get
            // one, and the first point doesn't.
            room.Rod(finish, to - way * radius * 1.3f, to + way * radius * 1.1f, radius * 1.25f, 10);
            // A piece of 5 m gets rings at 0.9 and 2.8; one of 1.3 m or less gets none.
            for (var at = 0.9f; at < length - 0.4f; at += 1.9f)
            {
                var p = from + way * at;
                room.Rod("black iron", p - way * 0.015f, p + way * 0.015f, radius * 1.18f, 10);
            }
        }
    }

    /// <summary>Cables side by side along a wall, with clips between which they sag a little.</summary>
    public static void Cables(this BunkerRoom room, int count, Vector3 from, Vector3 to, Vector3 off)
    {
        // The number of spans, not of clips: 5 m gives 5 spans and 6 clips. At least one, or the
        // divisions below would be by zero on a short run.
        var clips = Math.Max(1, (int)MathF.Round(Vector3.Distance(from, to) / 1.1f));
        for (var cable = 0; cable < count; cable++)
        {
            var path = new List<Vector3>();
            // Two steps to a span: even points lie at the clips, odd ones halfway, where the cable
            // sags 12 to 24 mm. Cables are set 28 mm apart straight down, so the run has to be
            // about level.
            for (var i = 0; i <= clips * 2; i++) path.Add(Vector3.Lerp(from, to, i / (clips * 2f))
                + new Vector3(0, -cable * 0.028f - (i % 2 == 1 ? 0.012f + 0.012f * room.Chance() : 0), 0) + off * 0.014f);
            room.Put(cable % 3 == 1 ? "grey steel" : "rubber", Solids.Tube(path, 0.008f + cable % 2 * 0.003f, 5));
        }
        for (var i = 0; i <= clips; i++)
        {
            // The middle of the bundle; with three cables the clip is centred 28 mm below the
            // first and 0.104 high, enough to cover them all.
            var p = Vector3.Lerp(from, to, i / (float)clips) + new Vector3(0, -(count - 1) * 0.014f, 0) + off * 0.012f;
            var along = (to - from).Normalised;
            room.Bar("zinc", p - along * 0.008f, p + along * 0.008f, 0.03f, count * 0.028f + 0.02f, 0.002f);
        }
    }

    public static void Fuses(this BunkerRoom room)
    {
        room.Box("grey steel", 0, 1.45f, 0.08f, 0.5f, 0.7f, 0.16f, 0.008f);
        room.Box("grey steel", 0, 1.45f, 0.164f, 0.46f, 0.66f, 0.012f, 0.004f);
        room.Box("enamel", -0.08f, 1.62f, 0.172f, 0.16f, 0.1f, 0.006f, 0.002f);
        room.Box("red steel", 0.14f, 1.62f, 0.185f, 0.04f, 0.1f, 0.03f, 0.006f);
        foreach (var x in (float[])[-0.14f, -0.05f, 0.04f, 0.13f])
            room.Rod("rubber", new(x, 1.36f, 0.17f), new(x, 1.36f, 0.195f), 0.022f, 10);
        room.Box("green light", -0.18f, 1.48f, 0.172f, 0.018f, 0.018f, 0.006f, 0);
        // From the top of the box at 1.8 up to a fixed 2.5, whatever the height of the room.
        foreach (var x in (float[])[-0.16f, 0, 0.12f]) room.Rod("grey steel", new(x, 1.8f, 0.06f), new(x, 2.5f, 0.06f), 0.014f, 8);
        room.Touch(new(0.14f, 1.6f, 0.18f), 0.15f);
    }

    /// <summary>A bare bulb on its cable, from the ceiling; under a shade it lights a table.</summary>
    public static void Bulb(this BunkerRoom room, bool shade)
    {
        const float below = LXBunker.LampBelow;
        // Ends inside the socket, which spans 0.04 to 0.105 above the lamp's height.
        room.Rod("rubber", new(0, 0, 0), new(0, -below + 0.09f, 0), 0.005f, 5);
        room.Turned("black iron", 0, -0.03f, 0, 10, (0, 0), (0.045f, 0.004f), (0.045f, 0.03f));
        room.Turned("black iron", 0, -below + 0.04f, 0, 10, (0, 0), (0.017f, 0), (0.02f, 0.05f), (0.008f, 0.065f), (0, 0.065f));
        // The profile goes up the outside and back down the inside, so the shade has a face seen
        // from below too.
        if (shade) room.Turned("green enamel", 0, -below + 0.005f, 0, 24, (0.17f, 0), (0.172f, 0.004f), (0.1f, 0.06f), (0.03f, 0.085f),
            (0.022f, 0.085f),
            (0.1f, 0.054f), (0.17f, 0));
        // For the glass alone, so that it throws no shadow while cable, socket and shade stay in
        // the caller's group.
        room.Stuff = Stuff.Lamps;
        room.Turned("bulb", 0, -below - 0.035f, 0, 12, (0, 0), (0.018f, 0.005f), (0.03f, 0.025f), (0.03f, 0.04f), (0.016f, 0.07f),
            (0.014f, 0.078f));
        room.Stuff = Stuff.Details;
    }
}
