using System.Collections;
using System.Globalization;
using System.Text;

namespace Lorvex;

/// <summary>
/// How the weapon leads the view: the player's soldier looks around, walks, aims, reloads and leans by a script, and a table tells of
/// every frame where his weapon and his feet were. With "-lxflick" it is a film of some quick looks instead.
/// </summary>
public sealed partial class LXCapture
{
    /// <summary>Phases in their order, and what is done in each. Looks are degrees a second.</summary>
    static readonly (string Phase, string Script)[] leadScript =
    [
        ("flickR", "look 220 0; wait 0.09; frame lead_01_flickR_mid; wait 0.09; look 0 0; frame lead_02_flickR_end"),
        ("settleR", "wait 0.15; frame lead_03_after015; wait 0.2; frame lead_04_after035; wait 0.4; frame lead_05_after075; wait 1; "
            + "frame lead_06_after175"),
        ("flickL", "look -220 0; wait 0.18; look 0 0; frame lead_07_flickL_end"),
        ("settleL", "wait 1.6"),
        ("panR", "look 60 0; wait 1; frame lead_08_slowpan"),
        ("settleP", "look 0 0; wait 1.5"),
        ("up", "look 0 90; wait 0.15; look 0 0; frame lead_09_flickUp; wait 0.6"),
        ("down", "look 0 -90; wait 0.15; look 0 0; wait 1.2"),
        ("fwd", "move 0 1; wait 1.6; frame lead_14_walk_fwd"),
        ("right", "move 1 0; wait 1.2; frame lead_15_walk_right"),
        ("back", "move 0 -1; wait 1.2; frame lead_16_walk_back"),
        ("stop", "move 0 0; wait 1.5"),
        ("legsWalk", "others 1; follow 1; move 0 1; wait 2; side legs_00_walking"),
        ("legsStop", "move 0 0; side legs_01_stop_0; wait 0.15; side legs_02_stop_015; wait 0.2; side legs_03_stop_035; wait 0.25; "
            + "side legs_04_stop_06; wait 0.4; side legs_05_stop_10; wait 1; side legs_06_still"),
        ("legsTurn", "follow 0; look 110 0; wait 0.4; side legs_07_turn_04; wait 0.4; look 0 0; side legs_08_turn_08; wait 0.3; "
            + "side legs_09_turn_after; wait 1; side legs_10_turn_still"),
        ("legsSlow", "follow 1; move 0.3 0; wait 0.8; side legs_11_slowside_08; wait 0.3; side legs_12_slowside_11; wait 0.3; "
            + "side legs_13_slowside_14"),
        ("end", "move 0 0; wait 1.2; side legs_14_end; follow 0; others 0"),
        ("ads", "aim 1; wait 0.25; frame lead_10_ads_mount; wait 1.3; frame lead_11_ads"),
        ("adsFlick", "look 120 0; wait 0.12; look 0 0; frame lead_12_ads_flick; wait 0.25; frame lead_13_ads_settle; wait 1"),
        ("unads", "aim 0; wait 1.2"),
        ("ready", "stance 1; wait 1.5; frame lead_20_ready"),
        ("readyL", "look -220 0; wait 0.09; frame lead_21_readyL_mid; wait 0.09; look 0 0; frame lead_22_readyL_end; wait 0.2; "
            + "frame lead_23_readyL_after02; wait 1.2"),
        ("readyR", "look 220 0; wait 0.18; look 0 0; frame lead_24_readyR_end; wait 1.2"),
        ("readyLslow", "look -90 0; wait 0.6; frame lead_25_readyL_pan; look 0 0; wait 1.2; stance 0; wait 1.2"),
        ("reload", "reload 2.6; wait 0.6; frame lead_26_reload_06; wait 0.7; frame lead_27_reload_13; wait 1.8; "
            + "frame lead_28_reload_after"),
        ("leanads", "aim 1; wait 1.2; frame lead_29_ads; lean -1; wait 1.2; frame lead_30_ads_leanL; lean 1; wait 1.4; "
            + "frame lead_31_ads_leanR; aim 0; wait 0.3; frame lead_32_hip_leanR; lean 0; wait 1; welcome 1; wait 0.5; "
            + "frame lead_33_welcome; welcome 0; wait 0.3"),
    ];

    /// <summary>Left out with "-lxreadyonly".</summary>
    static readonly string[] aimedPhases = ["ads", "adsFlick", "unads"];

