namespace Lorvex.Tests;

public class ArmsTests : InWorld
{
    [Theory]
    [InlineData("akm")]
    [InlineData("p90")]
    [InlineData("g18")]
    public void ArmsStayWholeWhateverTheHandsChangeTo(string weapon)
    {
        Block("floor", new Vector3(0, -0.5f, 0), new Vector3(200, 1, 200));
        Block("ledge", new Vector3(0, 0.75f, 3.2f), new Vector3(4, 1.5f, 4));
        var soldier = Obedient(Vector3.Zero);
        var body = soldier.Body;
        LXGun.Equip(body, LXWeaponList.All.First(one => one.Id == weapon));
        var widest = 0f;
        var where = "";

        Watch("standing", 1.5f);
        Assert.False(body.Skeleton.Hands[0].Rigid.Kinematic, "he doesn't hang on his muscles");
        for (var turn = 0; turn < 2; turn++)
            foreach (var carry in Enum.GetValues<LXCarry>())
            {
                body.Orders = Carrying(carry);
                Watch(carry.ToString(), turn == 0 ? 0.6f : 0.1f);
            }
        var hand = body.Skeleton.Hands[0].Node;
        var from = body.Skeleton.Chest.Node.PointToLocal(hand.Position);
        var moved = 0f;
        body.Pain.Flinch(body.Skeleton.Forearms[0], Vector3.UnitX, 1.5f);
        for (var i = 0; i < 10; i++)
        {
            Watch("hit", 0.02f);
            moved = MathF.Max(moved, Vector3.Distance(from, body.Skeleton.Chest.Node.PointToLocal(hand.Position)));
        }
        Assert.True(moved > 0.04f, $"a hit moves his hand by {moved * 100:0.0} cm");
        Assert.True(body.Throw.Begin(new Vector3(5, 1, 20), (_, _) => { }));
        Watch("throw", 1.6f);
        Assert.True(body.Leap.Try(Vector3.UnitZ, jumpIfNothing: false));
        Watch("climb", 3);
        Assert.True(soldier.Here.Y > 2.3f && body.Armed);
        body.Rifle!.Stow();
        body.Arms.PickUp(soldier.Here - Vector3.UnitY * 0.9f + Vector3.UnitZ * 0.4f);
        Watch("pick up", 1.5f);
        body.Rifle.Unstow();
        Watch("armed again", 0.6f);
        Assert.True(widest < 0.02f, $"{where}: open by {widest * 100:0.0} cm");

        LXOrders Carrying(LXCarry carry) =>
            new() { Active = true, Face = true, FaceTo = soldier.Here + new Vector3(0, 0.5f, 20), Carry = carry };

        void Watch(string doing, float seconds)
        {
            for (var until = Time.Now + seconds; Time.Now < until;)
            {
                Frames();
                foreach (var part in body.Skeleton.Parts)
                    if (part.Joint is { } joint && !part.IsLeg
                        && Vector3.Distance(joint.WorldAnchor, joint.WorldToAnchor) is var open && open > widest)
                    {
                        widest = open;
                        where = $"{part.Node.Name}, {doing}";
                    }
            }
        }
    }

    [Fact]
    public void AWeaponGoesWithItsSoldier()
    {
        Block("floor", new Vector3(0, -0.5f, 0), new Vector3(200, 1, 200));
        var soldier = Obedient(Vector3.Zero);
        var first = LXGun.Equip(soldier.Body, LXWeaponList.All[1]);
        var second = LXGun.Equip(soldier.Body, LXWeaponList.All[2]);
        Assert.True(first && second && soldier.Body.Rifle == second);
        second.Node.Destroy();
        Frames();
        Assert.False(soldier.Body.Armed);
        second = LXGun.Equip(soldier.Body, LXWeaponList.All[2]);
        second.Drop(Vector3.UnitX, hang: false);
        Seconds(0.5f);
        soldier.Node.Destroy();
        Assert.False(first || second);
    }

