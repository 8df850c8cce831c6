using System.Collections;
using System.Diagnostics;

namespace Lorvex.Stages;

/// <summary>
/// Forty soldiers appear at once and are dressed a moment later. They walk, aim and fall; one loses his helmet. Then the player looks
/// out of the eyes of one of them and down at himself.
/// </summary>
public sealed class ParadeStage : Stage
{
    const int Men = 40;
    const float Elbowroom = 1.5f;

    /// <summary>Seconds in which everybody must be dressed.</summary>
    const float Patience = 1;

    readonly List<LXBrain> soldiers = [];
    Camera view = null!;

    public override string Shows => "40 soldiers get dressed, walk, aim and fall; the player looks down at himself";

    public override string Size => "960x540";

    public override void Build()
    {
        var ground = new Playground(160, 2, static (_, _) => 0);
        ground.Eye.Enabled = false;
        view = ground.Eye.Camera;
        LXMatch.Bots = [0, 0];
        LXMatch.Mode = LXGameMode.Battle;
        new Node("Battle director").Add<LXBattle>();
    }

    public override IEnumerator Play()
    {
        yield return Wait.Frames(3);
        // as behind the loading cover of a battle
        LXWardrobe.Now.ReadPictures();
        foreach (var cloth in LXWardrobe.Now.Stock())
            while (cloth.Prepare()) { }

        for (var i = 0; i < Men; i++) Recruit(i);
        var since = Time.Now;
        var heap = GC.GetTotalAllocatedBytes();
        var longest = 0.0;
        for (var watch = Stopwatch.StartNew(); !AllDressed() && Time.Now - since < 5; watch.Restart())
        {
            yield return null;
            longest = Math.Max(longest, watch.Elapsed.TotalMilliseconds);
        }
        Check(AllDressed() && Time.Now - since < Patience,
            $"after {Time.Now - since:0.0} s "
                + $"{soldiers.Count(static soldier => LXSkin.Of(soldier.Body.Skeleton) == null)} are still undressed");
        Result =
            $"{Men} dressed in {Time.Now - since:0.00} s, {(GC.GetTotalAllocatedBytes() - heap) / 1024 / Men} KB each, no frame over "
            + $"{longest:0} ms";

        // from above, walking past; then aiming, some falling
        view.Node.SetPose(new Vector3(0, 2.3f, -8), Rotations.Look(new Vector3(0, -1.7f, 12)));
        yield return Go(1.2f, LXCarry.HighReady, 1.4f);
        yield return Picture("walks");
        for (var i = 0; i < Men; i += 7) soldiers[i].Body.Kill();
        // some are hit, and bleed
        foreach (var i in (int[])[1, 2, 6])
        {
            LXHealth.Of(soldiers[i]).Heavy[LXHealth.Chest] = 1;
            LXHealth.Of(soldiers[i]).Heavy[LXHealth.LeftLeg] = 2;
        }
        LXSkin.PopHelmet(soldiers[7].Body.Skeleton, new Vector3(0.4f, 0.3f, 1));
        yield return Go(0.9f, LXCarry.Aim, 0);
        yield return Picture("aims");
        soldiers[1].Body.Skeleton.Sever(soldiers[1].Body.Skeleton.Forearms[1]);
        yield return Wait.Seconds(4);
        var hit = soldiers[1].Here;
        view.Node.SetPose(hit + new Vector3(0.6f, 1.6f, -2.6f), Rotations.Look(new Vector3(-0.1f, -0.5f, 2.4f)));
        yield return Picture("bleeds");
        yield return OwnEyes(soldiers[3]);
    }

    bool AllDressed() => soldiers.TrueForAll(static soldier => LXSkin.Of(soldier.Body.Skeleton) != null);

    void Recruit(int i)
    {
        var soldier = LXSoldierTemplate.Spawn(new Vector3((i % 10 - 4.5f) * Elbowroom, 0, i / 10 * 2.4f),
            180 + i % 5 * 6 - 12, $"Soldier {i}");
        soldier.Team = i % 10 < 5 ? 0 : 1;
        soldier.Enabled = false;
        soldier.Equip(LXBattle.BotRifle(soldier.Team), "g17", 2);
        soldiers.Add(soldier);
    }

    IEnumerator Go(float seconds, LXCarry carry, float speed)
    {
        for (var until = Time.Now + seconds; Time.Now < until;)
        {
            foreach (var soldier in soldiers)
            {
                var ahead = soldier.Here + soldier.Node.Forward * 20 + new Vector3(0, 0.4f, 0);
                soldier.Body.Orders = new LXOrders { Active = true, Face = true, FaceTo = ahead, Move = speed > 0, MoveTo = ahead,
                    Speed = speed, Carry = carry };
            }
            yield return null;
        }
    }

    /// <summary>His chest and legs are there, his head isn't, and his shadow is whole.</summary>
    IEnumerator OwnEyes(LXBrain soldier)
    {
        var battle = LXBattle.Instance!;
        soldier.Enabled = true;
        battle.OnFoot.Take(soldier);
        yield return Wait.Seconds(0.4f);
        for (var i = 0; i < 30; i++)
        {
            Inject.Look(new Vector2(0, -40));
            yield return null;
        }
        yield return Picture("looks-down");
        battle.OnFoot.Leave();
    }
}
