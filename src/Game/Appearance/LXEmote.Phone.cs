namespace Lorvex;

/// <summary>A telephone before his face: he reads it, or takes a picture.</summary>
public sealed partial class LXEmote
{
    static readonly LXSkin.Fingers aroundPhone = new(32, 34, 36, 40, LXSkin.Thumb.Rests);

    /// <summary>From the shoulder to the wrist; the upper edge leans away from him. Metres.</summary>
    static readonly Vector3 phoneAt = new(-0.08f, -0.06f, 0.31f), phoneUp = new(-0.12f, 1, 0.25f);

    /// <summary>It takes the picture that this machine shows: it can't be in it.</summary>
    static bool IsLens(LXSkin skin) => LXPhone.Open && skin.Soldier == LXBattle.Instance?.OnFoot.Soldier;

    static void HoldPhone(LXSkin skin, Vector3 shoulder, Quaternion facing)
    {
        if (!IsLens(skin))
            skin.PutHand(1, shoulder + facing * phoneAt, facing * LXSkin.HandOf(1, phoneUp + new Vector3(-0.35f, 0, 0), -Vector3.UnitZ),
                facing * new Vector3(1, -2, -0.2f), aroundPhone);
    }

    static void ShowPhone(LXSkin skin, Act act, Quaternion facing)
    {
        if (IsLens(skin)) return;
        if (!act.Props)
        {
            act.Props = new Node("LX phone in hand");
            var phone = new Node("LX phone", act.Props);
            LXPhone.Model(phone);
            phone.LocalRotation = Quaternion.Identity;
        }
        // in his palm, its screen to his eyes
        var up = facing * phoneUp;
        act.Props!.SetPose(skin.HeldBy(1) + 0.03f * up.Normalised, Rotations.Look((facing * Vector3.UnitZ).OnPlane(up), up));
    }
}
