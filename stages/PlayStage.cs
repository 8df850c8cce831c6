using System.Collections;

namespace Lorvex.Stages;

/// <summary>From the menu into a fight, as a player would go there: by mouse and keys.</summary>
public sealed class PlayStage : Stage
{
    public override string Shows =>
        "menu, \"Offline\", a soldier who walks, looks, aims, shoots, dies and comes back; and a menu that has forgotten him";

    public override string Size => "960x540";

    public override void Build()
    {
        BeginGame();
        Scenes.Load(LXScenes.BootScene);
    }

    int film;

    /// <summary>Lets time pass, and with -lxfilm n saves every n-th frame.</summary>
    IEnumerator Pass(float seconds)
    {
        var every = Switches.Number("-lxfilm", 0);
        for (var until = Time.Now + seconds; Time.Now < until;)
        {
            yield return null;
            // this is about him, not about luck
            foreach (var enemy in LXBrain.All.Where(static soldier => soldier.Team == 1).ToArray()) enemy.Enabled = false;
            if (every > 0 && film++ % every == 0) yield return Picture($"film-{film / every:0000}");
        }
    }

    protected override IEnumerator Hold(Key key, float seconds)
    {
        Inject.Hold(key, true);
        yield return Pass(seconds);
        Inject.Hold(key, false);
        yield return null;
    }

    public override IEnumerator Play()
    {
        yield return Wait.Until(static () => InMenu);
        Quality.Samples = 1;
        World.First<LXMortar>()!.Enabled = false;
        yield return IntoBattle();
        yield return LookAround();
        yield return Help(Me!);
        yield return LeaveTheBase();
        yield return Shoot();
        yield return BeWounded(Me!);
        yield return Die(Me!);
        yield return ComeBack(Me!);
        yield return Leave();
        Result = $"{fired} shots in 0.4 s; while running the eye is pushed by {eye.Most:0} m/s2, the head by {head.Most:0}";
    }

    readonly Bobbing eye = new(), head = new();
    int fired;

    IEnumerator IntoBattle()
    {
        // the row "Offline"
        yield return Click(344, 373);
        yield return Pass(0.5f);
        yield return Press("REVIRURO");
        yield return Pass(0.3f);
        yield return Picture("0-set-up");
        yield return Press("START THE BATTLE");
        yield return Wait.Until(static () => LXLoader.Busy);
        yield return Wait.Until(static () => !LXLoader.Busy && Me);
        yield return Pass(1);
        yield return Picture("1-first-look");
    }

    IEnumerator LookAround()
    {
        var from = Me!.Here;
        yield return Hold(Key.W, 2);
        Check(Vector3.Distance(Me.Here.Flat, from.Flat) > 1.5f,
            $"he walked only {Vector3.Distance(Me.Here.Flat, from.Flat):0.0} m in two seconds");
        yield return Picture("2-walked");
        Inject.Look(new Vector2(300, 0));
        yield return Pass(0.3f);
        Inject.Look(new Vector2(-300, 0));
        yield return Pass(0.3f);
    }

    /// <summary>Nobody may shoot there.</summary>
    IEnumerator LeaveTheBase()
    {
        Inject.Hold(Key.LeftShift, true);
        Inject.Hold(Key.W, true);
        Camera.Main!.Enabled = false;
        for (var until = Time.Now + 25; Time.Now < until && LXSafeZone.InOwnBase(Me);)
        {
            yield return null;
            if (!Me) break;
            eye.Add(LXBattle.Instance!.View!.Node.Position.Y);
            head.Add(Me.Body.Skeleton.Head.Rigid.Position.Y);
        }
        Camera.Main!.Enabled = true;
        yield return Pass(0.3f);
        yield return Picture("3-runs");
        Inject.Hold(Key.W, false);
        Inject.Hold(Key.LeftShift, false);
    }

