using System.Collections;

namespace Lorvex.Stages;

/// <summary>Forty soldiers are shot on a slope and on stairs. A click shoots too.</summary>
public sealed class FallenStage : Stage
{
    const float Foot = 3;
    const float Rise = 0.5f;
    const float Top = 4;

    readonly List<LXBrain> soldiers = [];
    LXBrain last = null!;
    Playground ground = null!;
    int film, frames;

    public override string Shows => "40 soldiers fall on a slope and on stairs, each in his own way; a shell lands, somebody digs";

    static float Height(float x, float z)
    {
        var hill = Math.Clamp((z - Foot) * Rise, 0, Top) * Smooth.Step((x + 7.5f) / 2.5f);
        return hill + (Perlin.Noise(x * 0.2f, z * 0.2f) - 0.5f) * 0.35f * Smooth.Step((4.5f - x) * 0.8f);
    }

    public override void Build()
    {
        World.Begin<LXCorpses>();
        ground = new Playground(90, 0.5f, Height);
        Look();
        ground.Eye.Clicked = (hit, direction) =>
        {
            if (hit.Owner is LXBone bone) Shoot(bone.Owner.Get<LXBrain>()!, bone, direction);
        };
        Playground.Stairs(new Vector3(6.5f, 0.03f, Foot), Vector3.UnitZ, 24, 0.17f / Rise, 4.4f, landing: 1.4f);

        var random = new Random(5);
        for (var i = 0; i < 40; i++)
        {
            var stairs = i % 2 == 1;
            var at = new Vector3(stairs ? 4.9f + i / 2 % 4 * 1.05f : -3.8f + i / 2 % 5 * 1.5f, 0,
                Foot + 1.1f + i / 2 / (stairs ? 4 : 5) * (stairs ? 1.3f : 1.6f));
            Physics.Ray(at with { Y = 8 }, -Vector3.UnitY, 12, out var floor);
            soldiers.Add(Recruit(floor.Point, 180 + random.Next(-70, 70), i / 2 % 2));
        }
        last = Recruit(ground.On(-5.5f, 1.5f), 150, 0);
    }

    static LXBrain Recruit(Vector3 at, float heading, int side)
    {
        var soldier = LXSoldierTemplate.Spawn(at, heading);
        soldier.Body.Steering.PatrolEnabled = false;
        LXSkin.Follow(soldier.Body.Skeleton, LXWardrobe.Make(side));
        LXGun.Equip(soldier.Body, LXWeaponList.All.First(weapon => weapon.Id == "ak74n"));
        return soldier;
    }

    void Look() => ground.Eye.Look(new Vector3(1.3f, 3.4f, -7.5f), new Vector3(1.3f, 1.7f, 7), 52);

    /// <summary>A rifle bullet that kills.</summary>
    static void Shoot(LXBrain soldier, LXBone part, Vector3 direction)
    {
        LXHealth.Kill(soldier, null);
        part.Rigid.AddForceAt(direction.Normalised * 7, part.Rigid.WorldCenterOfMass, Push.Impulse);
    }

    IEnumerator Pass(float seconds)
    {
        var every = Switches.Number("-lxfilm", 0);
        for (var until = Time.Now + seconds; Time.Now < until;)
        {
            yield return null;
            if (every > 0 && ++frames % every == 0) yield return Picture($"film-{film++:0000}");
        }
    }

    static bool Rests(LXBrain soldier) => soldier.Body.Skeleton.Parts.All(part => part.Rigid.Asleep);

    public override IEnumerator Play()
    {
        yield return Pass(1.2f);
        yield return Picture("1-alive");
        var random = new Random(8);
        for (var i = 0; i < soldiers.Count; i++)
        {
            var body = soldiers[i].Body.Skeleton;
            var part = (i % 4) switch { 0 => body.Head, 1 => body.Thighs[i / 4 % 2], _ => body.Chest };
            Shoot(soldiers[i], part, new Vector3(random.NextSingle() * 2 - 1, 0, random.NextSingle() * 2 - 0.6f));
            yield return Pass(0.1f);
            if (i == 20) yield return Picture("2-dying");
        }
        yield return Pass(4);
        ground.Eye.Look(new Vector3(-4, 4.2f, -2.5f), new Vector3(-0.5f, 1.2f, 6), 44);
        yield return Picture("3-slope");
        ground.Eye.Look(new Vector3(10, 5.2f, -1), new Vector3(6, 1.6f, 6.5f), 44);
        yield return Picture("3-stairs");
        Look();

        var slowest = 4f;
        for (; slowest < 20 && !soldiers.All(Rests); slowest += 0.5f) yield return Pass(0.5f);
        var asleep = soldiers.Count(Rests);
        var gap = soldiers.Max(soldier => soldier.Body.Skeleton.Parts.Max(part => part.Joint
            ? Vector3.Distance(part.Joint.WorldAnchor, part.Joint.WorldToAnchor) : 0));
        var under = soldiers.Count(soldier =>
            soldier.Body.Skeleton.Parts.Any(part => part.Rigid.Position.Y < ground.Grid.HeightAt(part.Rigid.Position)));
        Check(asleep == soldiers.Count, $"only {asleep} of {soldiers.Count} came to rest");
        Check(gap < 0.05f, $"a joint stands open by {gap * 100:0.0} cm");
        Check(under == 0, $"{under} sank into the ground");

        // a shell beside the one who is left
        var (from, highest) = (last.Here, 0f);
        LXHealth.Kill(last, null);
        LXCombat.Blow(from + new Vector3(0.9f, -0.6f, 0.4f), null, 1.5f);
        for (var i = 0; i < 75; i++)
        {
            yield return Pass(0.02f);
            highest = MathF.Max(highest, last.Here.Y - from.Y);
            if (i == 22) yield return Picture("4-blast");
        }
        var flung = Vector3.Distance(last.Here.Flat, from.Flat);
        Check(flung is > 0.15f and < 4 && highest < 1, $"the blast threw him {flung:0.0} m far and {highest:0.0} m high");

        // a hole below one who sleeps
        var sleeper = soldiers.Where((soldier, i) => i % 2 == 0 && Rests(soldier)).MinBy(soldier => soldier.Here.Z)!;
        var lay = sleeper.Here;
        ground.Dig(lay, 1.3f, 0.9f);
        LXCorpses.WakeNear(lay, 3.5f);
        yield return Pass(1.5f);
        Check(lay.Y - sleeper.Here.Y > 0.3f, $"he sank only {(lay.Y - sleeper.Here.Y) * 100:0} cm into the hole below him");
        yield return Picture("5-dug");
        Result = $"all asleep after {slowest:0.0} s, widest joint {gap * 1000:0} mm, thrown {flung:0.0} m";
    }
}
