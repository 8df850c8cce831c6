namespace Lorvex;

/// <summary>What players ask of the host about wounds, and what he tells them.</summary>
public sealed partial class LXHealth
{
    /// <summary>What a player can ask for. The numbers travel over the network.</summary>
    public enum Wish : byte { See, Treat, Drag, GiveUp, Cancel }

    // ---- what a client knows ----

    sealed partial class Memory
    {
        public State Local = new();

        /// <summary>An ally whom the player looks at, his number, and since when this is known (unscaled time).</summary>
        public State? AllyState;

        public ushort AllyId;
        public double AllyAt = -10;

        public readonly Dictionary<ushort, (bool Down, int Bleed, bool Tended)> Others = [];

        /// <summary>The player on this client drags somebody.</summary>
        public bool MyDragging;

        /// <summary>Somebody went down, stood up or was treated: everybody hears of it soon.</summary>
        public bool TellOthers;
    }

    static Memory Now => Scenes.Own<Memory>();

    /// <summary>The ally with this number, if the host told of him lately.</summary>
    public static State? AllyState(ushort id) => Now.AllyId == id && Time.Unscaled - Now.AllyAt < 3 ? Now.AllyState : null;

    // ---- asking ----

    /// <param name="id">The other soldier's number; 0 for one's own.</param>
    public static void Send(Wish wish, ushort id = 0, int zone = 0, Item item = Item.None)
    {
        // the host only tells that he treats somebody, not whom
        if (wish == Wish.Treat && LXNet.IsClient) Now.Local.TreatTarget = id == 0 ? Me : LXCopies.Soldiers.Numbers.Find(id);
        LXNet.Request(LXAsk.Treat, body =>
        {
            body.Write((byte)wish);
            body.Write(id);
            if (wish != Wish.Treat) return;
            body.Write((byte)zone);
            body.Write((byte)item);
        });
    }

    [LXRequest(LXAsk.Treat, LXHeard.Alive)]
    static void Serve(LXPlayer player, LXNet.PacketReader body)
    {
        var me = player.Soldier!;
        var wish = (Wish)body.ReadByte();
        var id = body.More ? body.ReadUInt16() : (ushort)0;
        var target = id == 0 ? me : LXCopies.Soldiers.Numbers.Find(id);
        switch (wish)
        {
            case Wish.See when target && target.Team == me.Team:
                LXNet.ToOwner(me, LXTell.AllyWounds, answer =>
                {
                    answer.Write(id);
                    WriteState(answer, Of(target), target);
                });
                break;
            case Wish.Treat when target:
                var zone = body.ReadByte();
                var item = (Item)body.ReadByte();
                if (item is >= Item.Bandage and <= Item.Syringe) StartTreat(me, target, zone, item);
                break;
            case Wish.Drag:
                ToggleDrag(me, target);
                break;
            case Wish.GiveUp when IsDown(me):
                Kill(me, Of(me).LastBy);
                break;
            case Wish.Cancel:
                CancelTreat(me);
                Push(me);
                break;
        }
    }

    // ---- telling ----

    /// <summary>His player hears how he is.</summary>
    static void Push(LXBrain soldier) => LXNet.ToOwner(soldier, LXTell.OwnWounds, body =>
    {
        var state = Of(soldier);
        WriteState(body, state, soldier);
        body.Vec(state.HitFrom);
        body.Write(Time.Now - state.LastHit < 0.5);
    });

    [LXMessage(LXTell.OwnWounds)]
    static void HearOwn(LXNet.PacketReader body)
    {
        var now = Now;
        var wounds = now.Local.WoundCount;
        var treated = now.Local.Treating;
        ReadState(body, now.Local, out now.MyDragging);
        now.Local.HitFrom = body.Vec();
        var hit = body.ReadBoolean();
        if (Me is not { Alive: true } me) return;
        // what he takes from a crate or from the dead is told with the rest of his kit
        me.Bandages = now.Local.Bandages;
        me.Tourniquets = now.Local.Tourniquets;
        me.Injectors = now.Local.Syringes;
        if (!treated && Tends(me, out var wound)) LXAudio.Dress(wound);
        // the same hit is told again while he bleeds
        if (now.Local.WoundCount <= wounds && !(hit && Time.Now - now.Local.LastHit > SameHit)) return;
        if (Time.Now - now.Local.LastHit > 0.4) LXHitSound.Play(me.Here, me);
        now.Local.LastHit = Time.Now;
    }

    /// <summary>Seconds.</summary>
    const double SameHit = 1;

    [LXMessage(LXTell.AllyWounds)]
    static void HearAlly(LXNet.PacketReader body)
    {
        var now = Now;
        now.AllyId = body.ReadUInt16();
        now.AllyState = new State();
        now.AllyAt = Time.Unscaled;
        ReadState(body, now.AllyState, out _);
    }

