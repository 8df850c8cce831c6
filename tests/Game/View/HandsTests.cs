namespace Lorvex.Tests;

/// <summary>What the player sees of his own hands.</summary>
public class HandsTests : InWorld
{
    /// <summary>Far out, where single numbers are coarse.</summary>
    static readonly Vector3 eye = new(1180.37f, 96.2f, -1420.81f);

    static readonly Quaternion look = Rotations.Euler(-24, 213, 4);

    static (LXBrain Me, LXGun Rifle, Node View) Soldier(string weapon)
    {
        var me = LXSoldierTemplate.Spawn(eye - Vector3.UnitY * 1.7f);
        var view = new Node("view").Add<Camera>().Node;
        view.SetPose(eye, look);
        return (me, LXGun.Equip(me.Body, LXWeaponList.Get(weapon)), view);
    }

    static bool Drive((LXBrain Me, LXGun Rifle, Node View) his, bool aiming) =>
        LXVaskView.Now.Drive(his.Me, his.Rifle, true, eye, look, look, aiming, false, his.View);

    [Theory]
    [InlineData("akm")]
    [InlineData("m4a1")]
    [InlineData("g18")]
    [InlineData("l96")]
    public void WhoAimsHasHisEyeBehindTheSightsAndTheWeaponPointsWhereHeLooks(string weapon)
    {
        var his = Soldier(weapon);
        for (var i = 0; i < 60; i++)
        {
            Assert.True(Drive(his, aiming: true));
            Frames();
        }
        Drive(his, aiming: true);
        var gun = LXVaskView.Now.Frame(his.Rifle)!;
        Assert.True(Vector3.Distance(gun.Root.Position, eye) < 1e-4f, "the arms hang beside the eye");
        var rear = gun.PointToWorld(his.Rifle.RearLocal) - eye;
        var line = gun.DirectionToWorld(his.Rifle.SightLocal);
        Assert.True(Vectors.Angle(line, look.Forward) < 0.05f, $"it points {Vectors.Angle(line, look.Forward):0.00} degrees off");
        Assert.True(rear.OnPlane(look.Forward).Length() < 0.0005f,
            $"the rear sight is {rear.OnPlane(look.Forward).Length() * 1000:0.0} mm off");
    }

    [Fact]
    public void HisSightsCoverWhatHeHitsAlsoWhileTheWeaponLeadsHisLook()
    {
        var his = Soldier("akm");
        his.View.Get<Camera>()!.FieldOfView = 66;
        var line = look * Rotations.Euler(-1.2f, 2.4f, 0);
        for (var i = 0; i < 60; i++)
        {
            LXVaskView.Now.Drive(his.Me, his.Rifle, true, eye, look, line, aiming: true, false, his.View);
            Frames();
        }
        LXVaskView.Now.Drive(his.Me, his.Rifle, true, eye, look, line, aiming: true, false, his.View);
        var front = LXVaskView.Now.Frame(his.Rifle)!.PointToWorld(his.Rifle.RearLocal + 0.4f * his.Rifle.SightLocal);
        var off = Vectors.Angle(LXVaskView.Now.Near.InWorld(front) - eye, line.Forward);
        Assert.True(off < 0.1f, $"they are {off:0.00} degrees beside it");
    }

    [Fact]
    public void AFrameWithoutTheArmsGivesEveryShadowBack()
    {
        var his = Soldier("akm");
        var pieces = his.Rifle.Node.GetAllBelow<VisibleComponent>();
        pieces[0].Shadows = ShadowMode.Off;
        var before = pieces.Select(piece => piece.Shadows).ToArray();
        Drive(his, aiming: false);
        Assert.All(pieces, piece => Assert.Equal(ShadowMode.Only, piece.Shadows));
        Assert.True(LXVaskView.Now.Owns(his.Rifle));
        Frames();
        Assert.False(LXVaskView.Now.Active);
        Assert.Equal(before, pieces.Select(piece => piece.Shadows));
    }

    [Fact]
    public void AWeaponSwingsAlikeAt20AndAt240FramesASecond()
    {
        var slow = Swing(20);
        var fast = Swing(240);
        for (var i = 0; i < slow.Count; i++)
            Assert.True(Vector3.Distance(slow[i], fast[i]) < 0.0035f, $"after {(i + 1) * 0.1f:0.0} s {slow[i]} and {fast[i]}");
        Assert.True(slow.Max(place => place.Length()) > 0.01f && slow[^1].Length() < 0.002f);

        // he looks around for a moment, then raises the weapon and lowers it again
        static List<Vector3> Swing(int rate)
        {
            Scenes.Clear();
            var places = new List<Vector3>();
            for (var i = 0; i < rate * 4; i++)
            {
                var t = (float)i / rate;
                LXFpsFeel.Advance(t < 0.4f ? 50f / rate : 0, t < 0.4f ? -20f / rate : 0, t is > 0.5f and < 1 ? Vector2.UnitY : default, 0,
                    t is > 1.2f and < 2 ? 1 : 0, 3.5f, 1f / rate);
                if ((i + 1) % (rate / 10) == 0) places.Add(LXFpsFeel.GunPos);
            }
            return places;
        }
    }

    [Fact]
    public void FreeAimTurnsTheWeaponAsFarAsTheHandSaysAndTheViewAfterIt()
    {
        LXPrefs.FreeAim = true;
        // what is left of another's aim doesn't count
        var view = -LXBodycam.FreeYaw;
        var highest = 0f;
        for (var i = 0; i < 150; i++)
        {
            var yaw = i < 10 ? 6f : 0;
            var pitch = 0f;
            LXBodycam.FreeAim(ref yaw, ref pitch, true, 0, false);
            view += yaw;
            highest = MathF.Max(highest, LXBodycam.FreeYaw);
            Assert.Equal(MathF.Min(i + 1, 10) * 6, view + LXBodycam.FreeYaw, 0.01);
            Frames();
        }
        Assert.InRange(highest, 5, LXBodycam.LeadYaw);
        Assert.InRange(LXBodycam.FreeYaw, -LXBodycam.LeadDead, LXBodycam.LeadDead);
        // without it the view takes up the rest at once
        var rest = 0f;
        var none = 0f;
        LXBodycam.FreeAim(ref rest, ref none, false, 0, false);
        Assert.Equal(60, view + rest, 0.01);
    }
}
