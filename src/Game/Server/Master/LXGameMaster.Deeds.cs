namespace Lorvex;

/// <summary>What a game master does to soldiers: at once in a battle of his own, by the server's hand in any other.</summary>
public sealed partial class LXGameMaster
{
    /// <summary>The numbers travel over the network.</summary>
    public enum Deed : byte { Kick = 1, Ban, Bring, Heal, Kill, MoveMe, Tune }

    /// <summary>Metres from the middle of the map.</summary>
    const float Farthest = 5000;

    const float PelvisHeight = 1;

    public static void Do(Deed deed, LXBrain? target, Vector3 at)
    {
        if (LXNet.Session.AmongFriends) LocalOp(deed, target, at);
        else Ask(deed, LXCopies.Soldiers.Numbers.Of(target), at);
    }

    static void Ask(Deed deed, int about, Vector3 at) => LXNet.Request(LXAsk.Master, body =>
    {
        body.Write((byte)deed);
        body.Write((ushort)about);
        body.Vec(at);
    });

    internal static void LocalOp(Deed deed, LXBrain? target, Vector3 at)
    {
        if (deed == Deed.MoveMe) target = LXBattle.Instance?.OnFoot.Soldier;
        if (target is not { Alive: true } || !target) return;
        switch (deed)
        {
            case Deed.Bring or Deed.MoveMe:
                Teleport(target, at);
                break;
            case Deed.Heal:
                LXHealth.AdminHeal(target);
                target.Body.Health = 100;
                break;
            case Deed.Kill:
                LXHealth.KillNow(target.Body, null);
                // a base protects from enemies, not from who keeps order
                if (target.Alive) target.Body.Kill();
                break;
        }
    }

    [LXRequest(LXAsk.Master)]
    internal static void ServerRequest(LXPlayer player, LXNet.PacketReader body)
    {
        var deed = (Deed)body.ReadByte();
        var about = body.ReadUInt16();
        var at = body.Vec();
        if (!player.Admin || !LXNet.Session.Dedicated)
        {
            Log.Warn($"[LX] game master refusé : {player.Name}");
            return;
        }
        // what is no number isn't less either
        if (!(at.LengthSquared() <= Farthest * Farthest)) return;
        if (deed == Deed.Tune)
        {
            LXSoldierBody.SetTune(about, at.X);
            return;
        }
        var target = deed == Deed.MoveMe ? player.Soldier : LXCopies.Soldiers.Numbers.Find(about);
        if (deed is not (Deed.Kick or Deed.Ban))
        {
            if (deed == Deed.Kill && target) Log.Info($"[LX] game master {player.Name} : tue {target!.Name}");
            LocalOp(deed == Deed.MoveMe ? Deed.Bring : deed, target, at);
        }
        else if (target && LXNet.PlayerOf(target) is { } other && other != player)
        {
            Log.Info($"[LX] game master {player.Name} : {(deed == Deed.Kick ? "kick" : "ban")} {other.Name}");
            if (deed == Deed.Kick) LXAdmin.KickNow(other);
            else LXAdmin.BanNow(other, "game master " + player.Name);
        }
    }

    /// <summary>All of him at once, as he stands, sits or lies; who sits in a vehicle gets out first.</summary>
    public static void Teleport(LXBrain? soldier, Vector3 at)
    {
        if (!soldier || !soldier!.Body || !soldier.Body.Skeleton) return;
        LXCar.CarOf(soldier)?.GetOut(soldier);
        soldier.Move(at + Vector3.UnitY * PelvisHeight - soldier.Body.Skeleton.Pelvis.Rigid.Position);
    }

    public static void Tune(int knob, float value)
    {
        LXSoldierBody.SetTune(knob, value);
        if (!LXNet.Session.AmongFriends) Ask(Deed.Tune, knob, new(LXSoldierBody.GetTune(knob), 0, 0));
    }

    // ---- where to ----

    // Metres: how far he looks for a place, and how far ahead of him it is when he looks at the sky.
    const float Reach = 300;
    const float Ahead = 8;

    /// <summary>What his camera looks at.</summary>
    public static Vector3 InFront()
    {
        if (Camera.Main is not { } view || !view) return default;
        var from = view.Node.Position;
        var way = view.Node.Forward;
        return Physics.Ray(from, way, Reach, out var hit, LXLayers.Ground) ? hit.Point : Ground(from + way * Ahead);
    }

    public static Vector3 Ground(Vector3 at) =>
        Physics.Ray(at + Vector3.UnitY * 2, -Vector3.UnitY, Reach, out var hit, LXLayers.Ground) ? hit.Point : at;
}
