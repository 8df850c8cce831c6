namespace Lorvex;

/// <summary>
/// The standing body in rest: arms hanging, legs straight, soles at height 0. Everything that has a body is made to this
/// measure: the physical parts, the skins, the moves. Metres and kilograms; sx is -1 for left, 1 for right.
/// </summary>
public static class LXBodyPlan
{
    // joints, heights above the soles
    public const float Ankle = 0.10f;
    public const float Knee = 0.51f;
    public const float Hip = 0.92f;
    public const float Waist = 1.10f;
    public const float Neck = 1.5f;
    public const float Shoulder = 1.45f;
    public const float Elbow = 1.12f;
    public const float Wrist = 0.84f;

    // joints, off the middle
    public const float HipSide = 0.10f;
    public const float ShoulderSide = 0.22f;
    public const float ArmSide = 0.25f;

    public const float NeckRadius = 0.06f;
    public const float NeckHeight = 0.16f;

    public const float ThighLength = Hip - Knee;
    public const float ShinLength = Knee - Ankle;

    public const float PelvisMass = 14;
    public const float ChestMass = 23;
    public const float HeadMass = 5.5f;
    public const float UpperArmMass = 2.3f;
    public const float ForearmMass = 1.4f;
    public const float HandMass = 0.55f;
    public const float ThighMass = 7.8f;
    public const float ShinMass = 3.5f;
    public const float FootMass = 1.1f;

    // the parts: width, height, depth
    public static readonly Vector3 PelvisSize = new(0.34f, 0.22f, 0.23f);
    public static readonly Vector3 ChestSize = new(0.4f, 0.36f, 0.25f);
    public static readonly Vector3 HeadSize = new(0.22f, 0.28f, 0.22f);
    public static readonly Vector3 UpperArmSize = new(0.13f, 0.38f, 0.13f);
    public static readonly Vector3 ForearmSize = new(0.11f, 0.32f, 0.11f);
    public static readonly Vector3 HandSize = new(0.085f, 0.17f, 0.05f);
    public static readonly Vector3 ThighSize = new(0.17f, 0.52f, 0.17f);
    public static readonly Vector3 ShinSize = new(0.12f, 0.47f, 0.12f);
    public static readonly Vector3 FootSize = new(0.11f, 0.1f, 0.27f);

    // and their centres
    public static readonly Vector3 PelvisAt = new(0, 1.0f, 0);
    public static readonly Vector3 ChestAt = new(0, 1.29f, 0);
    public static readonly Vector3 HeadAt = new(0, 1.68f, 0);
    public static Vector3 UpperArmAt(float sx) => new(0.25f * sx, 1.29f, 0);
    public static Vector3 ForearmAt(float sx) => new(0.25f * sx, 0.98f, 0);
    public static Vector3 WristAt(float sx) => new(ArmSide * sx, Wrist, 0);
    public static Vector3 HandAt(float sx) => new(0.25f * sx, 0.76f, 0.01f);
    public static Vector3 ThighAt(float sx) => new(0.1f * sx, 0.715f, 0);
    public static Vector3 ShinAt(float sx) => new(0.1f * sx, 0.31f, 0);
    public static Vector3 FootAt(float sx) => new(0.1f * sx, 0.055f, 0.05f);

    // a shoe, seen from the ankle: the edge of the heel, and the joint of the toes, on the line through the foot's centre
    public static readonly Vector3 HeelFromAnkle = new(0, -Ankle, -0.07f);
    public static readonly Vector3 ToesFromAnkle = (FootAt(0) - new Vector3(0, Ankle, 0)) * 1.7f;

    /// <summary>The neck is no part of its own: a capsule on the chest, in the chest's frame.</summary>
    public static readonly Vector3 NeckLocal = new(0, 0.23f, 0);
}
