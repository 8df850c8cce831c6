using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// Every gun and every explosive against every kind of vehicle, with what each hit costs of its hundred; then a row of wrecks burns at
/// dusk.
/// </summary>
public sealed class ArmourStage : Stage
{
    // Metres between two targets, from the muzzle to them, and from a blast beside them.
    const float Apart = 30;
    const float Range = 25;
    const float Beside = 1;

    static readonly LXVehKind[] kinds = LXVehKind.All;

    readonly List<(string What, float[] Costs)> table = [];
    readonly List<LXCar> targets = [];
    Playground ground = null!;

    public override string Shows => "what every gun and explosive costs every vehicle, and a burning row at dusk";

    public override void Build()
    {
        ground = new Playground(700, 5, static (_, _) => 0);
        LXPerfMode.Gfx = LXPerfMode.Ultra;
        LXMatch.Bots = [0, 0];
        LXMatch.Mode = LXGameMode.Battle;
        new Node("Battle director").Add<LXBattle>();
        new Node("Simulation").Add<LXCombat>();
        new Node("table").Add<Sheet>().Of = this;
    }

    public override IEnumerator Play()
    {
        yield return Wait.Frames(3);
        if (Switches.Has("-lxburn"))
        {
            World.First<Sheet>()!.Enabled = false;
            yield return Burn();
            yield break;
        }
        // one of each calibre
        foreach (var weapon in LXWeaponList.All.Where(static weapon => weapon.Class != LXWeaponClass.Launcher)
            .DistinctBy(static weapon => (weapon.Caliber, weapon.MuzzleVelocity)).OrderBy(static weapon =>
                weapon.BulletMass * weapon.MuzzleVelocity * weapon.MuzzleVelocity))
            yield return Try($"{weapon.Name}, {weapon.Caliber}", (car, side) =>
                LXBullets.Fire(null, side - Vector3.UnitX * Range, Vector3.UnitX, weapon), 0.1);
        foreach (var gun in kinds.Where(static kind => kind.Armed).DistinctBy(static kind => kind.Gun)) yield return Mounted(gun);

        yield return Blast("hand grenade, 1 m beside it", 1, Beside);
        yield return Try("rocket", static (_, side) => LXRocket.Fire(null, null, side - Vector3.UnitX * Range, Vector3.UnitX), 0.6);
        yield return Blast("mortar shell, 1 m beside it", 1, Beside);
        foreach (var drone in LXDroneKind.All) yield return Blast(drone.Name, drone.Power, 0, drone.VehicleFactor);
        Judge();
        yield return Picture("table");
        foreach (var (what, costs) in table)
            Console.WriteLine($"{what,-44}{string.Concat(costs.Select(static cost => $"{cost,7:0.0}"))}");

        World.First<Sheet>()!.Enabled = false;
        yield return Burn();
    }

    /// <summary>All of them, whole, in a row along x; their left sides face the muzzle.</summary>
    void LineUp()
    {
        for (var i = 0; i < kinds.Length; i++)
        {
            if (i < targets.Count && targets[i] && targets[i].Harm.Health == 100) continue;
            var car = LXCar.Spawn(kinds[i].Id, Place(i), Quaternion.Identity, kinds[i].ModelUA != null ? 0 : 1)!;
            if (i < targets.Count)
            {
                if (targets[i]) targets[i].Node.Destroy();
                targets[i] = car;
            }
            else targets.Add(car);
        }
    }

    static Vector3 Place(int number) => new(0, 0, (number - kinds.Length / 2) * Apart);

    /// <summary>Where a shot from the left meets it.</summary>
    static Vector3 SideOf(LXCar car) =>
        car.Node.PointToWorld(car.BodyBox.Centre with { X = car.BodyBox.Min.X, Y = car.BodyBox.Centre.Y * 0.8f });

    IEnumerator Try(string what, Action<LXCar, Vector3> hit, double seconds)
    {
        LineUp();
        yield return Wait.Seconds(0.1);
        foreach (var car in targets) hit(car, SideOf(car));
        yield return Wait.Seconds(seconds);
        Note(what);
    }

    void Note(string what) => table.Add((what, [.. targets.Select(static car => 100 - car.Harm.Health)]));

    IEnumerator Blast(string what, float power, float away, float onArmour = 1) =>
        Try(what, (_, side) => LXCombat.Detonate(side - Vector3.UnitX * away, null, power, onArmour), 0.3);

    /// <summary>One shot of a vehicle's own gun, with a gunner at it.</summary>
    IEnumerator Mounted(LXVehKind kind)
    {
        LineUp();
        var shooters = targets.ConvertAll(target =>
        {
            var car = LXCar.Spawn(kind.Id, target.Node.Position - Vector3.UnitX * Range * 1.6f, Rotations.Euler(0, 90, 0), 0)!;
            var gunner = LXSoldierTemplate.Spawn(car.Node.Position + new Vector3(0, 0, 4), 0);
            gunner.Enabled = false;
            gunner.Team = 0;
            Check(car.GetIn(gunner, LXCar.Gunner), $"nobody can serve the {kind.Gun!.Name}");
            return (Car: car, Gunner: gunner);
        });
        for (var end = Time.Now + 1.2; Time.Now < end;)
        {
            for (var i = 0; i < shooters.Count; i++)
            {
                var gun = shooters[i].Car.Turret!;
                gun.GunnerInput(SideOf(targets[i]), fire: Time.Now > end - 0.4 && gun.Ammo is 0 || gun.Ammo == kind.Magazine
                    && Time.Now > end - 0.4);
            }
            yield return null;
        }
        Note(kind.Gun!.Name);
        foreach (var (car, gunner) in shooters)
        {
            car.Node.Destroy();
            LXNet.Despawn(gunner);
        }
    }