    IEnumerator Shoot()
    {
        Inject.Hold(Key.Mouse1, true);
        yield return Pass(1);
        yield return Picture("4-aims");
        Inject.Tap(Key.B);
        yield return Pass(0.1f);
        var full = Me!.Ammo;
        yield return Hold(Key.Mouse0, 0.4f);
        yield return Picture("5-shoots");
        fired = full - Me.Ammo;
        Check(fired > 2, $"an automatic rifle fired {fired} shots in 0.4 s");
        Inject.Hold(Key.Mouse1, false);
        Inject.Tap(Key.R);
        yield return Pass(1);
        yield return Picture("6-reloads");
        yield return Wait.Until(static () => !Me!.Reloading);
        yield return Pass(0.1f);
        Check(Me.Ammo == full, $"{Me.Ammo} of {full} rounds after reloading");
        // far away
        Inject.Look(new Vector2(0, 150));
        yield return Pass(0.2f);
        Inject.Tap(Key.G);
        yield return Pass(0.9f);
        yield return Picture("7-throws");
        Inject.Look(new Vector2(0, -150));
        yield return Pass(1);
    }

    /// <summary>A wound in the leg, and a bandage on it; then bullets that pass by.</summary>
    IEnumerator BeWounded(LXBrain me)
    {
        var wounds = LXHealth.Of(me);
        wounds.Light[LXHealth.LeftLeg] = 1;
        wounds.LastHit = Time.Now;
        yield return Pass(1);
        yield return Picture("8-bleeds");
        yield return Bandage(990, 787, "8");
        yield return Pass(3.2f);
        Check(!wounds.Wounded && me.Bandages == 3, "the bandage didn't help");

        // into the ground before his feet
        var eyes = Camera.Main!.Node.Position;
        for (var i = 0; i < 3; i++) LXBullets.Fire(null, eyes + new Vector3(0.5f, 6, 0), -Vector3.UnitY, LXWeaponList.Get("ak74")!);
        yield return Pass(0.1f);
        Check(LXSuppress.Level > 0.5f, "bullets that pass by don't frighten him");
        yield return Picture("8-ducks");
    }

    /// <summary>Down, without hope; an ally did it.</summary>
    IEnumerator Die(LXBrain me)
    {
        var wounds = LXHealth.Of(me);
        wounds.LastBy = LXBrain.All.First(soldier => soldier != me && soldier.Team == 0 && soldier.Alive);
        LXHealth.GoDown(me);
        wounds.Heavy[LXHealth.Chest] = 1;
        yield return Pass(2);
        yield return ReadablePicture("8-down");
        yield return LookAroundLying(me);
        yield return Hold(Key.Backspace, 1);
        yield return Pass(0.4f);
        Check(!me.Alive, "he can't give up");
        yield return Picture("8-dies");
        yield return Pass(1);
        yield return Picture("8-dead");
    }

    IEnumerator ComeBack(LXBrain old)
    {
        yield return Wait.Until(static () => LXSpawnPick.Showing);
        yield return Pass(0.1f);
        yield return Picture("9-chooses");
        // a pause lies over all that, and leaves him the choice
        Inject.Tap(Key.Escape);
        yield return Wait.Frames(5);
        yield return Picture("9-pauses");
        Inject.Tap(Key.Escape);
        yield return Wait.Frames(5);
        Check(LXSpawnPick.Showing, "after the pause there is no choice any more");
        // his base is the first on the left
        var asked = Time.Now;
        yield return Click(220, 400);
        yield return Wait.Until(static () => Me);
        Check(Me != old && LXSafeZone.InOwnBase(Me), "he didn't come back at his base");
        Check(Time.Now - asked < 8, $"he was away for {Time.Now - asked:0} s");
        yield return Pass(0.3f);
        yield return Picture("10-next-life");
    }

    IEnumerator Leave()
    {
        // Escape, "LEAVE THE BATTLE"
        Inject.Tap(Key.Escape);
        yield return Wait.Frames(5);
        yield return Picture("11-pauses");
        yield return Click(960, 702);
        yield return Wait.Until(static () => InMenu);
        yield return Wait.Seconds(1);
        yield return Picture("12-menu");
        var left = Leftovers.Find();
        Check(left.Count == 0, $"{left.Count} static fields hold on to the battle:\n    {string.Join("\n    ", left)}");
        Check(!LXVaskView.Now.Active, "in the menu he still has arms before his eyes");
    }

