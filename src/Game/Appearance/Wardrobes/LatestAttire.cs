namespace Lorvex;

/// <summary>Made from a look (<see cref="LXLook"/>): what it doesn't say is as usual.</summary>
sealed partial class LatestAttire : Attire
{
    readonly int side;
    readonly IReadOnlyDictionary<string, int> look;
    readonly Tape tape;
    readonly int tone;

    /// <summary>Cloth by the beginning of a module's name; the last row fits all.</summary>
    readonly List<(string Module, string Cloth)> cut = [];

    /// <summary>Side 1 has its badges woven into jacket and vest.</summary>
    string sleeveBadge = "", chestBadge = "";

    /// <param name="number">Decides about his skin and the shape of his head.</param>
    public LatestAttire(int side, IReadOnlyDictionary<string, int> look, Tape tape, int number = 0)
    {
        var born = new Taste(number);
        this.side = side;
        this.look = look;
        this.tape = tape;
        tone = born.Of(skins.Length);
        Head = new(0.97f + 0.015f * born.Of(5), 0.97f + 0.015f * born.Of(5), 0.985f + 0.015f * born.Of(3));
        foreach (var slot in LXLook.Slots(side)) Add(Worn(slot.Key).Module);
        if (side == 0) Ukraine();
        else Russia();
        if (look.ContainsKey("pack")) Add("Backpack");
        if (look.ContainsKey("nvg") && Worn(side == 0 ? "helm" : "helmet").TakesGoggles) Add(LatestWardrobe.Goggles);
    }

    /// <summary>Only these, in the usual cloth.</summary>
    public LatestAttire(int side, IEnumerable<string> modules)
    {
        this.side = side;
        look = new Dictionary<string, int>();
        tape = Tape.Usual(side);
        cut.Add(("", side == 0 ? "mm14" : "emr"));
        this.modules.UnionWith(modules);
    }

    public override Sleeves Sleeves
    {
        get
        {
            var (cloth, ending) = ClothOf(side == 0 ? "Shirt" : "RU_Jacket");
            return new(cloth + ending, modules.Contains(side == 0 ? "ShirtB" : "RU_Jacket_02"), Worn("gloves").Module);
        }
    }

    LXLook.Piece Worn(string key) => LXLook.Worn(side, look, key);

    bool Yes(string key) => Worn(key).Label == "Yes";

    void Ukraine()
    {
        foreach (var (module, key) in new[]
        {
            ("Shirt", "cam_top"), ("Pants", "cam_pants"), ("Boots", "cam_pants"), ("Balaclava", "cam_bala"), ("Helmet", "cam_helm"),
                ("Hat", "cam_helm"),
            ("HeadPhones", "cam_helm"), ("Glasses", "cam_helm"), ("", "cam_vest"),
        })
            cut.Add((module, Worn(key).Cloth));

        Add("BootsA");
        var helmet = Worn("helm");
        var pouches = Worn("pouch");
        // it hangs on a helmet
        if (!helmet.Module.StartsWith("Helmet")) modules.Remove(Worn("headset").Module);
        if (Yes("akmag") && modules.Remove(pouches.Module)) Add(pouches.Module + "_AKMag");

        if (Worn("patch").Cloth == "") return;
        if (Yes("patch_arm")) Add(Worn("top").Patch);
        if (Yes("patch_vest")) Add((pouches.Module != "" ? pouches : Worn("vest")).Patch);
        if (Yes("patch_helm")) Add(helmet.Patch);
    }

    void Russia()
    {
        foreach (var (module, key) in new[] { ("RU_Jacket", "cam_top"), ("RU_Pants", "cam_pants"), ("RU_Helmet", "cam_helm"),
            ("", "cam_vest") })
            cut.Add((module, (Worn(key) is { Cloth: not "" } own ? own : Worn("cam")).Cloth));

        Add("RU_Boots_03");
        if (Yes("patch_arm")) sleeveBadge = Worn("patch").Cloth;
        if (Yes("patch_vest")) chestBadge = Worn("patch").Cloth;
    }
}
