using System.Runtime.CompilerServices;

namespace Lorvex;

/// <summary>
/// Who looks at him. Others see all of him. His player, looking out of his eyes, sees his chest, belt and legs, but neither the head
/// that he looks out of, nor his backpack, nor, with a weapon ready, the arms that are drawn for his eyes alone; his shadow stays
/// whole.
/// </summary>
public sealed partial class LXSkin
{
    enum View { Unknown, Hidden, Full, Own, OwnWithoutArms, OwnShadow }

    View shown;

    /// <summary>What is drawn in place of his pieces for his own eyes.</summary>
    readonly List<(SkinnedRenderer Piece, SkinnedRenderer Seen)> own = [];

    View Wanted()
    {
        if (!body.Pelvis.Node.ActiveInTree) return View.Hidden;
        if (LXOverrides.Now.ForceFull || LXEmote.OwnView || owner?.Brain is not { } soldier || LXBattle.Instance is not { } battle
            || LXPlaying.Now is not { OutOfHisEyes: true }) return View.Full;
        if (battle.OnFoot.Soldier != soldier) return HoldsEye() ? View.OwnShadow : View.Full;
        return LXPlaying.Is<LXRiding>() ? View.Own : battle.OnFoot.Eyes.Lying || LeansBeforeEye(soldier.Body) ? View.OwnShadow
            : LXVaskView.Now.Active && LXVaskView.Now.Brain == soldier ? View.OwnWithoutArms : View.Own;
    }

    /// <summary>Metres from his spine in which one would see his helmet from inside.</summary>
    const float Inside = 0.2f;

    /// <summary>The player runs through him.</summary>
    bool HoldsEye()
    {
        if (LXPlaying.Is<LXRiding>() || Camera.Main is not { } eye) return false;
        var hips = body.Pelvis.Node.Position;
        var spine = body.Head.Node.Position - hips;
        var away = eye.Node.Position - hips;
        var up = Math.Clamp(Vector3.Dot(away, spine) / spine.LengthSquared(), 0, 1);
        return Vector3.DistanceSquared(away, up * spine) < Inside * Inside;
    }

    /// <summary>Who throws puts his whole trunk into it: for a moment he would see his back.</summary>
    static bool LeansBeforeEye(LXSoldierBody body) => body is { Throw.On: true, Throw.Progress: > 0.55f and < 0.85f };

    void Show(View view)
    {
        if (shown == view) return;
        shown = view;
        foreach (var (_, part) in own) part.Node.Destroy();
        own.Clear();
        foreach (var piece in pieces)
        {
            if (!piece) continue;
            if (view == View.Hidden) piece.ForceOff(this);
            else piece.LetGo(this);
            piece.Shadows = view >= View.Own ? ShadowMode.Only : ShadowMode.On;
            if (view is not (View.Own or View.OwnWithoutArms) || !SeesHimself(piece)) continue;

            var cut = CutsOf(piece.Mesh!).Result;
            if ((view == View.Own ? cut.Headless : cut.Armless) is not { } mesh) continue;
            var seen = new Node("LX own " + piece.Name, piece.Node.Parent).Add(new SkinnedRenderer
            {
                Mesh = mesh,
                Bones = piece.Bones,
                Materials = piece.Materials,
                Overrides = piece.Overrides,
                Shadows = ShadowMode.Off,
            });
            own.Add((piece, seen));
        }
    }

    bool SeesHimself(SkinnedRenderer piece) => wardrobe.CoversOf(piece.Name) is < Covers.Head and not Covers.Back;

    // ---- without head and arms ----

    readonly record struct Cuts(Mesh? Headless, Mesh? Armless);

    // go with their mesh; other threads make them: a dozen at once would be felt
    static readonly ConditionalWeakTable<Mesh, Task<Cuts>> cuts = [];

    Task<Cuts> CutsOf(Mesh mesh) => cuts.GetOrAdd(mesh, static (mesh, joints) => Task.Run(() =>
        new Cuts(Cut(mesh, joints, arms: false), Cut(mesh, joints, arms: true))), wardrobe.Joints);

    /// <summary>For the few frames that it takes he sees nothing of himself.</summary>
    View Ready(View view)
    {
        if (shown == view || view is not (View.Own or View.OwnWithoutArms) || Pictures.DrawOnlyAsked) return view;
        var ready = true;
        foreach (var piece in pieces)
            if (piece && SeesHimself(piece))
                ready &= CutsOf(piece.Mesh!).IsCompleted;
        return ready ? view : View.OwnShadow;
    }

    /// <summary>Without triangles that follow the neck, the head or the arms by more than this.</summary>
    const float Follows = 0.4f;

    static Mesh? Cut(Mesh mesh, string[] joints, bool arms)
    {
        int[][] left = [.. mesh.Parts.Select(Left)];
        if (left.All(static part => part.Length == 0)) return null;
        var cut = mesh.Copy();
        cut.Name = "LX body FP";
        cut.Parts = left;
        cut.Rougher = null;
        cut.Changed();
        return LXDismember.IsCut(mesh) ? cut : (Mesh)cut.Keep();

        int[] Left(int[] part)
        {
            var left = new List<int>(part.Length);
            for (var i = 0; i < part.Length; i += 3)
                if (!Gone(part[i]) && !Gone(part[i + 1]) && !Gone(part[i + 2]))
                    left.AddRange([part[i], part[i + 1], part[i + 2]]);
            return [.. left];
        }

        bool Gone(int corner)
        {
            var weight = mesh.Weights[corner];
            var gone = 0f;
            for (var i = 0; i < 4; i++)
            {
                var (bone, share) = i switch { 0 => (weight.Bone0, weight.Weights.X), 1 => (weight.Bone1, weight.Weights.Y),
                    2 => (weight.Bone2, weight.Weights.Z), _ => (weight.Bone3, weight.Weights.W) };
                if (share > 0 && (joints[bone] is "Neck" or "Head"
                    || (arms && (joints[bone].EndsWith("Arm") || joints[bone].Contains("Hand"))))) gone += share;
            }
            return gone > Follows;
        }
    }
}
