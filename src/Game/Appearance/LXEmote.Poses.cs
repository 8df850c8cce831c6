namespace Lorvex;

/// <summary>How it looks, laid onto his model after that has followed his body. Nothing of it reaches the body.</summary>
public sealed partial class LXEmote
{
    /// <summary>Seconds that hands take to a gesture, from one to the next, and back.</summary>
    const float HandsTravel = 0.4f;

    /// <summary>The last or first part of it, in which the other hand takes the weapon.</summary>
    const float HandLetsGo = 0.12f;

    /// <summary>A right hand that shows something, seen by somebody who looks ahead: to the right, up, ahead.</summary>
    /// <param name="Wrist">From the shoulder, in metres.</param>
    /// <param name="Way">Where held-out fingers point.</param>
    /// <param name="Shakes">Degrees that the hand turns to and fro.</param>
    readonly record struct Sign(Vector3 Wrist, Vector3 Way, Vector3 Palm, LXSkin.Fingers Fingers, float Shakes = 0);

    const float Bent = LXSkin.Fingers.Bent;
    const float Held = LXSkin.Fingers.Held;

    static readonly Dictionary<Kind, Sign> signs = new()
    {
        [Kind.Shaka] = new(new(0.15f, 0.04f, 0.30f), new(0.3f, 1, 0), -Vector3.UnitZ, new(Bent, Bent, Bent, Held, LXSkin.Thumb.Out), 16),
        [Kind.Peace] = new(new(0.11f, 0.12f, 0.26f), new(0.06f, 1, 0.05f), Vector3.UnitZ, new(Held, Held, Bent, Bent) { Spread = 11 }, 3),
        [Kind.Finger] = new(new(0.05f, 0.05f, 0.33f), Vector3.UnitY, -Vector3.UnitZ, new(Bent, Held, Bent, Bent), 2),
    };

    internal static void Pose(LXSkin skin)
    {
        if (skin.Soldier is not { } soldier || !Now.Acts.TryGetValue(soldier, out var act)) return;
        skin.KeepArms();
        if (act.Was?.Length != skin.Gesturing) skin.ReadArms(act.Was = new Quaternion[skin.Gesturing]);

        var (left, right) = (skin.Bone("LeftArm")!.Position, skin.Bone("RightArm")!.Position);
        var facing = Rotations.Look(Vector3.Cross((right - left).Flat, Vector3.UnitY));
        var since = (float)(Time.Now - act.Since);
        switch (act.Kind)
        {
            case Kind.Smoke: HoldCigarette(skin, facing, since); break;
            case Kind.Flag: LXAnimPose.Apply(skin, LXAnimPose.Carrying, since); CloseFists(skin); break;
            case Kind.Dig: Shovel(skin, soldier, act, right, facing, since); break;
            case Kind.Pilot: HoldController(skin, left, right, facing); break;
            case var kind when signs.TryGetValue(kind, out var sign): Show(skin, sign, right, facing, since); break;
            case not (Kind.None or Kind.Phone): LiftWeapon(skin, right, facing, since); break;
        }
        skin.ComeFrom(act.Was, Smooth.Step(since / HandsTravel));
        skin.ReadArms(act.Now ??= new Quaternion[skin.Gesturing]);

        // what he holds lies in his hands, wherever they are by now
        var raised = act.Kind == Kind.WeaponUp ? 1 : since < HandsTravel - HandLetsGo ? act.Raised : 0;
        act.Raised = Smooth.Toward(act.Raised, raised, Time.Delta / HandLetsGo);
        if (act.Raised > 0) CarryUp(skin, soldier, act);
        if (act.Kind == Kind.Smoke) Smoke(skin, act, facing);
        else if (act.Kind == Kind.Flag) HoldFlag(skin, soldier, act, facing, since);
        else if (act.Kind == Kind.Dig) HoldShovel(skin, soldier, act, since);
        else if (act.PutsAway is { } from) LXDig.PutBack(soldier, from, Smooth.Step(since / HandsTravel));
    }

    static void Show(LXSkin skin, in Sign sign, Vector3 shoulder, Quaternion facing, float since)
    {
        // with a pause now and then
        var shake = sign.Shakes * MathF.Sin(since * 11) * Smooth.Step(1.6f * MathF.Sin(since * 1.7f) + 0.6f);
        var turned = facing * Rotations.Around(sign.Way, shake);
        var wrist = sign.Wrist + 0.004f * MathF.Sin(since * 1.5f) * Vector3.UnitY;
        skin.PutHand(1, shoulder + facing * wrist, turned * LXSkin.HandOf(1, sign.Way, sign.Palm), facing * new Vector3(1, -2, -0.2f),
            sign.Fingers);
    }

    static void CloseFists(LXSkin skin)
    {
        for (var side = 0; side < 2; side++) skin.Bend(side, LXSkin.Fingers.Fist);
    }

    // ---- the weapon over his head ----

    static void LiftWeapon(LXSkin skin, Vector3 shoulder, Quaternion facing, float since)
    {
        // up, and up again
        var pump = 0.07f * MathF.Max(0, MathF.Sin(since * 6.5f)) * Smooth.Step(1.5f * MathF.Sin(since * 1.1f + 0.2f));
        var weapon = facing * Rotations.Euler(-84, 0, -6);
        skin.HoldUp(shoulder + facing * new Vector3(0.07f, 0.49f + pump, 0.09f), weapon, facing * new Vector3(1, -0.4f, 0.3f));
        skin.PutHand(0, skin.Bone("LeftArm")!.Position + facing * new Vector3(-0.13f, -0.57f, 0.07f),
            facing * LXSkin.HandOf(0, new(0.1f, -1, 0.15f), new(1, 0, -0.3f)), facing * new Vector3(-0.4f, 0, -1),
            LXSkin.Fingers.Relaxed);
    }

    /// <summary>Raised by who has no weapon.</summary>
    const string Borrowed = "ak74";

    /// <summary>One sees it in the hand that is up, and on its way there and back.</summary>
    static void CarryUp(LXSkin skin, LXBrain soldier, Act act)
    {
        var (at, turn) = skin.InHand();
        var rifle = soldier.Body.Rifle;
        if (rifle is { Held: true } && rifle)
            rifle.ShowAt(Vector3.Lerp(rifle.Node.Position, at, act.Raised), Rotations.Slerp(rifle.Node.Rotation, turn, act.Raised));
        else if (act.Kind == Kind.WeaponUp && !(rifle && rifle!.Stowed))
        {
            if (!act.Props) LXWeaponModel.Build(act.Props = new Node("LX raised rifle"), LXWeaponList.Get(Borrowed)?.Kit);
            act.Props!.SetPose(at, turn);
        }
    }

    // ---- a drone's controls ----

    static void HoldController(LXSkin skin, Vector3 left, Vector3 right, Quaternion facing)
    {
        const float Apart = 0.13f;
        var at = (left + right) / 2 + facing * new Vector3(0, -0.3f, 0.3f);
        for (var side = 0; side < 2; side++)
        {
            var s = side == 0 ? -1 : 1;
            skin.PutHand(side, at + facing * new Vector3(Apart * s, -0.03f, -0.07f),
                facing * LXSkin.HandOf(side, new(-0.3f * s, 0.25f, 1), new(-s, 0.2f, -0.2f)), facing * new Vector3(0.6f * s, -1, -0.2f),
                new(38, 48, 52, 55));
        }
    }
}
