using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>
/// All that can be drawn, side by side in memory: each view goes through it with its own eye. Written anew before the
/// cameras of a frame draw, and before one that draws in between.
/// </summary>
static class Visible
{
    readonly record struct Entry(Bounds Bounds, uint Layer, ShadowMode Shadows, VisibleComponent What);

    static readonly List<Entry> entries = [];
    static int frame;

    /// <summary>Counts the drawn frames: "seen" means in the last one that is finished, or in this one.</summary>
    public static void NewFrame() => frame++;

    public static bool WasSeen(VisibleComponent what) => what.SeenFrame >= frame && frame > 0;

    /// <summary>False in front of a menu: pictures of nothing need no smooth edges.</summary>
    public static bool Anything => entries.Count > 0;

    public static void Gather()
    {
        entries.Clear();
        foreach (var one in World.All<VisibleComponent>())
        {
            if (one.ForcedOff) continue;
            try
            {
                var bounds = one.WorldBounds;
                if (bounds.Empty) continue;
                entries.Add(new(bounds, 1u << one.Node.Layer, one.Shadows, one));
            }
            catch (Exception error)
            {
                // one thing less is seen, not all of them
                Log.Exception(error, one.ToString());
            }
        }
    }

    public static void AddTo(View view)
    {
        var unwanted = view.ForShadow ? ShadowMode.Off : ShadowMode.Only;
        foreach (ref readonly var entry in CollectionsMarshal.AsSpan(entries))
            if (entry.Shadows != unwanted && (entry.Layer & view.Layers) != 0 && view.Sees(entry.Bounds))
            {
                if (!view.ForShadow) entry.What.SeenFrame = frame;
                try
                {
                    entry.What.Draw(view);
                }
                catch (Exception error)
                {
                    Log.Exception(error, entry.What.ToString());
                }
            }
    }
}
