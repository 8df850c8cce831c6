using System.Collections;

namespace Lorvex.Stages;

/// <summary>Sixty bodies of fifteen parts: half of them stand on their muscles, the others tumble down a slope and stairs.</summary>
public sealed class RagdollsStage : Stage
{
    const float Top = 4.2f;
    const float Foot = 5;
    const float Rise = 0.62f;

    readonly List<Mannequin> standing = [];
    readonly List<Mannequin> falling = [];
    Playground ground = null!;

    public override string Shows => "60 bodies: 30 are pushed and stay on their feet, 30 fall down a slope and stairs. A click pushes";

    void Look() => ground.Eye.Look(new Vector3(0.5f, 2.6f, -7.5f), new Vector3(1, 2, 8), 52);

    static float Height(float x, float z)
    {
        var hill = Math.Clamp((z - Foot) * Rise, 0, Top) * Smooth.Step((x + 0.5f) / 2.5f);
        return hill + (Perlin.Noise(x * 0.13f, z * 0.13f) - 0.5f) * 0.3f * (1 - Smooth.Step(hill * 4));
    }

    public override void Build()
    {
        ground = new Playground(100, 0.5f, Height);
        Look();
        ground.Eye.Clicked = (hit, direction) => hit.Body?.AddForceAt(direction * 60, hit.Point, Push.Impulse);

        Playground.Stairs(new Vector3(4.5f, 0.05f, Foot), Vector3.UnitZ, 25, 0.17f / Rise, 5, landing: 1.3f);

        var random = new Random(3);
        for (var i = 0; i < 30; i++)
        {
            var at = ground.On(-9.5f + i % 6 * 1.5f, 1 + i / 6 * 1.8f);
            standing.Add(new Mannequin(at, 160 + random.Next(40)));
            at = ground.On(2.4f + i % 10 * 0.95f, Foot + Top / Rise + 0.9f + i / 10 * 0.9f);
            falling.Add(new Mannequin(at with { Y = at.Y + 0.1f }, 160 + random.Next(40)));
        }
        foreach (var man in standing) LXSkin.Follow(man.Skeleton, LXWardrobe.Make(0));
        foreach (var man in falling) LXSkin.Follow(man.Skeleton, LXWardrobe.Make(1));
    }

    public override IEnumerator Play()
    {
        yield return Wait.Seconds(1);
        yield return Picture("1-standing");

        // a shove that would throw anybody who doesn't hold himself up
        ground.Eye.Look(new Vector3(-0.5f, 1.7f, -5), new Vector3(-5, 1, 4));
        var places = standing.Select(man => man.Pelvis.Position).ToArray();
        foreach (var man in standing) man.Chest.AddForce(new Vector3(150, 0, 40), Push.Impulse);
        yield return Wait.Seconds(0.34);
        yield return Picture("2-shoved");
        var swayed = standing.Select((man, i) => Vector3.Distance(man.Pelvis.Position, places[i])).Max();
        yield return Wait.Seconds(1.6);
        yield return Picture("3-recovered");

        Look();
        foreach (var man in falling)
        {
            man.GoLimp();
            foreach (var part in man.Parts) part.AddForce(new Vector3(0, 1.2f, -3.5f), Push.Velocity);
        }
        var widest = 0f;
        for (var moment = 0; moment < 3; moment++)
        {
            for (var frame = 0; frame < 30; frame++)
            {
                yield return null;
                widest = MathF.Max(widest, standing.Concat(falling).Max(man => man.WidestGap));
            }
            yield return Picture($"4-falling-{moment}");
        }
        // who still rolls down the stairs keeps all awake that he touches
        bool Rests(Mannequin man) => man.Parts.All(part => part.Asleep);
        for (var end = Time.Now + 20; Time.Now < end && !falling.All(Rests);) yield return null;
        ground.Eye.Look(new Vector3(9, 1.7f, -1), new Vector3(5, 0.8f, 7));
        yield return Picture("5-at-rest");

        var upright = standing.Count(man => man.Parts[2].Position.Y - ground.Grid.HeightAt(man.Parts[2].Position) > 1.5f);
        var asleep = falling.Count(Rests);
        var under = falling.Count(man => man.Parts.Any(part => part.Position.Y < ground.Grid.HeightAt(part.Position)));
        Check(swayed > 0.1f, "nobody felt the shove");
        Check(upright == standing.Count, $"only {upright} of {standing.Count} kept their feet");
        Check(asleep >= falling.Count - 2, $"only {asleep} of {falling.Count} came to rest");
        Check(under == 0, $"{under} sank into the ground");
        Check(widest < 0.12f, $"a joint opened {widest * 100:0.0} cm");
        Result = $"{upright} swayed {swayed * 100:0} cm and kept their feet, {asleep} came to rest, widest joint {widest * 1000:0} mm";
    }
}