    const int FilmRate = 30;

    static readonly (string Phase, string Script)[] flickScript =
    [
        ("fstill", "film 0.3"), ("fsmall", "look -25 0; film 0.4"), ("fpause", "look 0 0; film 0.3"),
        ("fflickL", "look -230 0; film 0.4"), ("fsettleL", "look 0 0; film 1.1"), ("fflickR", "look 160 0; film 0.3"),
        ("fsettleR", "look 0 0; film 1"), ("fup", "look 0 70; film 0.3"), ("fsettleU", "look 0 0; film 0.8"),
    ];

    /// <summary>What "-lxtune yaw=30,roll=0.4" sets.</summary>
    static readonly Dictionary<string, Action<float>> tunings = new()
    {
        ["yaw"] = static value => LXBodycam.LeadYaw = value, ["pitch"] = static value => LXBodycam.LeadPitch = value,
        ["follow"] = static value => LXBodycam.LeadFollow = value, ["damp"] = static value => LXBodycam.LeadDamp = value,
        ["dead"] = static value => LXBodycam.LeadDead = value, ["roll"] = static value => LXFpsFeel.LeadRoll = value,
        ["lv"] = static value => LXVaskView.LeadVisual = value, ["pivz"] = static value => LXVaskView.StockFromGrip = new(0, 0, value),
    };

    internal static void Tune(string? asked)
    {
        foreach (var pair in asked?.Split(',') ?? [])
        {
            if (pair.Split('=') is not [var key, var text] || !float.TryParse(text, CultureInfo.InvariantCulture, out var value)) continue;
            if (tunings.TryGetValue(key, out var set)) set(value);
            Log.Info($"[LX] réglage test {key} = {value}");
        }
    }

    public static IEnumerator LeadTest(Camera view)
    {
        Manual = true;
        ClearSky(0.25f);
        if (Poser is not { } soldier)
        {
            Log.Info("[LX] test visée : pas de soldat");
            yield break;
        }
        Armed("test visée", "ak74");
        yield return new Lead(view, soldier).Play(Switches.Has("-lxflick"), Switches.Has("-lxreadyonly"));
        Log.Info("[LX] test visée : fin");
        Manual = false;
    }

    sealed class Lead(Camera view, LXBrain soldier)
    {
        const string Header = "t,phase,freeYaw,freePitch,camYaw,gunRotZ,gunPosX,speed,arms,gunRx,gunRy,gunRz,gunX,gunY,gunZ,rigRy,rigRz,"
            + "lx,lz,rx,rz,ly,ry\n";

        readonly StringBuilder table = new(Header);
        readonly double began = Time.Now;
        string phase = "idle";

        /// <summary>Degrees that the weapon turns by a look of 1 for a second.</summary>
        float factor = 1;

        Camera? side;
        bool follows;
        int filmed;

        public IEnumerator Play(bool film, bool readyOnly)
        {
            var telling = Routines.Run(Tell());
            yield return Wait.Seconds(2);
            LXOverrides.Now.TestLookAt = soldier.Here + 40 * OpenWay(soldier.Here + 1.2f * Up, 40, 20) + 1.4f * Up;
            yield return Wait.Seconds(1);
            LXOverrides.Now.TestLookAt = null;
            yield return Wait.Seconds(1);
            yield return Calibrate();

            if (film) Tune(Switches.Text("-lxtune"));
            var rate = Time.LockedRate;
            if (film) Time.LockedRate = FilmRate;
            foreach (var (name, script) in film ? flickScript : leadScript)
            {
                if (readyOnly && aimedPhases.Contains(name)) continue;
                phase = name;
                foreach (var step in script.Split("; ")) yield return Act(step.Split(' '));
            }
            Time.LockedRate = rate;
            telling.Stop();
            if (side) side!.Node.Destroy();
            Try("test visée", () => File.WriteAllText(Path.Combine(dir!, "lead.csv"), table.ToString()));
        }

        float Heading => (view ? view.Node.Rotation.ToEuler().Y : 0) + LXBodycam.FreeYaw;

