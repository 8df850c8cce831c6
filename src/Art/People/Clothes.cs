/*
 * Sets out a table, looked up by name, of the pieces a soldier is dressed from, skin and gear
 * included. A row has either a Form, a distance function that is negative inside and is looked at
 * within a box, or a Solid, a function that returns a ready Shape. The rows hold delegates, so
 * filling the table builds no shape; that waits until a delegate is called. Hidden tests mark what
 * other pieces cover, and Like names a related row. Static fields are set from top to bottom, so
 * boxes must stand above the arrays, and the arrays above the dictionary.
 */
using static Lorvex.Art.Headgear;

namespace Lorvex.Art;

/// <summary>
/// Everything that soldiers wear, piece by piece. New clothes are a row here, and a form if nothing like them is there yet.
/// </summary>
static class Clothes
{
    // where to look for them
    static readonly Bounds torso = new(new(-0.62f, 0.84f, -0.20f), new(0.62f, 1.58f, 0.26f)),
        trunk = new(new(-0.34f, 1.02f, -0.22f), new(0.34f, 1.58f, 0.24f));
    /// <summary>
    /// Trousers mirror themselves through |X|, so their box spans both legs. Knee pad and boot are
    /// formed on the right leg alone, so their boxes stay at X &gt; 0 and their rows say Twin. The
    /// foot box starts 1 cm under the ground to take in the whole sole.
    /// </summary>
    static readonly Bounds legs = new(new(-0.35f, 0.12f, -0.20f), new(0.35f, 1.06f, 0.20f)),
        knee = new(new(0.04f, 0.38f, 0), new(0.28f, 0.64f, 0.20f)), foot = new(new(0.08f, -0.01f, -0.12f), new(0.30f, 0.26f, 0.22f));
    /// <summary>
    /// The narrower boxes also shape the result: "eyes" uses the same Flesh.Head form as "head",
    /// but looks in a band 1.735 - 1.682 = 0.053 m high. The ear box covers one side, for pieces
    /// marked Twin.
    /// </summary>
    static readonly Bounds head = new(new(-0.14f, 1.46f, -0.15f), new(0.14f, 1.87f, 0.20f)),
        face = new(new(-0.10f, 1.58f, 0.0f), new(0.10f, 1.78f, 0.15f)), eyes = new(new(-0.08f, 1.682f, 0.04f), new(0.08f, 1.735f, 0.15f)),
        ear = new(new(0.07f, 1.62f, -0.05f), new(0.14f, 1.78f, 0.06f));
    /// <summary>
    /// Taken from the joints, so these boxes follow the figure if its arms are posed differently.
    /// Joints lie inside the flesh, hence the room around them. The shoulder has a single joint and
    /// needs more: the pauldron's outline reaches 0.035 + 0.100 = 0.135 m outward and 0.035 + 0.105
    /// = 0.140 m down from it, within 0.16.
    /// </summary>
    static readonly Bounds hand = Around(0.06f, "RightHand", "RightHandPinky4", "RightHandThumb4", "RightHandMiddle4", "RightHandIndex4"),
        forearm = Around(0.06f, "RightForeArm", "RightHand"), shoulder = Around(0.16f, "RightArm");

    /// <summary>
    /// The smallest box around the named joints, widened by room in metres. The names must be ones
    /// that Figure.At knows.
    /// </summary>
    static Bounds Around(float room, params string[] joints)
    {
        // Starting from a box of zeros instead would stretch the result to the origin.
        var bounds = Bounds.None;
        foreach (var joint in joints) bounds.Add(Figure.At(joint));
        return bounds.Grown(room);
    }

