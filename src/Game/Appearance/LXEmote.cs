namespace Lorvex;

/// <summary>
/// Signs that soldiers give one another with a free hand. Everybody sees them; whoever gives one has his weapon on his back
/// meanwhile, and takes it again when he walks on, shoots, or has waited long enough.
/// </summary>
public sealed partial class LXEmote : Component
{
    /// <summary>The numbers travel over the network.</summary>
    public enum Kind : byte { None, WeaponUp, Shaka, Peace, Finger, Smoke, Flag, Dig, Pilot, Phone }


    /// <summary>Seconds and metres after which a sign is over.</summary>
    const double Longest = 10;

    const float WalksOn = 1.2f;

    /// <param name="Swung">When he last thrust his shovel into the ground.</param>
    readonly record struct Running(Kind Kind, double Since, Vector3 From, double Swung = -10);

    static readonly Dictionary<LXBrain, Running> running = [];
    static readonly List<LXBrain> over = [];

    public static Kind Current(LXBrain? soldier) => soldier is not null && running.TryGetValue(soldier, out var now) ? now.Kind : Kind.None;

    /// <summary>His hands are busy: the weapon is on his back.</summary>
    public static bool Holstering(LXBrain? soldier) => Current(soldier) > Kind.WeaponUp;

    /// <summary>The player of this machine gives a sign, or ends it.</summary>
    public static void Play(Kind kind)
    {
        if (LXBattle.Instance?.Possessed is not { Alive: true } player || !player) return;
        Apply(player, kind);
        if (LXNet.Active) LXNet.Request(LXAsk.Emote, body => body.Write((byte)kind));
    }

    /// <summary>What was put away comes back by itself, as after a throw.</summary>
    public static void Apply(LXBrain? soldier, Kind kind)
    {
        if (!soldier) return;
        if (Current(soldier) == Kind.Dig) LXDig.Hold(soldier, null);
        running.Remove(soldier);
        if (kind == Kind.None) return;
        running[soldier] = new(kind, Time.Now, soldier.Here);
        if (Holstering(soldier) && soldier.Body.Rifle is { Held: true } weapon) weapon.Stow();
    }

    protected override void Frame()
    {
        foreach (var (soldier, now) in running)
            if (!soldier || !soldier.Alive
                || (now.Kind < Kind.Dig && (Time.Now - now.Since > Longest || Vector3.Distance(soldier.Here, now.From) > WalksOn)))
                over.Add(soldier);
        foreach (var soldier in over)
        {
            // a dead digger's shovel goes back to his back
            Apply(soldier, Kind.None);
            running.Remove(soldier);
        }
        over.Clear();

        var mine = Current(LXBattle.Instance?.Possessed);
        if (LXActions.Emotes.Pressed && !LXPc.MenuOpen()) Play(mine is >= Kind.Shaka and < Kind.Finger ? mine + 1 : Kind.Shaka);
        else if (mine is > Kind.None and < Kind.Dig && LXTouch.FireDown && !LXPhone.Open) Play(Kind.None);
    }

    // ---- over the network ----

    [LXRequest(LXAsk.Emote, LXHeard.Alive)]
    static void Serve(LXPlayer player, LXNet.PacketReader body)
    {
        var kind = (Kind)body.ReadByte();
        if (kind > Kind.Phone || LXNet.HostIdOf(player.Soldier) is not (> 0 and var id)) return;
        // who plays here sees his own already
        if (player.Conn != null) Apply(player.Soldier, kind);
        LXNet.Broadcast(LXTell.Emote, told =>
        {
            told.Write(id);
            told.Write((byte)kind);
        });
    }

    [LXMessage(LXTell.Emote)]
    static void Hear(LXNet.PacketReader body)
    {
        var (soldier, kind) = (LXNet.ClientBrain(body.ReadUInt16()), (Kind)body.ReadByte());
        if (soldier && soldier != LXNet.MySoldier) Apply(soldier, kind);
    }

    // ---- what one sees ----

    /// <summary>
    /// Where the right wrist is, seen from the shoulder: to the right, up, ahead; whether one
    /// sees the palm; the fingers that are held out.
    /// </summary>
    readonly record struct Sign(Vector3 Wrist, bool Palm, bool[] Held);

    static readonly Dictionary<Kind, Sign> signs = new()
    {
        [Kind.Shaka] = new(new(0.12f, 0.1f, 0.26f), Palm: false, [false, false, false, true]),
        [Kind.Peace] = new(new(0.1f, 0.14f, 0.24f), Palm: true, [true, true, false, false]),
        [Kind.Finger] = new(new(0.06f, 0.08f, 0.3f), Palm: false, [false, true, false, false]),
    };

    /// <summary>After his model has its pose for this frame.</summary>
    static void Pose(LXSkin skin)
    {
        if (Current(skin.Soldier) == Kind.Dig) PoseDigging(skin, skin.Soldier!);
        if (!signs.TryGetValue(Current(skin.Soldier), out var sign)) return;
        var (left, right) = (skin.Bone("LeftArm")!.Position, skin.Bone("RightArm")!.Position);
        var aside = (right - left).Flat.Normalised;
        var ahead = Vector3.Cross(aside, Vector3.UnitY);
        var wrist = right + aside * sign.Wrist.X + Vector3.UnitY * sign.Wrist.Y + ahead * sign.Wrist.Z;
        skin.RaiseHand(wrist, sign.Palm ? -aside : aside, aside - 2 * Vector3.UnitY, sign.Held);
    }

    protected override void Wake() => LXSkin.Posed += Pose;

    protected override void Destroyed() => LXSkin.Posed -= Pose;
}
