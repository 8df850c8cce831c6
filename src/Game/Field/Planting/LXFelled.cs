namespace Lorvex;

/// <summary>
/// Thin trees that vehicles ran down. The host says which, every machine lets them fall, and who comes late finds them
/// gone.
/// </summary>
public static class LXFelled
{
    /// <summary>What the planters call them.</summary>
    public const string Tree = "LX tree trunk";

    /// <summary>Metres around its foot in which a tree is looked for.</summary>
    const float TreeFoot = 0.4f;

    sealed class Memory
    {
        /// <summary>On the host: where, and the heading in which they fell.</summary>
        public readonly List<(Vector3 At, float Heading)> All = [];
    }

    static Memory Now => LXNet.Session.Battle.Own<Memory>();

    /// <summary>On the host.</summary>
    public static void Fell(Collider solid, float heading)
    {
        var at = solid.Node.Position;
        Now.All.Add((at, heading));
        Fall(at, heading, seen: true);
        LXNet.Broadcast(LXTell.Felled, body => Write(body, at, heading, true), inTurn: true);
    }

    /// <summary>To somebody who comes late.</summary>
    internal static void Introduce(LXConn newcomer)
    {
        foreach (var (at, heading) in Now.All) newcomer.SendInTurn(LXNet.Framed((byte)LXTell.Felled, body =>
            Write(body, at, heading, false)));
    }

    static void Write(BinaryWriter body, Vector3 at, float heading, bool seen)
    {
        body.Vec(at);
        body.Write(heading);
        body.Write(seen);
    }

    [LXMessage(LXTell.Felled)]
    static void Hear(LXNet.PacketReader body)
    {
        var at = body.Vec();
        var heading = body.ReadSingle();
        var seen = body.ReadBoolean();
        LXDigs.Later(() => Fall(at, heading, seen));
    }

    static void Fall(Vector3 at, float heading, bool seen)
    {
        Span<Collider> near = new Collider[8];
        var count = Physics.InBox(at + Vector3.UnitY, new(0.5f, 2, 0.5f), Quaternion.Identity, near, LXLayers.Ground);
        var felled = false;
        foreach (var solid in near[..count])
        {
            if (solid.Node.Name != Tree || (solid.Node.Position - at).Flat.Length() > 0.1f) continue;
            felled = true;
            solid.Node.Destroy();
        }
        if (!felled) return;
        // nobody hides behind it any more
        foreach (var cover in LXCover.All.FindAll(cover => (cover.Node.Position - at).Flat.Length() < TreeFoot + 0.8f)) cover.Node.Active =
            false;
        if (Engine.Headless) return;
        foreach (var kind in LXTrenchField.Now.Planting.Breakable)
            foreach (var place in kind.Take(at, TreeFoot))
                if (seen && kind.Finest is { } shape) Falling.Begin(shape, place, heading);
        if (seen) LXAudio.Break(at);
    }

    /// <summary>It tips over, slowly at first, and lies there for a while.</summary>
    sealed class Falling : Component
    {
        const float Lies = 87;
        const float Gravity = 90;

        const double Stays = 90;

        Quaternion stood;
        Vector3 axis;
        float angle = 4, speed = 25;

        public static void Begin(Scattered.Level shape, in Matrix4x4 place, float heading)
        {
            if (!Matrix4x4.Decompose(place, out var scale, out var turn, out var foot)) return;
            var node = new Node("LX felled") { LocalScale = scale };
            node.SetPose(foot, turn);
            var looks = node.Add<MeshRenderer>();
            looks.Mesh = shape.Mesh;
            looks.Materials = shape.Materials;
            var falling = node.Add<Falling>();
            falling.stood = turn;
            falling.axis = Rotations.Euler(0, heading, 0).Right;
            node.DestroyAfter((float)Stays);
        }

        protected override void Frame()
        {
            speed += Gravity * MathF.Sin(angle * Angles.ToRadians) * Time.Delta;
            angle = MathF.Min(angle + speed * Time.Delta, Lies);
            Node.Rotation = Rotations.Around(axis, angle) * stood;
            if (angle == Lies) Enabled = false;
        }
    }
}