    /// <summary>
    /// A tucked shirt loses what lies below 0.985 m, while trousers are looked for up to 1.06, so
    /// the two overlap at the waist. Jackets hang outside and have no such test: their hem waves
    /// around 0.875 by 0.01, so it ends above the torso box's floor at 0.84. A row with Like has
    /// the same second argument and the same pattern as the row it names; keep that when adding
    /// one.
    /// </summary>
    static readonly Piece[] uniforms =
    [
        new("shirt", "shirt", Patterns.Shirt) { Form = p => Cloth.Shirt(p, tucked: true), Within = torso, Hidden = InTrousers,
            Limbs = true, Triangles = 1640 },
        new("rolled", "shirt", Patterns.Shirt) { Form = p => Cloth.Shirt(p, tucked: true, rolled: true), Within = torso,
            Hidden = InTrousers, Limbs = true, Triangles = 1700, Like = "shirt" },
        new("jacket", "jacket", Patterns.Shirt) { Form = p => Cloth.Shirt(p, tucked: false), Within = torso,
            Limbs = true, Triangles = 1900 },
        new("rolledjacket", "jacket", Patterns.Shirt) { Form = p => Cloth.Shirt(p, tucked: false, rolled: true), Within = torso,
            Limbs = true, Triangles = 1850, Like = "jacket" },
        new("undershirt", "undershirt", Patterns.Head) { Form = Cloth.Undershirt, Within = torso, Grain = 0.0038f, Triangles = 180 },
        new("trousers", "trousers", Patterns.Trousers) { Form = p => Cloth.Trousers(p), Within = legs, Limbs = true, Triangles = 1900 },
        new("inboots", "trousers", Patterns.Trousers) { Form = p => Cloth.Trousers(p, inBoots: true), Within = legs, Limbs = true,
            Triangles = 1800, Like = "trousers" },
        new("kneepads", "trousers", Unrolls.Parcel) { Form = Cloth.KneePad, Within = knee, Grain = 0.0045f, Triangles = 130,
            Crease = 60, Twin = true },
        new("boots", "trousers", Patterns.Boot) { Form = Cloth.Boot, Within = foot, Grain = 0.0038f, Limbs = true, Triangles = 480,
            Crease = 60, Twin = true, Room = 0.9f },
        new("gloves", "gloves", Patterns.Hand) { Form = Flesh.Glove, Within = hand, Grain = 0.0030f, Limbs = true, Fingers = true,
            Triangles = 640, Twin = true },
        new("knuckles", "gloves", Unrolls.Parcel) { Form = Flesh.Knuckles, Within = hand, Grain = 0.0022f,
            Hidden = p => Flesh.Hand(p, 0.001f) < 0, Triangles = 70, Crease = 60, Twin = true },
    ];

    /// <summary>
    /// The partial faces are cut from the same head form as the whole one, so they match it. Each
    /// drops the skin more than Beyond past the edge of its mask: at 0.003 a point stays, at 0.004
    /// it goes. That strip keeps a gap from showing at the edge. Change a Free value here together
    /// with the mask it is worn with.
    /// </summary>
    static readonly Piece[] people =
    [
        new("hands", "arms", Patterns.Hand) { Form = p => Flesh.Hand(p, 0), Within = hand, Grain = 0.0030f, Limbs = true, Fingers = true,
            Triangles = 720, Twin = true },
        new("forearms", "body", Patterns.Forearm) { Form = Flesh.Forearm, Within = forearm, Grain = 0.0036f, Limbs = true,
            Triangles = 330, Twin = true },
        new("head", "face", Patterns.Head) { Form = Flesh.Head, Within = head, Grain = 0.0026f, Hidden = InCollar, Limbs = true,
            Triangles = 2400, Care = Features },
        // what masks leave of it
        new("eyes", "face", Patterns.Head) { Form = Flesh.Head, Within = eyes, Grain = 0.0025f, Hidden = p => Hidden(p, Free.Eyes) > Beyond,
            Triangles = 400, Care = Features },
        new("openface", "face", Patterns.Head) { Form = Flesh.Head, Within = face, Grain = 0.0026f,
            Hidden = p => Hidden(p, Free.Face) > Beyond, Triangles = 1300, Care = Features, Like = "head" },
        new("eyesandmouth", "face", Patterns.Head) { Form = Flesh.Head, Within = face, Grain = 0.0025f,
            Hidden = p => Hidden(p, Free.Mouth) > Beyond, Triangles = 600, Care = Features, Like = "head" },
        new("upperhead", "face", Patterns.Head) { Form = Flesh.Head, Within = head, Grain = 0.0026f,
            Hidden = p => Hidden(p, Free.Head) > Beyond, Triangles = 1600, Care = Features, Like = "head" },
        new("eyeball", "eye", Patterns.Eye) { Solid = Flesh.Eyeball, Twin = true },
    ];

