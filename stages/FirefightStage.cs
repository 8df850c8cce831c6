using System.Collections;

namespace Lorvex.Stages;

/// <summary>Rifles at 20, 60 and 200 m fire past the eye: flashes, tracers, dust where they strike, cases on the ground.</summary>
public sealed class FirefightStage : Stage
{
    const int Rifles = 20;

    Playground ground = null!;

    public override string Shows => "20 rifles firing: flash, tracer, dust, cases";
    public override string Size => "960x540";

    public override void Build()
    {
        ground = new Playground(460, 2, static (x, z) => z > 56 ? MathF.Min((z - 56) * 0.15f, 4) : 0);
        new Node("Simulation").Add<LXCombat>();
        ground.Eye.Look(new Vector3(0, 1.65f, 0), new Vector3(0, 1.4f, 60), 55);
    }

    public override IEnumerator Play()
    {
        foreach (var weapon in LXWeaponList.All)
            foreach (var sound in new[] { weapon, LXMods.Muffled(weapon) })
                Check(LXGunSounds.ShotsOf(sound) is { Length: > 1 } shots && shots.All(static shot => shot.Samples.Max() > 2000), $"{weapon.Id} isn't heard");
        var rifle = LXWeaponList.Get("m4a1")!;
        var mount = new Node("mount");
        // so near the muzzles that their fire is seen
        for (var shot = 0; shot < 120; shot++)
        {
            var at = new Vector3((shot % Rifles - Rifles / 2) * 0.5f, 1.4f, 7 + shot % 3);
            // into the bank behind 60 m
            var way = (new Vector3(at.X * 1.6f + Rand.Range(-1f, 1f), Rand.Range(0.3f, 1.6f), 64) - at).Normalised;
            LXVfx.Muzzle(at, way, rifle);
            LXCombat.Report(at, rifle, null);
            LXBullets.Fire(null, at, way, rifle, tracer: shot % 3 == 0);
            LXCasings.Eject(at, mount, Vector3.Zero, rifle);
            yield return shot is 40 or 41 or 42 or 100 ? Picture($"shot-{shot}") : Wait.Seconds(0.02);
        }
        yield return Wait.Seconds(1);
        yield return Picture("dust-hangs");
        Check(LXCasings.Count == 120, $"{LXCasings.Count} cases of 120");
        ground.Eye.Look(new Vector3(3, 0.9f, 6.2f), new Vector3(3, 0, 8), 40);
        yield return Wait.Seconds(1);
        yield return Picture("cases");
        Result = $"{LXCasings.Count} cases";
    }
}