    [Fact]
    public void HandsKeepTheWeaponWhileHeTurnsToATargetBehindHim()
    {
        Block("floor", new Vector3(0, -0.5f, 0), new Vector3(200, 1, 200));
        var soldier = Obedient(Vector3.Zero);
        var body = soldier.Body;
        LXGun.Equip(body, LXWeaponList.All.First(one => one.Id == "akm"));
        Seconds(1);
        Assert.Equal(0, body.StepsTaken);
        var widest = 0f;
        for (var until = Time.Now + 1.5; Time.Now < until;)
        {
            var behind = soldier.Here + new Vector3(0.5f, 0.4f, -20);
            body.Orders = new LXOrders { Active = true, Face = true, FaceTo = behind, Carry = LXCarry.Aim };
            Frames();
            widest = MathF.Max(widest, Vector3.Distance(body.Skeleton.Hands[0].Node.Position,
                body.Rifle!.Node.PointToWorld(body.Rifle.SupportLocal)));
        }
        Assert.True(widest < 0.2f, $"his left hand was {widest:0.00} m off the weapon");
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.85f)]
    public void WhoStandsStillPointsHisBarrelWhereHeAims(float crouch)
    {
        Block("floor", new Vector3(0, -0.5f, 0), new Vector3(200, 1, 200));
        var soldier = Obedient(default);
        soldier.Equip("akm", "g17", 0);
        var aim = new Vector3(3, 1.2f, 50);
        var off = Vector2.Zero;
        var frames = 500;
        for (var i = -100; i < frames; i++)
        {
            soldier.Body.Orders = new LXOrders { Active = true, Face = true, FaceTo = aim, Crouch = crouch, Carry = LXCarry.Aim };
            Frames();
            if (i < 0) continue;
            var bore = soldier.Body.Rifle!.Bore;
            var way = aim - soldier.Body.Rifle.Muzzle;
            off += new Vector2(Angles.Difference(way.Heading, bore.Heading), way.Pitch - bore.Pitch) / frames;
        }
        // he breathes, but to no side more than to the other
        Assert.True(off.Length() < 0.15f, $"{off.X:0.00} degrees to the right, {off.Y:0.00} up");
    }

    [Fact]
    public void AHandThatReachedForSomethingComesBackTheShortWay()
    {
        Block("floor", new Vector3(50, -0.5f, 0), new Vector3(200, 1, 200));
        var soldier = Obedient(new Vector3(50, 0, 0));
        var body = soldier.Body;
        var hand = soldier.Body.Skeleton.Hands[1].Node;
        body.Orders = new LXOrders { Active = true, Reach = true, ReachTo = soldier.Here + new Vector3(0.1f, 0.3f, 0.4f) };
        Seconds(1.5f);
        var fastest = 0f;
        for (var (until, last) = (Time.Now + 0.8, hand.Position); Time.Now < until; last = hand.Position)
        {
            body.Orders = new LXOrders { Active = true };
            Frames();
            fastest = MathF.Max(fastest, Vector3.Distance(last, hand.Position) / Time.Delta);
        }
        Assert.True(fastest < 5, $"his hand flew at {fastest:0.0} m/s");
    }

    [Fact]
    public void TheStockStaysAtHisShoulderWhereverHeAims()
    {
        Block("floor", new Vector3(0, -0.5f, 0), new Vector3(200, 1, 200));
        var soldier = Obedient(Vector3.Zero);
        var rifle = LXGun.Equip(soldier.Body, LXWeaponList.All.First(one => one.Id == "akm"))!;
        foreach (var height in new[] { -12, 0, 12 })
        {
            for (var i = 0; i < 75; i++)
            {
                soldier.Body.Orders = new LXOrders { Active = true, Face = true,
                    FaceTo = new Vector3(0, 1.5f + height, 20), Carry = LXCarry.Aim };
                Frames();
            }
            var above = rifle.Node.PointToWorld(new Vector3(0, 0, -0.25f)).Y - soldier.Body.Skeleton.UpperArms[1].Joint!.WorldToAnchor.Y;
            Assert.True(MathF.Abs(above) < 0.08f, $"aiming {height} m up it is {above:0.00} m above his shoulder");
            Assert.True(Vectors.Angle(rifle.Node.Forward, new Vector3(0, 1.5f + height, 20) - rifle.Node.Position) < 3);
        }
    }

    static void Block(string name, Vector3 centre, Vector3 size)
    {
        new Node(name) { Position = centre }.Add(new BoxCollider { Size = size });
    }
}