    /// <summary>Whichever way he looks, his eyes are outside his vest and above the ground.</summary>
    IEnumerator LookAroundLying(LXBrain me)
    {
        const float QuarterTurn = 90 / (2.2f * 0.05f);
        const float OutsideVest = 0.33f;
        for (var turn = 0; turn < 4; turn++)
        {
            Inject.Look(new Vector2(QuarterTurn, 0));
            yield return Pass(0.4f);
            yield return Picture($"8-lies-{turn}");
            var eye = Camera.Main!.Node.Position;
            var chest = me.Body.Skeleton.Chest.Node.Position;
            Check(Vector3.Distance(eye, chest) > OutsideVest, $"lying he looks out of his own vest, {Vector3.Distance(eye, chest):0.00} m");
            Check(eye.Y > LXTrenchField.Now.HeightAt(eye), "lying he looks out of the ground");
        }
    }

    /// <summary>An ally goes down: he drags him away and bandages him.</summary>
    IEnumerator Help(LXBrain me)
    {
        const float LooksDown = 250;
        var allies = LXBrain.All.Where(soldier => soldier != me && soldier.Team == me.Team && soldier.Alive).ToList();
        // his comrades would be quicker, and an enemy's bullet needs a bandage more
        foreach (var other in LXBrain.All)
            if (other != me) other.Enabled = false;
        // who was hit at the front already needs more than one bandage
        var mate = allies.Find(static ally => LXHealth.Peek(ally) is null or { Hits: 0, Wounded: false }) ?? allies[0];
        // he may have come as far as a trench by now: he falls on the level ground of his base
        mate.Teleport(me.Here + Camera.Main!.Node.Forward.Flat.Normalised * 3);
        LXHealth.Of(mate).Light[LXHealth.Chest] = 1;
        LXHealth.GoDown(mate);
        Inject.Look(new Vector2(0, -LooksDown));
        yield return Pass(1.5f);
        var beside = mate.Here - Camera.Main!.Node.Forward.Flat.Normalised * 1.4f;
        if (Physics.Ray(beside + Vector3.UnitY, -Vector3.UnitY, 5, out var ground)) me.Teleport(ground.Point);
        yield return Pass(0.5f);
        Inject.Tap(Key.E);
        yield return Pass(0.2f);
        Check(LXHealth.Dragging(me), $"he can't take hold of an ally {Vector3.Distance(me.Here, mate.Here):0.0} m away");
        var from = mate.Here;
        yield return Hold(Key.S, 2.5f);
        yield return Picture("2-drags");
        Check(Vector3.Distance(mate.Here, from) > 0.5f, $"he dragged him only {Vector3.Distance(mate.Here, from):0.0} m");

        yield return Bandage(640, 340, "2");
        yield return Pass(4);
        Check(!LXHealth.IsDown(mate), $"the bandage didn't bring him back: {LXHealth.Describe(mate)}");
        Inject.Look(new Vector2(0, LooksDown));
        foreach (var ally in allies) ally.Enabled = true;
        yield return Pass(0.3f);
    }

    /// <summary>On the page that shows a body: a click on the wounded part, one on the bandage.</summary>
    IEnumerator Bandage(float x, float y, string picture)
    {
        Inject.Tap(Key.Digit4);
        yield return Pass(0.2f);
        yield return Click(x, y);
        yield return Picture($"{picture}-medic");
        yield return Click(548, 1004);
        yield return Pass(0.5f);
        yield return Picture($"{picture}-bandages");
    }

    /// <summary>How hard something is pushed up and down.</summary>
    sealed class Bobbing
    {
        readonly Queue<float> last = [];

        /// <summary>Metres a second squared, as 95 of 100 frames have it at most; his way may lead through a trench.</summary>
        public float Most => pushes.Count > 0 ? pushes.Order().ElementAt(pushes.Count * 95 / 100) : 0;

        readonly List<float> pushes = [];

        public void Add(float height)
        {
            last.Enqueue(height);
            if (last.Count < 3) return;
            var (a, b, c) = (last.Dequeue(), last.First(), height);
            pushes.Add(MathF.Abs(a - 2 * b + c) / (Time.Delta * Time.Delta));
        }
    }
}
