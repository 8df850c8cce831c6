namespace Lorvex;

public sealed partial class LXGun
{
    /// <summary>What is fixed to it by now, a letter each, and which weapon it was then.</summary>
    [NotCopied] internal string DressedWith = "";

    /// <summary>The colour of the tape that is on it.</summary>
    [NotCopied] internal Color TapedIn;

    [NotCopied] internal LXWeaponDef? DressedAs;
}

/// <summary>
/// Puts on a weapon's model what its owner has fixed to it. Each thing is a node below the weapon, "LX " and its name, and sits on
/// the weapon's own surface, wherever that is.
/// </summary>
public sealed partial class LXMods
{
    // ---- where things sit ----

    /// <summary>Half of the width that a sight's foot needs.</summary>
    const float Foot = 0.009f;

    static readonly Dictionary<(LXWeaponDef, LXAttachment), Vector3> seats = [];

    static Vector3 SeatOf(LXAttachment one, LXWeaponDef weapon, Model model)
    {
        if (seats.TryGetValue((weapon, one), out var seat)) return seat;
        seats[(weapon, one)] = seat = Seat(one, weapon, model);
        if (one.On == LXAttachment.Spot.Top)
            Log.Info($"[LX] viseur {one.Model} sur {weapon.Id} : posé sur le modèle ({weapon.Kit!.RearSight.Y:0.000} -> {seat.Y:0.000})");
        return seat;
    }

    static Vector3 Seat(LXAttachment one, LXWeaponDef weapon, Model model) => one.On switch
    {
        LXAttachment.Spot.Muzzle => weapon.Kit!.Muzzle - 0.01f * Vector3.UnitZ,
        LXAttachment.Spot.Handguard => UnderHandguard(weapon),
        LXAttachment.Spot.Top when !AtSide(one, weapon) => OnTop(weapon, model),
        _ => weapon.Kit!.Muzzle + one.SideAt,
    };

    /// <summary>Its own foot holds on to the rail at the side.</summary>
    static bool AtSide(LXAttachment one, LXWeaponDef weapon) => weapon.SideRailed && one.SideModel != "";

    static Model? ModelOf(LXAttachment one, LXWeaponDef weapon)
    {
        var name = AtSide(one, weapon) ? one.SideModel : one.Model;
        var model = Resources.Get<Model>("Lorvex/Attach/" + name);
        if (model == null) Log.WarnOnce($"[LX] accessoire : modèle {name} absent");
        return model;
    }

    static Bounds BoundsOf(Model model)
    {
        var bounds = Bounds.None;
        foreach (var part in model.Parts)
            if (part.Mesh is { } mesh)
                bounds.Add(mesh.Bounds.Transformed(Matrix4x4.CreateTranslation(part.Position)));
        return bounds;
    }

    /// <summary>On the rail over the cover, or on the receiver itself.</summary>
    static Vector3 OnTop(LXWeaponDef weapon, Model model)
    {
        var kit = weapon.Kit!;
        var sight = BoundsOf(model);
        if (weapon.SideRailed && ModelOf(LXAttachment.Rail, weapon) is { } mount)
        {
            var at = weapon.Kit!.Muzzle + LXAttachment.Rail.SideAt;
            var top = BoundsOf(mount);
            return at + new Vector3(0, top.Max.Y - sight.Min.Y, top.Centre.Z - sight.Centre.Z);
        }
        const float BeforeIrons = 0.006f;
        var port = kit.EjectionPort.Z - 0.03f;
        // a notch ahead of it is higher than what it stands on; a ring's place is a good one
        var from = kit.Notched ? MathF.Min(port, kit.RearSight.Z - BeforeIrons - sight.Max.Z) : MathF.Max(port, kit.RearSight.Z);
        var under = ReceiverSurface.Within(weapon, new(-Foot, Foot), new(from + sight.Min.Z, from + sight.Max.Z));
        return new(0, (under.Empty ? kit.RearSight.Y : under.Max.Y) - sight.Min.Y, from);
    }

    /// <summary>Before the hand; where a short weapon rises there, further back below its belly.</summary>
    static Vector3 UnderHandguard(LXWeaponDef weapon)
    {
        const float Ahead = 0.035f;
        const float Behind = -0.06f;
        const float Step = 0.005f;
        const float HalfLength = 0.02f;
        const float Edge = 0.003f;
        const float Level = 0.006f;
        var hand = weapon.Kit!.Support;
        for (var at = hand.Z + Ahead; at > hand.Z + Behind; at -= Step)
            if (MathF.Abs(Below(at - HalfLength) - Below(at + HalfLength)) < Level)
                return new(0, MathF.Max(Below(at - HalfLength), Below(at + HalfLength)), at);
        return new(0, hand.Y, hand.Z + Ahead);

        float Below(float z) => ReceiverSurface.Within(weapon, new(-Foot, Foot), new(z - Edge, z + Edge)).Min.Y;
    }

