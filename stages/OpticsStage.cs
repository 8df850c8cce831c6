using System.Collections;

namespace Lorvex.Stages;

/// <summary>A player at night, by his keys: with bare eyes, with goggles, and through a sight that shows warmth.</summary>
public sealed class OpticsStage : PlayerStage
{
    public override string Shows => "a player at night: bare eyes, night-vision goggles, a thermal sight; rounds strike behind its cross";

    protected override IEnumerator Live()
    {
        var me = Me;
        yield return PadsStage.OpenGround();
        var at = me.Here;
        var ahead = me.Body.Heading.Forward.Flat.Normalised;
        var right = Vector3.Cross(Vector3.UnitY, ahead);
        var men = new[] { Man(0, at + ahead * 12 - right * 2), Man(1, at + ahead * 12 - right), Man(0, at + ahead * 9 + right * 2) };
        men[0].Goggles = true;
        men[1].Goggles = true;
        LXOverrides.Now.TestLookAt = men[0].Here + Vector3.UnitY * 0.2f;
        LXHealth.Kill(men[2], null);
        yield return Wait.Seconds(1.5f);
        yield return Picture("1-day");
        // the wide lens of a body camera: names stay over their heads, also at its edge
        var mates = new[] { Man(0, at + ahead * 9 - right * 9), Man(0, at + ahead * 9 + right * 9) };
        LXPrefs.BodycamView = true;
        yield return Wait.Seconds(1);
        yield return Picture("1-body-camera");
        LXPrefs.BodycamView = false;
        foreach (var mate in mates) mate.Node.Destroy();
        var other = new Node("other eye").Add(new Camera { Enabled = false, FieldOfView = 40 });
        var heads = (men[0].Here + men[1].Here) / 2 + Vector3.UnitY * 0.6f;
        other.Node.SetPose(heads - ahead * 2.4f, Rotations.Look(ahead));
        Pictures.Save(other, Path.Combine(Folder, "1-on-their-helmets.jpg"), 960, 540);
        LXWeather.TestAt(0.91);
        yield return Wait.Seconds(2);
        yield return Picture("2-night");

        Prefs.Delete("lx.own.g:nvg");
        yield return Tap(LXActions.NightVision.Code);
        Check(!LXNvg.Lowered, "he sees through goggles that he never bought");
        LXCatalog.Own("g:nvg");
        yield return Tap(LXActions.NightVision.Code);
        Check(LXNvg.Lowered, "the goggles stay up");
        yield return Wait.Seconds(0.3f);
        yield return Picture("3-goggles");
        LXBattle.Instance!.OnFoot.Eyes.First = false;
        yield return Wait.Seconds(0.4f);
        var face = me.Body.Skeleton.Head.Node;
        other.Node.SetPose(face.Position + ahead * 0.9f + right * 0.5f, Rotations.Look(-ahead * 0.9f - right * 0.5f));
        Pictures.Save(other, Path.Combine(Folder, "3-before-his-eyes.jpg"), 960, 540);
        LXBattle.Instance.OnFoot.Eyes.First = true;

        LXOverrides.Now.TestMods = $"{me.Body.Rifle!.Def.Id}:i";
        Inject.Hold(Key.Mouse1, true);
        yield return Wait.Seconds(1.5f);
        yield return Picture("4-goggles-and-sight");
        yield return Tap(LXActions.NightVision.Code);
        Check(!LXNvg.Lowered && Surroundings.Scene.Get("_LXPalette") == 0, "the goggles' colours stay");
        yield return Wait.Seconds(0.3f);
        yield return Picture("5-thermal-sight");
        if (LXScope.ActiveView is { } lens)
        {
            var off = Vectors.Angle(lens.Node.Forward, LXBattle.Instance!.OnFoot.AimPoint - Camera.Main!.Node.Position);
            Result = $"{me.Body.Rifle.Def.Id}: cross and aim {off:0.000} degrees apart";
            Check(off < 0.1f, Result);
        }
        else Check(false, "no lens is live");
        yield return Shoot(at + ahead * 50 + right * 6 + Vector3.UnitY * 2);
        Inject.Hold(Key.Mouse1, false);

        yield return Tap(LXActions.NightVision.Code);
        LXOverrides.Now.TestLookAt = null;
        LXOverrides.Now.TestMods = "";
        LXNet.Leave();
        yield return Wait.Seconds(0.5f);
        Check(!LXNvg.Lowered && Surroundings.Scene.Get("_LXPalette") == 0, "the next battle begins in green");
    }

    /// <summary>One aimed round at a board, and how far beside the cross it strikes.</summary>
    IEnumerator Shoot(Vector3 board)
    {
        var eye = Camera.Main!.Node;
        Playground.Wall("planks", "board", board, new Vector3(8, 8, 0.5f));
        LXOverrides.Now.TestLookAt = board;
        yield return Wait.Seconds(1.5f);
        Vector3? struck = null;
        LXBullets.Ended += Strikes;
        var aimed = LXBattle.Instance!.OnFoot.AimPoint;
        var from = eye.Position;
        Inject.Tap(Key.Mouse0);
        var patience = Time.Now + 2;
        yield return Wait.Until(() => struck != null || Time.Now > patience);
        LXBullets.Ended -= Strikes;
        Check(struck != null, "he didn't shoot");
        if (struck is { } there)
            Result += $"; a round strikes {Vectors.Angle(there - from, aimed - from):0.00} degrees beside it "
                + $"at {Vector3.Distance(there, from):0} m";

        void Strikes(Vector3 muzzle, Vector3 at, string what) => struck ??= at;
    }

    static LXBrain Man(int side, Vector3 at)
    {
        var man = LXSoldierTemplate.Spawn(at with { Y = LXTrenchField.Now.HeightAt(at) }, 0);
        man.Team = side;
        man.PlayerControlled = true;
        man.Input = new LXInput { AimPoint = LXNet.MySoldier!.Here + Vector3.UnitY };
        LXGun.Equip(man.Body, LXWeaponList.Get("akm")!);
        return man;
    }
}