    /// <summary>
    /// Frames and panes for each kind of glasses get their names from the kind, as in "framePair"
    /// and "panePair", so renaming a kind changes the keys and breaks Like texts that spell them
    /// out. The chin strap is listed twice with one shape, because helmet and bowl differ in their
    /// second argument.
    /// </summary>
    static readonly Piece[] headgear =
    [
        new("balaclava", "head", Patterns.Head) { Form = p => Balaclava(p), Within = head, Grain = 0.0038f, Hidden = InCollar,
            Limbs = true, Triangles = 820 },
        Mask(Free.Holes, 820), Mask(Free.Face, 820), Mask(Free.Head, 480), Mask(Free.Mouth, 820),
        new("cap", "head", Patterns.Helmet) { Form = p => Cap(p, peaked: true), Within = head, Grain = 0.0022f, Hidden = InSkull,
            Triangles = 520, Room = 0.7f },
        new("knitcap", "head", Patterns.Helmet) { Form = p => Cap(p, peaked: false), Within = head, Grain = 0.0040f, Hidden = InSkull,
            Triangles = 320, Like = "cap" },
        new("helmet", "head", Patterns.Helmet) { Form = p => Helmet(p, highCut: true), Within = head, Grain = 0.0038f,
            Triangles = 600, Crease = 50 },
        new("cover", "head", Patterns.Helmet) { Form = HelmetCover, Within = head, Grain = 0.0040f, Hidden = UnderCover, Triangles = 480 },
        new("bowl", "bowl", Patterns.Helmet) { Form = p => Helmet(p, highCut: false), Within = head, Grain = 0.0034f,
            Triangles = 1050, Crease = 50 },
        new("chinstrap", "head", Unrolls.Parcel) { Solid = Straps.Chin }, new("bowlstrap", "bowl", Unrolls.Parcel) { Solid = Straps.Chin },
        new("cups", "head", Unrolls.Parcel) { Form = p => EarCup(p, onRail: true), Within = ear, Grain = 0.0024f, Triangles = 200,
            Crease = 50, Twin = true },
        new("headset", "head", Unrolls.Parcel) { Form = p => EarCup(p, onRail: false), Within = ear, Grain = 0.0024f, Triangles = 200,
            Crease = 50, Twin = true, Like = "cups" },
        new("boom", "head", Unrolls.Parcel) { Solid = HelmetParts.Boom, Room = 0.4f },
        new("lamp", "head", Unrolls.Parcel) { Solid = HelmetParts.Lamp, Room = 0.5f },
        new("nightvision", "head", Unrolls.Parcel) { Solid = HelmetParts.NightVision, Room = 0.7f },
        new("nightglass", "glass", Unrolls.Parcel) { Solid = HelmetParts.NightGlass, Room = 0.7f },
        new("neckband", "head", Unrolls.Parcel) { Solid = HelmetParts.NeckBand, Room = 0.3f },
        new("frame", "head", Unrolls.Parcel) { Form = p => Frame(p), Within = head, Grain = 0.0020f, Triangles = 130, Crease = 60 },
        new("pane", "glass", Unrolls.Parcel) { Form = p => Pane(p), Curve = PaneCurve, Within = face, Grain = 0.0018f,
            Triangles = 130, Crease = 60 },
        Other(Glasses.Pair, 300, null), Other(Glasses.Round, 300, "framePair"), Other(Glasses.Visor, 130, "frame"),
        .. new[] { Glasses.Pair, Glasses.Visor, Glasses.Round }.Select(kind =>
            new Piece("pane" + kind, "glass", Unrolls.Parcel) { Form = p => Pane(p, kind), Curve = PaneCurve, Within = face,
                Grain = 0.0018f, Triangles = 110, Crease = 60, Like = "pane" }),
        new("goggles", "head", Unrolls.Parcel) { Form = Goggles, Within = face, Grain = 0.0022f, Triangles = 240,
            Crease = 60, Room = 0.7f },
        new("gogglestrap", "head", Unrolls.Parcel) { Solid = Straps.Goggles, Room = 0.3f },
        new("lens", "glass", Unrolls.Parcel) { Form = Lens, Curve = LensCurve, Within = face, Grain = 0.0018f,
            Triangles = 110, Crease = 60 },
    ];

    /// <summary>
    /// The name is put together from the kind, so like must be spelled the same way: Round passes
    /// "framePair". Null leaves the row standing by itself, as Pair does.
    /// </summary>
    static Piece Other(Glasses kind, int triangles, string? like) =>
        new("frame" + kind, "head", Unrolls.Parcel) { Form = p => Frame(p, kind), Within = head, Grain = 0.0020f, Triangles = triangles,
            Crease = 60, Like = like };

    /// <summary>
    /// Vest.Carrier and its kin are read as soon as these rows are made, not when a form is first
    /// called, so Vest must be able to set itself up without this table. The forms are worn over
    /// the trunk, and Beneath drops the side turned to the body.
    /// </summary>
    static readonly Piece[] vests =
    [
        new("carrier", "vest", Patterns.Vest) { Form = Vest.Carrier.Form, Within = trunk, Grain = 0.0055f, Hidden = Beneath,
            Triangles = 1200, Crease = 60 },
        new("armour", "armour", Patterns.Vest) { Form = Vest.Armour.Form, Within = trunk, Grain = 0.0055f, Hidden = Beneath,
            Triangles = 1350, Crease = 60 },
        new("pauldrons", "armour", Unrolls.Parcel) { Form = Cloth.Pauldron, Within = shoulder, Grain = 0.0050f, Hidden = InSleeve,
            Triangles = 230, Crease = 60, Twin = true },
        Other("light", Vest.Light, 1150), Other("rig", Vest.Rig, 800),
        Other("highrig", Vest.HighRig, 900),
        new("belt", "vest", Patterns.Belt) { Solid = Straps.Belt },
    ];