    // ---- dressing ----

    /// <summary>Makes a weapon's model look as these letters say; "L" is a lamp that shines.</summary>
    public static void Dress(Node model, LXWeaponDef weapon, string letters, Color tape = default)
    {
        if (weapon.Kit is not { Measured: true }) return;
        var on = Worn(weapon, letters);
        foreach (var one in LXAttachment.All)
            if (one.Model != "") Sync(model, weapon, one, on.Contains(one));
        SyncTape(model, weapon, letters, tape);
        SyncLamp(model, weapon, on.Exists(static one => one.Letter == LXAttachment.Lamp), letters.Contains('L'));

        foreach (var part in model.Children)
            if (part && part.Name == "Receiver" && part.Get<MeshRenderer>() is { } receiver)
                IronApply(receiver, part.LocalPosition, weapon, without: on.Exists(static one => one.On == LXAttachment.Spot.Top));
    }

    /// <summary>All of these letters that the weapon has room for, and the rail that a sight may need.</summary>
    static List<LXAttachment> Worn(LXWeaponDef weapon, string letters)
    {
        var on = LXAttachment.All.Where(one => letters.Contains(one.Letter) && one.Fits(weapon)).GroupBy(static one => one.On)
            .Select(static rivals => rivals.MinBy(static one => one.Rank)!).ToList();
        if (!weapon.SideRailed || on.Find(static one => one.On == LXAttachment.Spot.Top) is not { } sight) return on;
        on.RemoveAll(static one => one.On == LXAttachment.Spot.Receiver);
        if (!AtSide(sight, weapon)) on.Add(LXAttachment.Rail);
        return on;
    }

    static void Sync(Node model, LXWeaponDef weapon, LXAttachment one, bool wanted)
    {
        var there = model.Child(one.Node);
        if (!wanted) there?.Destroy();
        else if (there == null && ModelOf(one, weapon) is { } kit)
        {
            there = kit.Spawn(model);
            there.Name = one.Node;
            there.LocalPosition = SeatOf(one, weapon, kit);
            // what silences a rifle is too thick for a pistol
            if (weapon.Pistol) there.LocalScale = new(0.75f);
        }
    }

    // ---- every soldier's weapons ----

    /// <summary>A weapon is touched only when something about it has changed.</summary>
    public static void DressAll()
    {
        foreach (var soldier in LXBrain.All)
        {
            if (soldier.Mods is not { } his) continue;
            Dress(his, soldier, soldier.Primary);
            Dress(his, soldier, soldier.Sidearm);
            // the player's own are where he has just put them
            if (soldier != LXHealth.Me) LXSkin.LowerGoggles(soldier, his.Tokens.Contains(Goggles));
        }
    }

    static void Dress(Mods his, LXBrain soldier, LXGun? weapon)
    {
        if (!weapon) return;
        var letters = his.On(weapon.Def.Id) + TapeOf(his);
        var tape = LXSkin.TapeColorOf(soldier);
        // lamps shine only in living hands
        if (letters.Contains('L') && !(weapon.Held && soldier.Alive)) letters = letters.Replace("L", "");
        if (weapon.DressedWith == letters && weapon.DressedAs == weapon.Def && weapon.TapedIn == tape) return;
        weapon.TapedIn = tape;
        weapon.DressedWith = letters;
        weapon.DressedAs = weapon.Def;
        Dress(weapon.Node, weapon.Def, letters, tape);
    }

    // ---- the line of sight ----

    /// <summary>The sight that is mounted on this weapon, if there is one.</summary>
    static Node? OpticOn(Node weapon)
    {
        foreach (var part in weapon.Children)
            if (part && LXAttachment.Of(part) is { On: LXAttachment.Spot.Top })
                return part;
        return null;
    }

    public static bool HasOptic(Node weapon) => OpticOn(weapon) != null;

    /// <summary>The line of sight through what is mounted, in the weapon's space.</summary>
    public static bool EyeLine(LXGun gun, out Vector3 rear, out Vector3 front)
    {
        var optic = OpticOn(gun.Node);
        rear = optic?.LocalPosition ?? default;
        front = rear + 0.3f * Vector3.UnitZ;
        return optic != null;
    }
}