    /// <summary>What designers promise: see the rules of <see cref="Harm"/>.</summary>
    void Judge()
    {
        float Cost(string what, string kind) =>
            table.Find(row => row.What.StartsWith(what, StringComparison.Ordinal)).Costs[Array.FindIndex(kinds, other => other.Id == kind)];

        Check(Cost("AK-74,", "L200") is > 0.45f and < 0.6f, $"a rifle's hit costs a pickup {Cost("AK-74,", "L200"):0.00}");
        Check(MathF.Abs(Cost("AK-74,", "L200") / Cost("AK-74,", "T90") - 3) < 0.1f, "armour doesn't stand three times as many bullets");
        Check(Cost("rocket", "Tigr") == 100 && Cost("rocket", "Ural") == 100, "a rocket doesn't end a truck");
        Check(Cost("hand grenade", "L200") is > 50, "a grenade beside a pickup hardly scratches it");
        Check(Cost("FPV anti-vehicle", "T90") is > 50 and < 100, "the heavy drone should need two hits for a tank");
    }

    IEnumerator Burn()
    {
        foreach (var car in targets) car.Node.Destroy();
        targets.Clear();
        Hour.All[0].Comes(ground.Sun);
        ground.Sun.Node.Rotation = Rotations.Euler(3, 80, 0);
        ground.Sun.Intensity = 0.7f;
        ground.Sun.Color = new(1, 0.55f, 0.3f);
        var air = Surroundings.Scene;
        air.AmbientSky = new(0.16f, 0.18f, 0.27f);
        air.AmbientMiddle = new(0.16f, 0.14f, 0.16f);
        air.AmbientGround = new(0.07f, 0.06f, 0.06f);
        air.FogColor = new(0.3f, 0.25f, 0.27f);
        air.FogDensity = 0.002f;
        air.Sky!.Set("_Zenith", new Color(0.07f, 0.1f, 0.2f));
        air.Sky.Set("_Horizon", new Color(0.62f, 0.36f, 0.24f));
        air.Sky.Set("_CloudColor", new Color(0.42f, 0.3f, 0.29f));
        air.Sky.Set("_CloudShade", new Color(0.12f, 0.12f, 0.17f));
        string[] row = ["Ural", "M1114", "T90", "BTR80", "L200"];
        var wrecks = row.Select((kind, i) => LXCar.Spawn(kind, new(i * 9 - 18, 0, 6 * (i % 2)), Rotations.Euler(0, 160 + i * 17, 0), 0)!)
            .ToList();
        yield return Wait.Seconds(1);
        ground.Eye.Look(new(-3, 1.9f, -19), new(0, 4.2f, 0), 56);
        foreach (var car in wrecks)
        {
            car.Harm.Damage(100, null);
            yield return Wait.Seconds(0.3);
            yield return Picture($"burns-0-{car.Kind.Id}");
        }
        foreach (var (number, after) in new[] { 4.0, 14, 22 }.Index())
        {
            yield return Wait.Seconds(after);
            yield return Picture($"burns-{number + 1}");
            if (number != 1) continue;
            ground.Eye.Look(wrecks[1].Node.Position + new Vector3(3, 0.9f, -7), wrecks[1].Node.Position + new Vector3(0, 1.5f, 0), 42);
            yield return Picture("burns-near");
            ground.Eye.Look(new(-3, 1.9f, -19), new(0, 4.2f, 0), 56);
        }
        yield return Wait.Seconds(22);
        Check(wrecks.TrueForAll(static car => !car), "wrecks should be gone after a minute");
    }

    /// <summary>The table, to be read.</summary>
    sealed class Sheet : Component
    {
        public ArmourStage Of = null!;

        static readonly Style cell = new() { Size = 14, Text = new(0.92f, 0.9f, 0.82f) }, number = cell with { Align = Align.MiddleRight };

        protected override void DrawGui()
        {
            const float Row = 19.4f;
            const float First = 400;
            const float Column = 74;
            if (Gui.Pass != GuiPass.Repaint) return;
            Gui.Fill(new Rect(0, 0, Gui.Size.X, Gui.Size.Y), new Color(0.05f, 0.06f, 0.05f, 0.9f));
            for (var i = 0; i < kinds.Length; i++) Gui.Label(new Rect(First + i * Column, 8, Column, Row), kinds[i].Id, number);
            foreach (var (line, (what, costs)) in Of.table.Index())
            {
                var y = 8 + (line + 1) * Row;
                Gui.Label(new Rect(16, y, First, Row), what, cell);
                for (var i = 0; i < costs.Length; i++)
                    Gui.Label(new Rect(First + i * Column, y, Column, Row), $"{costs[i]:0.0}", number, costs[i] >= 100
                        ? new Color(0.95f, 0.45f, 0.25f) : cell.Text);
            }
        }
    }
}
