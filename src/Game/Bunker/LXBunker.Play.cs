namespace Lorvex;

/// <summary>Where soldiers appear at home, what they can do there, and how what the player buys and chooses comes onto his
/// soldier.</summary>
public sealed partial class LXBunker
{
    public enum Spot { None, Loadout, Armory, Flag, Range, Exit }

    /// <summary>The first one that he is near counts.</summary>
    static readonly (Spot Spot, string Mark, float Radius)[] spots =
    [
        (Spot.Loadout, "LX_loadout", 1.9f), (Spot.Armory, "LX_armory", 2.4f), (Spot.Flag, "LX_flag_use", 2.3f), (Spot.Exit, "LX_exit", 2),
        (Spot.Range, "LX_range", 2.2f),
    ];

    /// <summary>Metres: on another floor he isn't near.</summary>
    const float SameFloor = 2.2f;

    // From a soldier's hips to the floor, and how high above it he appears.
    const float HipHeight = 0.9f;
    const float Above = 0.05f;

    const int FriendMarks = 8;

    sealed partial class Memory
    {
        /// <summary>Who changes his clothes stands where he stood, by the player's number.</summary>
        public readonly Dictionary<int, (Vector3 At, Vector3 Facing)> RespawnAt = [];
    }

    Spot near;

    /// <summary>He is before the armory's mirror: afterwards he wears what he chose there.</summary>
    bool dressing;

    // ---- appearing ----

    public static Vector3 SpawnAt(int player, out Vector3? facing)
    {
        if (Now.RespawnAt.Remove(player, out var kept))
        {
            facing = kept.Facing;
            return kept.At;
        }
        var at = Mark(player == 0 ? "LX_spawn" : $"LX_friend_{(player - 1) % FriendMarks}", Mark("LX_spawn"));
        // whoever comes home sees the fire first, and beside it the way out
        var fire = (Mark("LX_fire", Mark("LX_flag_use", at + Vector3.UnitZ)) - at).Flat.Normalised;
        facing = fire + (Mark("LX_out", at) - at).Flat.Normalised;
        return at + Above * Vector3.UnitY;
    }

    static void KeepSpot(int player, LXBrain? soldier)
    {
        if (soldier is { Alive: true } && soldier)
            Now.RespawnAt[player] = (soldier.Here - HipHeight * Vector3.UnitY, soldier.Node.Forward.Flat);
    }

    // ---- another side, another kit ----

    /// <summary>A new soldier with all that he has now, on the spot; and his rifles on the wall.</summary>
    public static void Refit(int side)
    {
        if (LXNet.Me is not { } me) return;
        Side = side = Math.Clamp(side, 0, 1);
        ShowFlag(side);
        if (LXNet.IsHost) me.Team = side;
        else if (me.Team != side) LXNet.Request(LXAsk.Side, body => body.Write([(byte)side, 0]));
        LXKit.Send(LXKit.Chosen(side));
        LXNet.Request(LXAsk.BunkerRespawn);
        ClearRacks();
        Racks();
    }

    [LXRequest(LXAsk.BunkerRespawn, LXHeard.WithSoldier)]
    static void ServeRespawn(LXPlayer player, LXNet.PacketReader body)
    {
        if (!LXScene.Bunker) return;
        KeepSpot(player.Id, player.Soldier);
        LXNet.BunkerRespawn(player);
    }

    // ---- what one can do there ----

    static bool Close(Vector3 at, string mark, float radius) => Has(mark) && (Mark(mark) - at) is var way && MathF.Abs(way.Y) < SameFloor
        && way.Flat.Length() < radius;

    protected override void Frame()
    {
        near = Spot.None;
        if (!LXScene.Bunker) return;
        TurnIcons();
        if (dressing && !LXArmory.IsOpen)
        {
            dressing = false;
            Refit(Side);
        }
        if (LXBattle.Instance is not { OnFoot.Soldier: { Alive: true } soldier } battle || !battle || LXGameState.Blocking
            || LXGameMaster.On) return;
        near = Array.Find(spots, spot => Close(soldier.Here, spot.Mark, spot.Radius)).Spot;
        if (!LXScreens.Take(LXTakes.Keys) && near != Spot.None && LXTouch.GetKeyDown(Key.E)) Use(near);
    }

    void Use(Spot spot)
    {
        switch (spot)
        {
            case Spot.Loadout or Spot.Armory:
                dressing = true;
                LXArmory.OpenAt(Side, spot == Spot.Armory ? "RIFLES" : "UNIFORMS");
                break;
            case Spot.Flag:
                sidePanel.Open = true;
                break;
            case Spot.Exit when LXSocial.InParty && !LXSocial.Party.MeLeader:
                Say(LXLang.T("Only your group leader opens the door: you will follow the group."), 3);
                break;
            case Spot.Exit:
                exitPanel.Open = true;
                break;
        }
    }
}
