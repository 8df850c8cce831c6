using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// A player on a tower shoots at six men who sit in vehicles, stand at a gun or lean on a wall; then a grenade goes off beside each. Seen
/// from where he stands, and from theirs.
/// </summary>
public sealed class ShelterStage : Stage
{
    const int Shots = 8;

    /// <summary>Metres from the tower to the row of targets, and the tower's height: one looks down on hatches from it.</summary>
    const float Away = 22;

    const float Tower = 5;

    /// <param name="Safe">Neither his bullets nor the grenade may reach him.</param>
    sealed record Target(string Name, Vector3 At, Func<Vector3, LXBrain> Place, bool Safe)
    {
        public LXBrain Man = null!;
        public int Hits;
        public bool Wounded;
    }

    readonly List<Target> targets = [];
    Playground ground = null!;
    LXBrain player = null!;

    public override string Shows =>
        "a player shoots at crews and at men by a wall, then a grenade lands beside them: who is safe, and who isn't";
    public override string Size => "960x540";

    public override void Build()
    {
        ground = new Playground(160, 2, static (_, _) => 0);
        new Node("Simulation").Add<LXCombat>();
        Playground.Wall("brick", "brick tower", new(-6, Tower / 2, -Away), new(66, Tower, 2.5f));
        targets.Add(new("driver of a T-90", new(-35, 0, 0), static at => Rider("T90", at, LXCar.Driver), Safe: true));
        targets.Add(new("rifleman in a BMP-2", new(-21, 0, 0), static at => Rider("BMP2", at, 8), Safe: true));
        targets.Add(new("gunner of a Humvee", new(-7, 0, 0), static at => Rider("M1114", at, LXCar.Gunner), Safe: false));
        targets.Add(new("man on a pickup", new(7, 0, 0), static at => Rider("L200", at, 3, heading: 60), Safe: false));
        Playground.Wall("brick", "brick wall", new(20.5f, 1.3f, 0), new(3, 2.6f, 0.25f));
        targets.Add(new("behind the wall", new(20.5f, 0, 0.35f), static at => Man(at, 0), Safe: true));
        targets.Add(new("beside the wall", new(23, 0, 0.35f), static at => Man(at, 0), Safe: false));
        foreach (var target in targets) target.Man = target.Place(target.At);

        player = Man(new(0, Tower, -Away), 0);
        player.Team = 0;
        player.Enabled = player.PlayerControlled = true;
        player.Equip("ak74", "g17", 0);
        player.SemiAuto = true;
        new Node("list").Add<Sheet>().Of = this;
        ground.Eye.Look(new(0, 7, -Away - 4), Vector3.Zero, 60);
    }

    static LXBrain Man(Vector3 at, float heading)
    {
        var man = LXSoldierTemplate.Spawn(at, heading);
        man.Team = 1;
        man.Enabled = man.Body.Steering.PatrolEnabled = false;
        LXSkin.Follow(man.Body.Skeleton, LXWardrobe.Make(1));
        return man;
    }

    static LXBrain Rider(string kind, Vector3 at, int seat, float heading = 180)
    {
        var car = LXCar.Cars.Find(car => car && (car.Node.Position - at).Flat.Length() < 2)
            ?? LXCar.Spawn(kind, at, Rotations.Euler(0, heading, 0), 1)!;
        var man = Man(at + new Vector3(0, 0, 7), 0);
        car.GetIn(man, seat);
        return man;
    }

    /// <summary>A head is just below its hatch; whom he sees he shoots in the chest.</summary>
    static Vector3 Mark(Target target)
    {
        var body = target.Man.Body.Skeleton;
        return (target.Safe ? body.Head : body.Chest).Node.Position;
    }

    static bool Hurt(LXBrain man) => !man.Alive || LXHealth.Peek(man) is { Wounded: true };

