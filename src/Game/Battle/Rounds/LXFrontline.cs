namespace Lorvex;

/// <summary>
/// The rules of the mode that is played (capture, frontline, one life): what wins a round, who stands on which point, and when that
/// changes hands. Where the front runs, <see cref="LXFront"/> knows.
/// </summary>
public static partial class LXFrontline
{
    /// <summary>Capture points are in play.</summary>
    public static bool Points
    {
        get => Now.Points;
        set => Now.Points = value;
    }

    sealed class Memory
    {
        public bool Points = true;
    }

    static Memory Now => LXMatch.Settings.Own<Memory>();

    /// <summary>One soldier alone takes a neutral point in this time, three or more in a third of it.</summary>
    public const float CaptureSeconds = 24;

    const int MostCounted = 3;

    /// <summary>Who stands a floor above a point isn't on it.</summary>
    const float PointHeight = 4;

    public static string ModeName => Points ? "CAPTURE" : LXOneLife.Mode ? "ONE LIFE" : "FRONTLINE";

    /// <summary>What a round is won by.</summary>
    public static string Goal =>
        Points ? "Capture: take all 5 points and hold them 2 minutes to win (25 min max)"
        : LXOneLife.Mode ? "ONE LIFE: you only have one life. 100 tickets per side, the round ends at 0"
        : "Frontline: push the enemy back, 100 tickets per side";

    /// <summary>What this mode doesn't play for leaves the field.</summary>
    public static void Strip(List<LXBasePoint> points)
    {
        for (var i = points.Count - 1; i >= 0; i--)
        {
            var point = points[i];
            if (point && (point.HomeBase || Points)) continue;
            points.RemoveAt(i);
            if (point) point.Node.Active = false;
        }
    }

    /// <summary>Home bases are there without being seen; nobody runs into a pole that he can't see.</summary>
    public static void Hide(LXBasePoint? point)
    {
        if (!point) return;
        foreach (var seen in point.Node.GetAllBelow<VisibleComponent>(inactive: true)) seen.Enabled = false;
        foreach (var solid in point.Node.GetAllBelow<Collider>(inactive: true)) solid.Enabled = false;
    }

    /// <summary>Four times a second, on the host.</summary>
    public static void Tick(LXFrontGame game, float passed)
    {
        foreach (var point in game.Points)
        {
            point.Present[0] = 0;
            point.Present[1] = 0;
        }
        foreach (var soldier in LXBrain.All)
        {
            if (!LXFrontGame.Standing(soldier)) continue;
            var at = soldier.Here;
            var side = Math.Clamp(soldier.Team, 0, 1);
            foreach (var point in game.Points)
                if (point && point.Holds(at))
                    point.Present[side]++;
        }
        LXFront.Now.Refresh();
        if (Points && !LXNet.IsClient) Capture(game, passed);
    }

    /// <summary>A point goes neutral before the other side has it; while both stand on it nothing moves.</summary>
    public static void Capture(LXFrontGame game, float passed)
    {
        foreach (var point in game.Points)
        {
            if (!point || point.HomeBase) continue;
            var (a, b) = (point.Present[0], point.Present[1]);
            if (a > 0 == b > 0) continue;
            var step = Math.Min(a + b, MostCounted) * passed / CaptureSeconds;
            point.Control = Math.Clamp(point.Control + (a > 0 ? step : -step), -1, 1);

            var before = point.Owner;
            var owner = point.Control switch
            {
                1 => 0,
                -1 => 1,
                > 0 when before == 1 => -1,
                < 0 when before == 0 => -1,
                _ => before,
            };
            if (owner == before) continue;
            point.SetOwner(owner);
            if (game.Director)
            {
                var side = owner >= 0 ? owner : before;
                game.Director.Event(game.Director.Teams[side].Name + (owner >= 0 ? " captured point " : " lost point ")
                    + point.Label, side);
            }
            game.ChangedHands(point, owner, before);
        }
    }

    /// <summary>Is a place on a point?</summary>
    public static bool Holds(this LXBasePoint point, Vector3 at)
    {
        var away = at - point.Node.Position;
        return MathF.Abs(away.Y) < PointHeight && away.Flat.LengthSquared() < point.Radius * point.Radius;
    }
}