        IEnumerator Calibrate()
        {
            const float Look = 40;
            const float Seconds = 0.5f;
            phase = "calib";
            var from = Heading;
            LXOverrides.Now.TestLook = new(Look, 0);
            yield return Wait.Seconds(Seconds);
            LXOverrides.Now.TestLook = default;
            yield return Wait.Seconds(1.5);
            factor = MathF.Abs(Angles.Difference(from, Heading)) / (Look * Seconds);
            if (factor < 0.01f) factor = 1;
            Log.Info($"[LX] test visée : {factor:0.000} degré par unité");
            yield return Shot("lead_00_idle");
        }

        object? Act(string[] step)
        {
            float Number(int at) => float.Parse(step[at], CultureInfo.InvariantCulture);
            switch (step[0])
            {
                case "wait": return Wait.Seconds(Number(1));
                case "frame": return Shot(step[1]);
                case "side": return CamShot(side, step[1]);
                case "film": return Film(Number(1));
                case "look": LXOverrides.Now.TestLook = new Vector2(Number(1), Number(2)) / factor; break;
                case "move": LXOverrides.Now.TestMove = new(Number(1), Number(2)); break;
                case "aim": LXOverrides.Now.ForceAim = step[1] == "1"; break;
                case "lean": LXOverrides.Now.ForceLean = Number(1); break;
                case "stance": LXWeaponPose.LocalMode = (int)Number(1); break;
                case "reload": Try("test visée : rechargement", () => soldier.Body.Rifle!.BeginReload(Number(1))); break;
                case "follow":
                    follows = step[1] == "1";
                    side = side ? side : Tripod("lead test camera", view, view.Far, 50);
                    break;
                case "others": SeenByOthers(step[1] == "1"); break;
                case "welcome" when step[1] == "1": LXWelcome.Show(); break;
                case "welcome": LXWelcome.Close(); break;
                default: throw new ArgumentException($"the script says \"{step[0]}\"");
            }
            return Now;
        }

        /// <summary>The next step comes in the same frame.</summary>
        static IEnumerator Now => Array.Empty<object>().GetEnumerator();

        IEnumerator Film(float seconds)
        {
            for (var frames = (int)MathF.Round(seconds * FilmRate); frames > 0; frames--) yield return Shot($"flick_{filmed++:000}");
        }

        /// <summary>A line for each frame, and the camera beside his legs.</summary>
        IEnumerator Tell()
        {
            while (true)
            {
                // nobody shoots him before the script is over
                if (soldier && soldier.Alive) soldier.Wounds = null;
                if (follows && side && view && soldier && soldier.Body.Skeleton)
                {
                    var ahead = view.Node.Forward.Flat.Normalised;
                    var at = soldier.Here + 0.5f * Up;
                    var right = Vector3.Cross(Up, ahead);
                    var from = at + 3.4f * right + ahead + 0.1f * Up;
                    side!.Node.SetPose(from, Rotations.Look(at - from));
                }
                table.Append(Line()).Append('\n');
                yield return null;
            }
        }

        string Line()
        {
            static float Turn(float degrees) => Angles.Difference(0, degrees);
            var there = soldier && soldier.Body.Skeleton;
            var gun = LXVaskView.Now.DbgGun;
            var at = LXVaskView.Now.DbgGunPos;
            var rig = LXVaskView.Now.DbgRig;
            var speed = there ? soldier.Body.Skeleton.PelvisVelocity.Flat.Length() : 0;
            var line = $"{Time.Now - began:0.000},{phase},{LXBodycam.FreeYaw:0.00},{LXBodycam.FreePitch:0.00},"
                + $"{(view ? view.Node.Rotation.ToEuler().Y : 0):0.00},{Turn(LXFpsFeel.GunRot.ToEuler().Z):0.00},"
                + $"{LXFpsFeel.GunPos.X:0.0000},{speed:0.00},{(LXVaskView.Now.Active ? "K" : "-")},"
                + $"{Turn(gun.X):0.0},{Turn(gun.Y):0.0},{Turn(gun.Z):0.0},{at.X:0.000},{at.Y:0.000},{at.Z:0.000},"
                + $"{Turn(rig.Y):0.0},{Turn(rig.Z):0.0},";
            if (!there) return line + ",,,,,";
            var (left, right) = (soldier.Body.Skeleton.Feet[0].Node.Position, soldier.Body.Skeleton.Feet[1].Node.Position);
            return line + $"{left.X:0.000},{left.Z:0.000},{right.X:0.000},{right.Z:0.000},{left.Y:0.000},{right.Y:0.000}";
        }
    }
}
