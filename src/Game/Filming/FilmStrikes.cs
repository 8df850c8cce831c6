namespace Lorvex;

/// <summary>What falls on cue.</summary>
public sealed class FilmStrikes
{
    public enum Kind { DroneFpv, Gerbera, Mortar, Explosion }

    /// <summary>As a director reads them.</summary>
    public static readonly string[] StrikeNames = ["DRONE FPV", "GERBERA", "MORTIER", "EXPLOSION"];

    // Shells of a salvo, and seconds between the strikes of one order.
    const int Shells = 3;
    const float Between = 0.6f;

    /// <param name="At">In game time: a slow battle has slow strikes.</param>
    public readonly record struct Strike(double At, Kind Kind, Vector3 P);

    readonly List<Strike> waiting = [];
    readonly List<FilmFpv> flights = [];

    public int Waiting => waiting.Count;

    /// <summary>One after the other, in the order of the points.</summary>
    public void Order(Kind kind, IEnumerable<Vector3> points, float delay)
    {
        foreach (var (i, point) in points.Index()) waiting.Add(new(Time.Now + delay + Between * i, kind, point));
    }

    public void Cancel() => waiting.Clear();

    public void Clear()
    {
        waiting.Clear();
        flights.Clear();
    }

    public void Frame()
    {
        for (var i = waiting.Count - 1; i >= 0; i--)
        {
            var due = waiting[i];
            if (due.At > Time.Now) continue;
            // one that fails isn't tried again
            waiting.RemoveAt(i);
            try
            {
                Fire(due.Kind, due.P);
            }
            catch (Exception error)
            {
                Log.Warn($"[LX] CINÉ frappe : {error.Message}");
            }
        }
    }

    /// <summary>When the camera has its place for this frame.</summary>
    public void Late() => flights.RemoveAll(static flight => !flight.Fly());

    /// <summary>At once.</summary>
    public void Fire(Kind kind, Vector3 point)
    {
        if (kind == Kind.Mortar) LXMortar.Call(point, Shells);
        else if (kind == Kind.Gerbera) LXGerbera.StrikeAt(point + new Vector3(0, 0.5f, 0));
        else if (kind == Kind.DroneFpv) flights.Add(FilmFpv.Launch(point));
        else if (LXCombat.Instance) LXCombat.Explode(point + new Vector3(0, 0.2f, 0));
    }
}
