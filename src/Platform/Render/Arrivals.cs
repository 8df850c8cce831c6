namespace Lorvex.Platform;

/// <summary>
/// What comes into view for the first time: a rifle of a new kind, the near shape of a house. Another thread makes it ready for the GPU,
/// and no frame takes much of it; for these few frames things at some distance are missing, or have less detail.
/// </summary>
static class Arrivals
{
    /// <summary>Metres: what is nearer is drawn at once.</summary>
    public const float Near = 6;

    /// <summary>Seconds: in longer frames nobody feels what is new, and would miss it for longer.</summary>
    const float QuickFrame = 0.05f;

    /// <summary>What a frame takes of meshes that are ready; one at least.</summary>
    const int MostCorners = 30_000;

    /// <summary>Corners of what is drawn at once: another thread would take longer to begin.</summary>
    public const int Few = 1000;

    /// <summary>Frames in which nobody asked for something.</summary>
    public const int Forgotten = 30;

    static int lookFrame, meshFrame, corners;

    /// <summary>Looks whose pictures are read at the same time: each takes megabytes until the GPU has it.</summary>
    static readonly Look?[] reading = new Look?[4];

    /// <summary>The present picture can do without. One that is kept can't.</summary>
    public static bool Wait { get; private set; }

    static Camera? drawing;

    /// <param name="camera">None: a picture that is kept.</param>
    public static void Begin(Camera? camera)
    {
        drawing = camera;
        if (camera) camera!.Lacked = false;
        Wait = camera && (!camera!.Target || camera.Patient) && !Renderer.Covered && !Rehearsal.Runs
            && !Pictures.Asked && !Pictures.DrawOnlyAsked && Time.UnscaledDelta < QuickFrame;
    }

    /// <summary>Something is missing in the present picture.</summary>
    public static void Miss()
    {
        if (drawing) drawing!.Lacked = true;
    }

    /// <summary>
    /// Who reads the same pictures already, and gives it his place: what runs or turns red has another look in each frame, and would never
    /// come.
    /// </summary>
    public static Look? TakesOver(Look look)
    {
        var place = Array.FindIndex(reading, other => other != null && other.TextureList.AsSpan().SequenceEqual(look.TextureList));
        if (place < 0) return null;
        var other = reading[place];
        reading[place] = look;
        return other;
    }

    /// <summary>Its turn has come. Who went out of sight waits no longer.</summary>
    public static bool Begins(Look look)
    {
        var place = Array.FindIndex(reading, static other => other?.GaveUp != false);
        if (place < 0) return false;
        reading[place] = look;
        return true;
    }

    /// <summary>One a frame.</summary>
    public static bool Takes(Look look)
    {
        if (lookFrame == Time.FrameCount) return false;
        lookFrame = Time.FrameCount;
        if (Array.IndexOf(reading, look) is >= 0 and var place) reading[place] = null;
        return true;
    }

    /// <summary>Corners that other threads make ready, or have ready, at the same time.</summary>
    const int MostComing = 4 * MostCorners;

    static readonly List<Mesh> coming = [];

    /// <summary>Its turn has come. Who went out of sight waits no longer.</summary>
    public static bool Begins(Mesh mesh)
    {
        lock (coming)
        {
            if (IsFull(mesh))
            {
                coming.RemoveAll(static other => other.GaveUp);
                if (IsFull(mesh)) return false;
            }
            coming.Add(mesh);
            return true;
        }
    }

    static bool IsFull(Mesh mesh)
    {
        var sum = 0;
        foreach (var other in coming) sum += other.CornerCount;
        return sum > 0 && sum + mesh.CornerCount > MostComing;
    }

    public static void Came(Mesh mesh)
    {
        lock (coming) coming.Remove(mesh);
    }

    public static bool TakesMesh(int ofCorners)
    {
        if (meshFrame != Time.FrameCount)
        {
            meshFrame = Time.FrameCount;
            corners = 0;
        }
        if (corners > 0 && corners + ofCorners > MostCorners) return false;
        corners += ofCorners;
        return true;
    }
}

sealed partial class Look
{
    Task? coming;
    bool there;
    int asked;

