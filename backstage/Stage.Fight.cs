using System.Collections;

namespace Lorvex.Backstage;

/// <summary>A player who fights. With -lxfilm 1 he saves a picture each second, and quick ones when he shoots and is hit.</summary>
public abstract partial class Stage
{
    int film;
    double filmed, nextTold;

    static float FilmEvery => Switches.Number("-lxfilm", 0);

    protected Fighter NewFighter(Hands hands) => new(hands, what => Console.WriteLine($"{film:0000} {Time.Now:0.0} {what}"));

    /// <summary>Seconds that he plays of the next round.</summary>
    const float OfNextRound = 20;

    /// <summary>For so long, or until the round has ended and the next one begun.</summary>
    protected IEnumerator FightRound(Fighter fighter, double seconds = double.MaxValue)
    {
        var battle = LXBattle.Instance!;
        var came = Time.Real;
        var until = Time.Now + seconds;
        yield return Fight(fighter, () => LXEndScreen.Open || Time.Now >= until);
        Result = $"{fighter.Deeds}; {LXNet.MySoldier?.Kills ?? 0} killed";
        if (!LXEndScreen.Open) yield break;

        Result = $"{LXScenes.CurrentMap}: {battle.Kills.Last(static line => line.IsEvent).Text} "
            + $"({LXHudTop.Tickets(0)}:{LXHudTop.Tickets(1)}) after {(LXNet.IsHost ? battle.BattleTime : Time.Real - came) / 60:0.0} "
            + $"minutes; {Result}";
        Console.WriteLine(Result);
        yield return Wait.Seconds(1);
        yield return Picture($"{film:0000}-end");
        yield return Wait.Until(() => LXBattle.Instance != battle && !LXScene.Bunker && Me is { Alive: true } && !LXLoader.Busy);
        yield return Wait.Seconds(1);
        yield return Picture($"{film:0000}-next");
        Check(!LXEndScreen.Open, "the end lies over the next round");
        until = Time.Now + OfNextRound;
        yield return Fight(fighter, () => Time.Now >= until);
    }

    IEnumerator Fight(Fighter fighter, Func<bool> over)
    {
        while (!over())
        {
            yield return null;
            var every = Time.Now < fighter.ExcitingUntil ? MathF.Min(0.1f * FilmEvery, 0.5f) : FilmEvery;
            if (every > 0 && Time.Now - filmed >= every)
            {
                filmed = Time.Now;
                yield return Picture($"{film++:0000}");
            }
            Tell();
            fighter.Frame();
        }
        fighter.Rest();
    }

    /// <summary>Is there a war around him? Who is near, in metres, and by how many degrees beside where he looks.</summary>
    void Tell()
    {
        if (FilmEvery == 0 || Time.Now < nextTold || Me is not { Alive: true } me) return;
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
}
