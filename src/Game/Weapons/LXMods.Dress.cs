namespace Lorvex;

public sealed partial class LXGun
{
    /// <summary>What is fixed to it by now, a letter each, and which weapon it was then.</summary>
    [NotCopied] internal string DressedWith = "";

    [NotCopied] internal LXWeaponDef? DressedAs;
}

/// <summary>
/// Puts on a weapon's model what its owner has fixed to it. Each thing is a node below the weapon, "LX " and its name, and sits on
/// the weapon's own surface, wherever that is.
/// </summary>
public sealed partial class LXMods
{
    /// <param name="Letter">In the mods of a soldier.</param>
    /// <param name="Name">Of its node.</param>
    sealed record Fitting(char Letter, string Name, string Model, Func<LXWeaponDef, bool> Fits, Func<LXWeaponDef, Model, Vector3> Seat);

    /// <summary>What one can look through. There is room for one: the first of them that a soldier has.</summary>
    static readonly Fitting[] optics =
    [
        new('r', "LX red dot", "reddot", TakesOptic, OnTop), new('q', "LX holo T", "holo", TakesOptic, OnTop),
        new('h', "LX holo", "holo", TakesOptic, OnTop),
        new('i', "LX reap", "reap", TakesOptic, OnTop),
        new('p', "LX 1p29", "p1p29", SideRailed, (weapon, _) => weapon.Kit!.Muzzle + new Vector3(0, 0.0942f, -0.7469f)),
        new('a', "LX acog", "acog", TakesOptic, OnTop), new('k', "LX aimpoint", "aimpoint", TakesOptic, OnTop),
    ];

    static readonly Fitting silencer = new('s', "LX silencer", "silencer", weapon => !weapon.Launcher && !weapon.Suppressed, AtMuzzle);
    static readonly Fitting brake = new('b', "LX brake", "brake", weapon => IsLong(weapon) && !weapon.Suppressed, AtMuzzle);
    static readonly Fitting grip = new('g', "LX grip", "grip_a", weapon => IsLong(weapon)
        && weapon.Kit!.Support.Z > ShortestHandguard, UnderHandguard);
    static readonly Fitting rail = new('c', "LX rail", "rail_ak", SideRailed, (weapon, _) => RailAt(weapon));

    internal const string LampName = "LX light";

    /// <summary>From the palm to the other hand: nearer than this there is nothing that a grip could hang from.</summary>
    const float ShortestHandguard = 0.15f;

    static bool IsLong(LXWeaponDef weapon) => weapon is { Pistol: false, Launcher: false };
    static bool TakesOptic(LXWeaponDef weapon) => IsLong(weapon) && weapon.Sight != LXSight.Scope;

    /// <summary>Its receiver has a rail at the left side; what belongs on top needs one more that reaches over the cover.</summary>
    static bool SideRailed(LXWeaponDef weapon) => weapon.Id is "akm" or "ak74b" or "ak74n" or "ak74l" or "ak74t" or "ak74p" or "ak74z";

    // ---- where things sit ----

    /// <summary>Half of the width that a sight's foot needs.</summary>
    const float Foot = 0.009f;

    static readonly Dictionary<(LXWeaponDef, string), Vector3> seats = [];

    static Vector3 SeatOf(Fitting fitting, LXWeaponDef weapon, Model model)
    {
        if (!seats.TryGetValue((weapon, fitting.Name), out var seat)) seats[(weapon, fitting.Name)] = seat = fitting.Seat(weapon, model);
        return seat;
    }

    /// <summary>Nothing goes on top of it without a rail.</summary>
    public static bool NeedsRail(LXWeaponDef weapon) => SideRailed(weapon);

