using System.Collections;

namespace Lorvex;

/// <summary>
/// All moves of soldiers, baked once for the fifteen parts of their bodies: clips of one gait share a phase, so that any of
/// them can be mixed. What walks on the spot here knows how fast it would go.
/// </summary>
public static partial class LXMoveLib
{
    public const int Bones = 15;

    // Parts as moves number them; of a pair this is the left one, and the right one comes next.
    public const int Pelvis = 0;
    public const int Chest = 1;
    public const int Head = 2;
    public const int UpperArm = 3;
    public const int Forearm = 5;
    public const int Hand = 7;
    public const int Thigh = 9;
    public const int Shin = 11;
    public const int Foot = 13;

    /// <summary>Clockwise from ahead, 45 degrees apart.</summary>
    public static readonly string[] Dirs =
        ["forward", "forward_right", "right", "backward_right", "backward", "backward_left", "left", "forward_left"];

    public static Clip? Idle { get; private set; }
    public static Clip? IdleAim { get; private set; }
    public static Clip? IdleCrouch { get; private set; }
    public static Clip? IdleCrouchAim { get; private set; }
    public static Clip? JumpLoop { get; private set; }

    /// <summary>Eight directions each; a missing clip is none, a missing gait too.</summary>
    public static Clip?[]? Walk { get; private set; }

    public static Clip?[]? Run { get; private set; }
    public static Clip?[]? Sprint { get; private set; }
    public static Clip?[]? Crouch { get; private set; }

    public static bool Ready { get; private set; }

    static bool tried;

    /// <summary>The first battle reads all moves behind its loading cover.</summary>
    public static void Boot()
    {
        Scenes.Loaded -= Begin;
        Scenes.Loaded += Begin;
    }

    static void Begin(string scene)
    {
        if (!tried && scene is (LXScenes.BattleScene or LXScenes.EasternScene)) Scenes.Work("moves", Read());
    }

    static IEnumerator Read()
    {
        yield return Wait.Work(static () => Load());
    }

    /// <summary>Everything on the first call, later ones only answer.</summary>
    public static bool Load()
    {
        if (tried) return Ready;
        tried = true;
        if (Resources.Get<Model>("Lorvex/Move/ybot") is not { } model)
        {
            Log.Warn("[LX] déplacement animé : squelette ybot introuvable");
            return false;
        }
        try
        {
            var rig = new Baking(model);
            var names = new List<string> { "idle", "idle_aiming", "idle_crouching", "idle_crouching_aiming", "jump_loop" };
            foreach (var gait in (ReadOnlySpan<string>)["walk", "run", "sprint", "walk_crouching"])
                foreach (var direction in Dirs)
                    names.Add($"{gait}_{direction}");

            var clips = new Clip?[names.Count];
            Parallel.For(0, clips.Length, i => clips[i] = rig.Bake(names[i]));
            Idle = clips[0];
            IdleAim = clips[1] ?? clips[0];
            IdleCrouch = clips[2] ?? clips[0];
            IdleCrouchAim = clips[3] ?? clips[2] ?? clips[0];
            JumpLoop = clips[4];
            Walk = Gait(5);
            Run = Gait(13);
            Sprint = Gait(21);
            Crouch = Gait(29);
            Ready = Idle != null && Walk?[0] != null;
            Log.Info($"[LX] déplacement animé {(Ready ? "prêt" : "INCOMPLET")} : marche {Speeds(Walk)} m/s, course {Speeds(Run)}, "
                + $"sprint {Speeds(Sprint)}, accroupi {Speeds(Crouch)}{(Idle == null ? "" : $", repos {Idle.Length:0.0} s")}");

            Clip?[]? Gait(int first) => clips[first..(first + 8)] is var gait && gait.Any(clip => clip != null) ? gait : null;
        }
        catch (Exception error)
        {
            Log.Warn($"[LX] déplacement animé : {error.Message}");
        }
        return Ready;

        static string Speeds(Clip?[]? gait) => gait == null ? "-"
            : string.Join('/', gait.Select(clip => clip?.Speed.ToString("0.00") ?? "?"));
    }

    /// <summary>Where a part's own length points at rest.</summary>
    public static Vector3 OurSegment(int part)
    {
        var sx = part % 2 == 1 ? -1 : 1;
        return part switch
        {
            < UpperArm => Vector3.UnitY,
            < Forearm => new Vector3((LXBodyPlan.ArmSide - LXBodyPlan.ShoulderSide) * sx,
                LXBodyPlan.Elbow - LXBodyPlan.Shoulder, 0).Normalised,
            >= Foot => (LXBodyPlan.FootAt(sx) - new Vector3(LXBodyPlan.HipSide * sx, LXBodyPlan.Ankle, 0)).Normalised,
            _ => -Vector3.UnitY,
        };
    }

    /// <summary>One move, thirty samples a second.</summary>
    public sealed class Clip
    {
        public string Name = "";
        public float Length;
        public int Frames;

        /// <summary>Frame by frame, fifteen parts each: how the part is turned, seen by somebody who looks ahead.</summary>
        public Quaternion[] Rot = [];

        /// <summary>The middle of the hip joints above the point on the ground.</summary>
        public Vector3[] Hip = [];

        /// <summary>Left and right foot.</summary>
        public Tread[] Treads = [];

        /// <summary>How fast it would go if it weren't on the spot.</summary>
        public Vector3 Velocity;

        /// <summary>Phase at which the left foot stands, so that gaits can be mixed in step.</summary>
        public float Offset;

        public float Speed => Velocity.Flat.Length();

        /// <summary>Where between two frames a phase lies. All moves begin again after 1.</summary>
        public (int From, int To, float Between) At(float phase)
        {
            var place = Math.Clamp(phase - MathF.Floor(phase), 0, 1) * (Frames - 1);
            var from = Math.Min((int)place, Frames - 1);
            return (from, Math.Min(from + 1, Frames - 1), place - from);
        }

        public Quaternion Sample(in (int From, int To, float Between) at, int part) =>
            Quaternion.Lerp(Rot[at.From * Bones + part], Rot[at.To * Bones + part], at.Between);

        public Vector3 HipAt(in (int From, int To, float Between) at) => Vector3.Lerp(Hip[at.From], Hip[at.To], at.Between);
    }
}
