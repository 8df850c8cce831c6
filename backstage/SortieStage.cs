using System.Collections;

namespace Lorvex.Backstage;

/// <summary>
/// An offline battle as a player has it, by keys and mouse alone: he runs to the front, goes down on his knee, aims, shoots,
/// reloads, bandages, throws, dies and comes back. With -lxplay 600 he does it for ten minutes, with -lxfilm 1 he saves a
/// picture each second, and quick ones when he shoots and is hit.
/// </summary>
public sealed class SortieStage : Stage
{
    /// <summary>Pixels of the mouse for a degree, with the usual sensitivity.</summary>
    const float PixelsPerDegree = 1 / (2.2f * 0.05f);

    // Metres from which he shoots at somebody, and throws at him.
    const float ShootsFrom = 110;
    const float ThrowsFrom = 28;

    public override string Shows => "a soldier's life in an offline battle by keys and mouse: fights, is hit, bandages, dies, comes back";

    public override string Size => "960x540";

    readonly Dictionary<string, int> done = [];
    readonly HashSet<Key> held = [];
    double nextPicture, burstUntil, nextThrow, reactAt, burstEnds, moodUntil;
    int film;
    LXBrain? enemy;

    public override void Build()
    {
        BeginGame();
        LXNet.HostOffline("Marko", Switches.Text("-map") ?? LXScenes.BattleScene, capture: true, 0,
            Switches.Number("-lxbots", 8), Switches.Number("-lxbots", 8));
    }

    public override IEnumerator Play()
    {
        yield return PlayerAtNoon();
        var until = Time.Now + Switches.Number("-lxplay", 20);
        var last = (LXBrain?)null;
        var lives = 0;
        var hurt = Time.Now;
        var from = Me!.Here;
        while (Time.Now < until && !LXEndScreen.Open)
        {
            yield return null;
            if (Film()) yield return Picture($"{film++:0000}");
            Tell();
            if (Me is not { Alive: true } me)
            {
                LetGo();
                if (last) Did("died");
                last = null;
                if (LXSpawnPick.Showing && Time.Now > moodUntil)
                {
                    moodUntil = Time.Now + 2;
                    Inject.Click(OnScreen(220, 400));
                }
                continue;
            }
            if (last != me)
            {
                last = me;
                lives++;
            }
            var wounds = LXHealth.Of(me);
            if (wounds.LastHit > hurt)
            {
                hurt = wounds.LastHit;
                burstUntil = Time.Now + 1;
                Did("was hit");
            }
            if (wounds.Down)
            {
                LetGo();
                Did("lay");
                if (Time.Now > moodUntil) moodUntil = Time.Now + 12;
                else if (moodUntil - Time.Now < 1.2)
                {
                    // he gives up
                    yield return Hold(Key.Backspace, 1);
                }
                continue;
            }
            if (wounds.Wounded && !enemy && !wounds.Treating && me.Bandages > 0) yield return Bandage(wounds);
            else Fight(me);
        }
        LetGo();
        Check(lives > 1 || Vector3.Distance(from, last ? last!.Here : from) > 5, "he didn't get anywhere");
        Result = $"{lives} lives; {string.Join(", ", done.Select(pair => $"{pair.Key} {pair.Value}"))}; {Me?.Kills} killed";
    }

    void Did(string what)
    {
        done[what] = done.GetValueOrDefault(what) + 1;
        Console.WriteLine($"{film:0000} {Time.Now:0.0} {what}");
    }

    double nextTold;

    /// <summary>Is there a war around him? Who is near, in metres, and by how many degrees beside where he looks.</summary>
    void Tell()
    {
        if (Switches.Number("-lxfilm", 0) == 0 || Time.Now < nextTold || Me is not { Alive: true } me) return;
        nextTold = Time.Now + 5;
        var eye = Camera.Main!.Node;
        string Near(int side) => string.Join(' ', LXBrain.All.Where(other => other && other != me && other.Alive && other.Team == side)
            .Select(other => (other.Here - eye.Position).Flat).OrderBy(static way => way.Length()).Take(3)
            .Select(way => $"{way.Length():0}/{Vectors.Angle(eye.Forward.Flat, way):0}"));
        Console.WriteLine($"{film:0000} {Time.Now:0.0} at {me.Here.X:0} {me.Here.Z:0}, allies {Near(me.Team)}, "
            + $"enemies {Near(1 - me.Team)}, "
            + $"fighting {LXBrain.All.Count(other => other && other.Alive && Time.Now - other.LastShotTime < 5)}, "
            + string.Join(' ', LXBasePoint.All.Select(point => $"{point.Label}{point.Owner}")));
    }

