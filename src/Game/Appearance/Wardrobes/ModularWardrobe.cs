namespace Lorvex;

/// <summary>
/// Soldiers of whole garments: three shirts, three trousers, seven vests. Squads tell them apart by camouflage, and by tape wound around
/// them.
/// </summary>
public sealed class ModularWardrobe : LXWardrobe
{
    protected override string Preference => "lx.skin2";

    public override string People => "Lorvex/Soldier2/SK_Modular_Military";

    protected override string Called => "soldat modulaire";

    // ---- bones have other names in it ----

    /// <summary>By the names that all others use.</summary>
    public static readonly Dictionary<string, string> Bones = Named();

    static readonly Dictionary<string, string> ours = Bones.ToDictionary(static bone => bone.Value, static bone => bone.Key);

    static Dictionary<string, string> Named()
    {
        var names = new Dictionary<string, string>
        {
            ["Hips"] = "pelvis", ["Spine"] = "spine_01", ["Spine1"] = "spine_02", ["Spine2"] = "spine_03", ["Neck"] = "neck_01",
            ["Head"] = "head",
        };
        foreach (var side in (ReadOnlySpan<string>)["Left", "Right"])
        {
            var ending = side == "Left" ? "_l" : "_r";
            foreach (var (bone, name) in (ReadOnlySpan<(string, string)>)[("Shoulder", "clavicle"), ("Arm", "upperarm"),
                ("ForeArm", "lowerarm"), ("Hand", "hand"), ("UpLeg", "thigh"), ("Leg", "calf"), ("Foot", "foot"), ("ToeBase", "ball")])
                names[side + bone] = name + ending;
            foreach (var finger in (ReadOnlySpan<string>)["Index", "Middle", "Ring", "Pinky", "Thumb"])
                for (var joint = 1; joint < 4; joint++)
                    names[$"{side}Hand{finger}{joint}"] = $"{finger.ToLowerInvariant()}_0{joint}{ending}";
        }
        return names;
    }

    protected override string BoneOf(string name) => ours.GetValueOrDefault(name, name);

    // ---- clothes ----

    public override Attire AttireFor(in Uniform uniform) => new ModularAttire(uniform);

    protected override Attire Sample(int side, bool goggles) => new ModularAttire(side, goggles);

    public override Covers CoversOf(string piece) => piece.Contains("NVG") ? Covers.Goggles
        : piece.Contains("Helmet") ? Covers.Helmet
        : piece.Contains("Head") ? Covers.Head
        : piece.Contains("Backpack") ? Covers.Back
        : piece.Contains("Pants") ? Covers.Legs
        : piece.Contains("Boots") ? Covers.Feet
        : Covers.Trunk;
}