    /// <summary>Who lies there and who bleeds, for all to see.</summary>
    static void BroadcastOthers()
    {
        if (!LXNet.IsHost) return;
        var hurt = LXBrain.All.Where(static soldier => soldier is { Alive: true, Wounds: { } state } && (state.Down || state.Wounded)
            && LXCopies.Soldiers.Numbers.Of(soldier) != 0).Take(255).ToArray();
        var tended = LXBrain.All.Where(static soldier => soldier.Wounds is { Treating: true })
            .Select(static soldier => soldier.Wounds!.TreatTarget ? soldier.Wounds.TreatTarget : soldier).ToHashSet();
        LXNet.Broadcast(LXTell.OthersWounds, body =>
        {
            body.Write((byte)hurt.Length);
            foreach (var soldier in hurt)
            {
                body.Write(LXCopies.Soldiers.Numbers.Of(soldier));
                body.Write(soldier.Wounds!.Down);
                body.Write((byte)(soldier.Wounds.BleedMask | (tended.Contains(soldier) ? Tended : 0)));
            }
        });
    }

    /// <summary>A bit behind those of the zones: somebody dresses a wound of his.</summary>
    const int Tended = 1 << Zones;

    [LXMessage(LXTell.OthersWounds)]
    static void HearOthers(LXNet.PacketReader body)
    {
        var now = Now;
        var before = now.Others.Where(static other => other.Value.Tended).Select(static other => other.Key).ToHashSet();
        now.Others.Clear();
        for (var left = body.ReadByte(); left > 0; left--)
        {
            var id = body.ReadUInt16();
            var down = body.ReadBoolean();
            var mask = (int)body.ReadByte();
            var tended = (mask & Tended) != 0;
            now.Others[id] = (down, mask & ~Tended, tended);
            // what his own player does he has heard already
            if (tended && !before.Contains(id) && !now.Local.Treating && LXCopies.Soldiers.Numbers.Find(id) is { } patient && patient)
                LXAudio.Dress(patient.Here);
        }
    }

    /// <summary>An explosion tore this part off: the same is seen everywhere.</summary>
    public static void SeverNet(LXSoldierBody body, LXBone part, Vector3 centre, float power)
    {
        var id = LXCopies.Soldiers.Numbers.Of(body.Brain);
        if (id != 0) LXNet.Broadcast(LXTell.LostLimb, news =>
        {
            news.Write(id);
            news.Write((byte)part.Index);
            news.Vec(centre);
            news.Write(power);
        });
    }

    [LXMessage(LXTell.LostLimb, OfSoldier = true)]
    static void HearSevered(LXNet.PacketReader body)
    {
        var soldier = LXCopies.Soldiers.Numbers.Find(body.ReadUInt16());
        var index = body.ReadByte();
        var centre = body.Vec();
        var power = body.ReadSingle();
        if (soldier?.Body is { Skeleton: { } skeleton } && skeleton && index < skeleton.Parts.Count)
            LXCombat.TearOff(soldier.Body, skeleton.Parts[index], centre, power, null);
    }

    // ---- 41 bytes ----

    internal static void WriteState(BinaryWriter body, State state, LXBrain? soldier)
    {
        var straps = 0;
        var now = Time.Now;
        for (var zone = 0; zone < Zones; zone++)
        {
            body.Write((byte)Math.Clamp(MathF.Ceiling(state.Blood[zone]), 0, 100));
            body.Write(state.Light[zone]);
            body.Write(state.Heavy[zone]);
            if (state.Tq[zone]) straps |= 1 << zone;
        }
        body.Write((byte)straps);
        body.Write(state.Down);
        // clocks differ, durations don't
        body.Write((float)Math.Max(state.AdrenalineUntil - now, 0));
        body.Write(state.TreatZone);
        body.Write((byte)state.TreatItem);
        body.Write((float)Math.Max(state.TreatEnd - now, 0));
        body.Write(state.TreatLen);
        foreach (var left in (ReadOnlySpan<int>)[soldier?.Bandages ?? 0, soldier?.Tourniquets ?? 0, soldier?.Injectors ?? 0])
            body.Write((byte)Math.Clamp(left, 0, 99));
        body.Write(Dragging(soldier));
    }

    internal static void ReadState(BinaryReader body, State state, out bool dragging)
    {
        for (var zone = 0; zone < Zones; zone++)
        {
            state.Blood[zone] = body.ReadByte();
            state.Light[zone] = body.ReadByte();
            state.Heavy[zone] = body.ReadByte();
        }
        var straps = body.ReadByte();
        var now = Time.Now;
        for (var zone = 0; zone < Zones; zone++) state.Tq[zone] = (straps >> zone & 1) != 0;
        state.Down = body.ReadBoolean();
        state.AdrenalineUntil = now + body.ReadSingle();
        state.TreatZone = body.ReadByte();
        state.TreatItem = (Item)body.ReadByte();
        state.TreatEnd = now + body.ReadSingle();
        state.TreatLen = body.ReadSingle();
        state.Bandages = body.ReadByte();
        state.Tourniquets = body.ReadByte();
        state.Syringes = body.ReadByte();
        dragging = body.ReadBoolean();
    }
}
