namespace Lorvex;

/// <summary>The host tells everybody all of it, at once when something has changed.</summary>
public sealed partial class LXSquadField
{
    /// <summary>Between two tellings when nothing has changed.</summary>
    const double RepeatSeconds = 3;

    sealed partial class Memory
    {
        public double TellAt;
    }

    static void TellField()
    {
        var memory = Now;
        if (!memory.Changed && Time.Now < memory.TellAt) return;
        memory.Changed = false;
        memory.TellAt = Time.Now + RepeatSeconds;
        LXNet.Broadcast(LXTell.SquadField, Write);
    }

    internal static void Write(BinaryWriter body)
    {
        body.Write((byte)Rallies.Count);
        foreach (var rally in Rallies)
        {
            body.Write((byte)rally.Team);
            body.Write((byte)rally.Squad);
            body.Vec(rally.At);
        }
        body.Write((byte)Fobs.Count);
        foreach (var fob in Fobs)
        {
            body.Write(fob.Id);
            body.Write((byte)fob.Team);
            body.Vec(fob.At);
            body.Write((byte)fob.Progress);
            body.Write(fob.Built);
        }
        body.Write((byte)Marks.Count);
        foreach (var mark in Marks)
        {
            body.Write((byte)mark.Team);
            body.Write((byte)mark.Kind);
            body.Write((byte)mark.Squad);
            body.Vec(mark.At);
            body.Write(mark.By);
            body.Write((ushort)Math.Clamp(mark.Until - Time.Now, 0, 999));
        }
        LXBaseCrate.WriteDrops(body);
    }

    /// <summary>All of it is read before anything changes; what stood there before keeps its place in the world.</summary>
    [LXMessage(LXTell.SquadField)]
    internal static void Read(LXNet.PacketReader body)
    {
        var rallies = new Rally[body.ReadByte()];
        for (var i = 0; i < rallies.Length; i++) rallies[i] = new() { Team = Side(), Squad = body.ReadByte(), At = body.Vec() };
        var fobs = new Fob[body.ReadByte()];
        for (var i = 0; i < fobs.Length; i++)
        {
            fobs[i] = new() { Id = body.ReadInt32(), Team = Side(), At = body.Vec(), Progress = Math.Min((int)body.ReadByte(), 100) };
            body.ReadBoolean();
        }
        var marks = new Mark[body.ReadByte()];
        for (var i = 0; i < marks.Length; i++)
        {
            var team = Side();
            var kind = Math.Min((int)body.ReadByte(), MarkKinds.Length - 1);
            var squad = body.ReadByte();
            var at = body.Vec();
            var by = body.Text();
            marks[i] = new(team, kind, squad, at, Time.Now + body.ReadUInt16(), by);
        }

        foreach (var old in Rallies)
            if (Array.Find(rallies, rally => rally.Team == old.Team && rally.Squad == old.Squad
                && Vector3.Distance(rally.At, old.At) < 0.1f) is { } same) same.Seen = old.Seen;
            else Remove(ref old.Seen);
        foreach (var old in Fobs)
            if (Array.Find(fobs, fob => fob.Id == old.Id) is { } same)
            {
                same.Seen = old.Seen;
                same.SeenAs = old.SeenAs;
                if (same.Progress > old.Progress) LXEmote.SwingNear(same.At, BuildRange);
            }
            else Remove(ref old.Seen);
        Fill(Rallies, rallies);
        Fill(Fobs, fobs);
        Fill(Marks, marks);
        if (body.More) LXBaseCrate.ReadDrops(body);

        int Side() => Math.Min((int)body.ReadByte(), 1);

        static void Fill<T>(List<T> list, T[] now)
        {
            list.Clear();
            list.AddRange(now);
        }
    }
}
