namespace Lorvex;

public sealed partial class LXBrain
{
    /// <summary>His wounds; none while he has never been hurt.</summary>
    [NotCopied] internal LXHealth.State? Wounds;
}

/// <summary>
/// Keeps the medical state of every soldier: blood and wounds in seven zones. Only where soldiers are simulated does it change;
/// clients have copies (LXHealth.Net.cs). This file is what there is to know and to ask.
/// </summary>
public sealed partial class LXHealth : Component
{
    public const int Head = 0;
    public const int Chest = 1;
    public const int Abdomen = 2;
    public const int LeftArm = 3;
    public const int RightArm = 4;
    public const int LeftLeg = 5;
    public const int RightLeg = 6;
    public const int Zones = 7;

    /// <summary>Texts for players: they are translated where they are shown.</summary>
    public static readonly string[] ZoneNames = ["Head", "Chest", "Abdomen", "Left Arm", "Right Arm", "Left Leg", "Right Leg"];

    /// <summary>No zone: nobody is treated.</summary>
    public const byte None = 255;

    /// <summary>The numbers travel over the network.</summary>
    public enum Item : byte { None, Bandage, Tourniquet, Syringe }

    // Blood that each wound of a zone loses a second; a zone has 100.
    const float LightRate = 40 / 60f;
    const float HeavyRate = 100 / 60f;

    public sealed class State
    {
        /// <summary>Percent left in each zone; nobody lives without any in one of them.</summary>
        public readonly float[] Blood = [100, 100, 100, 100, 100, 100, 100];

        /// <summary>Open wounds.</summary>
        public readonly byte[] Light = new byte[Zones], Heavy = new byte[Zones];

        /// <summary>Under a tourniquet nothing bleeds.</summary>
        public readonly bool[] Tq = new bool[Zones];

        /// <summary>Until then the syringe halves all bleeding.</summary>
        public double AdrenalineUntil;

        /// <summary>He lies and can't get up by himself.</summary>
        public bool Down;

        public double DownSince;

        /// <summary>Hits since he went down, and since he last stood up.</summary>
        public int DownHits, Hits;

        // what he is doing to whom, with what
        public byte TreatZone = None;
        public Item TreatItem;
        public double TreatEnd;
        public float TreatLen;
        public LXBrain? TreatTarget;

        public double LastHit = -10;
        public Vector3 HitFrom;
        public double LastGroan = -10;

        /// <summary>Who gets the credit if he bleeds to death.</summary>
        public LXBrain? LastBy;

        /// <summary>A client's copy of what his soldier carries.</summary>
        public int Bandages = 5, Tourniquets = 2, Syringes = 3;

        public bool Treating => TreatZone != None;

        public bool Bleeds(int zone) => !Tq[zone] && Light[zone] + Heavy[zone] > 0;

        /// <summary>Blood a second.</summary>
        public float Rate(int zone) => Tq[zone] ? 0 : Light[zone] * LightRate + Heavy[zone] * HeavyRate;

        /// <summary>A bit for each zone that bleeds.</summary>
        public int BleedMask
        {
            get
            {
                var mask = 0;
                for (var zone = 0; zone < Zones; zone++)
                    if (Bleeds(zone))
                        mask |= 1 << zone;
                return mask;
            }
        }

        public bool Wounded => BleedMask != 0;

        public int WoundCount
        {
            get
            {
                var count = 0;
                for (var zone = 0; zone < Zones; zone++)
                    if (Bleeds(zone))
                        count += Light[zone] + Heavy[zone];
                return count;
            }
        }

        public float MinBlood => MathF.Min(Blood.Min(), 100);
    }

    // ---- the body ----

    public static bool IsLimb(int zone) => zone > Abdomen;
    public static bool IsLeg(int zone) => zone > RightArm;

    public static int ZoneOf(LXBone? part)
    {
        if (!part) return Chest;
        if (part.Region <= LXBodyPart.Pelvis) return (int)part.Region;
        // arms and legs stand in the skeleton's list left side first
        var right = part.Index >= part.Owner.UpperArms[1].Index ? 1 : 0;
        return (part.IsLeg ? LeftLeg : LeftArm) + right;
    }

    /// <summary>The part that stands for a zone.</summary>
    public static LXBone? BoneOf(LXSkeleton? body, int zone) => !body ? null : zone switch
    {
        Head => body.Head,
        Chest => body.Chest,
        Abdomen => body.Pelvis,
        LeftArm or RightArm => body.Forearms[zone - LeftArm],
        _ => body.Shins[zone == LeftLeg ? 0 : 1],
    };

    // ---- what others ask ----

    public static State Of(LXBrain soldier) => soldier.Wounds ??= new State();

    /// <summary>None for whom was never hit.</summary>
    public static State? Peek(LXBrain? soldier) => soldier?.Wounds;

    /// <summary>The soldier whom this machine's player controls.</summary>
    public static LXBrain? Me => LXBattle.Instance?.OnFoot.Soldier;

    /// <summary>His state, as far as this machine knows.</summary>
    public static State Mine => !LXNet.IsClient && Me is { } me ? Of(me) : Now.Local;

    /// <summary>As much as this machine knows of his state: a client is told of his own soldier's.</summary>
    internal static State? Known(LXBrain? soldier) => soldier && soldier == Me ? Mine : Peek(soldier);

    public static bool IsDown(LXBrain? soldier)
    {
        if (soldier == null) return false;
        if (!LXNet.IsClient) return soldier.Wounds is { Down: true };
        var now = Now;
        return now.Others.TryGetValue(LXCopies.Soldiers.Numbers.Of(soldier), out var told) ? told.Down : soldier == Me && now.Local.Down;
    }

    /// <summary>A bit for each zone that bleeds.</summary>
    public static int BleedMaskOf(LXBrain? soldier)
    {
        if (soldier == null) return 0;
        if (!LXNet.IsClient) return soldier.Wounds?.BleedMask ?? 0;
        var now = Now;
        return soldier == Me ? now.Local.BleedMask : now.Others.GetValueOrDefault(LXCopies.Soldiers.Numbers.Of(soldier)).Bleed;
    }

    /// <summary>0..1: how much a zone hurts.</summary>
    public static float Hurt(LXBrain? soldier, int zone) =>
        Known(soldier) is { } state && zone is >= 0 and < Zones
            ? Math.Clamp((100 - state.Blood[zone]) / 40, state.Tq[zone] ? 0.8f : 0, 1) : 0;

    /// <summary>Somebody plays him, here or elsewhere.</summary>
    public static bool IsPlayer(LXBrain soldier) => soldier.PlayerControlled || LXNet.IsPlayerSoldier(soldier);

    /// <summary>One line for logs.</summary>
    public static string Describe(LXBrain? soldier)
    {
        if (soldier == null) return "-";
        var state = Of(soldier);
        var text = "";
        for (var zone = 0; zone < Zones; zone++)
            if (state.Light[zone] + state.Heavy[zone] > 0 || state.Blood[zone] < 99)
                text += $"{ZoneNames[zone]} {MathF.Round(state.Blood[zone])}% "
                    + $"{(state.Heavy[zone] > 0 ? "H" : "")}{(state.Tq[zone] ? "T" : "")}, ";
        return text + (state.Down ? "À TERRE" : "") + (soldier.Alive ? "" : " mort");
    }
}
