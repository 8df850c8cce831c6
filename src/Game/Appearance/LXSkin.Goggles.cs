namespace Lorvex;

/// <summary>Night-vision goggles are folded up on the helmet; the player who looks through his own has them before his eyes.</summary>
public sealed partial class LXSkin
{
    // Degrees, and about what: as the standing skeleton has it.
    const float Folds = 62;
    static readonly Vector3 hinge = new(0, 1.772f, 0.079f);

    bool lowered;

    public static void LowerGoggles(LXBrain soldier, bool down)
    {
        if (Of(soldier.Body.Skeleton) is not { } skin || skin.lowered == down) return;
        // who looks through them wears them, whatever he said before
        if (down) soldier.Goggles = true;
        skin.lowered = down;
        skin.FoldGoggles(down);
    }

    /// <summary>They hang on a joint of their own before his head, or on the head itself like all that he wears there.</summary>
    void FoldGoggles(bool down)
    {
        var head = bones["Head"];
        var joint = head.Child("LX goggles");
        if (down && joint == null)
        {
            var (at, turn) = (hinge - headAtRest, Rotations.Euler(Folds, 0, 0));
            joint = new Node("LX goggles", head);
            joint.SetLocalPose(at - turn * at, turn);
        }
        foreach (var piece in pieces)
            if (piece && wardrobe.CoversOf(piece.Name) == Covers.Goggles)
                piece.Bones = [.. piece.Bones.Select(bone => bone != head && bone != joint ? bone : down ? joint! : head)];
    }
}