    /// <summary>The GPU has its pictures, or may have them now.</summary>
    public bool There => there || (there = Comes());

    bool Comes()
    {
        asked = Time.FrameCount;
        var among = Fabrics.Shares(this);
        if (coming == null)
        {
            if (!Array.Exists(TextureList, IsMissing)) return true;
            coming = Arrivals.TakesOver(this)?.coming;
            if (coming == null && !Arrivals.Begins(this)) return false;
            coming ??= Task.Run(() =>
            {
                foreach (var picture in TextureList)
                    if (picture is { Read: true }) picture.MakeReady(Among(picture));
            });
        }
        if (!coming.IsCompleted || !Arrivals.Takes(this)) return false;
        coming = null;
        // who shows one of them as well may have given it up meanwhile: then it comes once more
        return !Array.Exists(TextureList, picture => IsMissing(picture) && !picture!.IsReady(Among(picture)));

        bool? Among(Texture picture) => among ? Fabrics.Packs(picture) : null;

        bool IsMissing(Texture? picture) => picture is { Read: true } && (among ? !picture.Piled : picture.Waits);
    }

    /// <summary>Nobody wants to see it any more: then its pictures needn't be kept ready.</summary>
    public bool GaveUp
    {
        get
        {
            if (Time.FrameCount - asked < Arrivals.Forgotten || coming is { IsCompleted: false }) return false;
            coming = null;
            foreach (var picture in TextureList)
                if (picture is { Read: true }) picture.Unready();
            return true;
        }
    }
}

public sealed partial class Mesh
{
    Task<Freight>? coming;
    int comingVersion, asked;

    /// <summary>What the GPU has of its shapes, as long as this one isn't there. None: it has nothing, and somebody can wait.</summary>
    /// <param name="finest">The first of them.</param>
    /// <param name="near">Then nobody can.</param>
    internal Mesh? Meanwhile(Mesh finest, bool near)
    {
        var there = (Mesh?)null;
        var passed = false;
        for (var shape = finest; shape != null && !(passed && there != null); shape = shape.Rougher)
        {
            passed |= shape == this;
            if (!shape.Waits) there = shape;
        }
        // what changed must be seen
        if (there == null && (near || CornerCount < Arrivals.Few || geometry != null)) return this;
        return Comes() ? this : there;
    }

    bool Comes()
    {
        asked = Time.FrameCount;
        if (coming != null && comingVersion != Version) TakeFreight();
        if (coming == null)
        {
            if (!Arrivals.Begins(this)) return false;
            coming = Task.Run(() => Freight.Of(this));
            comingVersion = Version;
        }
        return coming.IsCompleted && Arrivals.TakesMesh(CornerCount);
    }

    /// <summary>Nobody wants to see it any more.</summary>
    internal bool GaveUp
    {
        get
        {
            if (Time.FrameCount - asked < Arrivals.Forgotten || coming is { IsCompleted: false }) return false;
            Finished()?.Give();
            return true;
        }
    }

    /// <summary>Brings it a little nearer to the GPU, before it is seen. True: it is there.</summary>
    public bool Approach()
    {
        if (Waits && Comes()) _ = Geometry;
        return !Waits;
    }

    /// <summary>The GPU has nothing of it, and this picture can do with another shape: a few frames later it is there.</summary>
    public bool ComesLater
    {
        get
        {
            if (geometry != null || !Arrivals.Wait || Approach()) return false;
            Arrivals.Miss();
            return true;
        }
    }

    /// <summary>The GPU needn't keep what can be made again.</summary>
    public void Recede()
    {
        if (Source == null || coming != null) return;
        geometry?.Free();
        geometry = null;
    }

    /// <summary>All of it, if another thread has made it ready.</summary>
    internal Freight? TakeFreight()
    {
        if (coming == null) return null;
        Arrivals.Came(this);
        var made = Finished();
        if (comingVersion == Version) return made;
        made?.Give();
        return null;
    }

    Freight? Finished()
    {
        var made = coming is { IsCompletedSuccessfully: true } ? coming.Result : null;
        coming = null;
        return made;
    }
}
