using System.Collections;

namespace Lorvex;

/// <summary>
/// "-lxshots folder": the game photographs itself, without anybody at the keys. This file is what all series share;
/// LXCapture.Pass.cs says what is photographed when. Who starts the battle is another matter: a person, or LXTestClient.
/// </summary>
public sealed partial class LXCapture : Component
{
    const int Width = 1280;
    const int Height = 720;

    // Of JPEGs, of the screen and of a camera.
    const int ScreenQuality = 82;
    const int CameraQuality = 85;

    /// <summary>Before everything else that a harness camera sees.</summary>
    const float Nearest = 0.05f;

    static string? dir;

    /// <summary>It takes its pictures.</summary>
    public static bool Runs => dir != null;

    /// <summary>How many pictures there are so far, of the screen and of cameras.</summary>
    static int shots;

    /// <summary>The soldier is posing: LXTestClient holds him still, looking along the most open direction.</summary>
    public static bool Studio { get; internal set; }

    /// <summary>The run drives the soldier itself: LXTestClient only keeps him in its hands.</summary>
    public static bool Manual { get; private set; }

    /// <summary>The screens of the menu are still being photographed: the battle has to wait.</summary>
    public static bool InMenu { get; private set; }

    public static void Boot()
    {
        if (LXUnattended.Folder("-lxshots") is not { } folder) return;
        Into(folder);
        InMenu = true;
        LXWeather.TestNoon();
        var capture = new Node("Lorvex capture").Keep().Add<LXCapture>();
        capture.Run(capture.Pass());
    }

    /// <summary>Where pictures go from now on.</summary>
    internal static void Into(string folder)
    {
        dir = folder;
        LXOverrides.Now.ForPictures = true;
        LXPerfMode.Reapply();
    }

    // ---- what is missing ----

    static readonly List<string> missing = [];

    /// <summary>Somebody or something couldn't be photographed: the log names it, and at the end so does the program's code.</summary>
    static void Miss(string name)
    {
        missing.Add(name);
        Log.Error($"[LX] capture {name} : manque");
    }

    static void Quit()
    {
        if (missing.Count > 0) Log.Error($"[LX] captures : {missing.Count} manquent : {string.Join(", ", missing)}");
        Engine.Quit(missing.Count > 0 ? 1 : 0);
    }

    // ---- pictures ----

    static string FileOf(string name) => Path.Combine(dir!, name + ".jpg");

    /// <summary>The finished screen.</summary>
    public static Wait Shot(string name)
    {
        Pictures.SaveScreen(FileOf(name), ScreenQuality);
        shots++;
        Log.Info($"[LX] capture {name}");
        return Wait.EndOfFrame;
    }

    /// <summary>What one camera sees, without screens; a scene may have taken it away meanwhile.</summary>
    public static IEnumerator CamShot(Camera? camera, string name)
    {
        if (camera)
        {
            Pictures.Save(camera!, FileOf(name), Width, Height, quality: CameraQuality);
            shots++;
        }
        yield return Wait.EndOfFrame;
        Log.Info($"[LX] capture {name}{(camera ? "" : " sautée (caméra détruite pendant un changement de scène)")}");
    }

    // ---- cameras ----

    static Camera? BattleView => LXBattle.Instance is { View: { } view } && view ? view : Camera.Main;

    /// <summary>One more camera, as another one is set. It only draws when it is photographed, and goes with its scene.</summary>
    static Camera Tripod(string name, Camera like, float far, float wide = 60)
    {
        var eye = new Node(name).Add<Camera>();
        eye.CopyFrom(like);
        eye.Enabled = false;
        eye.Near = Nearest;
        eye.Far = far;
        eye.FieldOfView = wide;
        return eye;
    }

    static IEnumerator From(Camera eye, Vector3 place, Vector3 at, string name)
    {
        if (eye) eye.Node.SetPose(place, Rotations.Look(at - place));
        return CamShot(eye, name);
    }

    /// <summary>The same, but around a wall, or as near as it lets it.</summary>
    static IEnumerator Near(Camera eye, Vector3 place, Vector3 at, string name) => From(eye, Free(place, at), at, name);

    /// <summary>As far from there as wanted and with a free look at it, on this side if it can be.</summary>
    internal static Vector3 Free(Vector3 place, Vector3 at)
    {
        var from = at + 0.25f * Up;
        var best = place;
        var farthest = 0f;
        foreach (var aside in new[] { 0, 30, -30, 60, -60, 100, -100, 140, -140, 180 })
        {
            var way = Turned(place - at, aside) + at - from;
            var free = Physics.Ray(from, way, way.Length(), out var hit, LXLayers.Ground) ? hit.Distance - 0.1f : way.Length();
            if (free > farthest + 0.05f)
            {
                farthest = free;
                best = from + free * way.Normalised;
            }
            if (free >= way.Length()) break;
        }
        return best;
    }

    // ---- around ----

    static Vector3 Up => Vector3.UnitY;

    static Vector3 Turned(Vector3 way, float degrees) => Rotations.Around(Vector3.UnitY, degrees) * way;

    /// <summary>
    /// The ground, a roof or whatever is met first below a point; beyond the field the land that one only sees, and its own height where
    /// there is nothing.
    /// </summary>
    static Vector3 Floor(Vector3 at, float from = 200)
    {
        if (Physics.Ray(at + Up * from, -Up, 2 * from, out var hit, LXLayers.Ground)) return at with { Y = hit.Point.Y };
        var field = LXTrenchField.Now;
        return field.OnlySeen(at) ? at with { Y = field.CountryHeight } : at;
    }

    /// <summary>Where one sees farthest: of 24 headings the one whose three rays, so many degrees apart, reach farthest together.</summary>
    internal static Vector3 OpenWay(Vector3 eye, float reach, float apart)
    {
        var best = Vector3.UnitZ;
        var most = -1f;
        for (var i = 0; i < 24; i++)
        {
            var sum = 0f;
            for (var side = -1; side <= 1; side++)
            {
                var way = Turned(Vector3.UnitZ, 15 * i + apart * side);
                // not the arms that he holds out
                sum += Physics.Ray(eye + 0.6f * way, way, reach, out var hit, LXLayers.Ground) ? hit.Distance : reach;
            }
            if (sum > most)
            {
                best = Turned(Vector3.UnitZ, 15 * i);
                most = sum;
            }
        }
        return best;
    }

    /// <summary>A step that may fail, and leaves the others alone.</summary>
    static bool Try(string what, Action step)
    {
        try
        {
            step();
            return true;
        }
        catch (Exception error)
        {
            Log.Warn($"[LX] {what} : {error.Message}");
            return false;
        }
    }
}