    /// <summary>
    /// Magazine takes an argument, so it is wrapped in a lambda to fit Func&lt;Shape&gt;; the
    /// others are passed as they are. The apron changes Room on a copy of what Pouch returns.
    /// </summary>
    static readonly Piece[] pouches =
    [
        Pouch("magpouch", () => Pouches.Magazine(open: true), 96), Pouch("closedpouch", () => Pouches.Magazine(open: false), 110),
        Pouch("utility", Pouches.Utility, 130), Pouch("papers", Pouches.Papers, 96),
        Pouch("medical", Pouches.Medical, 120), Pouch("radio", Pouches.Radio, 190), Pouch("grenade", Pouches.Grenade, 96),
        Pouch("apron", Pouches.Apron, 110) with { Room = 0.7f }, Pouch("speaker", Pouches.Speaker, 0),
        new("magazine", "akmag", Unrolls.Parcel) { Solid = Pouches.AkMagazine },
        new("patch", "patch", Unrolls.Parcel) { Solid = Pouches.Patch },
    ];

    /// <summary>
    /// &amp;&amp; binds before ||, so the collar test holds for all masks and the skull test is
    /// added for Free.Head alone. Mask(Free.Holes, 820) is found as "balaclavaHoles".
    /// </summary>
    static Piece Mask(Free free, int triangles) => new("balaclava" + free, "head", Patterns.Head)
    {
        Form = p => Balaclava(p, free), Within = head, Grain = 0.0038f, Hidden = p => InCollar(p)
            || free == Free.Head && InSkull(p), Limbs = true, Triangles = triangles, Like = "balaclava",
    };

    /// <summary>
    /// Shares the box, grain and hidden side of "armour", which it names in Like; change them there
    /// and here together.
    /// </summary>
    static Piece Other(string name, Vest vest, int triangles) => new(name, "armour", Patterns.Vest)
    {
        Form = vest.Form, Within = trunk, Grain = 0.0055f, Hidden = Beneath, Triangles = triangles, Crease = 60, Like = "armour",
    };

    /// <summary>
    /// make is stored, not called, so no pouch is shaped while the table fills.
    /// </summary>
    static Piece Pouch(string name, Func<Shape> make, int triangles) =>
        new(name, "pouch", Unrolls.Parcel) { Solid = make, Triangles = triangles, Crease = 60 };

    // ---- what is out of sight, and what is looked at ----

    /// <summary>So far skin goes on below the edge of a mask.</summary>
    const float Beyond = 0.0035f;

    // the cuffs of raised arms are as low
    static bool InTrousers(Vector3 p) => p.Y < 0.985f && MathF.Abs(p.X) < 0.3f;
    /// <summary>
    /// The head box begins at 1.46, so the lowest 4 cm are dropped. The shirt's collar rises to
    /// about 1.556 in front, which leaves the cut edge some 5 cm below its rim.
    /// </summary>
    static bool InCollar(Vector3 p) => p.Y < 1.50f;
    /// <summary>
    /// Forms are negative inside. The 4 mm spare what merely touches the skin: at -0.002 a point
    /// stays, at -0.006 it goes.
    /// </summary>
    static bool InSkull(Vector3 p) => Flesh.Head(p) < -0.004f;
    /// <summary>
    /// The pauldron is filled inward to the arm, and this removes the part buried there. Testing
    /// against the jacket serves the shirt too, since tucking changes the body and not the sleeves.
    /// </summary>
    static bool InSleeve(Vector3 p) => Cloth.Shirt(p, tucked: false) < -0.004f;
    /// <summary>
    /// Trunk has no folds or arms, so the cut runs smoothly, 6 mm under the cloth.
    /// </summary>
    static bool Beneath(Vector3 p) => Cloth.Trunk(p) < -0.006f;

    /// <summary>Eyes first, then the rest of the face and the ears.</summary>
    static float Features(Vector3 p) => p.Z > 0.05f && p.Y > 1.6f ? MathF.Abs(p.Y - Flesh.Centre.Y - Flesh.EyeHeight) < 0.012f
        ? 8 : 6 : MathF.Abs(p.X) > 0.073f ? 8 : 1;

    /// <summary>
    /// Must stay below the arrays, which would still be null if this ran first. Two pieces with one
    /// name make ToDictionary throw, and then the whole class fails to load. The cast gives the
    /// joined list a type to call it on.
    /// </summary>
    public static readonly Dictionary<string, Piece> All = ((Piece[])[.. uniforms, .. people, .. headgear, .. vests, .. pouches])
        .ToDictionary(piece => piece.Name);
}