    static Vector3 RailAt(LXWeaponDef weapon) => weapon.Kit!.Muzzle + new Vector3(0, 0.0879f, -0.6244f);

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
        if (SideRailed(weapon) && Resources.Get<Model>("Lorvex/Attach/rail_ak") is { } mount)
        {
            var at = RailAt(weapon);
            var top = BoundsOf(mount);
            return at + new Vector3(0, top.Max.Y - sight.Min.Y, top.Centre.Z - sight.Centre.Z);
        }
        const float BeforeIrons = 0.006f;
        var port = kit.EjectionPort.Z - 0.03f;
        // a notch ahead of it is higher than what it stands on; a ring's place is a good one
        var from = kit.Notched ? MathF.Min(port, kit.RearSight.Z - BeforeIrons - sight.Max.Z) : MathF.Max(port, kit.RearSight.Z);
        var under = KitSurface.Within(weapon, new(-Foot, Foot), new(from + sight.Min.Z, from + sight.Max.Z));
        return new(0, (under.Empty ? kit.RearSight.Y : under.Max.Y) - sight.Min.Y, from);
    }

    static Vector3 AtMuzzle(LXWeaponDef weapon, Model model) => weapon.Kit!.Muzzle - 0.01f * Vector3.UnitZ;

    static Vector3 UnderHandguard(LXWeaponDef weapon, Model model)
    {
        const float Ahead = 0.035f;
        var kit = weapon.Kit!;
        var at = weapon.Kit!.Support.Z + Ahead;
        var guard = KitSurface.Within(weapon, new(-Foot, Foot), new(at - 0.02f, at + 0.02f));
        return new(0, guard.Empty ? kit.Support.Y : guard.Min.Y, at);
    }

    // ---- dressing ----

    /// <summary>Makes a weapon's model look as these letters say; "L" is a lamp that shines.</summary>
    public static void Dress(Node model, LXWeaponDef weapon, string letters)
    {
        if (weapon.Kit is not { Measured: true }) return;
        var optic = Array.Find(optics, one => letters.Contains(one.Letter) && one.Fits(weapon));
        foreach (var one in optics) Sync(model, weapon, one, one == optic);
        Sync(model, weapon, rail, SideRailed(weapon) && (optic != null ? optic.Letter != 'p' : letters.Contains(rail.Letter)));
        Sync(model, weapon, grip, letters.Contains(grip.Letter));
        Sync(model, weapon, silencer, letters.Contains(silencer.Letter));
        Sync(model, weapon, brake, letters.Contains(brake.Letter) && !letters.Contains(silencer.Letter));
        SyncTape(model, weapon, letters);
        SyncLamp(model, weapon, letters.Contains('l') && !weapon.Launcher, letters.Contains('L'));

        foreach (var part in model.Children)
            if (part && part.Name == "Receiver" && part.Get<MeshRenderer>() is { } receiver)
                IronApply(receiver, part.LocalPosition, weapon, without: optic != null);
    }

    static void Sync(Node weapon, LXWeaponDef def, Fitting fitting, bool wanted)
    {
        var there = weapon.Child(fitting.Name);
        if (wanted && fitting.Fits(def))
        {
            if (there == null && Resources.Get<Model>("Lorvex/Attach/" + fitting.Model) is { } model) Fix(weapon, def, fitting, model);
        }
        else there?.Destroy();
    }

    static void Fix(Node weapon, LXWeaponDef def, Fitting fitting, Model model)
    {
        var made = model.Spawn(weapon);
        made.Name = fitting.Name;
        made.LocalPosition = SeatOf(fitting, def, model);
        // what silences a rifle is too thick for a pistol
        if (def.Pistol) made.LocalScale = new(0.75f);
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
        var letters = his.On(weapon.Def.Id) + TapeOf(his, soldier);
        // lamps shine only in living hands
        if (letters.Contains('L') && !(weapon.Held && soldier.Alive)) letters = letters.Replace("L", "");
        if (weapon.DressedWith == letters && weapon.DressedAs == weapon.Def) return;
        weapon.DressedWith = letters;
        weapon.DressedAs = weapon.Def;
        Dress(weapon.Node, weapon.Def, letters);
    }

    // ---- the line of sight ----

    /// <summary>The sight that is mounted on this weapon, if there is one.</summary>
    static Node? OpticOn(Node weapon)
    {
        foreach (var part in weapon.Children)
            if (part && part.Name.StartsWith("LX ", StringComparison.Ordinal) && IsOptic(part.Name))
                return part;
        return null;

        // asked for several times a frame: no garbage
        static bool IsOptic(string name)
        {
            foreach (var one in optics)
                if (one.Name == name)
                    return true;
            return false;
        }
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
