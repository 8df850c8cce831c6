using System.Buffers.Binary;

namespace Lorvex;

/// <summary>
/// The poses of all soldiers, twenty times a second. The host writes each soldier once and puts together for each player
/// what he needs: who is far away comes only every third time.
/// </summary>
public static partial class LXNet
{
    const double SnapshotSeconds = 0.05;
    const int LongestSnapshot = 1100, SnapshotHead = 10;

    /// <summary>Metres; who is farther away is told of every so many times.</summary>
    const float Near = 70;

    const uint FarEvery = 3;
    const int MostParts = 20;

    /// <summary>Reloads are told in twentieths of a second.</summary>
    const float ReloadTicks = 20;

    [Flags]
    enum Shown : byte { Alive = 1, Weapon = 2, Seated = 4, WeaponState = 8, Hands = 16 }

    /// <summary>Bits 0-1 the weapon in hand, 3-4 how he carries it.</summary>
    [Flags]
    enum HandBits : byte { Sidearm = 1, Launcher = 2, Throwing = 4, HasLauncher = 32, HandsFree = 128 }

    readonly record struct Block(ushort Id, Vector3 At, int From, int Length);

    static readonly MemoryStream blockBytes = new(65536);
    static readonly BinaryWriter block = new(blockBytes);
    static readonly List<Block> blocks = [];
    static uint tick;

    /// <summary>
    /// Seconds of the battle at its last physics step. Counted from its beginning, so that they stay exact on a server that runs
    /// for weeks.
    /// </summary>
    static float HostClock => (float)(Time.StepNow - battleClock);

    static double battleClock;

    internal static void SendSnapshots()
    {
        var anybody = false;
        foreach (var conn in link!.Conns) anybody |= conn.Player is { Joined: true };
        if (!anybody) return;
        tick++;
        WriteBlocks();
        foreach (var conn in link.Conns)
            if (conn.Player is { Joined: true } player)
                SendBlocks(conn, player.Soldier is { } soldier && soldier ? soldier.Here : null);
    }

    internal static void WriteBlocks()
    {
        blocks.Clear();
        blockBytes.SetLength(0);
        foreach (var (soldier, id) in soldiers.All)
        {
            if (!soldier || !soldier.Body || !soldier.Body.Body) continue;
            var from = (int)blockBytes.Length;
            WriteBlock(id, soldier);
            blocks.Add(new(id, soldier.Here, from, (int)blockBytes.Length - from));
        }
    }

    static void WriteBlock(ushort id, LXBrain soldier)
    {
        var (body, skeleton) = (soldier.Body, soldier.Body.Body);
        var (root, weapon) = (soldier.Here, body.Rifle);
        block.Write(id);
        block.Write((byte)((soldier.Alive ? Shown.Alive : 0) | (weapon ? Shown.Weapon | Shown.WeaponState : 0) | Shown.Hands));
        block.Vec(root);
        var count = Math.Min(skeleton.Parts.Count, MostParts);
        block.Write((byte)count);
        for (var i = 0; i < count; i++)
        {
            var part = skeleton.Parts[i].Body;
            WritePose(part.Position - root, part.Rotation);
        }
        if (weapon)
        {
            WritePose(weapon.Node.Position - root, weapon.Node.Rotation);
            block.Write((byte)weapon.ShotsFired);
            block.Write((byte)MathF.Round(weapon.ReloadProgress * 255));
            block.Write((byte)Math.Clamp(MathF.Round(weapon.ReloadDuration * ReloadTicks), 0, 255));
        }
        block.Write((byte)(HandsOf(soldier) | (HandBits)(LXWeaponPose.ModeOf(soldier) << 3)));
    }

    static HandBits HandsOf(LXBrain soldier)
    {
        var weapon = soldier.Body.Rifle;
        return (weapon && weapon == soldier.Sidearm ? HandBits.Sidearm : weapon && weapon == soldier.Launcher ? HandBits.Launcher : 0)
            | (soldier.Body.Throwing ? HandBits.Throwing : 0)
            | (soldier.Launcher ? HandBits.HasLauncher : 0)
            | ((soldier.Input.Surrender || LXHealth.IsTreating(soldier)) && !soldier.Body.Armed ? HandBits.HandsFree : 0);
    }

    static void WritePose(Vector3 offset, Quaternion turn)
    {
        WriteMillimetres(block, offset);
        block.Write(PackQuat(turn));
    }

    /// <summary>As many datagrams as it takes.</summary>
    static void SendBlocks(LXConn conn, Vector3? eye)
    {
        Span<byte> datagram = stackalloc byte[LongestSnapshot];
        datagram[0] = (byte)Datagram.Soldiers;
        BinaryPrimitives.WriteUInt32LittleEndian(datagram[1..], tick);
        BinaryPrimitives.WriteSingleLittleEndian(datagram[5..], HostClock);
        var (length, count) = (SnapshotHead, 0);
        foreach (var (id, at, from, size) in blocks)
        {
            if (eye is { } here && (tick + id) % FarEvery != 0 && Vector3.DistanceSquared(at, here) > Near * Near) continue;
            if (length + size > LongestSnapshot)
            {
                datagram[9] = (byte)count;
                SendSnapshot(conn, datagram[..length]);
                (length, count) = (SnapshotHead, 0);
            }
            blockBytes.GetBuffer().AsSpan(from, size).CopyTo(datagram[length..]);
            (length, count) = (length + size, count + 1);
        }
        if (count == 0) return;
        datagram[9] = (byte)count;
        SendSnapshot(conn, datagram[..length]);
    }

    // ---- rotations in four bytes: the largest of the four numbers is left out, the others have ten bits each ----

    internal static uint PackQuat(Quaternion turn)
    {
        var largest = 0;
        for (var i = 1; i < 4; i++)
            if (MathF.Abs(turn[i]) > MathF.Abs(turn[largest]))
                largest = i;
        var (sign, packed) = (turn[largest] < 0 ? -1 : 1, (uint)largest);
        for (var i = 0; i < 4; i++)
            if (i != largest)
                packed = packed << 10 | (uint)Math.Clamp(MathF.Round((sign * turn[i] * MathF.Sqrt(2) * 0.5f + 0.5f) * 1023), 0, 1023);
        return packed;
    }

    internal static Quaternion UnpackQuat(uint packed)
    {
        var (largest, rest, turn) = ((int)(packed >> 30), 1f, default(Quaternion));
        for (var i = 3; i >= 0; i--)
        {
            if (i == largest) continue;
            turn[i] = ((packed & 1023) / 1023f * 2 - 1) / MathF.Sqrt(2);
            rest -= turn[i] * turn[i];
            packed >>= 10;
        }
        turn[largest] = MathF.Sqrt(MathF.Max(rest, 0));
        return turn;
    }
}
