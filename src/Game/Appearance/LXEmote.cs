namespace Lorvex;

/// <summary>
/// What soldiers do with their hands besides fighting: signs, a cigarette, their flag; and what keeps both hands busy for longer, a
/// shovel, a drone, a telephone. Everybody sees it. Meanwhile the weapon is on the back, and comes back when he walks on, shoots, or
/// has waited long enough.
/// </summary>
public sealed partial class LXEmote : Component
{
    /// <summary>The numbers travel over the network.</summary>
    public enum Kind : byte { None, WeaponUp, Shaka, Peace, Finger, Smoke, Flag, Dig, Pilot, Phone }

    // Seconds and metres after which a gesture is over.
    public const float Duration = 10;
    const float WalksOn = 1.2f;

    /// <summary>What a soldier's hands are about, and on what way they are there.</summary>
    sealed class Act
    {
        /// <summary>None: his hands are on their way back.</summary>
        public Kind Kind;

        public double Since;
        public Vector3 StartPos;

        /// <summary>How his arms were turned when it began, and in the last frame.</summary>
        public Quaternion[]? Was, Now;

        /// <summary>What he holds: made when he is first seen with it.</summary>
        public Node? Props;

        /// <summary>When he last thrust his shovel into the ground.</summary>
        public double SwingAt = -10;

        /// <summary>From his upper hand toward its blade.</summary>
        public Vector3 Shaft;

        /// <summary>How his chest had the shovel that he is putting away.</summary>
        public (Vector3 At, Quaternion Turn)? PutsAway;

        /// <summary>The cigarette is.</summary>
        public bool AtMouth;

        /// <summary>0..1: how far his weapon is up.</summary>
        public float Raised;
    }

    sealed partial class Memory
    {
        public readonly Dictionary<LXBrain, Act> Acts = [];
        public readonly List<LXBrain> Over = [];
    }

    static Memory Now => Scenes.Own<Memory>();

    public static Kind Current(LXBrain? soldier) =>
        soldier is not null && Now.Acts.TryGetValue(soldier, out var act) ? act.Kind : Kind.None;

    /// <summary>His hands are busy: the weapon is on his back.</summary>
    public static bool Holstering(LXBrain? soldier) => Current(soldier) > Kind.WeaponUp;

    /// <summary>It goes on until somebody ends it; all others end by themselves.</summary>
    static bool Lasts(Kind kind) => kind is Kind.Dig or Kind.Pilot or Kind.Phone;

    /// <summary>The player of this machine begins it, or ends what he does.</summary>
    public static void Play(Kind kind)
    {
        if (LXBattle.Instance?.OnFoot.Soldier is not { Alive: true } player || !player) return;
        Apply(player, kind);
        if (LXNet.Active) LXNet.Request(LXAsk.Emote, body => body.Write((byte)kind));
    }

    /// <summary>The player of this machine gets another weapon into his hands: what he held there for a gesture is gone.</summary>
    public static void TakesArms()
    {
        if (Holstering(LXBattle.Instance?.OnFoot.Soldier)) Play(Kind.None);
    }

    /// <summary>What was put away comes back by itself, as after a throw.</summary>
    public static void Apply(LXBrain? soldier, Kind kind)
    {
        if (!soldier) return;
        var now = Now;
        if (!now.Acts.TryGetValue(soldier!, out var act))
        {
            if (kind == Kind.None) return;
            now.Acts[soldier!] = act = new();
        }
        var shovel = act.Kind == Kind.Dig && kind == Kind.None ? LXDig.Held(soldier!) : null;
        Drop(soldier!, act);
        act.PutsAway = shovel;
        act.Kind = kind;
        act.Since = Time.Now;
        act.StartPos = soldier!.Here;
        act.Was = act.Now;
        act.Now = null;
        act.AtMouth = false;
        act.SwingAt = -10;
        // where nobody looks, it stays in his hands, and he can shoot at once
        if (Holstering(soldier) && !Engine.Headless && soldier.Body.Rifle is { Held: true } weapon) weapon.Stow();
    }

    /// <summary>He no longer holds what he held for it.</summary>
    static void Drop(LXBrain soldier, Act act)
    {
        if ((act.Kind == Kind.Dig || act.PutsAway != null) && soldier) LXDig.Hold(soldier, null);
        if (act.Props) act.Props!.Destroy();
        act.Props = null;
    }

    protected override void Frame()
    {
        var now = Now;
        foreach (var (soldier, act) in now.Acts)
            if (!soldier || !soldier.Alive || (act.Kind == Kind.None ? Time.Now - act.Since > HandsTravel
                : !Lasts(act.Kind) && (Time.Now - act.Since > Duration || Vector3.Distance(soldier.Here, act.StartPos) > WalksOn)))
                now.Over.Add(soldier);
        foreach (var soldier in now.Over)
        {
            var ended = !soldier || !soldier.Alive || now.Acts[soldier].Kind == Kind.None;
            if (!ended) Apply(soldier, Kind.None);
            else if (now.Acts.Remove(soldier, out var act)) Drop(soldier, act);
        }
        now.Over.Clear();
        Relay();

        var player = LXBattle.Instance?.OnFoot.Soldier;
        var mine = Current(player);
        var shoots = mine != Kind.Dig && LXTouch.FireDown && !Picker.Open && !OnShot;
        var draws = LXActions.Primary.Pressed || LXActions.Sidearm.Pressed || LXActions.Launcher.Pressed;
        if (mine is not (Kind.None or Kind.Pilot) && (NeedsHands(player!) || (!LXPhone.Open && (shoots || draws)))) Play(Kind.None);
        ChoosePicker();
    }

    /// <summary>For a grenade, a wound or a comrade; or he lies, and has the use of neither.</summary>
    internal static bool NeedsHands(LXBrain player) =>
        player.Body.Throw.On || LXHealth.Mine is { Treating: true } or { Down: true } || LXHealth.Grip(player, out _);

    protected override void Wake() => LXSkin.Posed += Pose;

    protected override void Destroyed() => LXSkin.Posed -= Pose;
}
