using System.Collections;
using System.Diagnostics;

namespace Lorvex.Stages;

/// <summary>One soldier leads sixty others over everything that legs must cope with.</summary>
public sealed class CourseStage : Stage
{
    const float Lane = 1.25f;
    const float Row = 1.9f;
    const int Lanes = 6;

    /// <summary>Metres a second: who takes off or lands changes his speed by half as much.</summary>
    const float MostJerk = 12;

    // where things stand along x
    const float Slope = 6;
    const float Stairs = 15;
    const float Fence = 23.5f;
    const float Ledge = 28;
    const float Finish = 37;

    readonly List<Runner> runners = [];
    Playground ground = null!;
    Vector3 looked;

    public override string Shows => "61 soldiers walk in eight directions, run, crouch, take a slope, stairs, a fence, a ledge and a ditch";

    static float Height(float x, float z)
    {
        var hill = 1.5f * (Smooth.Step((x - Slope) / 3.4f) - Smooth.Step((x - Slope - 4.6f) / 2.6f));
        return hill + (Perlin.Noise(x * 0.5f, z * 0.5f) - 0.5f) * 0.12f - 1.1f * Smooth.Step((x - 34.2f) * 3)
            * Smooth.Step((35.5f - x) * 3);
    }

    public override void Build()
    {
        World.Begin<LXCorpses>();
        ground = new Playground(110, 0.5f, Height);
        var concrete = Playground.Paint(new Color(0.5f, 0.49f, 0.46f));
        var planks = Playground.Paint(new Color(0.4f, 0.33f, 0.25f));
        var wide = Lanes * Lane + 1;
        Vector3 At(float x, float y) => new(x, y, wide / 2 - 1);
        // up seven steps and down again
        Playground.Stairs(At(Stairs, 0), Vector3.UnitX, 7, 0.3f, wide);
        Playground.Stairs(At(Stairs + 14 * 0.3f, 0), -Vector3.UnitX, 7, 0.3f, wide);
        Playground.Block("fence", At(Fence, 0.5f), new Vector3(0.22f, 1.0f, wide), planks);
        Playground.Block("ledge", At(Ledge + 1.75f, 0.75f), new Vector3(3.5f, 1.5f, wide), concrete);

        LXWeaponDef[] rifles = [.. LXWeaponList.All.Where(weapon => weapon.Class is not (LXWeaponClass.Pistol or LXWeaponClass.Launcher))];
        for (var i = 0; i < Switches.Number("-lxrunners", 61); i++)
        {
            var z = i % Lanes * Lane;
            var soldier = LXSoldierTemplate.Spawn(ground.On(-i / Lanes * Row, z), 90, i == 0 ? "lead" : "runner");
            LXSkin.Follow(soldier.Body.Skeleton, LXWardrobe.Make(i % 2));
            LXGun.Equip(soldier.Body, rifles[i % rifles.Length]);
            runners.Add(soldier.Node.Add<Runner>());
        }
        Follow(new Vector3(0, 1, 0));
    }

    void Follow(Vector3 at) => ground.Eye.Look((looked = at) + new Vector3(0.3f, 0.4f, -4.2f), at, 34);

    public override IEnumerator Play()
    {
        // -lxfilm 5: every fifth step as a picture
        var every = Switches.Number("-lxfilm", 0);
        var film = 0;
        var watch = Stopwatch.StartNew();
        var steps = 0;
        var doing = "";
        var taken = 0.0;
        var worst = 0f;
        var lead = runners[0];
        while (!lead.Arrived && steps < 2200)
        {
            yield return null;
            steps++;
            foreach (var runner in runners) worst = MathF.Max(worst, runner.Jerk());
            Follow(Vector3.Lerp(looked, lead.Soldier.Here - new Vector3(0, 0.1f, 0), 0.2f));
            if (every > 0 && steps % every == 0) yield return Picture($"film-{film++:0000}");
            if (lead.Doing != doing)
            {
                doing = lead.Doing;
                taken = Time.Now + 0.5;
            }
            else if (Time.Now > taken)
            {
                taken = double.MaxValue;
                if (doing is not ("stand" or "walk" or "run" or "drop")) yield return Picture($"{lead.Done}-{doing}");
            }
        }
        Result = $"{watch.Elapsed.TotalMilliseconds / steps:0.0} ms a step, {lead.Soldier.Body.StepsTaken} steps, "
            + $"hips change their speed by up to {worst:0.0} m/s in one of them";
        Check(worst < MostJerk, $"somebody's hips change their speed by {worst:0.0} m/s within a step");
        Check(lead.Arrived, $"the first soldier got stuck at {lead.Soldier.Here}");
        var behind = runners.Count(runner => runner.Done < 5);
        Check(behind == 0, $"{behind} soldiers didn't get over the stairs");
    }