    bool Film()
    {
        var every = Switches.Number("-lxfilm", 0);
        if (every == 0 || Time.Now < nextPicture) return false;
        nextPicture = Time.Now + (Time.Now < burstUntil ? MathF.Min(0.1f * every, 0.5f) : every);
        return true;
    }

    // ---- his hands on keys and mouse ----

    void Press(Key key, bool down)
    {
        if (down ? held.Add(key) : held.Remove(key)) Inject.Hold(key, down);
    }

    void LetGo()
    {
        foreach (var key in held) Inject.Hold(key, false);
        held.Clear();
    }

    /// <summary>Turns toward a point as a hand does, and tells how many degrees are left.</summary>
    static float Turn(Vector3 at, float quick)
    {
        var eye = Camera.Main!.Node;
        var way = at - eye.Position;
        var now = LXBodycam.Gun(eye.Rotation).Forward;
        var yaw = Angles.Difference(now.Heading, way.Heading);
        var pitch = way.Pitch - now.Pitch;
        var move = new Vector2(yaw, -pitch) * Math.Clamp(quick * Time.Delta, 0, 1);
        Inject.Look(Vector2.Clamp(move, new(-300 * Time.Delta), new(300 * Time.Delta)) * PixelsPerDegree);
        return new Vector2(yaw, pitch).Length();
    }

    IEnumerator Bandage(LXHealth.State wounds)
    {
        Did("bandages");
        LetGo();
        Inject.Tap(Key.Digit4);
        yield return Pass(0.5f);
        var zone = Enumerable.Range(0, LXHealth.Zones).First(wounds.Bleeds);
        (float X, float Y)[] parts = [(960, 214), (960, 362), (960, 510), (1076, 430), (842, 430), (1000, 724), (920, 724)];
        yield return Click(parts[zone].X, parts[zone].Y);
        yield return Pass(0.5f);
        // the bandage, or the tourniquet
        yield return Click(wounds.Heavy[zone] > 0 && zone > 2 ? 960 : 548, 1004);
        yield return Pass(4);
        if (LXHealth.MenuOpen) Inject.Tap(Key.Digit4);
    }

    IEnumerator Pass(float seconds)
    {
        for (var until = Time.Now + seconds; Time.Now < until;)
        {
            yield return null;
            if (Film()) yield return Picture($"{film++:0000}");
        }
    }

    // ---- his head ----

    LXBrain? Seen(LXBrain me)
    {
        var eye = Camera.Main!.Node;
        // who stands in his base can't be hurt
        return LXBrain.All.Where(other => other && other.Alive && other.Team != me.Team && !LXHealth.Of(other).Down
            && !LXSafeZone.InOwnBase(other)
                && Vector3.Distance(other.Here, me.Here) < ShootsFrom && Vectors.Angle(eye.Forward, other.Here - eye.Position) < 50
                && !Physics.Ray(eye.Position, Chest(other) - eye.Position, Vector3.Distance(Chest(other), eye.Position), out _,
                    LXLayers.Ground))
            .MinBy(other => Vector3.Distance(other.Here, me.Here));
    }

    static Vector3 Chest(LXBrain other) => other.Body.Skeleton.Chest.Rigid.Position;

    void Fight(LXBrain me)
    {
        if (enemy is { Alive: true } && enemy && !LXHealth.Of(enemy).Down && !LXSafeZone.InOwnBase(enemy) && Time.FrameCount % 25 != 0)
            Shoot(me, enemy);
        else if (Seen(me) is { } seen)
        {
            if (enemy != seen)
            {
                reactAt = Time.Now + 0.3;
                burstEnds = 0;
            }
            enemy = seen;
        }
        else
        {
            enemy = null;
            Advance(me);
        }
    }

