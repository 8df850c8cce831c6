namespace Lorvex.Art;

/// <summary>Where the rooms of the bunker lie and what leads from one to the next. What stands in them is built in files of its
/// own.</summary>
static partial class BunkerPlan
{
    /// <summary>Where people stand, look and do something.</summary>
    public static readonly Dictionary<string, Vector3> Marks = new()
    {
        ["LX_spawn"] = new(1, 0, 17),
        ["LX_friend_0"] = new(3.2f, 0, 16.8f), ["LX_friend_1"] = new(-0.9f, 0, 15.6f), ["LX_friend_2"] = new(2.2f, 0, 15.2f),
        ["LX_friend_3"] = new(5.2f, 0, 17.6f), ["LX_friend_4"] = new(0.4f, 0, 13.9f), ["LX_friend_5"] = new(7.4f, 0, 17.8f),
        ["LX_friend_6"] = new(2.4f, 0, 12.2f), ["LX_friend_7"] = new(9.6f, 0, 16.4f),
        ["LX_flag"] = new(1.2f, 1.78f, 25.2f), ["LX_flag_use"] = new(1.2f, 0, 23.6f), ["LX_flag_icon"] = new(-0.2f, 2.2f, 24.8f),
        ["LX_loadout"] = new(2.3f, 0, 5.7f), ["LX_loadout_icon"] = new(2.3f, 2.2f, 5.2f),
        // the armory is set up by the game, in the room opposite the range; this is where it once was
        ["LX_armory"] = new(-19.6f, 0, 33.5f), ["LX_armory_icon"] = new(-19.6f, 2.2f, 33.5f),
        ["LX_range"] = new(14.8f, 0, 27.6f), ["LX_range_far"] = new(14.8f, 0, 10.2f), ["LX_range_icon"] = new(15.6f, 2.2f, 29.3f),
        ["LX_exit"] = new(-4.2f, 0, 16), ["LX_out"] = new(-7.2f, 0, 16), ["LX_exit_icon"] = new(-6.1f, 2.2f, 14.9f),
        ["LX_fire"] = new(-1.55f, 0.5f, 11.25f), ["LX_steam"] = new(-1.394f, 0.96f, 10.98f), ["LX_air_0"] = new(10.4f, 1.6f, 29.4f),
            ["LX_air_1"] = new(3.9f, 2.5f, 19.7f),
            ["LX_day"] = new(-5.95f, 4.95f, 9.35f),
    };

    /// <summary>Below the ceilings.</summary>
    public static readonly Vector3[] Lamps =
    [
        // hall, and before the armory
        new(0.9f, 2.78f, 14.6f), new(6.4f, 2.66f, 14.5f), new(10.7f, 2.78f, 14.6f), new(6.6f, 2.78f, 18.2f), new(1.6f, 2.78f, 18.6f),
            new(3.7f, 2.78f, 10.9f), new(10.3f, 2.9f, 8.6f),
        new(10.3f, 2.9f, 4.4f),
        // command room, barracks
        new(3.6f, 2.75f, 22.4f), new(-0.6f, 2.75f, 22.6f), new(2.3f, 2.65f, 6.4f), new(-1.2f, 2.65f, 3.6f), new(5.6f, 2.65f, 3.6f),
            new(-1.9f, 2.65f, 7.1f), new(5.6f, 2.65f, 7.4f),
        // armory, corridor, range
        new(15, 2.85f, 5), new(10.8f, 2.55f, 22.6f), new(10.8f, 2.55f, 27.6f), new(14.8f, 2.85f, 28.2f), new(14.8f, 2.85f, 23),
            new(14.8f, 2.85f, 17.6f),
        new(14.8f, 2.85f, 12.2f),
        // the way out
        new(-5.2f, 2.95f, 16),
    ];

    static readonly (float, string)[] painted = [(1.25f, "oil paint"), (1.285f, "line"), (9, "limewash")];
    static readonly (float, string)[] bare = [(9, "concrete")];
    static readonly (float, string)[] whitewashed = [(0.12f, "concrete"), (9, "limewash")];

    // ways between the rooms, as the walls on both sides need them
    static readonly Gap toCommand = new(1.6f, 4, 2.15f), toCorridor = new(10.8f, 2.2f, 2.25f), toBarracks = new(2.3f, 1.2f, 2.05f),
        toExit = new(16, 2.4f, 2.45f), toStairs = new(-6.5f, 1.5f, 2.7f), toLobby = new(10.3f, 3.8f, 9), toArmory = new(5, 1.2f, 2.05f),
            toRange = new(28.7f, 1.1f, 2.05f),
        lookout = new(18.8f, 1.7f, 1.62f, 0.98f);

    static Gap Built(Gap gap) => gap with { Deep = Bunker.Thick };

    public static List<BunkerRoom> Build() => [Hall(), Lobby(), Command(), Barracks(), Armory(), Corridor(), Range(), Exit(), Stairs()];

    static void Floor(this BunkerRoom room, string floor, string ceiling)
    {
        room.Plate(floor, room.MinX, room.MinZ, room.MaxX, room.MaxZ, 0, up: true);
        room.Plate(ceiling, room.MinX, room.MinZ, room.MaxX, room.MaxZ, room.Tall, up: false);
    }

    /// <summary>All bulbs that hang in a room; under a shade where one works or eats.</summary>
    static void HangLamps(this BunkerRoom room, params int[] shaded)
    {
        var number = 0;
        room.Stuff = Stuff.Details;
        foreach (var lamp in Lamps)
            if (lamp.X > room.MinX && lamp.X < room.MaxX && lamp.Z > room.MinZ && lamp.Z < room.MaxZ)
            {
                var shade = shaded.Contains(number++);
                room.Stand(lamp.X, lamp.Y, lamp.Z, 0, () =>
                {
                    room.Bulb(shade);
                    if (lamp.Y < room.Tall) room.Rod("rubber", new(0, 0, 0), new(0, room.Tall - lamp.Y, 0), 0.005f, 5);
                });
            }
    }

    /// <summary>Over the heads, from wall to wall.</summary>
    static void Beams(this BunkerRoom room, float step, float high = 0.16f, float wide = 0.12f)
    {
        room.Stuff = Stuff.Details;
        var count = (int)MathF.Round((room.MaxX - room.MinX) / step);
        for (var i = 0; i < count; i++)
            room.Box("timber", room.MinX + (i + 0.5f) * (room.MaxX - room.MinX) / count, room.Tall - high / 2, (room.MinZ + room.MaxZ) / 2,
                wide, high,
                room.MaxZ - room.MinZ, 0.01f);
    }
}
