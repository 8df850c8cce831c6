using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// Three squads fire past the eye, 20, 200 and 600 m away: one after the other, then all at once. Flash, dust, cases;
/// and what is heard of it, when.
/// </summary>
public sealed class FirefightStage : Stage
{
    const float EyeZ = -330;
    const float SpeedOfSound = 340;

    static readonly (float Metres, int Men, string Weapon)[] squads = [(20, 8, "ak74"), (200, 6, "ak74"), (600, 6, "ak74")];

    readonly List<List<LXBrain>> fighters = [];
    Playground ground = null!;
    Recording heard = null!;

    public override string Shows => "20 soldiers fire at 20, 200 and 600 m: flash, dust, cases, and their sound when it arrives";

    public override void Build()
    {
        // a bank at the side stops what they fire
        ground = new Playground(720, 2, static (x, _) => Math.Clamp((x - 40) * 0.3f, 0, 7));
        // a clear day: one sees as far as one hears
        Surroundings.Scene.FogDensity = 0.0012f;
        new Node("Simulation").Add<LXCombat>();
        new Node("nerves").Add<LXSuppress>();
        new Node("ear") { Position = new Vector3(0, 1.65f, EyeZ) }.Add<Listener>();
        ground.Eye.Look(new Vector3(0, 1.65f, EyeZ), new Vector3(6, 1.4f, EyeZ + 20), 55);
        foreach (var (metres, men, weapon) in squads)
            fighters.Add([.. Enumerable.Range(0, men)
                .Select(i => Fighter(ground.On(-4 + i * 0.3f + metres * 0.005f, EyeZ + metres + i * 1.1f), weapon))]);
        heard = new Node("recorder").Add<Recording>();
    }

    static LXBrain Fighter(Vector3 at, string weapon)
    {
        var soldier = LXSoldierTemplate.Spawn(at, 90);
        soldier.Enabled = false;
        LXSkin.Follow(soldier.Body.Skeleton, LXWardrobe.Make(0));
        LXGun.Equip(soldier.Body, LXWeaponList.Get(weapon));
        return soldier;
    }

    public override IEnumerator Play()
    {
        foreach (var weapon in LXWeaponList.All)
            foreach (var sound in new[] { weapon, LXMods.Muffled(weapon) })
                Check(LXGunSounds.ShotsOf(sound).Clips is { Length: > 1 } shots && shots.All(static shot => shot.Samples.Max() > 2000),
                    $"{weapon.Id} isn't heard");

        yield return Aim(1.5f);
        var treble = 0f;
        foreach (var (i, (metres, _, _)) in squads.Index())
        {
            // as through glasses: each squad fills the picture
            ground.Eye.Look(new Vector3(0, 1.65f, EyeZ), ground.On(1, EyeZ + metres + 3) + Vector3.UnitY * 1.2f,
                MathF.Min(700 / metres, 32));
            var at = heard.Length;
            Shoot(fighters[i][0]);
            yield return Picture($"{metres}m-flash");
            yield return Aim(0.04f);
            yield return Picture($"{metres}m-after");
            // until the wood has answered
            yield return Aim(metres / SpeedOfSound + 2.4f);
            var shot = Hearing.Channel(heard.Mix(at, metres / SpeedOfSound + 1), 0);
            var first = Array.FindIndex(shot, static sample => MathF.Abs(sample) > 0.002f);
            var late = (float)first / Sound.Rate;
            var bright = Hearing.Treble(shot, 7000, Sound.Rate);
            var due = metres < 25 ? 0 : metres / SpeedOfSound;
            Check(first >= 0 && MathF.Abs(late - due) < 0.06f, $"the shot {metres} m away is heard after {late:0.00} s");
            Check(bright < treble, $"{metres} m away it isn't duller");
            Result += $"{metres} m: {late:0.00} s late, treble {bright:0} dB; ";
            treble = bright;
        }

        ground.Eye.Look(new Vector3(0, 1.65f, EyeZ), new Vector3(6, 1.4f, EyeZ + 20), 45);
        var begin = heard.Length;
        var before = LXCasings.Count;
        for (var shot = 0; shot < 12; shot++)
        {
            foreach (var soldier in fighters.SelectMany(static squad => squad)) Shoot(soldier);
            if (shot is 5 or 6 or 7) yield return Picture($"burst-{shot}");
            yield return Aim(0.1f);
        }
        yield return Picture("dust-hangs");
        Check(LXCasings.Count >= before + 8 * 12, $"{LXCasings.Count - before} cases");
        yield return Aim(3);
        Result += $"all at once {Hearing.Level(heard.Mix(begin, 2)):0} dB, {LXCasings.Count} cases";
        Check(Hearing.Peak(heard.Mix(0, heard.Length)) <= 1.01f, "the mix clips");
        heard.Save(Path.Combine(Folder, "firefight.wav"));
        yield return IntoTheParapet();

        var near = ground.On(-1.5f, EyeZ + 24);
        ground.Eye.Look(near + new Vector3(0.6f, 0.5f, -0.6f), near, 40);
        yield return Picture("cases");
    }

    /// <summary>
    /// A bank stops a burst right before somebody's face: he ducks, whether his own machine moves the bullets or another.
    /// </summary>
    IEnumerator IntoTheParapet()
    {
        var face = new Vector3(-6, 1.65f, EyeZ);
        Playground.Wall("planks", "parapet", face + new Vector3(0, -0.65f, 0.8f), new Vector3(3, 2.6f, 0.6f));
        ground.Eye.Look(face, face + new Vector3(0, 0, 20), 60);
        yield return null;
        var rifle = LXWeaponList.Get("ak74")!;
        var muzzle = face + new Vector3(0, 0.3f, 60);
        foreach (var (who, fire) in new (string, Action)[]
        {
            ("host", () => LXBullets.Fire(null, muzzle, face - muzzle, rifle)),
            ("guest", () => LXNet.PlayShot(muzzle, (face - muzzle).Normalised, rifle.Id)),
        })
        {
            yield return Wait.Until(static () => LXSuppress.Level == 0);
            for (var i = 0; i < 3; i++) fire();
            Result += $"; a burst into the parapet frightens a {who} by {LXSuppress.Level:0.00}";
            Check(LXSuppress.Level > 0.6f, $"a burst into the parapet frightens a {who} by {LXSuppress.Level:0.00}");
        }
    }

    IEnumerator Aim(float seconds)
    {
        for (var until = Time.Now + seconds - 0.001; Time.Now < until;)
        {
            foreach (var soldier in fighters.SelectMany(static squad => squad))
                soldier.Body.Orders = new LXOrders { Active = true, Face = true, FaceTo = soldier.Here
                    + new Vector3(60, 1.5f, 0), Carry = LXCarry.Aim };
            yield return null;
        }
    }

    static void Shoot(LXBrain soldier)
    {
        var weapon = soldier.Body.Rifle!;
        var way = (weapon.Bore + Rand.InSphere * 0.01f).Normalised;
        LXCombat.Report(weapon.Muzzle, weapon.Def, soldier.Body);
        LXBullets.Fire(null, weapon.Muzzle, way, weapon.Def);
        soldier.Firing.ShowShot(weapon, weapon.Muzzle, way);
    }
}
