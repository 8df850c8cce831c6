namespace Lorvex.Tests;

public sealed class SentInputTests : WithHost
{
    /// <summary>One datagram in five is lost, others come twice or after their successors.</summary>
    [Fact]
    public void EachPressArrivesOnceOnABadLine()
    {
        var random = new Random(3);
        var player = new LXPlayer { Conn = null };
        var me = new Node("me").Add<LXBrain>();
        var eye = new Node("eye");
        var jumps = 0;
        var reloads = 0;
        var picks = 0;
        var pressed = new List<LXKeys.Action>();
        var heard = new List<LXKeys.Action>();
        var before = new double[LXNet.Presses];
        var line = new List<byte[]>();
        LXInput now = default;
        for (var i = 0; i < 2000; i++)
        {
            Frames();
            // a press every so often; the line has time to bring one before the next
            now = now with { Jump = i % 40 == 5, Reload = i % 40 == 11, Weapon = i % 40 == 17 ? 2 : 0, Move = new(0, 0, i % 2) };
            if (i % 40 == 23)
            {
                pressed.Add(LXActions.Timed[pressed.Count % LXActions.Timed.Length]);
                me.Press(pressed[^1]);
            }
            line.Add(LXNet.WriteInput(now, me, eye).ToArray());
            if (random.NextDouble() < 0.2 && i % 40 != 39) line.RemoveAt(line.Count - 1);
            else if (random.NextDouble() < 0.1) line.Add(line[^1]);
            else if (random.NextDouble() < 0.1 && line.Count > 1) (line[^1], line[^2]) = (line[^2], line[^1]);
            if (random.NextDouble() < 0.3) continue;
            foreach (var datagram in line) LXNet.HearInput(player, new LXNet.PacketReader().Take(datagram.AsSpan(1)));
            line.Clear();

            jumps += player.Pending.Jump ? 1 : 0;
            reloads += player.Pending.Reload ? 1 : 0;
            picks += player.Pending.Weapon == 2 ? 1 : 0;
            heard.AddRange(LXActions.Timed.Where(key => player.ActStamp[key.Timed] > before[key.Timed]));
            player.ActStamp.CopyTo(before, 0);
            player.Pending.Taken();
        }
        Assert.Equal((50, 50, 50), (jumps, reloads, picks));
        Assert.Equal(pressed, heard);
    }

    /// <summary>Byte by byte: games of before and after read the same.</summary>
    [Fact]
    public void ADatagramStaysAsItIs()
    {
        // half a second of game time must have passed
        Frames(30);
        var me = new Node("me").Add<LXSoldierBody>().Node.Add<LXBrain>();
        me.SemiAuto = true;
        var now = new LXInput
        {
            Move = new(1, 0, -1), AimPoint = new(2, 4, 8), Run = true, Throw = true, Surrender = true, Weapon = 3, Throttle = 0.5f,
            Steer = -0.5f, SeatTo = 4,
        };
        (LXKeys.Action Key, double Ago)[] presses =
            [(LXActions.Use, 0.5), (LXActions.NextSeat, 0.25), (LXActions.Rest, 0.125), (LXActions.Fire, 0.0625)];
        foreach (var (key, ago) in presses) me.PressedAt[key.Timed] = Time.Now - ago;
        var eye = new Node("eye") { Position = new(16, 32, 64) };
        string[] fields =
        [
            "14 01000000 00000000",
            "0000803F 00000000 000080BF", "00000040 00008040 00000041",
            "0149 03 0000003F 000000BF 04",
            // how long ago each press was, and how many there were
            "0000003F 0000803E 000080BF 000080BF 000080BF 0000003E 0000803D", "01 01 00 00 00 01 01",
            // nobody aimed at, no drone, the weapon as ever, his eye
            "00 00 00", "00008041 00000042 00008042",
            "00 00 00 01 00", "01 03",
        ];
        Assert.Equal(string.Concat(fields).Replace(" ", ""), Convert.ToHexString(LXNet.WriteInput(now, me, eye)));
    }

    [Fact]
    public void WhatIsHeldArrivesAsItIs()
    {
        var player = new LXPlayer();
        var me = new Node("me").Add<LXSoldierBody>().Node.Add<LXBrain>();
        var eye = new Node("eye");
        me.SemiAuto = true;
        var now = new LXInput
        {
            Move = new(0.5f, 0, -1), AimPoint = new(1, 2, 3), Run = true, Aim = true, Fire = true, FirstPerson = true, Lean = -1,
            Throttle = 0.5f, Steer = -2, SeatTo = 3,
            // also what is pressed in the first moment
            Reload = true, Weapon = 2,
        };
        LXNet.HearInput(player, new LXNet.PacketReader().Take(LXNet.WriteInput(now, me, eye)[1..]));
        Assert.Equal(now with { Steer = -1 }, player.Pending);
        Assert.True(player.SemiAuto);
        // numbers that aren't any, or huge ones
        var poison = now with { Move = new(0, float.NaN, 0), AimPoint = new(float.NaN, 0, 0), Steer = float.PositiveInfinity };
        LXNet.HearInput(player, new LXNet.PacketReader().Take(LXNet.WriteInput(poison, me, eye)[1..]));
        Assert.Equal((Vector3.Zero, Vector3.Zero, 0, 0),
            (player.Pending.Move, player.Pending.AimPoint, player.Pending.Throttle, player.Pending.Steer));
        LXNet.HearInput(player, new LXNet.PacketReader().Take(LXNet.WriteInput(now with { Move = new(1e30f, 0, 0) }, me, eye)[1..]));
        Assert.True(player.Pending.Move.Length() < 1.5f);
    }

    [Theory]
    [InlineData(0, 0, 0, 1, 0xE0080200)]
    [InlineData(0, 0.7071068f, 0, 0.7071068f, 0x600803FF)]
    public void ARotationHasFourBytes(float x, float y, float z, float w, uint packed) =>
        Assert.Equal(packed, LXNet.PackQuat(new(x, y, z, w)));

    [Fact]
    public void PackedRotationsAreOffByLessThanAQuarterOfADegree()
    {
        for (var i = 0; i < 10_000; i++)
        {
            var turn = Quaternion.Normalize(new(Rand.InSphere, Rand.Range(-1f, 1f)));
            Assert.InRange(Rotations.Angle(turn, LXNet.UnpackQuat(LXNet.PackQuat(turn))), 0, 0.25f);
        }
    }
}