    /// <summary>Gives a soldier his orders, one after another.</summary>
    sealed class Runner : Component
    {
        public LXBrain Soldier = null!;
        public bool Arrived;
        public string Doing = "";

        /// <summary>How many parts of the course lie behind him.</summary>
        public int Done;

        float lane;
        Vector3? hips;
        Vector3 speed;

        /// <summary>By how much the speed of his hips has changed since the last step, in metres a second.</summary>
        public float Jerk()
        {
            var at = Soldier.Here;
            var before = speed;
            speed = hips is { } were ? (at - were) / Time.Delta : default;
            var first = hips == null || before == default;
            hips = at;
            return first ? 0 : (speed - before).Length();
        }

        protected override void Start()
        {
            Soldier = Get<LXBrain>()!;
            lane = Soldier.Here.Z;
            Run(Course());
        }

        void Order(Vector3 toward, float speed, LXCarry carry = LXCarry.LowReady, float crouch = 0, bool strafe = false) =>
            Soldier.Body.Orders = new LXOrders
        {
            Active = true, Move = speed > 0, MoveTo = toward, Speed = speed, Carry = carry, Crouch = crouch,
            Strafe = strafe, Face = strafe || speed == 0, FaceTo = Soldier.Here + new Vector3(20, 0.5f, 0),
        };

        void Begin(string what)
        {
            if (what == Doing) return;
            Doing = what;
            Done++;
        }

        IEnumerator Hold(string what, float seconds, Func<Vector3> way, float speed, LXCarry carry, float crouch = 0)
        {
            Begin(what);
            for (var until = Time.Now + seconds; Time.Now < until;)
            {
                Order(Soldier.Here + way() * 3, speed, carry, crouch, strafe: true);
                yield return null;
            }
        }

        IEnumerator Go(string what, float x, float speed, LXCarry carry, float crouch = 0)
        {
            Begin(what);
            while (Soldier.Here.X < x)
            {
                Order(new Vector3(Soldier.Here.X + 3, 0, lane), speed, carry, crouch);
                yield return null;
            }
        }

        IEnumerator Leap(string what, bool jump)
        {
            Begin(what);
            while (!Soldier.Body.Leap.Try(Vector3.UnitX, jump)) yield return null;
            yield return null;
            while (Soldier.Body.Leap.Kind != Leaping.MoveKind.None || !Soldier.Body.IsGrounded) yield return null;
        }

        IEnumerator Course()
        {
            yield return Hold("stand", 1, () => default, 0, LXCarry.LowReady);
            for (var direction = 0; direction < 8; direction++)
            {
                var way = Rotations.Euler(0, 90 + direction * 135, 0).Forward;
                yield return Hold("strafe", 0.7f, () => way, 1.35f, LXCarry.Aim);
            }
            yield return Go("walk", 2, 1.4f, LXCarry.LowReady);
            yield return Go("crouch", 4, 1.4f, LXCarry.HighReady, 1);
            yield return Go("slope", Slope + 8, 1.5f, LXCarry.HighReady);
            yield return Go("stairs", Stairs + 5, 1.5f, LXCarry.HighReady);
            yield return Go("run", Fence - 1.1f, 3.4f, LXCarry.Sprint);
            yield return Leap("vault", jump: false);
            yield return Go("run", Ledge - 0.9f, 2.8f, LXCarry.Sprint);
            yield return Leap("climb", jump: false);
            yield return Go("drop", 33.7f, 2.6f, LXCarry.Sprint);
            yield return Leap("jump", jump: true);
            yield return Go("sprint", Finish, 5.6f, LXCarry.Sprint);
            Arrived = true;
            yield return Hold("stand", 1000, () => default, 0, LXCarry.LowReady);
        }
    }
}