    public override IEnumerator Play()
    {
        yield return Wait.Seconds(1.5);
        foreach (var (number, target) in targets.Index())
        {
            yield return Shoot(target, $"{number + 1}-shot");
            // whole again, or another in his place
            if (target.Man.Alive) LXHealth.AdminHeal(target.Man);
            else
            {
                target.Man.Node.Destroy();
                yield return null;
                target.Man = target.Place(target.At);
            }
        }
        yield return Wait.Seconds(1);
        foreach (var (number, target) in targets.Index()) yield return Blast(target, $"{number + 1}-grenade");
        Result = string.Join("; ", targets.Select(static target => $"{target.Name} {target.Hits} of {Shots}"
            + (target.Wounded ? ", hurt by the grenade" : "")));
    }

    IEnumerator Shoot(Target target, string picture)
    {
        player.Teleport(new(target.At.X, Tower, -Away));
        for (var shot = -1; shot < Shots; shot++)
        {
            for (var until = Time.Now + (shot < 0 ? 1.2 : 0.35); Time.Now < until;)
            {
                player.Input = new LXInput { AimPoint = Mark(target), Aim = true, FirstPerson = true };
                yield return null;
            }
            if (shot < 0) continue;
            var before = LXHealth.Peek(target.Man)?.LastHit ?? 0;
            player.TriggerPulled = Time.Now;
            if (shot == 0)
            {
                // from behind his shoulder, and from theirs
                ground.Eye.Look(player.Here + new Vector3(0.5f, 0.9f, -1.6f), Mark(target), 24);
                yield return Wait.Seconds(0.06);
                yield return Picture(picture + "-from-the-tower");
                ground.Eye.Look(target.At + new Vector3(3.4f, 2.6f, 5.6f), target.At + new Vector3(0, 1.4f, 0), 50);
                yield return Picture(picture + "-from-their-side");
            }
            yield return Wait.Seconds(0.1);
            if (!target.Man.Alive || (LXHealth.Peek(target.Man)?.LastHit ?? 0) > before) target.Hits++;
            if (!target.Man.Alive) break;
        }
        Check(target.Hits == 0 == target.Safe, $"{target.Name}: {target.Hits} of {Shots} shots hit him");
    }

    /// <summary>A real one, on the ground to the right of him and his vehicle; the man behind the wall has it before him.</summary>
    IEnumerator Blast(Target target, string picture)
    {
        var beside = LXCar.CarOf(target.Man) is { } car ? new Vector3(-car.BodyBox.Max.X - 0.8f, 0.1f, 0.5f) : new(0, 0.1f, -2);
        LXGrenade.Throw(null, smoke: false, target.At + beside, Quaternion.Identity, Vector3.Zero).Due = Time.Now + 0.3;
        ground.Eye.Look(target.At + new Vector3(-4, 3, -7.5f), target.At + new Vector3(0, 1.2f, 0), 50);
        yield return Wait.Seconds(0.36);
        yield return Picture(picture);
        yield return Wait.Seconds(1);
        target.Wounded = Hurt(target.Man);
        Check(target.Wounded != target.Safe, $"{target.Name}: {(target.Wounded ? "hurt" : "spared")} by the grenade");
    }

    /// <summary>What became of whom, to be read in each picture.</summary>
    sealed class Sheet : Component
    {
        public ShelterStage Of = null!;

        static readonly Style line = new() { Size = 15, Text = new(0.92f, 0.9f, 0.82f) };

        protected override void DrawGui()
        {
            const float Row = 21;
            if (Gui.Pass != GuiPass.Repaint) return;
            Gui.Fill(new Rect(8, 8, 350, 12 + Row * Of.targets.Count), Color.Black.WithAlpha(0.6f));
            foreach (var (number, target) in Of.targets.Index())
                Gui.Label(new Rect(16, 14 + number * Row, 340, Row),
                    $"{target.Name}: {target.Hits} hits{(target.Wounded ? ", hurt by the grenade" : "")}", line,
                    target.Safe ? new Color(0.6f, 0.9f, 0.6f) : new Color(0.95f, 0.6f, 0.4f));
        }
    }
}
