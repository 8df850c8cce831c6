namespace Lorvex;

/// <summary>
/// Hands that do something of their own: a sign, a cigarette, a shovel. What they turn is put back before the model follows its body
/// again, so that nothing of a gesture stays.
/// </summary>
public sealed partial class LXSkin
{
    public LXBrain? Soldier => owner ? owner!.Brain : null;

    internal enum Thumb { Rests, Out, Across }

    /// <summary>Degrees that each joint of a finger is bent, from the index to the little one.</summary>
    internal readonly record struct Fingers(float Index, float Middle, float Ring, float Little, Thumb Thumb = Thumb.Across)
    {
        // Bent all the way, held out, around a shaft, and as they hang when nobody thinks of them.
        public const float Bent = 80;
        public const float Held = 3;
        public const float Shaft = 62;
        public const float Loose = 22;

        public static readonly Fingers Fist = new(Bent, Bent, Bent, Bent), AroundShaft = new(Shaft, Shaft, Shaft, Shaft),
            Relaxed = new(Loose, Loose + 4, Loose + 8, Loose + 10, Thumb.Rests);

        /// <summary>Degrees that the first two are apart.</summary>
        public float Spread { get; init; }

        public float this[int finger] => finger switch { 0 => Index, 1 => Middle, 2 => Ring, _ => Little };
    }

    /// <summary>Thumbs bend about this.</summary>
    static readonly Vector3 overPalm = new(0.59f, -0.32f, -0.74f);

    /// <summary>Of a right hand that hangs, palm inward: the three joints of its thumb.</summary>
    static readonly Quaternion[][] thumbTurns =
    [
        [Quaternion.Identity, Quaternion.Identity, Quaternion.Identity],
        [Rotations.Euler(-42, 0, 14), Rotations.Euler(-8, 0, 0), Rotations.Euler(-6, 0, 0)],
        [Rotations.Around(overPalm, 34) * Rotations.Euler(0, -48, 0), Rotations.Around(overPalm, 46), Rotations.Around(overPalm, 40)],
    ];

    static Quaternion Mirrored(Quaternion turn) => new(turn.X, -turn.Y, -turn.Z, turn.W);

    /// <summary>Left and right: the three joints of a thumb.</summary>
    readonly Node[][] thumbs = new Node[2][];

    internal void Bend(int side, Fingers bent)
    {
        for (var joint = 0; joint < fingers[side].Length; joint++) fingers[side][joint].LocalRotation = Finger(side, bent[joint / 3]);
        if (bent.Spread > 0)
            for (var finger = 0; finger < 2; finger++)
                fingers[side][3 * finger].LocalRotation =
                    Rotations.Euler((finger - 0.6f) * bent.Spread, 0, 0) * fingers[side][3 * finger].LocalRotation;
        for (var joint = 0; joint < 3; joint++)
        {
            var turn = thumbTurns[(int)bent.Thumb][joint];
            thumbs[side][joint].LocalRotation = side == 1 ? turn : Mirrored(turn);
        }
    }

    /// <summary>How a hand is turned whose fingers would point there, and whose palm faces there.</summary>
    internal static Quaternion HandOf(int side, Vector3 way, Vector3 palm) =>
        Hand(way.Normalised, side == 1 ? Vector3.Cross(palm, way) : Vector3.Cross(way, palm));

    /// <summary>Brings a hand there.</summary>
    /// <param name="elbow">Where the elbow shall hang.</param>
    internal void PutHand(int side, Vector3 wrist, Quaternion turn, Vector3 elbow, Fingers bent)
    {
        Reach(arms[side], wrist, turn, elbow);
        Bend(side, bent);
    }

    /// <summary>It closes around something, the thumb along a shaft.</summary>
    internal void Grasp(int side, Vector3 held, Vector3 way, Vector3 thumb, Vector3 elbow)
    {
        var turn = Hand(way, thumb);
        PutHand(side, WristOf(side, held, turn), turn, elbow, Fingers.AroundShaft);
    }

    /// <summary>So much further, turned as it is.</summary>
    internal void MoveHand(int side, Vector3 by, Vector3 elbow)
    {
        var hand = arms[side][2];
        Reach(arms[side], hand.Position + by, hand.Rotation, elbow);
    }

    /// <summary>The middle of what a closed hand holds, as its wrist sees it.</summary>
    static Vector3 InPalm(int side) => new(side == 0 ? Thickness : -Thickness, -Palm, 0);

    /// <summary>The wrist of a hand that holds something there.</summary>
    internal static Vector3 WristOf(int side, Vector3 held, Quaternion hand) => held - hand * InPalm(side);

    internal Vector3 HeldBy(int side) => arms[side][2].PointToWorld(InPalm(side));

    // ---- a weapon in one hand ----

    /// <summary>From the wrist to the grip, as the hand sees it.</summary>
    static readonly Vector3 gripInHand = InPalm(1);

    /// <summary>Brings the right hand there as it would hold a weapon that is turned like this.</summary>
    internal void HoldUp(Vector3 wrist, Quaternion weapon, Vector3 elbow) =>
        PutHand(1, wrist, weapon * onGrip, elbow, new(Fist, Fist, Fist, Fist));

    /// <summary>Where a weapon is that the right hand holds by its grip.</summary>
    internal (Vector3 At, Quaternion Turn) InHand()
    {
        var hand = arms[1][2];
        var turn = hand.Rotation * onGrip.Inverted;
        return (hand.PointToWorld(gripInHand) - turn * belowBore, turn);
    }

    // ---- nothing of it stays ----

    /// <summary>Both arms from the collar bone to the last joints of the fingers, each after what it hangs on.</summary>
    Node[] gesturing = [];

    Quaternion[] kept = [];
    bool gestures;

    /// <summary>How many joints a gesture may turn.</summary>
    internal int Gesturing => gesturing.Length;

    /// <summary>From now on, until the next frame, gestures may turn the arms.</summary>
    internal void KeepArms()
    {
        if (gestures) return;
        ReadArms(kept);
        gestures = true;
    }

    void RestoreArms()
    {
        if (!gestures) return;
        for (var i = 0; i < kept.Length; i++) gesturing[i].LocalRotation = kept[i];
        gestures = false;
    }

    internal void ReadArms(Quaternion[] turns)
    {
        for (var i = 0; i < turns.Length; i++) turns[i] = gesturing[i].LocalRotation;
    }

    /// <summary>On the way here from another gesture, or from none.</summary>
    internal void ComeFrom(Quaternion[] turns, float share)
    {
        for (var i = 0; i < turns.Length; i++)
            gesturing[i].LocalRotation = Rotations.Slerp(turns[i], gesturing[i].LocalRotation, share);
    }

    // ---- moves that were made beforehand ----

    Rig? rig;

    internal Rig Rig => rig ??= new(Node);
}