    void Shoot(LXBrain me, LXBrain other)
    {
        if (Time.Now < reactAt) return;
        var far = Vector3.Distance(me.Here, other.Here);
        if (other.Body.LastAttacker == me.Body && other.Body.LastAttackTime > lastStruck)
        {
            lastStruck = other.Body.LastAttackTime;
            Did("hits");
        }
        foreach (var key in (ReadOnlySpan<Key>)[Key.W, Key.LeftShift]) Press(key, false);
        Press(Key.LeftControl, far > 20);
        if (me.Reloading)
        {
            Press(Key.Mouse0, false);
            Press(Key.Mouse1, false);
            return;
        }
        var off = Turn(Chest(other), 9);
        Press(Key.Mouse1, off < 25);
        if (far < ThrowsFrom && far > 12 && Time.Now > nextThrow && me.Grenades > 0)
        {
            nextThrow = Time.Now + 40;
            Did("throws");
            burstUntil = Time.Now + 2;
            Inject.Tap(Key.G);
        }
        var width = MathF.Atan(0.25f / far) * Angles.ToDegrees;
        if (held.Contains(Key.Mouse0))
        {
            if (Time.Now > burstEnds) Press(Key.Mouse0, false);
        }
        else if (off < width && Time.Now > burstEnds + 0.35 && LXBattle.Instance!.OnFoot.Aims)
        {
            Did("shoots");
            if (Switches.Number("-lxfilm", 0) > 0)
                Console.WriteLine(
                    $"     at {far:0} m, {off:0.00} degrees beside him, aims at something "
                    + $"{Vector3.Distance(LXBattle.Instance.OnFoot.AimPoint, me.Here):0} m away");
            burstUntil = Time.Now + 0.6;
            burstEnds = Time.Now + (far < 30 ? 0.45 : 0.16);
            Press(Key.Mouse0, true);
        }
    }

    readonly Vector3[] corners = new Vector3[64];

    // Seconds that he keeps to the paths, and metres from a corner at which he turns: sooner, a door frame stops him.
    const float OnPaths = 30;
    const float DoorNear = 0.4f;

    void Advance(LXBrain me)
    {
        foreach (var key in (ReadOnlySpan<Key>)[Key.Mouse0, Key.Mouse1, Key.LeftControl]) Press(key, false);
        if (me.Ammo < me.Magazine / 2 && !me.Reloading)
        {
            Did("reloads");
            burstUntil = Time.Now + 3;
            Inject.Tap(Key.R);
        }
        var goal = LXBasePoint.All.Where(point => point.Owner != me.Team && !point.HomeBase)
            .MinBy(point => Vector3.Distance(point.Node.Position, me.Here));
        // he goes where it is loud
        var loud = LXBrain.All.Where(other => other && other.Alive && other.Team != me.Team && Time.Now - other.LastShotTime < 10
            && !LXSafeZone.InOwnBase(other)).MinBy(other => Vector3.Distance(other.Here, me.Here));
        var to = loud ? loud!.Here : goal ? goal!.Node.Position : me.Objective;
        // straight on, over what lies in his way; who gets no farther takes the paths for a while
        var moves = me.Body.Skeleton.PelvisVelocity.Flat.Length() > 0.3f;
        if (moves) movedAt = Time.Now;
        else if (Time.Now - movedAt > 2 && Time.Now > pathsUntil)
        {
            Nav.Path(me.Here, to, corners, out count);
            reached = 1;
            pathsUntil = Time.Now + OnPaths;
        }
        while (reached < count && (corners[reached] - me.Here).Flat.Length() < DoorNear) reached++;
        var next = Time.Now < pathsUntil && reached < count ? corners[reached] : to;
        // he looks around while he walks
        var wander = 14 * MathF.Sin((float)Time.Now * 0.9f);
        var ahead = me.Here + Rotations.Euler(0, wander, 0) * (next - me.Here).Flat.Normalised * 20;
        var off = Turn(ahead with { Y = Camera.Main!.Node.Position.Y - 0.5f }, 4);
        Press(Key.W, off < 60);
        Press(Key.LeftShift, off < 40 && Time.Now % 25 < 18);
        if (!moves && Time.FrameCount % 40 == 0) Inject.Tap(Key.Space);
    }

    double lastStruck;
    int count, reached;
    double movedAt, pathsUntil;
}
